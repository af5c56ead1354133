// What guests miss while they load, and the results of their own attacks and quests.
#include <gtest/gtest.h>

#include <fmt/format.h>

#include <map>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/net/session.h"
#include "engine/platform/game_services.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/control.h"
#include "game/camp/fortress/base_manager.h"
#include "game/combat/controller/controller.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/zones.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "tests/expect.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};
const std::string place = "floor_catacombs", hunt = "0~rat";

Character& mine() { return *GameManager::localHero(); }

// Runs as soon as this player has arrived, while the others are still loading.
engine::Routine actOnArrival() {
  while (engine::scenes::active()->name() != place) co_await engine::nextFrame();
  const auto bottle = CustomNetwork::Instantiate("FireBottle", {5, 5, 0});
  bottle->get<ArrowController>()->ExplosionSpawnObject();
  engine::destroy(bottle);
  BloodManager::Instance->SpawnBlood(BloodType::poison, {5, 5}, 0);
  const auto spell = engine::resources::find<engine::SceneObject>("Traps/spellFlames");
  DyingFire::burn(*engine::spawn(spell, engine::Place{{5, 5, 0}}), 30);
  const auto dark = CustomNetwork::Instantiate("HiddenZone_1x1", {8, 5, 0});
  Generation::Instance->ShowSecretRoom({dark->get<engine::Sprite>()}, false);
  const auto box = CustomNetwork::Instantiate("Box", {5, 8, 0})->get<Container>();
  for (int blow = 0; blow < 2; ++blow) {
    co_await engine::nextFrame();
    box->SetDamage(1, false, false, {});
  }
}

bool isDark() {
  return std::ranges::any_of(engine::findByTag("HiddenObject"), [](const auto& cover) {
    return distance(engine::Vec2(cover->position()), engine::Vec2(8, 5)) < 1;
  });
}

bool hasWreck() {
  const auto wreck = engine::resources::find<engine::Picture>("container_box_wreck");
  return std::ranges::count(engine::findAll<engine::Sprite>(), wreck,
                            [](const auto& sprite) { return sprite->picture; }) > 0;
}

int flames() {
  return int(std::ranges::count_if(
      engine::findAll<TrapDamageContinus>(), [](const Ref<TrapDamageContinus>& fire) {
        return distance(engine::Vec2(fire->object().position()), engine::Vec2(5, 5)) < 1;
      }));
}

bool isPoisoned() {
  return std::ranges::any_of(
      engine::findAll<PoisonTrigger>(), [](const Ref<PoisonTrigger>& puddle) {
        return puddle->UsePoisoning &&
               distance(engine::Vec2(puddle->object().position()), engine::Vec2(5, 5)) < 1;
      });
}

Mob& monster(const std::string& kind) {
  for (const auto& one : engine::findAll<Mob>())
    if (one->creatureID == kind && distance(engine::Vec2(one->object().position()),
                                            engine::Vec2(mine().object().position())) < 4)
      return *one;
  throw std::runtime_error("there is no " + kind);
}

bool sawBlast() {
  return std::ranges::any_of(
      engine::findAll<engine::Particles>(), [](const Ref<engine::Particles>& one) {
        return one->object().parent() && one->object().parent()->templateName() == "Blast";
      });
}

// The skull explodes beside the guest. It must not hurt him if the host controls it.
void burstSkull(Partner& partner, bool isLed) {
  if (partner.number == 0) CustomNetwork::Instantiate("ExplosionSkull", mine().object().position());
  partner.run(0.3);
  const Ref<Mob> skull = &monster("explosionSkull");
  const auto mind = skull->get<AIController>();
  mind->_enableAI = false;
  mind->anim->set("tryExpl", false);
  partner.meet("a skull is there");
  if (partner.number == 0) {
    if (isLed) {
      skull->NetEntityCreature()->SendEvent_SetAsControlled(true, 100, &mine().object());
      mind->Control({}, 100, &mine().object());
    }
    skull->object().position(GameManager::Instance->Players_Other()[0]->object().position());
  }
  partner.run(0.5);
  partner.meet("it is beside the guest");
  const float before = mine().HP;
  if (partner.number == 0) mind->AddExplosionOnDie();
  partner.until(
      "it has burst", [&] { return !skull || !skull->alive; }, 2);
  const float lost = before - mine().HP;
  if (partner.number == 1) expect((lost > 0) != isLed, fmt::format("he has lost {}", lost));
  partner.meet("he has stood beside it");
}

