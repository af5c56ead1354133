// Part of GameManager: the lists of heroes and monsters.
#include "engine/core/log.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/lists.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/mob.h"
#include "game/net/character_net_controller.h"
#include "game/net/creature_net_controller.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;

namespace {

// Gives the second hero's arrow on the map another colour, to tell them apart.
void markSecondHero(const GameManager& run, const Character& hero) {
  const auto controller = hero.get<PlayerController>();
  const auto marker = hero.get<MinimapTarget>();
  if (!marker || !controller || controller->playerID() != 1 || !run.Inventory) return;
  const auto& colours = run.Inventory->coopCharsColors;
  // A class without an entry in the list keeps the usual colour.
  if (std::size_t(hero.charClass) >= colours.size()) return;
  marker->customColor = colours[std::size_t(hero.charClass)];
  marker->UpdateIcon();
}

}  // namespace

// --- Heroes ---

void GameManager::Player_Add(Ref<Character> hero) {
  // Safe to call again for a known hero: the setup is skipped, and only ResurrectPlayer() runs.
  // That call is made even for an empty reference.
  Players_Normalize();
  if (hero && !contains(playerList, hero)) {
    const auto controller = hero->get<PlayerController>();
    if (controller && !BossArena && TowerMod::isActive(TowerMod::ModTypes::RandomSkillsEachFloor))
      controller->LoadDefault(true);
    hero->RemoveEffect(BuffTypes::TeleportPoint);
    playerList.push_back(hero);
    markSecondHero(*this, *hero);
    // Falls back to the component on this object if the grid has no instance yet.
    const auto grid =
        ClustersManager::Instance ? ClustersManager::Instance : get<ClustersManager>();
    if (grid) grid->AddTarget(&hero->object());
    if (const auto body = hero->get<engine::Body>()) {
      body->simulated(true);
      body->kind(engine::Body::Kind::Dynamic);
    }
    // NetConfirm() separates heroes played on this device from those of friends. The first get
    // their item slots and a camera effect, the others an entry in the companion bar and a dimmed
    // light.
    if (hero->NetConfirm()) {
      hero->InitUsableSlots();
      if (CameraController::Instance && controller)
        CameraController::Instance->FX_VignetteAndChromaticAberration(controller->playerID(), 0.4f);
    } else {
      if (PetUI) PetUI->AddCompanion(hero, hero->icon);
      if (const auto light = hero->object().getInChildren<engine::Light>()) {
        light->intensity = 0.68f;
        light->setEnabled(SettingsManager::vid_otherLight());
      }
    }
  }
  ResurrectPlayer();
}

void GameManager::Player_Remove(Ref<Character> hero) {
  if (hero) std::erase(playerList, hero);
  if (PetUI) PetUI->OnDie(hero);
  // Comes last and also clears entries whose heroes no longer exist, even if no hero was passed.
  Players_Normalize();
}

// The lookups below call this first, so they can use each entry without a check. It must not run
// inside a loop over playerList, because erasing would invalidate the loop's iterators.
void GameManager::Players_Normalize() {
  std::erase_if(playerList, [](const Ref<Character>& hero) { return !hero; });
}

Ref<Character> GameManager::localHero(int player) {
  return Instance ? Instance->Player_Mine(player) : Ref<Character>();
}

Ref<Character> GameManager::Player_Mine(bool, int playerIndex) {
  Players_Normalize();
  // Without an index, an offline run gives the first hero. With one, the hero's playerID must
  // match. In a shared run the index is ignored, and the first hero played here is returned.
  if (!_isConnected && playerIndex == -1) return playerList.empty() ? nullptr : playerList[0];
  for (const Ref<Character>& hero : playerList) {
    if (_isConnected) {
      if (hero->NetConfirm()) return hero;
    } else if (const auto controller = hero->get<PlayerController>();
               controller && controller->playerID() == playerIndex) {
      return hero;
    }
  }
  return {};
}

