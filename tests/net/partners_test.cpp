#include <gtest/gtest.h>

#include <fmt/format.h>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/services.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/character_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/protocol/states.h"
#include "game/persistence/dungeon_saving.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/injector.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

Character& mine() { return *GameManager::localHero(); }

// The hero finds an item and puts it on.
void wear(const char* item) {
  const auto found = engine::resources::find<SO_ItemEquip>(item);
  GameManager::Instance->Inventory->SetCharacter(&mine());
  GameManager::Instance->Inventory->EquipItem(as<SO_ItemEquip>(Character::ItemCopy(found)));
}

template <class Thing>
Thing& nearest() {
  const engine::Vec2 here = mine().object().position();
  const auto all = engine::findAll<Thing>();
  return **std::ranges::min_element(all, {}, [&](const Ref<Thing>& one) {
    return distance(here, engine::Vec2(one->object().position()));
  });
}

const std::string hunt = "0~rat";

std::string books() {
  return fmt::format("{} slain, {} rats, {} for the quest", Prefs::GetInt("KilledMonsters"),
                     Prefs::GetInt(keys::besty_count_ + std::string("rat")),
                     Prefs::GetInt(hunt + "_value"));
}

// Traps must hurt all heroes in one place, each in his own game.
void sufferTogether(Partner& partner) {
  for (const std::string trap : {"SapSpout", "TrapFireVent"}) {
    const engine::Vec3 above{0, trap == "SapSpout" ? 0.8f : 0, 0};
    if (partner.number == 0) CustomNetwork::Instantiate(trap, mine().object().position() + above);
    partner.run(0.5);
    TrapEnableDisable& made = nearest<TrapEnableDisable>();
    mine().HP = mine().HP_max();
    partner.until(trap + " hurts him", [&] {
      mine().object().position(made.object().position() - above);
      return mine().HP < mine().HP_max() - 2;
    });
    partner.meet(trap + " has hurt all");
    if (partner.number == 0) engine::net::destroy(&made.object());
    partner.run(0.5);
  }
}

bool isOffered(const IUO& thing) { return Creature::PIM()->offers[0].thing() == thing.UO; }

// All heroes stand at the same object, and one of them uses it.
template <class Thing>
Thing& useTogether(Partner& partner, const char* name) {
  if (partner.number == 0) CustomNetwork::Instantiate(name, mine().object().position());
  partner.run(0.5);
  Thing& thing = nearest<Thing>();
  mine().object().position(thing.object().position());
  partner.until(name + std::string(" is offered"), [&] { return isOffered(thing); });
  partner.meet(name + std::string(" is offered to all"));
  if (partner.number == 1) thing.UO->OnUse();
  partner.until(
      name + std::string(" rests"), [&] { return !isOffered(thing); }, 1);
  return thing;
}

// One hero drinks from the well, which must heal all of them once.
void drinkTogether(Partner& partner) {
  engine::resources::find<UO_HealMe>("Usables/Well")->randomEffectsChance = 0;
  mine().HP = 0.3f * mine().HP_max();
  UO_HealMe& well = useTogether<UO_HealMe>(partner, "Well");
  partner.until(
      "he feels better", [&] { return mine().HP > 0.7f * mine().HP_max(); }, 3);
  partner.meet("all feel better");
  if (partner.number == 2) well.UO->OnUse();
  partner.run(0.5);
  if (mine().HP > 0.95f * mine().HP_max()) throw std::runtime_error("the well heals twice");
  partner.meet("nobody drinks twice");
}

void strikeTogether(Partner& partner) {
  const auto& gong = useTogether<UO_AnimationLegacy>(partner, "Gong");
  partner.until(
      "it is offered again", [&] { return isOffered(gong); }, 4);
  partner.meet("all may strike it again");
}

// A guest's skill must affect the monster in the host's game, which controls it.
void stunTogether(Partner& partner) {
  if (partner.number == 1) {
    mine().object().position(nearest<Mob>().object().position());  // or it would be inactive
    SkillDamageInjectContainer blow;
    blow.addDebuffsToTarget = {engine::resources::find<Debuff>("Effects/Skills/skillStun")};
    blow.baseTime = 3;
    injections::addDebuffs(blow, nearest<Mob>(), 1);
  }
  const auto isStunned = [] {
    return std::ranges::any_of(engine::findAll<Mob>(), [](const auto& monster) {
      return monster->BuffsContainsType(DebuffTypes::Stun);
    });
  };
  partner.until("a monster is stunned", isStunned);
  partner.meet("all have seen the stunned one");
  partner.until(
      "it comes round", [&] { return !isStunned(); }, 15);
}

