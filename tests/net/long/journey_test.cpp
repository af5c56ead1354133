// Two players go through several runs that combine what other tests check separately.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/result/death_screen.h"
#include "tests/expect.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

using engine::as, engine::Ref, engine::SceneObject;
using engine::resources::find;
using Prefs = FileBasedPrefs;
using Statistics = CharacterStatisticDatabase;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};
// Serves as a value and as a key: setOut stores it under radiantToday and sets the entry of this
// name to 50, and addRecords compares the entry with "_value" added.
const std::string hunt = "0~troll";

Character& mine() { return *GameManager::localHero(); }
GameManager& run() { return *GameManager::Instance; }

// --- Records to compare ---

std::string nameOf(const Ref<SceneObject>& creature) {
  if (!creature) return "nobody";
  // The owner's number tells the two heroes apart and means the same player in both games.
  if (creature->get<Character>())
    return "player " + std::to_string(creature->get<engine::net::Entity>()->owner());
  return creature->templateName();
}

// Leaves out values of 0, so an entry that is missing in one game and 0 in the other makes no
// difference.
void addRecords(std::vector<std::string>& lines) {
  // These values are personal: deaths, and the player's own sales.
  const auto isOwn = [](std::string_view name) {
    return name.starts_with("heroesDied") || name.starts_with("itemsSell");
  };
  const auto add = [&](const std::string& name, int value) {
    if (value != 0 && !isOwn(name)) lines.push_back(name + ": " + std::to_string(value));
  };
  for (const auto& kind : engine::enumTable<Statistics::StatisticTypes>().members)
    add(std::string(kind.name),
        Statistics::GetValue_CurrentRaid(Statistics::StatisticTypes(kind.value)));
  for (const auto& kind : engine::enumTable<Statistics::StatisticTypesChilds>().members)
    add(std::string(kind.name),
        Statistics::GetValue_CurrentRaid(Statistics::StatisticTypesChilds(kind.value)));
  // A set, because several templates may share one creatureID, and each record should be listed
  // once.
  std::set<std::string> kinds;
  for (const auto& kind : engine::resources::all<Mob>()) kinds.insert(kind->creatureID);
  for (const std::string& kind : kinds)
    for (const char* record : {keys::besty_count_, keys::besty_max_})
      add(record + kind, Prefs::GetInt(record + kind));
  for (const std::string& key : {std::string("KilledMonsters"), hunt + "_value"})
    add(key, Prefs::GetInt(key));
}

// Describes the state that both games must agree on; Company::compare hands it to agree. The lines
// are sorted because each game may find its objects in another order.
std::string story() {
  std::vector<std::string> lines{census(), party()};
  // A drop without an item, such as coins, is described by its template and value instead.
  for (const auto& drop : engine::findAll<ItemDrop>())
    lines.push_back((drop->item ? recordOf(drop->item)
                                : drop->object().templateName() + fmt::format(" {}", drop->Value)) +
                    (drop->isPlayerDrop ? ", thrown away" : ""));
  // A monster whose controller is no AIController, or that has no target, is listed as after
  // "nobody".
  for (const auto& monster : engine::findAll<Mob>())
    lines.push_back(fmt::format(
        "{} worth {} and {}, of {}, after {}", monster->object().templateName(), monster->XP_price,
        monster->mobPrice, engine::enumName(monster->faction),
        nameOf(as<AIController>(monster->ctrl) ? as<AIController>(monster->ctrl)->_target
                                               : Ref<SceneObject>())));
  lines.push_back(fmt::format("valour {}, {}", mine().ClearCounterProgress(),
                              run().floorWasCleared ? "cleared" : "dangerous"));
  addRecords(lines);
  return sortedLines(std::move(lines));
}

// --- Shared belongings ---

// Adds each piece of a stack separately, because stacks may be split or merged.
void add(std::vector<std::string>& things, const Ref<SO_Item>& item) {
  if (!item) return;
  // The count is set to 1 while the record is made, and put back below. A stack of 2 thus gives
  // two lines that each describe one piece, just as two stacks of 1 would.
  const auto stack = as<SO_ItemUsable>(item);
  const int pieces = stack ? std::exchange(stack->count, 1) : 1;
  things.insert(things.end(), std::size_t(pieces), recordOf(item));
  if (stack) stack->count = pieces;
}

