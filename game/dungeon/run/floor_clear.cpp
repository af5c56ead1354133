/*
 * Takes the death or escape of a monster through to the rewards for a cleared floor.
 * CheckMobsOnFloor removes the creature from the run's lists and then asks CheckFloorIsCleared,
 * which either ends a boss fight or, once the monster list is empty and no other condition holds
 * it back, goes on through MarkFloorCleared to FloorCleared. The flag floorWasCleared keeps that
 * last path from running twice. Arrows, portals and the trapper share the stairs as their goal,
 * which findStairs looks up anew at each call. The remaining methods find free places near a point
 * and slow down time for a moment.
 */
#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/camp/people/npc.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/scores.h"
#include "game/flow/analytics.h"
#include "game/flow/kept_raid.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/champions/boss_giant_rat.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/ui/hud/arrow_to_target.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::texts::translate;
using engine::texts::upper;
using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

constexpr float messageSeconds = 2.2f;

// On a player's map, the author can grant more.
int valorFor(const Mob& boss) { return GameManager::isOnPlayersMap() ? 1 : (boss.lvl + 9) / 10; }

void announce(GameManager& run, const std::string& text) {
  FloorMessages::ShowMessage(text, run.ShowLevelClearedSound, messageSeconds);
}

// The generator's own record comes first, then the first object tagged "Stairs", so a floor
// without a generator can have stairs too. The result is empty if neither exists, and callers have
// to allow for that.
Ref<SceneObject> findStairs() {
  const auto manager = GenerationManager::Instance;
  if (manager && manager->GEN && manager->GEN->stairsOnThisFloor)
    return manager->GEN->stairsOnThisFloor;
  const auto tagged = engine::findByTag("Stairs");
  return tagged.empty() ? Ref<SceneObject>() : tagged[0];
}

// Spawns one arrow per local player, at that player's hero. If `stairs` is empty, the arrow still
// appears but gets no target.
void pointTo(GameManager& run, const Ref<SceneObject>& stairs) {
  for (int player = 0; player < KeyBinding::localPlayerCount(); ++player) {
    const auto hero = run.Player_Mine(player);
    if (!run.StairsArrow || !hero) continue;
    const auto arrow = engine::spawn(run.StairsArrow, {hero->object().position()});
    const auto pointer = arrow->get<UIArrowToTarget>();
    if (!pointer) continue;
    pointer->player = player;
    if (stairs) pointer->ChangeTarget(stairs, true, 1.5f);
  }
}

// Empty if the monster is not steered by a BossAI.
Ref<BossAI> bossOf(const Mob& mob) { return engine::as<BossAI>(mob.ctrl); }

}  // namespace

// --- Dead monsters ---

namespace {

struct Feat {
  const char *counter, *achievement;
  int above;
};
// `above` is one less than the goal, because the test is "greater than": with 299, the 300th kill
// is the first to pass. Several rows may share a counter.
constexpr Feat feats[] = {
    {"undeadKiller", "undead_300", 299},        {"KilledMonsters", "monsters_200", 199},
    {"KilledMonsters", "monsters_800", 799},    {"KilledMonsters", "monsters_2000", 1999},
    {"KilledMonsters", "monsters_10000", 9999}, {"godslayer", "bosses_50", 49},
    {"monsterHunter", "minibosses_50", 49},     {"giantHunter", "elites_50", 49}};

// The counters must already contain this kill, so CheckMobsOnFloor calls this after the steps that
// raise them. Nothing here remembers what was sent, so a reached achievement is sent again at
// later kills.
void countKill(GameManager& run, const Ref<Mob>& mob) {
  for (const Feat& feat : feats)
    if (Prefs::GetInt(feat.counter) > feat.above)
      AchievementsManager::SendAchievement(feat.achievement);
  // Friends and shadows count neither for quests nor for the bestiary.
  if (mob->faction == c::Factions::Human || mob->hpDamagePerSecond != 0) return;
  if (const auto quests = run.QM())
    engine::guarded("quests of a kill", mob.get(), [&] {
      quests->SendCondition(QuestTypes::KILLING_MONSTERS, mob->creatureID, 0);
      quests->SendCondition(QuestTypes::KILLING_MONSTERS_CLASS, engine::enumName(mob->mobClass), 0);
    });
  AnalyticsManager::OnKillingMob(mob);
}

// Raises its counters before countKill reads them, so the 50th elite passes the limit of 49 at
// once.
void countRank(GameManager& run, const Mob& mob) {
  if (mob.mobPriority == MobPriority::elite) Prefs::Increment("giantHunter");
  if (mob.mobPriority != MobPriority::miniBoss) return;
  const std::string name = mob.creatureLocalizedName.text();
  // The message needs a BossAI, for the gender in the text, and a name that is not blank. Without
  // them there is neither message nor progress, but the kill still counts below.
  if (const auto boss = bossOf(mob); boss && !engine::texts::isBlank(name)) {
    const std::string slain =
        translate("UI/Other/MiniBossKilled_" + engine::enumName(boss->gender));
    announce(run, upper(name) + " " + upper(slain));
    // One point for every ten levels begun: level 10 gives (10 + 9) / 10 = 1, and level 11 gives
    // 2. On a player's map it is 1.
    run.ClearProgressIncrement(valorFor(mob));
  }
  Prefs::Increment("monsterHunter");
}

}  // namespace

