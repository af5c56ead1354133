// Everything that two players find together must be paid once: to one of them or to both.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/blood_altar.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/torch.h"
#include "game/flow/fading.h"
#include "game/flow/notes.h"
#include "game/flow/rest.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/lesson.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/net/character_net_controller.h"
#include "game/net/container.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/scene_copies.h"
#include "game/persistence/object_states.h"
#include "game/persistence/waiting_floor.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/pages/notes_reader.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::as, engine::Ref, engine::SceneObject;
using engine::resources::find;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

Character& mine() { return *GameManager::localHero(); }
GameManager& run() { return *GameManager::Instance; }

void allowTaking(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// Returns shared objects in the same order for all players.
template <class Thing>
std::vector<Ref<Thing>> shared() {
  std::vector<Ref<Thing>> all;
  const auto idOf = [](const Ref<Thing>& one) {
    const auto entity = one->object().template getInParents<engine::net::Entity>();
    return entity ? entity->id() : 0;
  };
  for (const auto& one : engine::findAll<Thing>())
    if (idOf(one)) all.push_back(one);
  std::ranges::sort(all, {}, idOf);
  return all;
}

// --- Belongings ---

int thingsInBag() {
  int sum = 0;
  for (const auto& item : mine().inventory) {
    const auto stack = as<SO_ItemUsable>(item);
    sum += stack ? stack->count : 1;
  }
  return sum;
}

struct Purse {
  int gold = run().curMoney + run().moneyMod, gems = Prefs::GetInt(keys::gems);
};

// --- Everything that can be opened ---

bool holdsLoot(const Container& kind) {
  const SceneObject& object = kind.object();
  return !object.parent() && object.get<engine::net::Entity>() && kind.hp > 0 && kind.hp < 1000 &&
         !object.getInChildren<Spawner>() && !object.getInChildren<Mob>() &&
         (!kind.itemsList.empty() || !kind.coinsDrop.empty() || kind.minGems > 0);
}

std::vector<Ref<Container>> breakable() {
  auto all = shared<Container>();
  std::erase_if(all, [](const auto& one) { return one->hp > 1000; });  // a hearth cannot be broken
  return all;
}

std::string allThatIsThere() {
  std::vector<std::string> lines;
  for (const auto& one : breakable())
    lines.push_back(one->object().templateName() + " " + std::to_string(int(std::ceil(one->hp))));
  for (const auto& drop : shared<ItemDrop>())
    lines.push_back(drop->item ? drop->item->Name
                               : drop->object().templateName() + " " + std::to_string(drop->Value));
  return sortedLines(lines);
}

void openTombs(Partner& partner) {
  constexpr std::size_t tombs = 4;
  for (std::size_t i = 0; partner.number == 0 && i < tombs; ++i) {
    const auto tomb = CustomNetwork::Instantiate("SkeletonTombs", mine().object().position());
    tomb->get<Container>()->minDropItems = 1;
    tomb->getInChildren<UO_OpenContainer>()->altSpawn_chance = 0;
  }
  partner.until("there are tombs", [] { return shared<UO_OpenContainer>().size() == tombs; });
  partner.run(0.5);
  const auto lids = shared<UO_OpenContainer>();
  for (std::size_t i = 0; i < tombs; ++i)  // both open the last one at once
    if (i + 1 == tombs || partner.number == int(i % 2)) lids[i]->UO->OnUse();
  partner.until("each tomb has held something", [] { return shared<ItemDrop>().size() >= tombs; });
  for (const auto& lid : lids)
    if (!lid->used) throw std::runtime_error("a tomb is closed for him");
  partner.meet("all tombs are open");
}

void breakEverything(Partner& partner) {
  int kinds = 0;
  for (const auto& kind : engine::resources::all<Container>()) {
    if (!holdsLoot(*kind)) continue;
    ++kinds;
    if (partner.number == 0)
      CustomNetwork::Instantiate(Ref(&kind->object()), mine().object().position());
  }
  if (partner.number == 0) {  // a box like those in rooms and on maps, with more health than usual
    const auto box = engine::spawn(find<SceneObject>("Objects/Box"), {mine().object().position()});
    box->get<ContainerNetworkController>()->instantiateOnAwake = true;
    box->get<Container>()->hp = 50;
  }
  if (kinds < 30) throw std::runtime_error("there are only " + std::to_string(kinds) + " kinds");
  partner.run(1);
  agree(partner, "everything stands", allThatIsThere);
  partner.until("all is broken", [&] {
    const auto all = breakable();
    for (std::size_t i = 0; i < all.size(); ++i)
      if (partner.number == int(i % 2)) all[i]->SetDamage(8, false, false, &mine().object());
    partner.run(0.3);
    return all.empty();
  });
  partner.run(4);
  agree(partner, "all lies there", allThatIsThere);
}

// Steps on the next item again and again, or reads it. Returns whether none is left.
bool takeAll() {
  const auto left = shared<ItemDrop>();
  if (left.empty()) return true;
  allowTaking(!mine().get<engine::Collider>()->isEnabled());
  mine().object().position(left.front()->object().position());
  if (const auto page = left.front()->object().getInChildren<UO_Note>()) {
    page->target(&mine());
    page->OnUse();
    NotesManager::Instance->notesUI->Hide();
  }
  return false;
}

// Some containers release monsters, whose loot would change the count.
void sendMonstersAway(Partner& partner) {
  partner.until("no monster is left", [&, quiet = 0]() mutable {
    const auto monsters = engine::findAll<Mob>();
    if (partner.number == 0)
      for (const auto& monster : monsters) engine::net::destroy(&monster->object());
    quiet = monsters.empty() ? quiet + 1 : 0;
    return quiet > 60;  // frames, because some appear late
  });
  partner.meet("no monster is left");
}

// The box breaks right after it appears. A guest whose game hangs gets both messages at once.
void startleRat(Partner& partner) {
  const auto rats = [] { return engine::findAll<Mob>().size(); };
  if (partner.number == 0) {
    const auto box = CustomNetwork::Instantiate("BoxWithRat", mine().object().position());
    partner.run(0.1);
    if (box) box->get<Container>()->SetDamage(9, false, false, {});
  } else {
    partner.stall(0.5);
  }
  partner.until("a rat comes", [&] { return rats() > 0; });
  partner.run(1);
  partner.meet("one rat is there", std::to_string(rats()));
  if (rats() != 1) throw std::runtime_error("more than one rat came out of the box");
}

// A hero with a lucky coin finds more gold, and some items disappear as soon as they are taken.
void removeUncountable(Partner& partner) {
  const auto isUncountable = [](const Ref<ItemDrop>& drop) {
    const auto usable = as<SO_ItemUsable>(drop->item);
    return usable && (usable->Name == "luckyCoin" || usable->destroyOnUsePassive);
  };
  if (partner.number == 0)
    for (const auto& drop : shared<ItemDrop>())
      if (isUncountable(drop)) engine::net::destroy(&drop->object());
  partner.until("only countable items are left",
                [&] { return std::ranges::none_of(shared<ItemDrop>(), isUncountable); });
}

// Both players step on each item in the same frame.
void gatherTogether(Partner& partner) {
  int things = 0, gold = 0, gems = 0;
  for (const auto& drop : shared<ItemDrop>()) {
    const auto stack = as<SO_ItemUsable>(drop->item);
    things += stack ? stack->count : drop->item ? 1 : 0;
    if (drop->effect == DropEffect::ADD_GOLD) gold += drop->Value;
    if (drop->effect == DropEffect::ADD_CRYSTALL) ++gems;
  }
  const std::string all = std::to_string(things) + " things, " + std::to_string(gold) + " gold, " +
                          std::to_string(gems) + " gems";
  partner.meet("all see the same treasure", all);
  if (things < 10 || gold < 100 || gems < 1) throw std::runtime_error("there are only " + all);

  mine().inventory.clear();
  mine().inv_mod = 1000;
  const Purse before;
  partner.until("nothing is left", takeAll, 120);
  allowTaking(false);
  partner.run(1);
  const Purse after;
  partner.meet("each thing has one owner",
               std::to_string(partner.number == 0 ? thingsInBag() : things - thingsInBag()));
  if (after.gold - before.gold != gold || after.gems - before.gems != gems)
    throw std::runtime_error("of " + all + " he got " + std::to_string(after.gold - before.gold) +
                             " gold and " + std::to_string(after.gems - before.gems) + " gems");
}

// With automatic pickup turned off, the players take items in turns, and both try to take the last
// one. A player who was away must be offered what is left.
void takeByButton(Partner& partner) {
  Prefs::SetInt(keys::autoloot, 0);
  mine().inventory.clear();
  constexpr std::size_t finds = 3;
  constexpr int playing = 0, asleep = 6;
  if (partner.number == 0)
    for (const char* name : {"gladius", "mace", "hood"})
      find<SO_Item>(name)->CreateDrop(mine().object().position(), false)->get<ItemDrop>()->Init(0);
  partner.until("they lie there", [] { return shared<ItemDrop>().size() == finds; });
  partner.run(2);
  const auto player = mine().NetEntityCharacter();
  player->ChangeGameState(asleep);
  mine().object().position(shared<ItemDrop>().front()->object().position());
  allowTaking(true);
  partner.run(0.2);
  Offers& offers = PlayerInputManager::Instance->offers[0];
  for (std::size_t left = finds; left > 0; --left) {
    player->ChangeGameState(playing);
    partner.until("both are offered one", [&] { return offers.canTake(); });
    partner.meet("both stand on them");
    if (left == 1 || partner.number == int(left % 2))
      offers.use(true);
    else
      player->ChangeGameState(asleep);
    partner.until("it is gone", [&] { return shared<ItemDrop>().size() < left; });
  }
  partner.run(0.5);
  allowTaking(false);
  Prefs::SetInt(keys::autoloot, 1);
  partner.meet("each find has one owner",
               std::to_string(partner.number == 0 ? thingsInBag() : int(finds) - thingsInBag()));
}

// The first press after a break may be a deal, even in a frame without a physics step. The other
// players must then see the player's actual state.
void dealAfterRest(Partner& partner) {
  constexpr int lookingAtBag = 1;
  const auto gold = [] { return Purse().gold; };
  const auto gems = [] { return Purse().gems; };
  const auto experience = [] {  // some of it may already be in the bar
    return engine::toIntNearest(mine().xp_cur + mine().xp_localCounter);
  };
  const struct {
    const char* name;
    std::function<void()> make;
    std::function<int()> count;
    int gain;
  } deals[] = {{"buys", [] { purse::spend(30); }, gold, -30},
               {"sells", [] { purse::receive(20); }, gold, 20},
               {"melts down", [] { purse::earn(10); }, gold, 10},
               {"pays in gems", [] { run().AddCrystall(-2, false, false); }, gems, -2},
               {"wins a gem", [] { run().AddCrystall(1, false, false); }, gems, 1},
               {"learns", [] { mine().AddXP(10, false, {}, true); }, experience, 5}};
  const auto player = mine().NetEntityCharacter();
  for (const auto& deal : deals) {
    const auto wakeUp = [&] {
      player->ChangeGameState(lookingAtBag);
      PlayerInputManager::Instance->sleepTime = 60;
      partner.until("he sleeps", PlayerInputManager::isAway);
      engine::input::fake::key("Left Ctrl", true);
      partner.frame();
      engine::input::fake::key("Left Ctrl", false);
    };
    do wakeUp();
    while (!engine::input::anyInputSinceStep());
    const int before = deal.count();
    deal.make();
    if (const int gain = deal.count() - before; gain != deal.gain)
      throw std::runtime_error(fmt::format("who {} gets {}", deal.name, gain));
  }
  partner.run(0.1);
  if (player->GameState() != lookingAtBag)
    throw std::runtime_error("he seems to have left his bag");
  player->ChangeGameState(0);
  partner.meet("both are awake");
}

// --- Lessons ---

void learnTogether(Partner& partner) {
  const auto skill = find<PetSkill>("DB/PetSkills/guardian");
  const auto modifier = find<TowerMod>("TowerMods/Ambushes");
  const auto note = find<Note>("Notes/MasonsDiary");
  // Each player already knows one of them.
  if (partner.number == 1) skill->Activate();
  if (partner.number == 0) {
    Prefs::SetInt("towerMods_Ambushes", int(TowerMod::ModState::CanBuy));
    std::vector<Ref<SceneObject>> loot = {
        find<SO_Item>("cryptEndless")->CreateDrop(DropEffect::EVENT)};
    for (const auto& [model, brought] :
         std::initializer_list<std::pair<const char*, Ref<engine::Asset>>>{
             {"_DropItemPetSkill", skill},
             {"_DropItemTowerMod", modifier},
             {"_DropItemNote", note}}) {
      loot.push_back(engine::spawn(find<SceneObject>(model)));
      lesson::put(*loot.back()->get<ItemDrop>(), brought);
    }
    for (const auto& one : loot) one->setActive(false);
    run().CreateLoot(loot, mine().object().position(), false);
  }
  partner.until("all lies there", [] { return shared<ItemDrop>().size() == 4; });
  partner.run(1);
  mine().inventory.clear();
  partner.meet("all see it");
  const auto experience = [] { return int(mine().xp_cur + mine().xp_localCounter + 0.5f); };
  const int before = experience();
  partner.until("all is learnt", takeAll);  // both read it at once
  allowTaking(false);
  partner.run(0.5);
  // Half the experience, even with a hero's bonuses, is less than all of it.
  if (const int more = experience() - before; more > note->_onReadXP)
    throw std::runtime_error("both have taught him: " + std::to_string(more));
  if (!skill->IsAvailable() || !modifier->IsOpened() || !note->WasFounded() ||
      Prefs::GetInt("cryptEndless") != 1)
    throw std::runtime_error("he has learnt less than his friend");
  if (const auto news = mine().GetUnlocksProgress().size(); news != 1)
    throw std::runtime_error("he is told of news: " + std::to_string(news));
}

// The boss's death must unlock the doors for all players.
void unlock(Partner& partner) {
  const auto isLocked = [](bool locked) {
    const auto doors = shared<UO_Door>();
    return !doors.empty() && doors[0]->needKey == locked;
  };
  if (partner.number == 0) CustomNetwork::Instantiate("DoorIron_Locked", {-30, 0});
  partner.until("a door stands there", [&] { return isLocked(true); });
  partner.meet("all see its lock");
  if (partner.number == 0) shared<UO_Door>()[0]->ChangeNeedKeyState(false);
  partner.until("it is unlocked", [&] { return isLocked(false); });
}

// --- Arriving and leaving ---

// Only the host has a tavern, where his warrior has rested. The guest's warrior has not.
void restAtHome(const Partner& partner) {
  auto& clock = engine::createObject("clock")->add<TimeService>();
  engine::scenes::keep(Ref(&clock.object()));
  clock.setEnabled(false);  // keeps it from asking the internet
  clock.IsInitialized = clock.IsOnline = true;
  if (partner.number > 0) return;
  Prefs::SetInt(keys::bld_tavern, 1);
  TimePrefs::SaveRestBuffRemaining(int(CharacterClasses::WARRIOR), 10);
}

void compareTerms(Partner& partner) {
  std::string rested;
  for (const auto& hero : run().playerList)
    if (hero->BuffsContainsType(BuffTypes::XP_mod_rest))
      rested += " " + std::to_string(hero->get<engine::net::Entity>()->owner());
  partner.meet("all know who is rested", rested);
  if (rested != " 1") throw std::runtime_error("rested are" + rested);
  partner.meet("all play alike", engine::enumName(run().ActualDifficulty()));
}

// Counts items in the inventory and on the floor.
int thingsNamed(const std::string& name) {
  const auto isOne = [&](const auto& item) { return item && item->Name == name; };
  return int(std::ranges::count_if(mine().inventory, isOne) +
             std::ranges::count_if(shared<ItemDrop>(),
                                   [&](const auto& drop) { return isOne(drop->item); }));
}

int swords() { return thingsNamed("gladius"); }

// The guest throws a sword away and leaves.
void inherit(Partner& partner) {
  if (partner.number == 1) {
    run().Inventory->SetCharacter(&mine());
    run().Inventory->DropNotInventory(Character::ItemCopy(find<SO_Item>("gladius")));
  }
  partner.until("a sword lies there", [] { return !shared<ItemDrop>().empty(); });
  partner.run(1);
  partner.meet("both see it");
  if (partner.number == 1) {
    engine::net::leave();
    partner.run(0.2);
    mine().HP = 1;
    partner.run(0.2);
    if (mine().get<engine::Ring>()->share < 1) throw std::runtime_error("he has a friend's ring");
    return;
  }
  partner.until("he is gone", [] { return engine::net::peerCount() == 0; });
  PlayerInputManager::Instance->sleepTime = 60;
  partner.run(0.5);
  if (swords() != 1) throw std::runtime_error("his sword is gone, too");
  if (PlayerInputManager::isAway()) throw std::runtime_error("he is asked whether he is there");
}

void findTreasures(Partner& partner) {
  Prefs::SetInt(keys::difficulty, 1 - partner.number);
  restAtHome(partner);
  meetInRoom(partner, 2);
  goDownTogether(partner, "_shop", 20);
  partner.pause = 4;
  partner.run(1);
  mine().Immortal = true;
  allowTaking(false);
  compareTerms(partner);
  openTombs(partner);
  breakEverything(partner);
  sendMonstersAway(partner);
  startleRat(partner);
  sendMonstersAway(partner);
  removeUncountable(partner);
  gatherTogether(partner);
  takeByButton(partner);
  dealAfterRest(partner);
  learnTogether(partner);
  unlock(partner);
  inherit(partner);
}

// --- A trip to the camp ---

void arriveAt(Partner& partner, const std::string& scene) {
  partner.until("they come to " + scene, [&] {
    return engine::scenes::active()->name() == scene && GameManager::Instance &&
           Fading::GameStarted();
  });
  partner.run(1);
}

constexpr int pileOfGold = 37;

Ref<ItemDrop> gold() {
  for (const auto& drop : shared<ItemDrop>())
    if (drop->Value == pileOfGold) return drop;
  return {};
}

// Places one of each kind that has more than a position to save. All are used or damaged.
void wearOut(engine::Vec2 place) {
  for (const char* name : {"Altar_Mana", "Altar_StrangeStone", "Altar_CatacombsDeadPit", "Well",
                           "BeastCage", "Door_Wood", "TorchStand", "BloodAltar", "SpawnerCoffin",
                           "WallHoleSpawner", "SkeletonTombs_Opened", "SpikesWithLever"}) {
    const auto thing = CustomNetwork::Instantiate(name, place);
    const auto part = thing->getInChildren<IUO>();
    if (const auto nest = thing->get<Spawner>()) {
      nest->spawnedCount = nest->maxCreatures_All - (name == std::string("SpawnerCoffin"));
      nest->spawnChance = 0;
    } else if (const auto altar = thing->get<BloodAltar>()) {
      altar->SetSacrificeCounter(2);
    } else if (const auto door = as<UO_Door>(part)) {
      door->ScenarioSetOpened(true);
    } else if (const auto torch = as<UO_Torch>(part)) {
      torch->Initialize(false);
    } else if (const auto lever = as<UO_Switch>(part)) {
      lever->defaultActive = false;
    } else {
      part->DisableIUO();
    }
  }
}

std::string stateOfThings() {
  std::vector<std::string> lines{run().floorWasCleared ? "cleared" : "dangerous"};
  for (const auto& thing : shared<SavingObject>())
    if (!thing->get<Creature>() && !thing->get<ItemDrop>() && !thing->get<UO_SacrificeCompanion>())
      lines.push_back(thing->path + " " + object_states::sharedState(thing->object()));
  return sortedLines(std::move(lines));
}

// Each player can use each statue once, and has their own help on a cleared floor.
void useOwnThings(Partner& partner, engine::Vec2 place) {
  if (partner.number == 0)
    for (const float aside : {0.f, 1.f})
      CustomNetwork::Instantiate("SacrificeStatue", place + engine::Vec2{aside, 0});
  partner.until("two statues stand there",
                [] { return shared<UO_SacrificeCompanion>().size() == 2; });
  partner.run(0.3);
  const auto victim = engine::findAll<Mob>().at(0);
  const int level = std::exchange(victim->lvl, 0);
  victim->alive = false;
  shared<UO_SacrificeCompanion>()[std::size_t(partner.number)]->Activate(victim);
  victim->alive = true;
  victim->lvl = level;
  if (partner.number == 1) run().PIM->CharacterStats_ShowHeal(true);
}

std::string ownThings() {
  std::string text = run().PIM->offers[0].mayHeal ? "can heal himself" : "";
  for (const auto& statue : shared<UO_SacrificeCompanion>())
    text += statue->finished ? ", served" : ", free";
  return text;
}

// --- Objects that bring others along: a launcher its lever, a false door its frame ---

constexpr float south = -20;  // outside the floor

std::set<Ref<SceneObject>> membersOf(const std::vector<Ref<engine::net::Entity>>& entities,
                                     const std::vector<Ref<SavingObject>>& saved) {
  std::set<Ref<SceneObject>> members;
  for (const auto& one : entities)
    if (sharing::hasTemplate(one->object())) members.insert(&one->object());
  for (const auto& one : saved) members.insert(&one->object());
  return members;
}

std::string families() {
  std::vector<std::string> lines;
  for (const auto& one :
       membersOf(engine::findAll<engine::net::Entity>(), engine::findAll<SavingObject>())) {
    const engine::Vec2 at = one->position();
    const auto sprite = one->getInChildren<engine::Sprite>();
    if (std::abs(at.y - south) < 5 && !one->get<ItemDrop>())
      lines.push_back(fmt::format("{:.0f}/{:.0f}{}", at.x * 2, at.y * 2,
                                  sprite && sprite->colour.a == 0 ? " unseen" : ""));
  }
  return sortedLines(std::move(lines));
}

// Breaks a false door. Its frame must remain.
void breakFalseDoor(Partner& partner, int whoBreaksIt) {
  const auto isFalse = [](const Ref<Container>& one) { return bool(one->DetachOnDestroy); };
  const auto left = [&] { return std::ranges::count_if(shared<Container>(), isFalse); };
  const auto before = left(), things = std::ranges::count(families(), '\n');
  partner.meet("before a false door");
  if (partner.number == whoBreaksIt) {
    const auto all = shared<Container>();
    const auto door = *std::ranges::find_if(all, isFalse);
    door->SetDamage(door->hp, false, false, &mine().object());
  }
  partner.until("it is broken", [&] { return left() == before - 1; });
  partner.run(0.5);
  if (std::ranges::count(families(), '\n') != things - 1)
    throw std::runtime_error("its frame has gone, too");
  agree(partner, "its frame stands on", families);
}

// Only the host's game knows what a container holds.
void findLostKey(Partner& partner, engine::Vec2 place) {
  const auto keys = [] {
    return std::ranges::count_if(shared<ItemDrop>(), [](const auto& drop) {
      return drop->item && drop->item->Name == "keyGold";
    });
  };
  const auto before = keys();
  partner.meet("before a bunk");
  for (const auto& one : shared<Container>())
    if (partner.number == 1 && one->object().templateName() == "Bunk" &&
        distance(engine::Vec2(one->object().position()), place) < 1)
      one->SetDamage(one->hp, false, false, &mine().object());
  partner.until("its key lies there", [&] { return keys() == before + 1; });
}

// Places objects that consist of several shared parts, each once on the floor and once in a room.
void putFamilies(Partner& partner) {
  const auto room = engine::createObject("room");
  std::size_t count = 0;
  float x = 0;
  for (const auto& model : engine::resources::all<SceneObject>()) {
    constexpr auto all = SceneObject::Inactive::Include;
    const auto members = membersOf(model->getAllInChildren<engine::net::Entity>(all),
                                   model->getAllInChildren<SavingObject>(all));
    if (members.size() < 2 || !model->get<engine::net::Entity>() || !model->get<SavingObject>())
      continue;
    count += 2 * members.size();
    if (partner.number > 0) continue;
    engine::spawn(model, {{x += 4, south}});
    const auto furniture = engine::spawn(model, {{x += 4, south}}, room);
    if (const auto container = furniture->get<ContainerNetworkController>())
      container->instantiateOnAwake = true;
  }
  partner.run(1);
  const std::string seen = families();
  if (std::size_t(std::ranges::count(seen, '\n')) != count)
    throw std::runtime_error(fmt::format("not {} things, but\n{}", count, seen));
  partner.meet("all have counted them");
}

// Digs long tunnels. Each game does it on its own, so both have the same ones.
void digWays() {
  Generation& floor = *Generation::Instance;
  for (int x = 6; x < floor.sizeX - 6; x += 3)
    for (int y = 6; y < floor.sizeY - 6; ++y)
      if (!floor.floor->TileEquals(x, y, c::TileTypes::floor)) floor.DestroyTile(x, y);
}

// The floor is saved while the heroes leave. Items that they take at the last moment must not be
// there when they return, and those that they throw away then must not get lost.
void visitTheCamp(Partner& partner) {
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs", 2);
  partner.pause = 4;
  partner.run(1);
  mine().Immortal = true;
  allowTaking(false);
  const engine::Vec2 start = mine().object().position();
  if (partner.number == 0) {
    const engine::Vec2 farOff = run().mobsGo.at(0)->position();
    wearOut(start);
    LostKey::hideIn(*CustomNetwork::Instantiate("Bunk", start), "keyGold");
    run().floorWasCleared = true;
    const auto pile = engine::spawn(find<SceneObject>("Drops/Drop_Coins"));
    pile->get<ItemDrop>()->UpgradeCoinsState(pileOfGold);
    for (const char* weapon : {"gladius", "mace"})
      run().CreateLoot({find<SO_Item>(weapon)->CreateDrop()}, farOff, false);
    run().CreateLoot({pile}, run().mobsGo.back()->position(), false);
  }
  partner.until("a sword and gold lie there", [] { return swords() == 1 && !!gold(); });
  useOwnThings(partner, start);
  partner.run(1);
  const std::string own = ownThings();
  putFamilies(partner);
  breakFalseDoor(partner, 1);
  const std::string together = families();
  digWays();
  const std::string water = waterOfFloor();
  for (const auto& drop : shared<ItemDrop>())
    if (drop->item && drop->item->Name == "gladius")
      mine().object().position(drop->object().position());
  // The guest's rune leads to the camp, but only if the host goes, too.
  if (partner.number == 1) CustomNetwork::Instantiate("Portal_Yellow", mine().object().position());
  const auto portal = [] {
    const auto all = engine::findAll<UO_Move_to_Location>();
    const auto found = std::ranges::find(all, "_shop", &UO_Move_to_Location::targetSceneID);
    return found == all.end() ? Ref<UO_Move_to_Location>() : *found;
  };
  partner.until("a portal opens", [&] { return portal() && portal()->UO; });
  partner.meet("both stand at the portal");
  if (partner.number == 1) portal()->UO->OnUse();
  partner.run(1);
  partner.meet("both are still here", engine::scenes::active()->name());
  if (partner.number == 0) {
    for (const auto& drop : shared<ItemDrop>())
      if (drop->item && drop->item->Name == "mace")
        drop->OnPickupEnter(*mine().get<engine::Collider>());
    portal()->UO->OnUse();
  }
  run().Inventory->SetCharacter(&mine());
  partner.until("the floor is left", [&] {
    if (partner.number == 1) allowTaking(!mine().get<engine::Collider>()->isEnabled());
    if (partner.number == 0 && Fading::isLeaving() && !mine().inventory.empty())
      run().Inventory->Drop(mine().inventory[0], 1);
    return engine::scenes::active()->name() == "_shop";
  });
  allowTaking(false);
  arriveAt(partner, "_shop");
  partner.meet("both read where its stairs lead",
               engine::findFirst<UO_Stairs>()->titleLocalized.text());
  if (partner.number == 0) engine::findFirst<UO_Stairs>()->goDown();
  arriveAt(partner, "floor_catacombs");
  partner.meet("both are back");
  partner.run(0.5);
  agree(partner, "all is as they left it", stateOfThings);
  agree(partner, "the families are there again", families);
  if (families() != together)
    throw std::runtime_error("were:\n" + together + "are:\n" + families());
  if (waterOfFloor() != water) throw std::runtime_error("the ground that they dug has changed");
  breakFalseDoor(partner, 0);
  findLostKey(partner, start);
  if (ownThings() != own) throw std::runtime_error("was: " + own + "; is: " + ownThings());
  if (engine::findFirst<FogOfWarMode>()->ClearAt(start) < 0.5f)
    throw std::runtime_error("his map has forgotten where they came in");
  for (const auto& hero : run().playerList)
    if (distance(engine::Vec2(hero->object().position()),
                 engine::Vec2(mine().object().position())) > 4)
      throw std::runtime_error("they come back to different places");
  partner.meet("there is one sword", std::to_string(partner.number == 0 ? 1 : swords()));
  partner.meet("there is one mace", std::to_string(partner.number == 0 ? thingsNamed("mace") : 1));

  const Purse before;
  partner.until("the gold is there again", [] { return !!gold(); });
  partner.meet("both see it");
  partner.until("the guest has it", [&] {
    const auto pile = gold();
    if (!pile || partner.number == 0) return !pile;
    allowTaking(!mine().get<engine::Collider>()->isEnabled());
    mine().object().position(pile->object().position());
    return false;
  });
  allowTaking(false);
  partner.until("both are paid", [&] { return Purse().gold >= before.gold + pileOfGold; });
  if (WaitingFloor::isWaiting() || WaitingFloor::has(WaitingFloor::Save::Reserve))
    throw std::runtime_error("the floor waits for him alone");

  mine().AddEffect(find<Buff>("Effects/Usables/RuneReturn"));
  if (const float apart = distance(engine::Vec2(mine().object().position()), start); apart > 3)
    throw std::runtime_error("the rune leads elsewhere, by " + std::to_string(apart));
  partner.meet("both are where they came in");

  if (partner.number == 0) DungeonNetworkManager::Instance->ChangeDungState(false);
  partner.run(0.5);
  goDownTogether(partner, "_shop", 3);
  // Without the host, the run would end for both.
  partner.meet("the stairs of the next camp lead on, for both",
               engine::findFirst<UO_Stairs>()->titleLocalized.text());
}

}  // namespace

TEST(SharedTreasures, comeOnceToEverybody) {
  EXPECT_EQ(playInStep(options, {findTreasures, findTreasures}), "");
}

TEST(SharedTreasures, areNotDoubledByATrip) {
  EXPECT_EQ(playInStep(options, {visitTheCamp, visitTheCamp}), "");
}