void explodeRat(Partner& partner) {
  if (partner.number == 0)
    for (const char* kind : {"Rat", "FatMan"})
      CustomNetwork::Instantiate(kind, mine().object().position());
  partner.run(0.5);
  const std::string neighbour = "fatMan";
  const float before = monster(neighbour).HP;
  partner.meet("they are there");
  const engine::Vec3 there = monster("rat").object().position();
  const auto guest =
      partner.number == 1 ? &mine() : GameManager::Instance->Players_Other()[0].get();
  // Critical hits, or hits from behind, would make the explosion stronger.
  for (const std::string& kind : {std::string("rat"), neighbour}) {
    Mob& one = monster(kind);
    one.critChanceDefenceMod = 100;
    one.get<AIController>()->_enableAI = false;
    if (partner.number == 0) one.object().position(there);
    one.object().angle(engine::Vec2(guest->object().position() - there).angle());
  }
  partner.run(0.15);
  if (partner.number == 1) {
    mine().eff_bum = 1;  // percent of the blow
    monster("rat").SetDamage(DamageStruct(1000), {.notPlayerDamage = true, .source = mine().ctrl});
  }
  partner.until("he sees the blast", sawBlast, 1);
  partner.run(1);
  const float lost = before - monster(neighbour).HP;
  expect(lost > 9.3f && lost < 10.1f, fmt::format("the neighbour has lost {}", lost));
  agree(partner, "it has exploded", census);
}

// The host's monster must lose health when it hits the guest.
void expectThorns(Partner& partner, const std::string& from) {
  Mob& attacker = monster("fatMan");
  const float before = attacker.HP;
  mine().HP = mine().HP_max();  // the last explosion has hurt the hero, too
  partner.meet("it strikes at " + from);
  if (partner.number == 0) {
    HitTerms blow{.source = attacker.ctrl};
    blow.ignoreShield = true;
    GameManager::Instance->Players_Other()[0]->SetDamage(15, blow);
  }
  partner.run(0.5);
  const float lost = before - attacker.HP;
  expect(lost > 1 && lost < 16, fmt::format("by {} it has lost {}", from, lost));
  partner.meet("it has hurt itself by " + from);
}

// The guest's magic damage and reflected damage must reach the host's monsters.
void hurtWhatIsTheHosts(Partner& partner) {
  Mob& victim = monster("fatMan");
  if (partner.number == 1) {
    mine().PassiveSkills().AddParams(PerkEffectTypes::items_onAttackPertification, 5);
    victim.SetDamage(1, {.source = mine().ctrl});
  }
  partner.run(0.5);
  if (partner.number == 0) expect(victim.pert > 0, "the guest's blow turns nobody to stone");
  if (partner.number == 1) mine().mirrorDamageMod = 1;
  expectThorns(partner, "a buff");
  if (partner.number == 1) {
    mine().mirrorDamageMod = 0;
    mine().PassiveSkills().AddParams(PerkEffectTypes::stats_MirrorDamage, 100);
  }
  expectThorns(partner, "a perk");
}

// The guest's perk must add gold to what the host's monster drops.
void killForGold(Partner& partner) {
  constexpr int coins = 90;
  const auto gold = [] {
    const auto run = GameManager::Instance;
    int all = run->curMoney + run->moneyMod;
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (drop->effect == DropEffect::ADD_GOLD) all += drop->Value;
    return all;
  };
  if (partner.number == 0) CustomNetwork::Instantiate("GoblinThief", mine().object().position());
  partner.run(0.5);
  Mob& thief = monster("goblinThief");
  thief._coinsDrop = coins;
  const int before = gold();
  partner.meet("a thief is there");
  if (partner.number == 1) {
    mine().PassiveSkills().AddParams(PerkEffectTypes::special_humanoidsKill_gold, 100);
    thief.SetDamage(DamageStruct(1000), {.source = mine().ctrl});
  }
  partner.run(0.3);
  expect(partner.number == 1 || gold() >= before + coins,
         "the thief leaves no more than to others");
  partner.meet("the thief is dead");
}