// With `escapist`, the creature still leaves the lists and can still clear the floor, but
// "first_kill", "undeadKiller", "KilledMonsters" and countKill are skipped. Objects without a Mob
// are ignored.
void GameManager::CheckMobsOnFloor(Ref<SceneObject> object, bool checkInGM, bool escapist) {
  const auto mob = object ? object->get<Mob>() : Ref<Mob>();
  if (!mob) return;
  if (!escapist && AchievementsManager::IsSignedIn()) {
    AchievementsManager::SendAchievement("first_kill");
    if (mob->mobClass == MobClassess::undead) Prefs::Increment("undeadKiller");
  }
  // std::erase returns the number of removed entries, so a second report of the same monster gives
  // false and does not raise "KilledMonsters" again.
  const bool wasListed = checkInGM && std::erase(mobsGo, object);  // may have been removed already
  NormalizeMobsList();
  if (wasListed) {
    if (!escapist) Prefs::Increment("KilledMonsters");
    // This list holds controllers and not scene objects, so the entry is found by comparing the
    // addresses of the objects.
    std::erase_if(mobsAI, [&](const Ref<AIController>& ai) { return &ai->object() == &*object; });
  }
  // Must follow the removal from mobsGo: CheckFloorIsCleared tests whether that list is empty, and
  // the dying monster would otherwise hold the floor back itself.
  if (mob->faction != c::Factions::Human && locationType != LocationTypes::staticDungeon)
    CheckFloorIsCleared(mob);
  // Comes after the floor check, so if a mini-boss dies last, its message replaces that of the
  // cleared floor on the large line.
  countRank(*this, *mob);
  if (!escapist) countKill(*this, mob);
  OnMobDiesAction(mob);
}

// --- Is the floor cleared? ---

namespace {

// Runs at the boss's death even if other monsters are still alive. It bypasses MarkFloorCleared,
// so it sets thisIsClear itself and leaves floorWasCleared as it is.
void endBossFight(GameManager& run, const Mob& boss) {
  announce(run, translate("UI/Other/BossKilled"));
  Prefs::Increment("godslayer");
  Prefs::SetInt(keys::thisIsClear, 1);
  pointTo(run, findStairs());
  run.ClearProgressIncrement(valorFor(boss));
  run.HealAll();
  run.OnFloorCleared();
}

}  // namespace

void GameManager::CheckFloorIsCleared(Ref<Mob> m) {
  if (m && m->mobPriority == MobPriority::boss) return endBossFight(*this, *m);
  // In a boss arena the boss's death is what counts, except in the ambush, which is cleared like a
  // usual floor. A boss on any other floor holds it back while it lives.
  if (!mobsGo.empty() || floorWasCleared || (BossArena && location != Locations::_ambush) ||
      HasLivingFloorBoss(m))
    return;
  if (location != Locations::subLocMini_ratLair) return MarkFloorCleared(true);
  // The rat lair has two stages. Without a giant rat, the first time the list is empty fires
  // OnFloorCleared through the ambush, and the floor is marked only once the dens are ready too.
  // MarkFloorCleared therefore gets false, so that it does not raise the same event again.
  if (!IsRatLairGiantRatRoom()) TriggerRatLairEntranceAmbush();
  if (AreRatLairWallDensReadyForClear()) MarkFloorCleared(false);
}

void GameManager::MarkFloorCleared(bool invokeOnFloorCleared) {
  if (floorWasCleared) return;
  // Set before anything else is called, so a nested call from FloorCleared or OnFloorCleared
  // returns at once. Without autoClearFloor, message, arrow and help are left out, but the event
  // can still be raised.
  floorWasCleared = true;
  if (autoClearFloor) FloorCleared();
  if (invokeOnFloorCleared) OnFloorCleared();
}