std::vector<Ref<Character>> GameManager::Player_Local() {
  Players_Normalize();
  // A copy, so callers can loop over the result, even across waits in a coroutine, while
  // playerList changes.
  auto heroes = playerList;
  std::erase_if(heroes, [](const Ref<Character>& hero) { return !hero->NetConfirm(); });
  return heroes;
}

Ref<Character> GameManager::Player_Net(Ref<SceneObject> entity) {
  Players_Normalize();
  // A single hero offline is returned whatever the entity is. In a shared run, a single hero gives
  // an empty result.
  if (playerList.size() == 1) return _isConnected ? nullptr : playerList[0];
  for (const Ref<Character>& hero : playerList)
    if (hero->NetEntityCreature() && entity == &hero->object()) return hero;
  return {};
}

Ref<Character> GameManager::Player_Server() {
  Players_Normalize();
  if (playerList.size() == 1) return playerList[0];
  // Takes the first hero who isn't played on this device. A hero who is alone in the list was
  // already returned above, wherever it is played.
  for (const Ref<Character>& hero : playerList)
    if (!hero->NetConfirm()) return hero;
  return {};
}

std::vector<Ref<Character>> GameManager::Players_Alived() {
  Players_Normalize();
  auto heroes = playerList;
  std::erase_if(heroes, [this](const Ref<Character>& hero) {
    // In a shared run, the net controller may report a death as well, and either sign is enough to
    // leave the hero out.
    const auto entity = _isConnected ? hero->get<CharacterNetController>() : nullptr;
    return !hero->object().isActiveInHierarchy() || !hero->alive || (entity && entity->Died());
  });
  return heroes;
}

std::vector<Ref<Character>> GameManager::Players_Died() {
  Players_Normalize();
  auto heroes = playerList;
  // Doesn't ask the net controller, as Players_Alived does, so the two lists needn't add up to all
  // heroes.
  std::erase_if(heroes, [](const Ref<Character>& hero) {
    return hero->object().isActiveInHierarchy() && hero->alive;
  });
  return heroes;
}

std::vector<Ref<Character>> GameManager::Players_Other() {
  Players_Normalize();
  auto heroes = playerList;
  std::erase_if(heroes, [](const Ref<Character>& hero) { return hero->NetConfirm(); });
  return heroes;
}

Ref<Character> GameManager::Player_Nearest(engine::Vec3 position) {
  Players_Normalize();
  // The first hero is the fallback if all are inactive, so the result is empty only if there are
  // no heroes.
  Ref<Character> nearest = playerList.empty() ? nullptr : playerList[0];
  float least = engine::infinity;
  for (const Ref<Character>& hero : playerList) {
    // Squared distances are enough for comparing and save the root. If two are equal, the earlier
    // hero stays.
    const float distance = (hero->object().position() - position).squaredLength();
    if (!hero->object().isActive() || distance >= least) continue;
    least = distance;
    nearest = hero;
  }
  return nearest;
}

bool GameManager::PlayersSplitScreen() {
  return CameraController::Instance && CameraController::Instance->CamerasCount() > 1 &&
         playerList.size() > 1;
}

int GameManager::PlayersGetPerkValue(PerkEffectTypes kind) {
  Players_Normalize();
  int sum = 0;
  for (const Ref<Character>& hero : playerList) {
    // The perks of a friend's hero are read from its net entity. Without one, the hero's own value
    // is used. Values of 5 and 10 give 15.
    const auto friends = hero->NetConfirm() ? nullptr : hero->NetEntityCharacter();
    sum += friends ? friends->partyPerk(kind) : hero->GetPassiveParam(kind);
  }
  return sum;
}

void GameManager::RegisterPlayer(Ref<SceneObject> hero) {
  if (locationManager) locationManager->OnPlayerInstanced(hero);
}

