// Two live through one raid after another in which everything meets that other tests look at alone.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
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
#include "game/ui/result/death_screen.h"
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
// setOut stores a number under this key and makes it the hunt of the day; addRecords reads what
// has come of it under "0~troll_value".
const std::string hunt = "0~troll";

Character& mine() { return *GameManager::localHero(); }
GameManager& run() { return *GameManager::Instance; }

void expect(bool isTrue, const std::string& what) {
  if (!isTrue) throw std::runtime_error(what);
}

// --- What both tell ---

std::string nameOf(const Ref<SceneObject>& creature) {
  // A hero is told by the owner of his net entity, not by his template, so that two heroes of the
  // same class stay apart in the story.
  if (!creature) return "nobody";
  if (creature->get<Character>())
    return "player " + std::to_string(creature->get<engine::net::Entity>()->owner());
  return creature->templateName();
}

// Records of zero are left out, so one that was never written and one that was set to zero read
// the same.
void addRecords(std::vector<std::string>& lines) {
  const auto add = [&](const std::string& name, int value) {
    if (value != 0) lines.push_back(name + ": " + std::to_string(value));
  };
  for (const auto& kind : engine::enumTable<Statistics::StatisticTypes>().members)
    add(std::string(kind.name),
        Statistics::GetValue_CurrentRaid(Statistics::StatisticTypes(kind.value)));
  for (const auto& kind : engine::enumTable<Statistics::StatisticTypesChilds>().members)
    add(std::string(kind.name),
        Statistics::GetValue_CurrentRaid(Statistics::StatisticTypesChilds(kind.value)));
  // Several monsters may share a creatureID. The set asks for each one once.
  std::set<std::string> kinds;
  for (const auto& kind : engine::resources::all<Mob>()) kinds.insert(kind->creatureID);
  for (const std::string& kind : kinds)
    for (const char* record : {keys::besty_count_, keys::besty_max_})
      add(record + kind, Prefs::GetInt(record + kind));
  for (const std::string& key : {std::string("KilledMonsters"), hunt + "_value"})
    add(key, Prefs::GetInt(key));
}