// Lists what this player has, one line for each piece. Company::compare joins the lists of both
// players.
std::string goods() {
  std::vector<std::string> things;
  for (const auto& item : CraftingForgeUI::inventoryWithSlots(mine())) add(things, item);
  for (const auto& item : mine().equiped) add(things, item);
  // Both games see the same drops, so if the guest listed them too, each would be counted twice in
  // the joined list.
  if (engine::net::isHost())
    for (const auto& drop : engine::findAll<ItemDrop>()) add(things, drop->item);
  return sortedLines(std::move(things));
}

// All gold and gems, including those on the floor, which everybody will get.
struct Riches {
  // Read at the moment of construction, so a run must exist by then. This also holds for Company,
  // which has a Riches as a member.
  int gold = run().curMoney + run().moneyMod, gems = Prefs::GetInt(keys::gems);
  Riches() {
    for (const auto& drop : engine::findAll<ItemDrop>()) {
      // Counting the floor keeps the sum steady when something is picked up: 1000 in the purse and
      // 50 on the floor are 1050 before and after. A gem drop counts as one, whatever its Value.
      if (drop->effect == DropEffect::ADD_GOLD) gold += drop->Value;
      if (drop->effect == DropEffect::ADD_CRYSTALL) ++gems;
    }
  }
  bool operator==(const Riches&) const = default;
};

// Checks after each step that nothing was lost or doubled, by comparing the belongings of both
// players with those at the previous call. The first call has nothing to compare with and just
// records them. Both players must make the same calls in the same order, because each call
// exchanges texts and waits for the other.
class Company {
 public:
  explicit Company(Partner& partner) : partner_(partner) {}

  // `spent`: the names of items that were used up since the last call.
  void compare(const std::string& when, const std::vector<std::string>& spent = {}) {
    agree(partner_, when, story);
    std::multiset<std::string> now;
    // Both games build the same joined list, so an item that passes from one player to the other
    // changes nothing in it.
    for (const auto& [player, owned] : partner_.exchange("their things: " + when, goods())) {
      std::istringstream lines(owned);
      for (std::string line; std::getline(lines, line);) now.insert(line);
    }
    for (const std::string& name : spent) {
      // The slash and the quote make sure that the whole last part of the name matches, not just a
      // piece of a longer name.
      const auto gone = std::ranges::find_if(things_, [&](const std::string& thing) {
        return thing.find("/" + name + "\"") != std::string::npos;
      });
      expect(gone != things_.end(), when + ": nobody had " + name);
      // Erasing by iterator removes a single record, even among equal ones. That is why two eaten
      // pieces of meat must be named twice.
      things_.erase(gone);
    }
    const Riches riches;
    if (!things_.empty()) {
      std::string changes;
      for (const auto& [from, to, what] :
           {std::tuple(&things_, &now, "lost: "), std::tuple(&now, &things_, "doubled: ")}) {
        std::vector<std::string> rest;
        // Multisets are sorted, as set_difference requires, and equal lines are counted: two
        // before and one now gives one "lost", one before and two now gives one "doubled".
        std::ranges::set_difference(*from, *to, std::back_inserter(rest));
        for (const std::string& thing : rest) changes += what + thing + "\n";
      }
      expect(changes.empty(), when + ":\n" + changes);
      // Unlike the things, riches are compared within each game, because each player has his own
      // sums.
      expect(riches == riches_, fmt::format("{}: {} gold and {} gems, not {} and {}", when,
                                            riches.gold, riches.gems, riches_.gold, riches_.gems));
    }
    things_ = now;
    riches_ = riches;
    partner_.meet("all is in order: " + when);
  }

 private:
  Partner& partner_;
  std::multiset<std::string> things_;
  Riches riches_;
};

// --- Steps of the journey ---