void GameManager::CoopActivatePlayer(bool playerOne, bool playerTwo) {
  if (!KeyBinding::isSplitScreen()) return;
  KeyBinding::Instance->ActivatePlayer(0, playerOne);
  KeyBinding::Instance->ActivatePlayer(1, playerTwo);
}

// Summoned creatures tick together with their master, so they are only in the second list.
static std::vector<Ref<AIController>> huntersOf(const GameManager& run,
                                                const Ref<SceneObject>& target) {
  std::vector<Ref<AIController>> hunters;
  const auto add = [&](const Ref<AIController>& ai) {
    // The lists may hold references to monsters that are gone, and objects without an AI, so both
    // are skipped here.
    if (ai && ai->_target == target) hunters.push_back(ai);
  };
  for (const Ref<AIController>& ai : run.mobsAI) add(ai);
  for (const Ref<SceneObject>& one : run.mobsGoAlt)
    if (one) add(one->get<AIController>());
  return hunters;
}

// The hunters are collected first, so the loop isn't disturbed if UpdateTarget() changes the lists
// of monsters. An empty target selects those who have none.
void GameManager::ResetTargets(Ref<SceneObject> target) {
  const auto creature = target ? target->get<Creature>() : Ref<Creature>();
  for (const Ref<AIController>& ai : huntersOf(*this, target)) {
    ai->_target = {};
    // Removed before the update, so that the old target is no longer among the trigger's
    // candidates.
    if (ai->trigger) std::erase(ai->trigger->targetsList, creature);
    ai->UpdateTarget();
  }
}

bool GameManager::InBattle(Ref<Creature> creature) {
  // Hunters that are switched off don't count, and without a creature the answer is false.
  return creature && std::ranges::any_of(huntersOf(*this, &creature->object()), [](const auto& ai) {
           return ai->object().isActiveInHierarchy();
         });
}

void GameManager::CheckNewPlayers() {
  // Heroes already in the list aren't added twice, because Player_Add checks for them.
  for (const Ref<SceneObject>& object : engine::findByTag("Player"))
    if (const auto hero = object->get<Character>()) Player_Add(hero);
}

// --- Monsters ---

void GameManager::AddMob(Ref<AIController> ai, bool useAI) {
  // Only mobsAI is searched for duplicates, so a creature added without useAI must be added just
  // once.
  if (!ai || contains(mobsAI, ai)) return;
  if (!ai->_creature) ai->_creature = ai->get<Mob>();
  if (useAI) mobsAI.push_back(ai);
  const auto mob = engine::as<Mob>(ai->_creature);
  // Only a Mob without uncheckInGM goes into mobsGo and is counted. Everything else goes into
  // mobsGoAlt.
  if (mob && !mob->uncheckInGM) {
    mobsGo.push_back(&ai->object());
    ++mobsCount;
  } else {
    mobsGoAlt.push_back(&ai->object());
  }
}

void GameManager::RemoveMob(Ref<AIController> ai) {
  if (!ai) return;
  // Lowered by the number of entries really erased, so a second call for the same monster changes
  // nothing.
  mobsCount -= static_cast<int>(std::erase(mobsAI, ai));
  std::erase(mobsGo, Ref<SceneObject>(&ai->object()));
}

void GameManager::NormalizeMobsList() {
  // Inactive monsters are dropped like destroyed ones, so one that is only switched off leaves the
  // lists, too.
  const auto gone = [](const Ref<SceneObject>& object) {
    return !object || !object->isActiveInHierarchy();
  };
  std::erase_if(mobsGo, gone);
  std::erase_if(mobsGoAlt, gone);
  std::erase_if(mobsAI, [](const Ref<AIController>& ai) {
    return !ai || !ai->object().isActiveInHierarchy();
  });
}