// All that both games must agree on, as one text. The lines are sorted at the end, because the two
// games may hold their objects in a different order.
std::string story() {
  std::vector<std::string> lines{census(), party()};
  for (const auto& drop : engine::findAll<ItemDrop>())
    lines.push_back((drop->item ? recordOf(drop->item)
                                : drop->object().templateName() + fmt::format(" {}", drop->Value)) +
                    (drop->isPlayerDrop ? ", thrown away" : ""));
  // A monster may have another kind of controller, or none; then it counts as being after nobody,
  // just like one without a target.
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

// --- What they own together ---

// Each piece of a stack by itself, since stacks are parted and joined.
void add(std::vector<std::string>& things, const Ref<SO_Item>& item) {
  if (!item) return;
  const auto stack = as<SO_ItemUsable>(item);
  // The count is set to 1 while the record is written, so a stack of two meats gives two equal
  // lines, the same as two stacks of one. This changes the real item, so the count must be put
  // back afterwards.
  const int pieces = stack ? std::exchange(stack->count, 1) : 1;
  things.insert(things.end(), std::size_t(pieces), recordOf(item));
  if (stack) stack->count = pieces;
}

std::string goods() {
  std::vector<std::string> things;
  for (const auto& item : CraftingForgeUI::inventoryWithSlots(mine())) add(things, item);
  for (const auto& item : mine().equiped) add(things, item);
  // Both games see the same floor, so only the host lists it. If the guest did too, each thing
  // lying there would count twice.
  if (engine::net::isHost())
    for (const auto& drop : engine::findAll<ItemDrop>()) add(things, drop->item);
  return sortedLines(std::move(things));
}

// A coin or gem on the floor is for everybody.
struct Riches {
  // Starts with what the player has and adds what lies there, so picking up does not change the
  // sum: 35 gold and a heap of 10 make 45, before and after. A gem on the floor counts as one,
  // whatever its Value.
  int gold = run().curMoney + run().moneyMod, gems = Prefs::GetInt(keys::gems);
  Riches() {
    for (const auto& drop : engine::findAll<ItemDrop>()) {
      if (drop->effect == DropEffect::ADD_GOLD) gold += drop->Value;
      if (drop->effect == DropEffect::ADD_CRYSTALL) ++gems;
    }
  }
  bool operator==(const Riches&) const = default;
};

// Remembers what the two own together and compares it with what they own later. Both must call
// compare at the same steps and with the same words, since each call exchanges texts and ends in a
// meeting. The first call that finds things only records them; later ones measure against the call
// before.
class Company {
 public:
  explicit Company(Partner& partner) : partner_(partner) {}

  // `spent` has gone since the last time, by its names.
  void compare(const std::string& when, const std::vector<std::string>& spent = {}) {
    agree(partner_, when, story);
    std::multiset<std::string> now;
    // Each game gets the lists of both players and so reaches the same verdict. Equal pieces must
    // be counted one by one, hence a multiset.
    for (const auto& [player, owned] : partner_.exchange("their things: " + when, goods())) {
      std::istringstream lines(owned);
      for (std::string line; std::getline(lines, line);) now.insert(line);
    }
    for (const std::string& name : spent) {
      // The name must stand between a slash and a quotation mark in the record, so that a longer
      // name with the same ending does not match. Each name takes away one piece: two spent meats
      // must be named twice.
      const auto gone = std::ranges::find_if(
          things_, [&](const std::string& thing) { return thing.find("/" + name + "\"") != std::string::npos;
          });
      expect(gone != things_.end(), when + ": nobody had " + name);
      things_.erase(gone);
    }
    const Riches riches;
    if (!things_.empty()) {
      std::string changes;
      // The same difference is taken in both directions; it needs sorted ranges, which a multiset
      // gives. If there were a, a, b and now there are a, b, b, one a is lost and one b is
      // doubled.
      for (const auto& [from, to, what] : {std::tuple(&things_, &now, "lost: "),
                                           std::tuple(&now, &things_, "doubled: ")}) {
        std::vector<std::string> rest;
        std::ranges::set_difference(*from, *to, std::back_inserter(rest));
        for (const std::string& thing : rest) changes += what + thing + "\n";
      }
      expect(changes.empty(), when + ":\n" + changes);
      expect(riches == riches_, fmt::format("{}: {} gold and {} gems, not {} and {}", when,
                                            riches.gold, riches.gems, riches_.gold, riches_.gems));
    }
    // From here on, the present state is what the next call measures against, so a permitted loss
    // has to be named only once.
    things_ = now;
    riches_ = riches;
    partner_.meet("all is in order: " + when);
  }

 private:
  Partner& partner_;
  std::multiset<std::string> things_;
  // Filled as soon as a Company is made, and Riches asks the running GameManager. So a Company can
  // only be made once the run has begun.
  Riches riches_;
};

// --- The steps ---

void canTake(bool value) { mine().get<engine::Collider>()->setEnabled(value); }

// Gives the first one found, or an empty reference if there is none, which is what the wait for
// the troll relies on.
Ref<AIController> named(const std::string& name) {
  for (const auto& one : engine::findAll<AIController>())
    if (one->object().templateName() == name) return one;
  return {};
}

// Changes a copy, so the count never reaches the shared template. Items that do not stack ignore
// the count. The new ID tells this piece from others of its name.
void carry(const char* name, int count = 1) {
  const auto item = Character::ItemCopy(find<SO_Item>(name));
  if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
  item->CreateUniqueID();
  mine().inventory.push_back(item);
}

void throwAway(const std::string& name) {
  run().Inventory->SetCharacter(&mine());
  const auto item = *std::ranges::find(mine().inventory, name, &SO_Item::Name);
  run().Inventory->Drop(item, 1);
}

std::size_t finds() { return engine::findAll<ItemDrop>().size(); }

// The position in this list is also the quality the troll's loot gets: the mace has 0, the
// runeSword 4.
constexpr const char* loot[] = {"mace", "visoredHelm", "warAxe", "winSword", "runeSword"};

// One of each quality, and riches for both.
void slayTheRich(Partner& partner, bool isDoer) {
  // Only the host makes the troll and fills its loot; the guest waits below until it has reached
  // his game.
  if (partner.number == 0) {
    const auto troll = CustomNetwork::Instantiate("Troll", mine().object().position());
    troll->get<AIController>()->_enableAI = false;
    partner.run(0.2);
    const auto rich = troll->get<Mob>();
    rich->useGuaranteedDeathLootOverride = true;
    for (int quality = 0; quality < int(std::size(loot)); ++quality)
      rich->guaranteedDeathLootEntries.push_back(
          {.itemName = loot[quality], .equipQuality = quality});
    // Comes after the last entry, so that the loot is made from the whole list.
    rich->RegenerateRuntimeDeathLoot();
  }
  partner.until("a troll comes", [] { return !!named("Troll"); });
  partner.run(0.5);
  // Without this meeting, the doer could strike before the other game knows the troll. The doer
  // may be the guest, who hits a monster that the host made.
  partner.meet("both see the troll");
  if (isDoer) named("Troll")->_creature->SetDamage(DamageStruct(10000), {.source = mine().ctrl});
  // Other drops may lie there as well, so the number of the five pieces is only the least to wait
  // for.
  partner.until("its loot lies there", [] { return finds() >= std::size(loot); });
  partner.run(1);
}

void setOut(Partner& partner, bool isDoer) {
  // The settings are written before the two meet, so that the room and the run already start with
  // them.
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) Prefs::SetInt(key, 1);
  Prefs::SetString(keys::radiantToday, hunt);
  Prefs::SetInt(hunt, 50);
  meetInRoom(partner, 2,
             {.hero = isDoer ? CharacterClasses::WARRIOR : CharacterClasses::BERSERKER});
  goDownTogether(partner, "floor_catacombs", 2);
  partner.pause = 4;
  partner.run(1);
  mine().Immortal = true;
  mine().inv_mod = 1000;
  canTake(false);
  // Whom they would meet is chance.
  if (partner.number == 0)
    for (const auto& monster : engine::findAll<AIController>()) monster->_enableAI = false;
  // Whatever the hero started with goes, so that the doer's few things are all there is to follow.
  // The two meats share a stack, which goods() lists as two pieces.
  mine().inventory.clear();
  if (isDoer) carry("diamondRing");
  if (isDoer) carry("meat", 2);
  if (isDoer) carry("lifeCross");
}

// Both players run this same function and differ only by isDoer. The order matters: setOut begins
// the run that Company reads from, and the loot must lie there before it is compared.
void journey(Partner& partner, int doer) {
  const bool isDoer = partner.number == doer;
  setOut(partner, isDoer);
  Company company(partner);
  slayTheRich(partner, isDoer);
  company.compare("loot of every quality lies there");
}

}  // namespace

// The parameter is the number of the player who acts: 0 is the host, 1 the guest. So each deed is
// tried from both sides.
class Journey : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(OfTheHostAndOfTheGuest, Journey, testing::Values(0, 1));

TEST_P(Journey, losesAndDoublesNothing) {
  const auto part = [doer = GetParam()](Partner& partner) { journey(partner, doer); };
  EXPECT_EQ(playInStep(options, {part, part}), "");
}