void allowTaking(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// Returns the newest monster of this kind, because the floor has some of its own.
Ref<AIController> last(const std::string& name) {
  // Sorted by network id, so the last entry has the highest one.
  std::map<engine::net::EntityId, Ref<AIController>> all;
  for (const auto& one : engine::findAll<AIController>())
    if (one->object().templateName() == name) all[one->get<engine::net::Entity>()->id()] = one;
  // An empty reference if there is none yet; meetMonster can compare with that, too.
  return all.empty() ? Ref<AIController>() : all.rbegin()->second;
}

Ref<AIController> meetMonster(Partner& partner, const std::string& name, engine::Vec2 place) {
  // Must be read before the meeting, as the host creates the monster right after it. A game that
  // looked later could take the new monster for the old one and wait in vain.
  const Ref<AIController> before = last(name);
  partner.meet("both await " + name);
  // The host creates it with its AI off, so it stays idle until letThink. Each game then returns
  // its own reference to it.
  if (partner.number == 0)
    CustomNetwork::Instantiate(name, place)->get<AIController>()->_enableAI = false;
  partner.until(name + " comes", [&] { return last(name) != before; });
  partner.run(0.5);
  partner.meet("both see " + name);
  return last(name);
}

// Only the host's game controls the monster.
void letThink(Partner& partner, AIController& monster, bool thinks = true) {
  if (partner.number == 0) monster._enableAI = thinks;
}

// Puts the item straight into the bag. This must happen before a Company's first comparison, or
// the item would be reported as doubled. The count matters only for things that stack.
void carry(const char* name, int count = 1) {
  const auto item = Character::ItemCopy(find<SO_Item>(name));
  if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
  item->CreateUniqueID();
  mine().inventory.push_back(item);
}

int placeInBag(const std::string& name) {
  const auto& bag = mine().inventory;
  const auto place = std::ranges::find(bag, name, &SO_Item::Name);
  expect(place != bag.end(), "he has no " + name);
  return int(place - bag.begin());
}

void throwAway(const std::string& name) {
  run().Inventory->SetCharacter(&mine());
  // Drops one piece, so a stack of two needs two calls.
  run().Inventory->Drop(mine().inventory.at(std::size_t(placeInBag(name))), 1);
}

// From here on, heroes are only hurt or get items when a test wants it, and monsters don't act.
void settleDown(Partner& partner) {
  partner.run(1);
  mine().Immortal = true;
  mine().inv_mod = 1000;
  // Without his collider, a hero can stand on drops and not pick them up. gather turns it on when
  // they are to be taken.
  allowTaking(false);
  // This reaches only the monsters that exist now, so it is needed again on each new floor. Those
  // that come later are switched off by meetMonster.
  if (partner.number == 0)
    for (const auto& monster : engine::findAll<AIController>()) monster->_enableAI = false;
}

std::size_t finds() { return engine::findAll<ItemDrop>().size(); }

// The position is the quality: mace gets 0 and runeSword gets 4.
constexpr const char* loot[] = {"mace", "visoredHelm", "warAxe", "winSword", "runeSword"};

// Its loot has an item of each quality, and riches for both players.
void slayTheRich(Partner& partner, bool isDoer) {
  const auto troll = meetMonster(partner, "Troll", mine().object().position());
  if (partner.number == 0) {
    const auto rich = troll->get<Mob>();
    rich->lvl = 5;
    rich->useGuaranteedDeathLootOverride = true;
    for (int quality = 0; quality < int(std::size(loot)); ++quality)
      rich->guaranteedDeathLootEntries.push_back(
          {.itemName = loot[quality], .equipQuality = quality});
    // Must follow the changes above, so that the loot is made from the new entries.
    rich->RegenerateRuntimeDeathLoot();
    const auto gold = engine::spawn(find<SceneObject>("Drops/Drop_Coins"));
    gold->get<ItemDrop>()->UpgradeCoinsState(100);
    run().CreateLoot({gold, engine::spawn(find<SceneObject>("Drops/Drop_Gems"))},
                     mine().object().position(), false);
  }
  partner.run(0.5);
  partner.meet("the troll is rich");
  // The doer is named as the source, so the kill comes from the guest's hero in one test and from
  // the host's in the other.
  if (isDoer) troll->_creature->SetDamage(DamageStruct(10000), {.source = mine().ctrl});
  // Five items, the coins and the gems make 7. The number must match exactly, so nothing else may
  // lie on the floor before this step.
  partner.until("its loot lies there", [] { return finds() == std::size(loot) + 2; });
  partner.run(1);
}

void giveAway(Partner& partner, bool isDoer, const char* gift) {
  // Counted before the meeting, because the gift is thrown right after it. If a game counted the
  // gift already, it would wait for one more that doesn't come.
  const std::size_t before = finds();
  partner.meet("both have counted what lies there");
  if (isDoer) throwAway(gift);
  partner.until(std::string(gift) + " lies there", [&] { return finds() > before; });
  partner.run(1);
}

// After being fed, the beetle follows the hero, and no longer needs to be killed.
Ref<AIController> feedTheBeetle(Partner& partner, bool isDoer) {
  const auto beetle = meetMonster(partner, "BugFireYoung", mine().object().position());
  // The beetle's AI is still off, so it can't eat the first piece while giveAway waits for the
  // number of drops to grow.
  for (int meal = 0; meal < 2; ++meal) giveAway(partner, isDoer, "meat");
  partner.meet("its meal lies there");
  letThink(partner, *beetle);
  partner.until("it is a friend", [&] { return beetle->_creature->faction == c::Factions::Human; });
  letThink(partner, *beetle, false);  // otherwise, it would fight at random
  partner.run(1);
  return beetle;
}

// The thief flees with everything that it has. It only moves while a hero is near.
void letTheThiefFlee(Partner& partner) {
  const engine::Vec2 stairs = engine::findByTag("Stairs").at(0)->position();
  const engine::Vec2 before = mine().object().position();
  mine().object().position(stairs);
  if (partner.number == 0)  // or it would break containers in its way, and release their loot
    for (const auto& thing : engine::findAll<Container>())
      if (distance(stairs, engine::Vec2(thing->object().position())) < 5)
        engine::net::destroy(&thing->object());
  const auto thief = meetMonster(partner, "GoblinThief", run().GetPositionAround(stairs, 2, 3, 1));
  if (partner.number == 0) thief->escapeFromFloor = true;
  letThink(partner, *thief);
  // The reference becomes empty when the thief's object is gone, in the guest's game as well.
  partner.until("the thief flees", [&] { return !thief; });
  mine().object().position(before);
  partner.run(1);
}

void fall(Partner& partner, bool isHis) {
  // Counted before anybody can be hurt, for the same reason as in giveAway.
  const std::size_t living = run().Players_Alived().size();
  partner.meet("both have counted who lives");
  // Both heroes stay mortal after this; riseByTheCross protects them again at its end.
  mine().Immortal = false;
  partner.until("one falls", [&] {
    // Repeated at each check until he is dead, in case one blow is not enough.
    if (isHis && mine().alive) mine().SetDamage(DamageStruct(10000));
    return run().Players_Alived().size() < living;
  });
}

// The cross revives its owner when nobody is alive. He can then revive his friend.
void riseByTheCross(Partner& partner, bool isDoer) {
  // The owner of the cross is already dead at this point. Now his friend falls too, and nobody is
  // left alive.
  fall(partner, !isDoer);
  // Each game looks at its own hero: the doer's must live again, and the friend's must still be
  // dead.
  partner.until("the cross raises him", [&] { return mine().alive == isDoer; });
  partner.until("both know it", [] { return run().Players_Alived().size() == 1; });
  partner.run(4);
  partner.meet("the cross has raised him");
  run().ResurrectPlayer();
  partner.until("both live", [] { return run().Players_Alived().size() == 2; });
  mine().Immortal = true;
  partner.run(1);
}

// Both players step on every item.
void gather(Partner& partner) {
  partner.until("nothing is left", [] {
    const auto left = engine::findAll<ItemDrop>();
    if (left.empty()) return true;
    // Switching the collider off and on lets a hero touch a drop anew, even if he already stands
    // on it. The condition itself does the work here: each check moves him to the first drop that
    // is left.
    allowTaking(!mine().get<engine::Collider>()->isEnabled());
    mine().object().position(left.front()->object().position());
    return false;
  });
  // The switching may have ended in either state.
  allowTaking(false);
  partner.run(1);
}

std::string gear() {
  std::vector<std::string> things;
  for (const auto& item : mine().equiped) add(things, item);
  return sortedLines(std::move(things));
}

// What the player will have at home after selling his inventory.
std::string wealth() {
  // Worn equipment is not counted, since it is not sold, and neither are passive stacks. The text
  // must have the same form as the one in comeHomeWith, which compares them as strings.
  int gold = run().curMoney + run().moneyMod;
  for (const auto& item : mine().inventory)
    if (const auto stack = as<SO_ItemUsable>(item); !stack || !stack->passive)
      gold += stack ? stack->PriceSellAll() : item->PriceSell();
  return fmt::format("{} gold and {} gems", gold, Prefs::GetInt(keys::gems));
}

void comeHomeWith(Partner& partner, const std::string& all) {
  partner.afterFrame = [] {  // skips the result screen
    if (DeathScreenNew::isOpen()) DeathScreenNew::Instance->_pressButton = true;
  };
  comeHome(partner);
  // The same partner goes on to another run, where the hook must not act.
  partner.afterFrame = {};
  const std::string now =
      fmt::format("{} gold and {} gems", Prefs::GetInt(keys::money), Prefs::GetInt(keys::gems));
  expect(now == all, "at home he has " + now + ", not " + all);
}

// The smith has the hero's sword when his friend takes both home. He must get it back for free.
void goHomeFromTheAnvil(Partner& partner, bool isDoer) {
  // Taken before the smith gets anything. The silver is therefore part of the expected wealth,
  // although it lies on the anvil when they leave.
  const std::string before = gear(), all = wealth();
  if (isDoer) {
    const auto forge = CraftingForgeUI::Instance;
    forge->Show(0);
    // The first slot takes the worn weapon, the second takes silver from the bag. Each slot must
    // be selected before something is put into it.
    for (const bool first : {true, false}) {
      partner.run(0.6);
      forge->SelectForgeItem(first);
      run().Inventory->SellThis(first ? worn::Weapon : placeInBag("silver"), false);
    }
    forge->Btn_CreateNewItem(true);
    partner.run(0.1);
    expect(forge->isWorking() && !mine().Weapon, "the smith has nothing to do");
  }
  // The friend must not end the run before the sword has left the hero's hand.
  partner.meet("the smith works");
  if (!isDoer) run().ReturnToTheFortress();
  comeHomeWith(partner, all);
  partner.meet("both are at home");

  meetInRoom(partner, 2,
             {.hero = isDoer ? CharacterClasses::WARRIOR : CharacterClasses::BERSERKER});
  goDownTogether(partner, "floor_catacombs", 3);
  // The doer's sword was with the smith, so equal texts mean that he wears it again.
  expect(gear() == before, "he wore\n" + before + "and wears\n" + gear());
}

// Returns the ids of all items in a text.
std::multiset<std::string> numbersIn(const std::string& text) {
  // Accepts any number of backslashes before the quote, because saved texts may be nested in
  // others: uniqueID":12 and uniqueID\":12 both give 12. Ids of 0 are skipped.
  static const std::regex number(R"(uniqueID\\*":([1-9]\d*))");
  std::multiset<std::string> all;
  for (std::sregex_iterator found(text.begin(), text.end(), number), end; found != end; ++found)
    all.insert((*found)[1]);
  return all;
}

// The save must have the player's own items, but not what the others keep on the floor. If a guest
// leaves, the host continues; if the host leaves, the guest goes home.
void saveAndLeave(Partner& partner, bool isDoer) {
  const std::string all = goods(), owned = wealth();
  // Noted while both are still connected, because it is needed after the other has gone.
  const bool continues = engine::net::isHost();
  partner.meet("one leaves");
  if (!isDoer) {
    partner.until("he is missed", [&] { return engine::net::peerCount() == 0; });
    if (!continues) return comeHomeWith(partner, owned);
    partner.run(1);
    // The host's list includes the floor, so this also checks that the drops outlast the guest's
    // departure.
    return expect(goods() == all, "there was\n" + all + "and now\n" + goods());
  }
  run().ButtonSaveAndExit();
  partner.run(1);
  std::string saved;
  for (const char* key : {keys::dungData_data, keys::dungData_invData, keys::dungData_objData})
    saved += Prefs::GetString(key, "");
  // Only the ids are compared, as the save has another form than the records. A multiset also
  // reveals an item that was saved twice. For a host, the expected ids include those on the floor;
  // for a guest, just his own.
  expect(numbersIn(saved) == numbersIn(all), "he had\n" + all + "and has saved\n" + saved);
}

void setOut(Partner& partner, bool isDoer) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) Prefs::SetInt(key, 1);
  Prefs::SetInt(keys::bld_campForge, 1);
  Prefs::SetString(keys::radiantToday, hunt);
  Prefs::SetInt(hunt, 50);
  meetInRoom(partner, 2,
             {.hero = isDoer ? CharacterClasses::WARRIOR : CharacterClasses::BERSERKER});
  goDownTogether(partner, "floor_catacombs", 2);
  partner.pause = 4;
  settleDown(partner);
  const auto monsters = engine::findAll<AIController>();
  // Monsters with even numbers get the first player and those with odd numbers the second, so
  // story has targets of both kinds to compare. With their AI off, they don't choose others.
  for (std::size_t i = 0; partner.number == 0 && i < monsters.size(); ++i)
    monsters[i]->_target = &run().playerList.at(i % 2)->object();  // until the hero dies
  run().AddMoney(1000, false, true, false);
  // Leaves just the things that the test hands out, whatever the hero brought along.
  mine().inventory.clear();
  run().Inventory->SetCharacter(&mine());
  for (const char* name : {"gladius", "hood"}) {
    const auto gear = as<SO_ItemEquip>(Character::ItemCopy(find<SO_Item>(name)));
    gear->CreateUniqueID();
    run().Inventory->EquipItem(gear);
  }
  if (!isDoer) return;
  // Supplies for later steps: the ring is a gift, the cross revives him, the silver goes to the
  // smith, and the meat below feeds the beetle.
  for (const char* name : {"diamondRing", "lifeCross", "silver"}) carry(name);
  carry("meat", 2);
}