namespace {

// The range and the trigger's circle are scaled together, so they keep their ratio. The factor
// applies to the current values, so several calls multiply.
void scaleSight(AIController& ai, float factor) {
  ai.agrRange *= factor;
  if (!ai.trigger) return;
  if (const auto circle = ai.trigger->EnsureCollider()) circle->radius(circle->radius() * factor);
}

// Monsters near the start notice heroes later, so that nobody is attacked on arrival.
void calm(AIController& ai, const SceneObject& hero) {
  const engine::Vec3 from = hero.position(), at = ai.object().position();
  const float distance = (from - at).squaredLength();
  // These are squared distances: 50 is about 7.1 units, and 35 about 5.9.
  if (distance >= 50) return;
  scaleSight(ai, 0.5f);
  if (distance >= 35 || ai.ObstacleToTarget(from)) return;
  // Together with the first step, this leaves a third: a range of 6 becomes 3 and then 2. It
  // applies only to close monsters with a clear view, which are also turned away from the hero.
  scaleSight(ai, 1 / 1.5f);
  ai.object().angle(engine::Vec2(at - from).angle());
}

}  // namespace

void GameManager::Recalculate_AI_Range() {
  const auto mine = Player_Mine();  // all heroes start together, so any of them will do
  Ref<SceneObject> hero = mine ? &mine->object() : nullptr;
  if (const auto tagged = engine::findByTag("Player"); !hero && !tagged.empty()) hero = tagged[0];
  // Must come before the loop, which uses each entry without a check.
  NormalizeMobsList();
  const bool rush = TowerMod::isActive(TowerMod::ModTypes::Rush);
  for (const Ref<AIController>& ai : mobsAI) {
    if (ai->trigger) ai->trigger->object().localPosition({});
    // Rush replaces the calming, so even monsters near the start see further. Since the scaling
    // builds on current values, calling this twice for the same monsters would apply it twice.
    if (rush) {
      scaleSight(*ai, 1.5f);
      ai->pursuitDistance = 299;
    } else if (hero) {
      calm(*ai, *hero);
    }
  }
}

void GameManager::ActivateSpawners(bool enable) {
  for (const Ref<Spawner>& spawner : engine::findAll<Spawner>()) spawner->setEnabled(enable);
}

namespace {

// Kept so that a new call can stop the passes still running.
engine::RoutineHandle killing;

// Several passes, because some monsters split or revive when they die.
engine::Routine KillThemAllCoroutine(Ref<GameManager> run) {
  for (int pass = 0; pass < 10 && !run->mobsGo.empty(); ++pass) {
    // Declared outside the try block, so that the error message can name it. Going from the back
    // keeps the lower indexes valid if a dying monster removes itself from the list.
    int i = int(run->mobsGo.size()) - 1;
    try {
      for (; i >= 0; --i) {
        if (i >= run->mobsCount) continue;
        // at() throws if the list has shrunk below the index. The error is logged, and the next
        // pass starts again with the current list.
        const Ref<SceneObject> mob = run->mobsGo.at(std::size_t(i));
        const auto creature = mob ? mob->get<Creature>() : nullptr;
        // The dead and those of the human faction are spared. If such creatures keep the list from
        // getting empty, the limit of 10 passes ends the work after about a second.
        if (creature && creature->HP_cur() > 0 && creature->faction != c::Factions::Human)
          creature->SetDamage(10 * creature->HP_max(),
                              {.ignoreShield = true, .ignoreDefencePersent = 100});
      }
    } catch (const std::exception& error) {
      engine::log::error("KillThemAllCoroutine ERROR: " + std::string(error.what()));
      engine::log::error("KillThemAllCoroutine i: " + std::to_string(i));
      engine::log::error("KillThemAllCoroutine mobsGo.Count: " +
                         std::to_string(run->mobsGo.size()));
      engine::log::error("KillThemAllCoroutine counter: " + std::to_string(pass));
    }
    co_await engine::seconds(0.1);
  }
}

}  // namespace

void GameManager::KillThemAll() {
  stop(killing);
  killing = start(KillThemAllCoroutine(this));
}