bool GameManager::HasLivingFloorBoss(Ref<Mob> dyingMob) {
  const auto boss = BossAI::InstanceOnFloor;
  // The dying boss is excluded by comparing controllers, so the answer does not depend on whether
  // its `alive` flag has already been dropped. An inactive boss does not hold the floor back
  // either.
  if (!boss || !boss->object().isActiveInHierarchy() || (dyingMob && bossOf(*dyingMob) == boss))
    return false;
  const auto creature = boss->_creature ? boss->_creature : boss->get<Creature>();
  return creature && creature->alive && creature->faction != c::Factions::Human;
}

namespace {

Ref<BossAI_H_GiantRat> giantRat() {
  // Includes inactive objects, so a rat that is still hidden already makes this its room.
  return engine::findFirst<BossAI_H_GiantRat>(SceneObject::Inactive::Include);
}

}  // namespace

bool GameManager::IsRatLairGiantRatRoom() { return bool(giantRat()); }

bool GameManager::AreRatLairWallDensReadyForClear() {
  const auto rat = giantRat();
  // Needs a rat to exist: without one this is false, and disabled dens must then be finished
  // themselves. A rat that is inactive or has no living creature counts as dead.
  const bool ratIsDead =
      rat && !(rat->object().isActiveInHierarchy() && rat->_creature && rat->_creature->alive);
  // A lair without dens is ready at once, because all_of gives true for an empty list.
  return std::ranges::all_of(
      engine::findAll<Spawner>(SceneObject::Inactive::Include), [&](const Ref<Spawner>& den) {
        if (!den->object().isActiveInHierarchy()) return true;
        // An enabled den must be finished and completed. For a disabled one it is enough to be
        // finished, or that the rat is dead.
        return den->isEnabled() ? den->IsFinishedAndCompleted() : den->IsFinished() || ratIsDead;
      });
}

void GameManager::TriggerRatLairEntranceAmbush() {
  if (location != Locations::subLocMini_ratLair || ratLairEntranceAmbushFired) return;
  // Kept on the run, so that the event fires once however many monsters die afterwards.
  ratLairEntranceAmbushFired = true;
  OnFloorCleared();
}

// --- A cleared floor ---

namespace {

void count(Statistics::StatisticTypesChilds what) { Statistics::AddValue_All_Simple(what, false); }

// If the heroes have sacrificed a companion, the angry trapper waits for them at the stairs.
void sendTrapper(GameManager& run) {
  const auto stairs = findStairs();
  const auto model = engine::resources::find<SceneObject>("npc_trapper");
  if (Prefs::GetInt(keys::trapperAngry) != 1 || !stairs || !model) return;
  const auto trapper = engine::spawn(model, {stairs->position()});
  if (const auto npc = trapper->get<NPC>()) {
    npc->faction = c::Factions::HumanNoFriendly;
    npc->autoSetLvl = true;
  }
  // The trapper appears at the stairs, so the hero nearest to them becomes the target. If there is
  // none, the trapper keeps the target it has.
  const auto hero = run.Player_Nearest(stairs->position());
  if (const auto ai = trapper->get<AIController>(); ai && hero) ai->_target = &hero->object();
}

// A text set in the scene replaces the usual one. Boss halls have no usual text.
void announceClear(GameManager& run, const char* term) {
  if (const std::string custom = run.customOnClearLocalized.text(); !custom.empty())
    announce(run, custom);
  else if (term)
    announce(run, upper(translate(term)));
}

// Chooses message and statistic by the kind of floor.
void recordClear(GameManager& run) {
  using Kind = Statistics::StatisticTypesChilds;
  if (run.BossArena) {
    // Other arenas end here with at most their custom text, and without a statistic.
    if (run.location != Locations::_ambush) return announceClear(run, nullptr);
    announceClear(run, "UI/Other/FloorClearedAmbush");
    count(Kind::floors_ambushes);
    sendTrapper(run);
  } else if (run.locationType == LocationTypes::generatedSublocation) {
    announceClear(run, "UI/Other/FloorClearedSubloc");
    count(Kind::floors_sublocations);
  } else {
    announceClear(run, "UI/Other/FloorCleared");
    Statistics::AddValue_All_Simple(Statistics::StatisticTypes::floorsCleared, false);
  }
}

void reportCleanFloor(const GameManager& run) {
  if (engine::time::now() - run.timeFloorStart <= 45)
    AchievementsManager::SendAchievement("floor_in_45_seconds");
  if (run.PIM && !run.PIM->normalAttackWasUsed)
    AchievementsManager::SendAchievement("floor_without_usual_attack");
  // countFloor adds the present floor only when it is left, so the stored number covers earlier
  // ones: 9 of them and this one make ten.
  if (Prefs::GetInt(keys::clearsList) > 8) AchievementsManager::SendAchievement("floors_in_a_row");
}

// Gives the benefits of the veterans' building.
void offerHelp(const GameManager& run) {
  if (!run.PIM) return;
  // The benefits add up: 2 gives the heal, and 3 gives the portal as well. The tower modifier
  // takes away the heal but not the portal.
  if (run.veterans >= 2 && !TowerMod::isActive(TowerMod::ModTypes::RareAltars))
    run.PIM->CharacterStats_ShowHeal(true);
  const auto stairs = run.veterans >= 3 ? findStairs() : nullptr;
  if (!stairs) return;
  if (const auto manager = GenerationManager::Instance; manager && manager->GEN)
    manager->GEN->stairsOnThisFloor = stairs;  // a guest's generator has not created them
  run.PIM->CharacterStats_ShowPortal(true);
}

}  // namespace