// Runs in both games at once; `doer` is the number of the player who acts while the other watches.
// The steps build on each other, and a comparison follows each change so that a fault is reported
// with the step that caused it.
void journey(Partner& partner, int doer) {
  const bool isDoer = partner.number == doer;
  setOut(partner, isDoer);
  Company company(partner);
  slayTheRich(partner, isDoer);
  company.compare("loot of every quality lies there");
  giveAway(partner, isDoer, "diamondRing");
  company.compare("a gift lies there");
  const Ref<AIController> beetle = feedTheBeetle(partner, isDoer);
  company.compare("a beetle lives", {"meat", "meat"});
  letTheThiefFlee(partner);
  company.compare("a thief has fled");
  // His friend still lives, so the cross must remain unused in this comparison.
  fall(partner, isDoer);
  company.compare("one has fallen with a cross in his bag");
  riseByTheCross(partner, isDoer);
  // The reference would be empty if the beetle's object had been destroyed.
  expect(bool(beetle), "his cross has killed the beetle");
  company.compare("the cross has saved him", {"lifeCross"});
  gather(partner);
  company.compare("they have gathered everything");
  goDownTogether(partner, "_shop", 3);
  settleDown(partner);
  company.compare("they are in the camp");
  goHomeFromTheAnvil(partner, isDoer);

  settleDown(partner);
  if (isDoer) carry("diamondRing");
  // A new record is needed, because selling everything at home has changed what they own.
  Company next(partner);
  slayTheRich(partner, isDoer);
  next.compare("there is loot again");
  gather(partner);
  // Thrown after the gathering, so the ring is what lies there when the doer saves. It belongs in
  // the host's save, but not in a guest's.
  giveAway(partner, isDoer, "diamondRing");
  next.compare("a gift lies there again");
  saveAndLeave(partner, isDoer);
}

}  // namespace

class Journey : public testing::TestWithParam<int> {};
// The value is the doer's number: 0 for the host, 1 for the guest.
INSTANTIATE_TEST_SUITE_P(OfTheHostAndOfTheGuest, Journey, testing::Values(0, 1));

TEST_P(Journey, losesAndDoublesNothing) {
  const auto part = [doer = GetParam()](Partner& partner) { journey(partner, doer); };
  EXPECT_EQ(playInStep(options, {part, part}), "");
}