// The host's game controls the monsters and chests.
void getWhatHisCardsPromise(Partner& partner) {
  constexpr int promised = 20, left = 5;
  const auto bear = [&](PerkEffectTypes line, int change) {
    if (partner.number == 1) mine().PassiveSkills().AddParams(line, change);
    partner.run(0.3);
    partner.meet("he has drawn it");
  };
  constexpr struct {
    const char *name, *id;
    PerkEffectTypes line;
    float Creature::*gains;
  } victims[] = {
      {"Skeleton", "skeleton", PerkEffectTypes::special_undeadAndElemKillMp, &Creature::ST},
      {"DemonDog", "demonDog", PerkEffectTypes::special_demonAndMutantKillHp, &Creature::HP}};
  for (const auto& [name, id, line, gains] : victims) {
    if (partner.number == 0) CustomNetwork::Instantiate(name, mine().object().position());
    bear(line, promised);
    mine().*gains = left;
    if (partner.number == 1) monster(id).SetDamage(DamageStruct(5000), {.source = mine().ctrl});
    partner.run(0.3);
    const float gained = mine().*gains - left;
    // A drop may also heal both of them.
    expect((gained > promised - 1) == (partner.number == 1),
           fmt::format("{} brings him {}", name, gained));
    bear(line, -promised);
  }

  const auto room = [&] {
    return CustomNetwork::Instantiate("Chest1", mine().object().position())->get<Container>();
  };
  Ref<Container> plain, larger;
  if (partner.number == 0) plain = room();
  partner.run(0.1);
  partner.meet("a plain chest is filled");
  bear(PerkEffectTypes::drop_chestItems, promised);
  partner.until("the host's game knows of it", [&] {
    return GameManager::Instance->PlayersGetPerkValue(PerkEffectTypes::drop_chestItems) >= promised;
  });
  if (partner.number == 0) larger = room();
  partner.run(0.1);
  partner.meet("both chests are filled");
  if (partner.number == 0)
    expect(larger->maxOtherDrop > plain->maxOtherDrop, "his friend's chests hold no more");
  bear(PerkEffectTypes::drop_chestItems, -promised);
}

// Each kill must count for exactly one player.
void killWithoutABlow(Partner& partner) {
  const bool isGuest = partner.number == 1;
  Ref<Mob> servant;
  if (isGuest) {
    servant = CustomNetwork::Instantiate("Pet_Skeleton", mine().object().position())->get<Mob>();
    servant->faction = c::Factions::Human;
    servant->Immortal = true;  // monsters would attack it
    servant->get<AIController>()->_enableAI = false;
  }
  const struct {
    const char* means;
    int player;
    std::function<void(Mob&)> kill;
  } kills[] = {
      {"lightning that leaps on from his victim", 1, [](Mob& rat) { harm::hurt(rat, 1000); }},
      {"his thorns", 1, [](Mob& rat) { harm::reflect(mine(), &rat, 1000); }},
      {"his servant", 1, [&](Mob& rat) { rat.SetDamage(1000, {.source = servant->ctrl}); }},
      {"the floor", 0, [](Mob& rat) { rat.SetDamage(1000); }},
  };
  for (const auto& [means, player, kill] : kills) {
    if (!isGuest)  // without a special power, or it would not count as a normal monster
      CustomNetwork::Instantiate("Rat", mine().object().position())->get<Mob>()->upperWasUsed =
          true;
    partner.run(0.5);
    partner.meet("another rat is there");
    const int before = mine().killedMobs_normal;
    if (partner.number == player) kill(monster("rat"));
    partner.run(0.5);
    expect(mine().killedMobs_normal - before == (partner.number == player),
           fmt::format("{}: {} kills", means, mine().killedMobs_normal - before));
    partner.meet("it is dead");
  }
  if (servant) engine::net::destroy(Ref(&servant->object()));
}