void GameManager::FloorCleared() {
  recordClear(*this);
  ClearProgressIncrement(1);
  ResurrectPlayer();
  CreateDirArrow();
  if (!BossArena && locationType != LocationTypes::generatedSublocation) {
    for (const Ref<Character>& hero : Player_Local())
      hero->get<PlayerController>()->ClearedFloorsIncrement();
    // Must follow the increments above, because it reads clearedFloors from the leader's
    // controller.
    CheckClearedFloors();
    reportCleanFloor(*this);
  }
  offerHelp(*this);
}

void GameManager::CreateDirArrow() {
  const auto stairs = findStairs();
  // Without stairs, thisIsClear stays unset, the light does not grow and the spawners are left
  // alone.
  if (!stairs) return;
  Prefs::SetInt(keys::thisIsClear, 1);
  pointTo(*this, stairs);
  start(LightAfterFloorCleared());
  ActivateSpawners(false);
}

// The danger is over: the heroes' light grows, and the vignette fades.
engine::Routine GameManager::LightAfterFloorCleared() {
  constexpr float enough = 0.85f, speed = 0.25f, shade = CameraController::vignetteScale;
  constexpr float clearest = 0.25f * shade;
  const auto cameras = CameraController::Instance;
  // Players are served in turn. The wait is inside this loop, so the second light starts to grow
  // when the first player's is done.
  for (int i = 0; cameras && i < cameras->CamerasCount(); ++i) {
    const auto hero = Player_Mine(i);
    if (!hero) continue;
    const auto light = hero->object().getInChildren<engine::Light>();
    const auto corners = cameras->GetBlur(i);
    // Does not wait for a light that may not grow.
    const auto isBelow = [&](float intensity) {
      return light && light->intensity < intensity && SettingsManager::vid_otherLight();
    };
    // At 0.25 per second, a light of 0.6 needs one second to reach 0.85, which is enough to end
    // the wait. It can grow on towards 1 while the vignette is still fading.
    while (isBelow(enough) || (corners && corners->vignette > clearest)) {
      if (isBelow(1)) light->intensity += speed * engine::time::delta();
      if (corners && corners->vignette > clearest)
        corners->vignette -= speed * shade * engine::time::delta();
      co_await engine::nextGameFrame();
    }
  }
}

void GameManager::CheckClearedFloors() {
  const auto hero = heroOfLeader();
  const auto controller = hero ? hero->get<PlayerController>() : nullptr;
  if (!controller) return;
  const int floors = controller->clearedFloors + KeptRaid::of(classOfLeader()).skippedFloors();
  const bool tower = isTower();
  const std::string name = tower ? "obsidianTower" : engine::enumName(location);
  const std::string record = name + "Endless";
  // A place without a record counts as 0, so its first cleared floor sets one. A tower without a
  // record falls back to `floors` itself and returns here, so only an existing tower record can be
  // raised.
  if (Prefs::GetInt(record, tower ? floors : 0) >= floors || !isEndless()) return;
  // The numbers must match exactly. As the record has to be beaten first, reaching 5 again in a
  // later run shows nothing.
  if (const auto notices = NotificationsManager::Instance;
      notices && (floors == 5 || floors == 10 || floors == 25 || floors == 50))
    notices->ShowMessage(NotificationsManager::PenMessages::locations, name, {1, 1, 1, 1}, {}, 0);
  Prefs::SetInt(record, floors);
}