// Only a hero's own game counts down his effects.
void burnForAWhile(Partner& partner) {
  const auto burns = [] {
    return std::ranges::any_of(GameManager::Instance->playerList, [](const auto& hero) {
      return hero->BuffsContainsType(DebuffTypes::FireEffect);
    });
  };
  partner.until("a friend burns", [&] {
    // While the old fire is ending, a new one cannot start.
    if (partner.number == 1 && !burns()) mine().AddFireEffect(1, 3);
    return burns();
  });
  partner.meet("all have seen him burn");
  partner.until(
      "the fire is out", [&] { return !burns(); }, 10);
  partner.meet("the fire is out");
}

// If one hero is stunned, the other players must keep control of their buttons.
void holdOnToButtons(Partner& partner) {
  const auto isStunned = [] {
    return std::ranges::any_of(GameManager::Instance->playerList, [](const auto& hero) {
      return hero->BuffsContainsType(DebuffTypes::Stun);
    });
  };
  const bool& isHeld = KeyBinding::Instance->InputData(0).runButtonPressed;
  engine::input::fake::key("Left Shift", true);
  partner.until("he holds it", [&] { return isHeld; });
  partner.meet("all hold a button");
  if (partner.number == 1)
    mine().AddEffect(engine::resources::find<Debuff>("Effects/Skills/skillStun"));
  partner.until("a friend is stunned", isStunned);
  if (!isHeld) throw std::runtime_error("he has let go");
  engine::input::fake::key("Left Shift", false);
  partner.meet("all have seen him stand still");
}

// Weapons that break barricades faster must do so in all games, whoever uses them.
void wreckTogether(Partner& partner) {
  const auto isBarricade = [](const Ref<Container>& one) {
    return one->object().templateName() == "Barricade";
  };
  const auto standing = std::ranges::count_if(engine::findAll<Container>(), isBarricade);
  partner.meet("before the barricade");
  if (partner.number == 0) CustomNetwork::Instantiate("Barricade", mine().object().position());
  partner.until("it is there", [&] {
    return std::ranges::count_if(engine::findAll<Container>(), isBarricade) > standing;
  });
  partner.run(0.5);
  if (partner.number == 1) nearest<Container>().SetDamage(1, false, true, &mine().object());
  partner.until("it has taken three blows in one", [&] {
    return std::ranges::any_of(engine::findAll<Container>(),
                               [&](const auto& one) { return isBarricade(one) && one->hp == 3; });
  });
  partner.meet("all have seen it");  // because the floor ends when the host has finished
}

// Two players who use a door at once must not undo each other's action.
void turnTogether(Partner& partner) {
  const engine::Vec3 here = engine::findByTag("Stairs").at(0)->position();
  partner.meet("all come to the stairs");
  if (partner.number == 0) CustomNetwork::Instantiate("Door_Wood", here);
  mine().object().position(here);
  const auto isHere = [&](const auto& one) { return distance(one->object().position(), here) < 1; };
  partner.until("a door is there",
                [&] { return std::ranges::any_of(engine::findAll<UO_Door>(), isHere); });
  partner.run(0.5);
  UO_Door& door = nearest<UO_Door>();
  for (const int idle : {0, 1}) {
    const bool wasOpen = door.opened;
    partner.meet("two are about to turn it");
    if (partner.number != idle) door.UO->OnUse();
    partner.run(1);
    if (door.opened == wasOpen) throw std::runtime_error("one has undone what the other did");
  }
  partner.meet("it has turned twice");
  if (partner.number == 0) engine::net::destroy(&door.object());
}

// Each game adds the armour on its own, so it must not be sent as well.
void wearPlatesOnce(Partner& partner) {
  const auto knight = [] {
    for (const auto& monster : engine::findAll<Mob>())
      if (monster->get<AI_DestroyableArmor>()) return monster;
    return Ref<Mob>();
  };
  if (partner.number == 0)
    CustomNetwork::Instantiate("Mobs/SkeletonKnight", mine().object().position());
  partner.until("a knight is there", [&] { return bool(knight()); });
  partner.run(0.5);
  if (knight()->buffsList.size() != 1) throw std::runtime_error("its plates do not weigh once");
  partner.meet("all have seen the knight");
}

// The host may already be on the next floor while guests are still on this one. Monsters that
// disappear then must not count as killed.
void stayBehindTheHost(Partner& partner) {
  DungeonNetworkManager& dungeon = *DungeonNetworkManager::Instance;
  for (const bool isThere : {false, true}) {
    if (partner.number == 0) dungeon.ChangeDungState(isThere);
    partner.until("the host goes on", [&] { return dungeon.state().DungIsActive() == isThere; });
    partner.meet("all have heard of it");
  }
  if (partner.number == 0)
    for (const auto& monster : engine::findAll<Mob>()) engine::net::destroy(&monster->object());
  partner.until("nobody is left", [] { return engine::findAll<Mob>().empty(); });
  if (GameManager::Instance->floorWasCleared) throw std::runtime_error("his floor counts as clean");
  partner.meet("nobody has cleared the floor");
}