// Tested with the trader's chest, because its owner warns whoever hits it.
void hearOfOwnBlows(Partner& partner) {
  if (partner.number == 0) CustomNetwork::Instantiate("TraderChest", mine().object().position());
  partner.until(
      "a chest is there", [] { return !!engine::findFirst<TraderChest>(); }, 2);
  partner.run(0.3);
  const auto chest = engine::findFirst<TraderChest>()->get<Container>();
  int heard = 0;
  chest->EventOnHit.add(chest.get(), [&] { ++heard; });
  partner.meet("both listen");
  if (partner.number == 1) chest->SetDamage(1, false, false, &mine().object());
  partner.run(0.3);
  expect(heard == partner.number, fmt::format("he has heard {} blows", heard));
  partner.meet("one has heard it");
  if (partner.number == 0) engine::net::destroy(&chest->object());
  partner.until(
      "the chest goes", [&] { return !chest; }, 2);
}

// All have seen the kill, but at first only one player has made a heavy hit.
void earnAchievements(Partner& partner) {
  const auto expectAll = [&](const std::string& those) {
    partner.run(0.5);
    const std::string file = engine::files::read("services/achievements.txt").value_or("");
    expect(file == those, fmt::format("his achievements are {}", file));
    partner.meet("all have theirs");
  };
  expectAll(partner.number == 1 ? "1 HeavyHit\n1 first_kill\n" : "1 first_kill\n");
  if (partner.number == 0) monster("fatMan").SetDamage(DamageStruct(1000), {.source = mine().ctrl});
  expectAll("1 HeavyHit\n1 first_kill\n");
}

// A boss's entrance must stop every player, and each must be able to walk once it is gone.
void beHeldByABoss(Partner& partner) {
  Ref<engine::SceneObject> boss;
  if (partner.number == 0)
    boss = CustomNetwork::Instantiate("Boss_Slime", mine().object().position());
  partner.until(
      "he is held", [] { return mine().ctrl->staing == 0; }, 1);
  partner.meet("both are held");
  if (boss) engine::net::destroy(boss);
  partner.until(
      "he is free", [] { return mine().ctrl->staing == 1; }, 1);
  partner.meet("both are free");
}

void signInToServices() {
  namespace services = engine::services;
  services::provider(services::Provider::Local);
  services::activate();
  services::signIn([](bool) {});
}

void bePaidAtHome(Partner& partner) {
  const int gems = Prefs::GetInt(keys::gems);
  if (partner.number == 0) GameManager::Instance->ReturnToTheFortress();
  comeHome(partner);
  for (int i = 0; i < 2; ++i) BaseManager::Instance->claimFinishedQuests();
  partner.run(6);
  const int pay = Prefs::GetInt(keys::gems) - gems;
  expect(pay == (partner.number == 1 ? 30 : 0), fmt::format("he got {} gems", pay));
}

void visit(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) Prefs::SetInt(key, 1);
  if (partner.number == 1) {
    Prefs::SetString(keys::radiantToday, hunt);
    Prefs::SetInt(hunt, 1);
    Prefs::SetInt(hunt + "_reward", 30);
  }
  signInToServices();
  meetInRoom(partner, 2);
  if (partner.number == 0) DungeonNetworkManager::Instance->start(actOnArrival());
  goDownTogether(partner, place);
  expect(flames() > 0, "nothing burns");
  expect(!engine::findAll<DyingFire>().empty(), "the spell's fire is out");
  expect(isPoisoned(), "no poison lies there");
  expect(!isDark(), "the open closet is dark");
  expect(hasWreck(), "nothing is left of the box");
  partner.meet("the same burns", std::to_string(flames()));
  for (const bool isLed : {false, true}) burstSkull(partner, isLed);
  explodeRat(partner);
  expect(Prefs::GetInt(keys::todayCompleted) == partner.number, "the guest's quest is not done");
  hurtWhatIsTheHosts(partner);
  killWithoutABlow(partner);
  killForGold(partner);
  getWhatHisCardsPromise(partner);
  hearOfOwnBlows(partner);
  earnAchievements(partner);
  beHeldByABoss(partner);
  bePaidAtHome(partner);
}

// --- Walls and doors that others break while a guest loads ---

constexpr int moments = 35;  // from before the guest has the scene until he has arrived
const std::string softRock = "floor_dirtDung";

std::map<std::pair<int, int>, Ref<DestroyableWall>> walls() {
  std::map<std::pair<int, int>, Ref<DestroyableWall>> all;
  for (const auto& wall : engine::findAll<DestroyableWall>()) {
    const engine::Vec2 at = wall->object().position();
    all[{engine::toIntNearest(at.x), engine::toIntNearest(at.y)}] = wall;
  }
  return all;
}