void GameManager::HealAll() {
  for (const Ref<Character>& hero : Player_Local()) HealMe(hero);
}

// --- Portals ---

void GameManager::OpenPortalToStairs(Ref<Character> hero) {
  const auto stairs = findStairs();
  if (!stairs || !hero || !BluePortal_Template) return;
  if (startSucc && SFXController::Instance) SFXController::Instance->PlaySFX(sfx_openPortal, false);
  const auto open = [&](Vec2 beside, float nearest) {
    // Turns the portal towards what it stands beside: the angle is that of the way from the portal
    // to the hero or the stairs.
    const Vec2 at = GetPositionAround(beside, 1, 1.5f, nearest);
    CustomNetwork::Instantiate(BluePortal_Template, at, (beside - at).angle());
  };
  // The hero's portal may end up right at the hero if space is short, while the one at the stairs
  // aims to keep a distance of 0.5.
  open(hero->object().position(), 0);
  open(stairs->position(), 0.5f);
}

Vec2 GameManager::GetPositionAround(Vec2 target, float minRadius, float maxRadius,
                                    float veryMinRadius) {
  for (int tries = 0; tries <= 20; ++tries) {
    const Vec2 any = engine::random().inDisc();
    // The first part moves the point out to minRadius and the second spreads it up to maxRadius.
    // With radii 1 and 1.5, a random point 0.5 from the centre lands at 1 + 0.5 * 0.5 = 1.25.
    const Vec2 place = target + any.unit() * minRadius + any * (maxRadius - minRadius);
    if (!ObstacleToTarget(target, place, 0.6f) && !ObstacleAroundPosition_Circle(place, 0.4f))
      return place;
    // Each failure allows places 0.05 closer, down to veryMinRadius: from 1, a limit of 0.5 is
    // reached after about ten failures.
    minRadius = std::max(veryMinRadius, std::min(maxRadius, minRadius - 0.05f));
  }
  // After 21 failed tries, the target itself is used, even if it is crowded.
  return target;
}

// Gives the `number`th free place around the start, counted from 1. The order of places is fixed,
// so different numbers get different places as long as the surroundings stay the same. If the
// first side is blocked, number 1 gets the second one.
Vec2 GameManager::besideStart(Vec2 start, int number, Vec2 otherwise) {
  constexpr float apart = 0.9f, width = 0.35f;
  const auto floor = Generation::Instance ? Generation::Instance->floor : nullptr;
  const auto isFloor = [&](float x, float y) {
    return floor->TileEquals(engine::toIntNearest(x), engine::toIntNearest(y), c::TileTypes::floor);
  };
  // Walls that were just built do not stop rays yet, so this looks at the cells.
  const auto isWalledOff = [&](Vec2 place) {
    // A diagonal place is also refused if both cells beside the way to it are not floor, because
    // the hero would have to pass between two corners. Without a floor, no place is refused here.
    return floor && (!isFloor(place.x, place.y) ||
                     (!isFloor(place.x, start.y) && !isFloor(start.x, place.y)));
  };
  for (const float away : {apart, 2 * apart}) {
    for (const Vec2 side : {Vec2{1, 0}, {-1, 0}, {0, -1}, {0, 1}, {0.7f, -0.7f}, {-0.7f, -0.7f}}) {
      const Vec2 place = start + side * away;
      // The near cell is tested in the second round too, so that a place at 1.8 is not chosen
      // across a wall at 0.9.
      if (isWalledOff(start + side * apart) || isWalledOff(place) ||
          ObstacleToTarget(start, place, width) || ObstacleAroundPosition_Circle(place, width))
        continue;
      if (--number == 0) return place;
    }
  }
  return isWalledOff(otherwise) ? start : otherwise;
}

engine::Routine GameManager::SlowMo(float time) {
  constexpr float usualStep = 0.02f, slow = 0.6f;
  // Restores time when the routine's frame is destroyed, so also if the routine is stopped before
  // its wait is over. It sets the usual values, not those found at the start.
  const engine::OnExit back([] {
    engine::time::scale(1);
    engine::time::step(usualStep);
  });
  engine::time::scale(slow);
  // The step shrinks with the time scale: 0.02 * 0.6 = 0.012 seconds of game time still take 0.02
  // real seconds, so movement stays as smooth as before.
  engine::time::step(usualStep * slow);
  co_await engine::seconds(time);
}