// Players who leave now and continue alone need furnished rooms, and keys for the locks.
void saveForHimself(Partner& partner) {
  const auto locks = [] {
    return std::ranges::count(engine::findAll<UO_Door>(), "keyGold", &UO_Door::keyID);
  };
  const auto before = locks();
  partner.meet("before a lock");
  Ref<SceneObject> door;
  if (partner.number == 0)
    door = CustomNetwork::Instantiate("DoorGold_Locked",
                                      engine::findByTag("Stairs").at(0)->position());
  partner.until("there is a lock", [&] { return locks() > before; });
  const std::string prefix = "left_";
  const auto hidden = engine::findAll<LostKey>().size();
  engine::floorRandom().seed(1);  // random, because not every lock gets a key
  GameManager::Instance->get<DungeonSaving>()->SaveFloor(true, -1, prefix);
  const std::string saved = Prefs::GetString(prefix + keys::dungData_objData, "");
  const auto isSaved = [&](const auto& container) {
    const auto saving = container->template get<SavingObject>();
    return saving && saved.find('"' + saving->path + '"') != std::string::npos;
  };
  if (std::ranges::none_of(engine::findAll<Container>(), isSaved))
    throw std::runtime_error("he would come back to bare rooms");
  if (partner.number > 0 && saved.find("\"keyGold\"") == std::string::npos)
    throw std::runtime_error("he would find no key");
  if (partner.number == 0 && engine::findAll<LostKey>().size() != hidden)
    throw std::runtime_error("the host would find a key twice");
  partner.meet("all have saved");
  if (door) engine::net::destroy(door);
}

void explore(Partner& partner) {
  constexpr CharacterClasses heroes[] = {CharacterClasses::WARRIOR, CharacterClasses::BERSERKER,
                                         CharacterClasses::WIZARD};
  const bool isHost = partner.number == 0, isGuest = partner.number == 1;
  Prefs::SetString(keys::radiantToday, hunt);
  Prefs::SetInt(hunt, 50);
  meetInRoom(partner, int(std::size(heroes)), {.name = "", .hero = heroes[partner.number]});
  goDownTogether(partner, "floor_catacombs");
  partner.run(2);
  wear(isHost ? "gladius" : "hood");
  if (isGuest)
    for (const char* weapon : {"club", "woodAxe"}) wear(weapon);  // one in each hand
  partner.run(3);
  agree(partner, "party", party);
  agree(partner, "floor", census);

  // The guest fights monsters that the host owns.
  if (isGuest) {
    nearest<Mob>().SetDamage(DamageStruct(10), {.source = mine().ctrl});
    nearest<Container>().SetDamage(1, false, false, &mine().object());
  }
  partner.run(1);
  agree(partner, "struck", census);
  if (isGuest) {
    // His perk adds gold to the loot, but only the host's game can drop it.
    mine().PassiveSkills().AddParams(PerkEffectTypes::special_humanoidsKill_gold, 50);
    nearest<Mob>().mobClass = MobClassess::humanoid;
    nearest<Mob>().SetDamage(DamageStruct(1000), {.source = mine().ctrl});
    for (const auto& monster : engine::findAll<Mob>())  // many in one frame
      if (monster->creatureID == "rat")
        monster->SetDamage(DamageStruct(1000), {.source = mine().ctrl});
    nearest<Container>().SetDamage(8, false, false, &mine().object());
  }
  partner.run(2);
  agree(partner, "slain", census);
  partner.meet("all have counted them once", books());

  // A poison that only affects one player.
  if (isGuest) mine().AddEffect(engine::resources::find<Debuff>("Effects/Traps/PuddlePoison"));
  partner.run(3);
  agree(partner, "poisoned", party);

  goDownTogether(partner, "floor_catacombs", 2);
  partner.run(4);
  agree(partner, "party2", party);
  agree(partner, "floor2", census);
  saveForHimself(partner);
  stunTogether(partner);
  sufferTogether(partner);
  drinkTogether(partner);
  strikeTogether(partner);
  burnForAWhile(partner);
  holdOnToButtons(partner);
  wreckTogether(partner);
  turnTogether(partner);
  wearPlatesOnce(partner);
  stayBehindTheHost(partner);
}

}  // namespace

TEST(Partners, meetTheSameThings) {
  EXPECT_EQ(playInStep(options, {explore, explore, explore}), "");
}