// False doors by their x coordinate.
std::map<int, Ref<Container>> falseDoors() {
  std::map<int, Ref<Container>> all;
  for (const auto& one : engine::findAll<Container>())
    if (one->DetachOnDestroy) all[engine::toIntNearest(one->object().position().x)] = one;
  return all;
}

std::string ground() {
  std::vector<std::string> lines{cellsOfFloor(), "water " + waterOfFloor()};
  for (const auto& [cell, wall] : walls())
    lines.push_back(fmt::format("wall {}/{} {:.1f}", cell.first, cell.second, wall->HP));
  for (const auto& lamp : Generation::Instance->object().children())
    if (lamp->templateName() == "MineLamp")
      lines.push_back(fmt::format("lamp {:.1f}/{:.1f}", lamp->position().x, lamp->position().y));
  for (const auto& one : engine::findAll<SavingObject>())
    if (one->path == "Decor/DoorFrame" && !one->object().parent() &&
        one->object().getInChildren<engine::Sprite>()->colour.a > 0)
      lines.push_back(fmt::format("frame {:.0f}", one->object().position().x));
  return sortedLines(std::move(lines));
}

void strikeWall(int x, int y, float damage) {
  const auto wall = walls()[{x, y}];
  if (!wall) return;
  mine().object().position(wall->object().position());
  wall->strike(mine().object(), damage, true);
}

// Digs long tunnels and cracks the walls beside them. At each moment, a false door breaks, too.
engine::Routine digOn() {
  while (engine::scenes::active()->name() != softRock ||
         !GenerationManager::Instance->WasGenerated())
    co_await engine::nextFrame();
  for (int i = 0; i < moments; ++i) CustomNetwork::Instantiate("FalseDoor", {float(i), -20, 0});
  constexpr int edge = 6, together = 12;
  const int length = Generation::Instance->sizeY - 2 * edge;
  for (int moment = 0; moment < moments; ++moment) {
    co_await engine::seconds(0.1);
    for (int cell = moment * together; cell < (moment + 1) * together; ++cell) {
      const int x = edge + cell / length * 3, y = edge + cell % length;
      strikeWall(x, y, 100);
      strikeWall(x + 1, y, 1);
    }
    const auto door = falseDoors().at(moment);
    door->SetDamage(door->hp, false, false, &mine().object());
  }
}

// The players dig side by side, each with a gamepad. Only the digger's gamepad must vibrate.
void feelOwnBlows(Partner& partner) {
  const int pad = engine::input::fake::connectPad();
  mine().Immortal = true;  // monsters in the rock would make it vibrate, too
  for (const int digger : {0, 1}) {
    const bool isHis = partner.number == digger;
    const Ref<DestroyableWall> wall = walls().begin()->second;
    mine().object().position(wall->object().position() + engine::Vec3{isHis ? 1 : 0.5f, 0, 0});
    partner.run(1);
    partner.meet("both stand at a wall");
    const float before = wall->HP;
    if (isHis) wall->strike(mine().object(), 0.1f, true);
    float felt = 0;
    for (int moment = 0; moment < 10; ++moment) {
      partner.run(0.02);
      felt = std::max(felt, engine::input::fake::rumbling(pad).x);
    }
    expect(wall->HP < before, "the wall has not been struck");
    expect((felt > 0) == isHis, fmt::format("he feels {} of the blow of {}", felt, digger));
  }
}

void arriveWhileOthersDig(Partner& partner) {
  meetInRoom(partner, 2);
  if (partner.number == 0) DungeonNetworkManager::Instance->start(digOn());
  if (partner.number == 1) partner.stall(1);
  goDownTogether(partner, softRock, 2);
  partner.until("all doors are broken", [] { return falseDoors().empty(); });
  agree(partner, "they have the same ground", ground);
  feelOwnBlows(partner);
}

}  // namespace

TEST(Guest, getsWhatHeWouldGetAlone) { EXPECT_EQ(playInStep(options, {visit, visit}), ""); }

TEST(Guest, hasTheGroundThatOthersDugAsHeCame) {
  EXPECT_EQ(playInStep(options, {arriveWhileOthersDig, arriveWhileOthersDig}), "");
}
