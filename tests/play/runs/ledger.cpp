/*
 * Takes stock of what the player owns, as named lines with numbers that can be compared between
 * two moments. `Ledger::now` combines two sources: heroes in the current run are counted from the
 * live game, the others from the raids kept in the store. Chests, bodies and numbers such as gems
 * are read from the store in both cases. The helpers write to one map and add up items that share
 * a line, and `difference` and `missing` compare two such maps by name.
 */
#include "tests/play/runs/ledger.h"

#include <fmt/format.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/world_map.h"
#include "game/foundation/json_helper.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/persistence/records.h"
#include "game/persistence/snapshot_keys.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;
using Lines = Ledger::Lines;
using Prefs = FileBasedPrefs;

namespace {

std::string nameOf(int heroClass) { return engine::enumName(CharacterClasses(heroClass)); }

// --- Records in the store ---

// Returns the keys of everything paid with gold, gems or points, such as buildings and skills.
const std::vector<std::string>& numbersAtHome() {
  // Built on the first call and kept, because the lists in the SavingData resource are combined
  // with keys for each class and pet.
  static const std::vector<std::string> all = [] {
    std::vector<std::string> keys{keys::gems};
    const SavingData& lists = *engine::resources::find<SavingData>(SavingData::resource);
    for (const auto names :
         {&SavingData::buildings, &SavingData::heroes, &SavingData::itemsEquipment,
          &SavingData::itemsUsed, &SavingData::itemsArtifacts})
      keys.insert(keys.end(), (lists.*names).begin(), (lists.*names).end());
    for (int hero = 0; hero < snapshot::classes; ++hero) {
      keys.push_back(snapshot::numbered(keys::curPoints, hero));
      for (const auto& attribute : snapshot::attributes)
        keys.push_back(snapshot::attributeKey(hero, attribute.key));
      for (int pet = 0; pet < snapshot::pets; ++pet)
        keys.push_back(snapshot::petNumberKey(hero, pet, ""));
    }
    return keys;
  }();
  return all;
}

// An empty path marks an empty slot and leaves no line. A count below 1 still stands for one
// piece. The quality comes last, after a space, and `ofHeroes` relies on that to cut it off.
void addRecord(Lines& lines, const std::string& where, const DungItem& item) {
  if (!item.path.empty())
    lines[fmt::format("{} {} {}", where, item.path, item.quality)] += std::max(item.count, 1);
}

void addChests(Lines& lines) {
  for (const auto& chest : snapshot::chests) {
    // The slots below are read whatever this size is, so an item in a slot beyond it still
    // appears.
    if (const int places = Prefs::GetInt(chest.sizeKey)) lines[chest.sizeKey] = places;
    for (int place = 0; place < snapshot::chestSlots; ++place)
      if (const std::string text = Prefs::GetString(snapshot::numbered(chest.slotKey, place), "");
          !text.empty())
        ++lines[std::string(chest.slotKey) + " holds " + text];
  }
}

// Adds the raid that a hero left waiting, and nothing if none can be loaded. What he wears is part
// of the raid's record, but his bag is stored under a key of its own.
void addKeptRaid(Lines& lines, int hero) {
  Dung raid;
  const std::string own = std::to_string(hero);
  if (!engine::json::load(raid, Prefs::GetString(keys::NeedLoading_ReturnToTheFortress_ + own, "")))
    return;
  const std::string who = nameOf(hero) + "'s raid";
  lines[who + " waits on floor"] =
      Prefs::GetInt(placeKey(keys::CurDeepChar_, hero, Prefs::GetInt(keys::CurLocation_ + own)));
  for (const DungItem Dung::*worn :
       {&Dung::head, &Dung::body, &Dung::weapon, &Dung::shield, &Dung::shieldWeapon, &Dung::ring1,
        &Dung::ring2, &Dung::art1, &Dung::art2, &Dung::art3})
    addRecord(lines, who + " has", raid.*worn);
  JsonHelper::Wrapper<DungItem> bag;
  engine::json::load(bag, Prefs::GetString(keys::CurInventory_ + own, ""));
  for (const DungItem& item : bag.Items) addRecord(lines, who + " has", item);
}

void addBody(Lines& lines, int hero) {
  DeadCharacterData body;
  if (!engine::json::load(body,
                          Prefs::GetString(keys::DeadCharacterData_ + std::to_string(hero), "")))
    return;
  // Each entry is JSON text in its own right. One that does not load is passed over, and the rest
  // still count.
  for (const auto* things : {&body.equipment, &body.artifacts})
    for (const std::string& text : *things)
      if (DungItem item; engine::json::load(item, text))
        addRecord(lines, nameOf(hero) + "'s body has", item);
}

// --- The current run ---

void add(Lines& lines, const std::string& where, const Ref<SO_Item>& item) {
  // Empty slots come here too. Things that are not equipment have no quality and get 0, so that
  // their lines have the same form as those of gear.
  if (!item) return;
  const auto gear = engine::as<SO_ItemEquip>(item);
  lines[fmt::format("{} {} {}", where, item->savingObjectPath, gear ? int(gear->Quality) : 0)] +=
      carried::pieces(item);
}

void addHero(Lines& lines, const Character& hero) {
  const std::string who = nameOf(int(hero.charClass));
  for (const Ref<SO_Item>& item : CraftingForgeUI::inventoryWithSlots(hero))
    add(lines, who + " carries", item);
  // The numbers of the places fall from Ring1 to Art3, hence the loop counts down.
  for (int place = worn::Ring1; place >= worn::Art3; --place)
    add(lines, who + " wears", worn::at(hero, place));
}

// Companions wait in their place when the hero uses a gate.
void addHere(Lines& lines, GameManager& run) {
  for (const auto& hero : run.Player_Local())
    for (const Ref<Creature>& companion : hero->ctrl->GetRealPets())
      if (companion->alive) ++lines["here is " + companion->creatureID];
  for (const auto& drop : engine::findAll<ItemDrop>())
    if (drop->item && !drop->recipe) add(lines, "here lies", drop->item);
}

// Tells whether the live objects can be counted. The run must have begun, must not be saved for
// exit, finished or going home, and needs a living hero. A generated dungeon must also be
// complete, unless it has no generator.
bool isUnderWay(GameManager& run) {
  const auto generation = GenerationManager::Instance;
  return run.IsInitialized() && run.autoSaveEnabled && !run.exitSaveDone &&
         !run.finishGameConfirmed && !run.returnToTheFortressMode && !DeathScreenNew::isOpen() &&
         run.Player_Mine() && !run.Players_Alived().empty() &&
         (run.locationType != LocationTypes::generatedDungeon || !generation ||
          generation->WasGenerated());
}

}  // namespace

std::optional<Ledger> Ledger::now() {
  const std::string scene = engine::scenes::active()->name();
  const auto run = GameManager::Instance;
  // Without a run, only these three scenes count as home. In others, such as "launch", there is no
  // ledger.
  if (run ? !isUnderWay(*run) : scene != "Base" && scene != "characters" && scene != "world")
    return {};
  Ledger all{.place = run ? fmt::format("{} {}", scene, run->curDungLvl) : "home",
             .isKept = !run || WorldManager::ThisLocationCanBeSaved()};
  // During a run the purse is counted from the GameManager; the stored money counts only at home.
  all.owned["gold"] = run ? run->curMoney + run->moneyMod : Prefs::GetInt(keys::money);
  // Zeros leave no line. Ledgers are compared as maps, so a number that was never stored must look
  // the same as a stored 0.
  for (const std::string& key : numbersAtHome())
    if (const int number = Prefs::GetInt(key)) all.owned[key] = number;
  addChests(all.owned);
  std::set<int> here;
  if (run)
    for (const auto& hero : run->Player_Local()) {
      addHero(all.owned, *hero);
      here.insert(int(hero->charClass));
    }
  // A hero who is present has been counted live, and his kept raid would count his things twice.
  // Bodies are added for each class, present or not.
  for (int hero = 0; hero < snapshot::classes; ++hero) {
    if (!here.contains(hero)) addKeptRaid(all.owned, hero);
    addBody(all.owned, hero);
  }
  if (run) addHere(all.here, *run);
  return all;
}

// Does not ask `isUnderWay`, which is why it still answers while the hero is leaving.
Lines Ledger::around() {
  Lines lines;
  const auto run = GameManager::Instance;
  if (run && run->IsInitialized() && run->Player_Mine()) addHere(lines, *run);
  return lines;
}

// Merges places and qualities: "WARRIOR carries Items/Sword 2" and "WARRIOR wears Items/Sword 1"
// both add to "WARRIOR Items/Sword". `how` must occur before the path, so a match within the
// item's name does not count. Without a current ledger the result is empty.
Lines Ledger::ofHeroes(const std::string& how) {
  Lines things;
  const auto ledger = now();
  for (const auto& [line, count] : ledger ? ledger->owned : Lines())
    for (int hero = 0; hero < snapshot::classes; ++hero)
      if (const auto item = line.find(" Items/");
          line.starts_with(nameOf(hero)) && item != line.npos && line.find(how) < item)
        things[nameOf(hero) + line.substr(item, line.rfind(' ') - item)] += count;
  return things;
}

std::string difference(const Lines& before, const Lines& after) {
  std::string text;
  Lines all = before;
  // Inserting skips names that are already there, which makes this the union of both maps. Only
  // its names matter, as the numbers are looked up again below.
  all.insert(after.begin(), after.end());
  const auto in = [](const Lines& lines, const std::string& name) {
    const auto found = lines.find(name);
    return found == lines.end() ? 0 : found->second;
  };
  for (const auto& [name, count] : all)
    if (in(before, name) != in(after, name))
      text += fmt::format("    {}: {} -> {}\n", name, in(before, name), in(after, name));
  return text;
}

// Walks through `before` alone, so new lines are ignored. A change from 5 to 7 is silent, and one
// from 5 to 3 is reported.
std::string missing(const Lines& before, const Lines& after) {
  std::string text;
  for (const auto& [thing, count] : before) {
    const auto found = after.find(thing);
    const int left = found == after.end() ? 0 : found->second;
    if (left < count) text += fmt::format("\n    {}: {} -> {}", thing, count, left);
  }
  return text;
}
