// SavingData: restoring a snapshot to the store.
#include <cmath>

#include "engine/assets/resources.h"
#include "engine/storage/split.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "game/flow/notes.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/migrations.h"
#include "game/foundation/keys/mine.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/variable.h"
#include "game/heroes/statistics.h"
#include "game/persistence/snapshot_keys.h"
#include "game/persistence/stored_value_repair.h"

using Prefs = FileBasedPrefs;
using engine::texts::split;
using snapshot::numbered;
using snapshot::Record;

namespace {

std::optional<int> numberIn(const std::string& piece) {
  return engine::texts::wholeNumber(engine::texts::trimmed(piece));
}

// Ignores pieces that are not numbers.
std::vector<int> numbersIn(std::span<const std::string> pieces) {
  std::vector<int> numbers;
  for (const std::string& piece : pieces)
    if (const auto number = numberIn(piece)) numbers.push_back(*number);
  return numbers;
}

// Keys that were not stored have 0 in the snapshot, but their default may differ: a boss that was
// never beaten has level 1.
void restoreCounter(const std::string& key, int value) {
  if (value != 0 || Prefs::HasKey(key) || snapshot::defaultOf(key) != 0) Prefs::SetInt(key, value);
}

int heroesIn(const auto& list) { return std::min(int(list.size()), snapshot::classes); }

void restorePets(const Record& record) {
  for (int hero = 0; hero < heroesIn(record.curPet); ++hero) {
    for (int kind = 0; kind < snapshot::pets && hero < heroesIn(record.allPets); ++kind) {
      const std::vector<PetData>& pets = record.allPets[hero].pets;
      const PetData pet = kind < std::ssize(pets) ? pets[kind] : PetData();
      for (const auto& [field, end] : snapshot::petNumbers)
        Prefs::SetInt(snapshot::petNumberKey(hero, kind, end), pet.*field);
      for (const auto& [field, prefix] : snapshot::petTexts)
        Prefs::SetString(snapshot::petTextKey(hero, kind, prefix), pet.*field);
    }
    Prefs::SetString(numbered(snapshot::chosenPet, hero), record.curPet[hero]);
  }
}

void restoreHeroes(const Record& record) {
  for (std::size_t hero = 0; hero < record.freeSkillPoints.size(); ++hero)
    Prefs::SetInt(numbered(keys::curPoints, hero), record.freeSkillPoints[hero]);
  restorePets(record);
  for (int hero = 0; hero < snapshot::classes; ++hero)
    for (int slot = 0; slot < 3; ++slot)
      Prefs::SetInt(snapshot::chosenSkillKey(hero, slot),
                    record.*snapshot::chosenSkills[hero][slot]);
  if (record.attributes_End.size() != snapshot::classes) return;
  for (const auto& [field, end] : snapshot::attributes)
    for (int hero = 0; hero < heroesIn(record.*field); ++hero)
      Prefs::SetInt(snapshot::attributeKey(hero, end), (record.*field)[hero]);
}

// Sets the time for the gold mine, which has been working since the snapshot.
void restoreMine(const Record& record) {
  Prefs::SetInt(keys::hour, record.date_hour);
  Prefs::SetInt(keys::day, record.date_day);
  Prefs::SetInt(keys::month, record.date_month);
  Prefs::SetInt(keys::year, record.date_year);
}

void restoreChests(const Record& record) {
  for (const snapshot::Chest& chest : snapshot::chests) {
    const Record::Texts& content = record.*chest.content;
    const int size = record.*chest.size, filled = std::min(size, int(content.size()));
    if (size >= snapshot::firstChestSlots) Prefs::SetInt(chest.sizeKey, size);
    for (int slot = 0; slot < snapshot::chestSlots && !content.empty(); ++slot)
      Prefs::SetString(numbered(chest.slotKey, slot), slot < filled ? content[slot] : "");
  }
}

void restoreStatistics(const Record& record) {
  using Statistics = CharacterStatisticDatabase;
  const auto database = engine::resources::find<Statistics>(snapshot::statistics);
  const auto restore = [&](const Record::Texts& texts, auto put) {
    for (int hero = 0; hero < heroesIn(texts); ++hero) {
      const std::vector<std::string> parts = split(texts[hero], '|');
      auto part = parts.begin();
      for (const auto [type, entry] : database->Data()) {
        if (part == parts.end()) break;
        const std::vector<int> values = numbersIn(split(*part++, ':'));
        if (!values.empty()) put(type, CharacterClasses(hero), values[0]);
        for (std::size_t i = 1; i < values.size() && i <= entry.childsData.size(); ++i)
          put(entry.childsData[i - 1], CharacterClasses(hero), values[i]);
      }
    }
  };
  restore(record.character_statistics,
          [](auto... what) { Statistics::UpdateValue_Main(what..., false); });
  restore(record.character_statistics_current,
          [](auto... what) { Statistics::UpdateValue_CurrentRaid(what..., false); });
}

void restoreRaids(const Record& record) {
  for (int hero = 0; hero < heroesIn(record.characters_place); ++hero)
    Prefs::SetInt(numbered(keys::CurLocation_, hero), record.characters_place[hero]);
  for (int hero = 0; hero < snapshot::classes; ++hero)  // missing in older snapshots
    Prefs::SetInt(numbered(keys::sharedRaid_, hero),
                  hero < heroesIn(record.characters_shared) ? record.characters_shared[hero] : 0);
  for (std::size_t hero = 0; hero < record.towerBossLvls.size(); ++hero)
    restoreCounter(numbered(keys::towerBossLvlCounter, hero), record.towerBossLvls[hero]);
  for (const auto& [field, key] : snapshot::raidTexts)
    for (int hero = 0; hero < heroesIn(record.*field); ++hero)
      Prefs::SetString(numbered(key, hero), (record.*field)[hero]);
  for (const snapshot::PlaceList& list : snapshot::placeLists)
    for (int hero = 0; hero < heroesIn(record.*list.texts); ++hero) {
      const std::vector<std::string> pieces = split((record.*list.texts)[hero], ':');
      for (int place = 0; place < std::min(snapshot::places(), int(pieces.size())); ++place)
        if (const auto number = numberIn(pieces[place]))
          Prefs::SetInt(list.key(hero, place), *number);
    }
}

void restoreQuestDays(const std::string& text) {
  const std::vector<std::string> pieces = split(text, ':');
  const std::vector<int> days = numbersIn(pieces);
  if (pieces.size() != std::size(snapshot::questDays) || days.size() != pieces.size()) return;
  for (std::size_t i = 0; i < days.size(); ++i) Prefs::SetInt(snapshot::questDays[i], days[i]);
}

void restoreQuests(const std::string& text) {
  if (text.empty()) return;
  constexpr const char* listKey = "questInList";
  std::string ids;
  int count = 0;
  for (const std::string& quest : split(text, '*')) {
    if (quest.empty()) Prefs::SetString(numbered(listKey, count), "");
    const std::vector<std::string> pieces = split(quest, ':');
    if (pieces.size() != 4) continue;
    const std::string& id = pieces[0];
    const std::vector<int> values = numbersIn(std::span(pieces).subspan(1));
    if (id.empty() || values.size() != 3) continue;
    ids += id + "*";
    for (std::size_t i = 0; i < values.size(); ++i)
      Prefs::SetInt(id + snapshot::questEnds[i], values[i]);
    Prefs::SetString(numbered(listKey, count++), id);
  }
  Prefs::SetString(snapshot::todaysQuests, ids);
}

void restoreVariables(const std::vector<engine::Ref<SerializedVariable>>& variables,
                      const Record::Texts& values) {
  for (std::size_t i = 0; i < std::min(variables.size(), values.size()); ++i)
    variables[i]->SetValue(values[i]);
}

}  // namespace

void SavingData::GetValuesArray(const Names& names, const std::vector<int>& values,
                                std::size_t block, const std::string& prefix) {
  std::size_t count = names.size();
  if (values.size() < count)
    count =
        block ? std::size_t(std::nearbyint(double(values.size()) / double(block))) : values.size();
  for (std::size_t i = 0; i < count && block * count + i < values.size(); ++i)
    if (!names[i].empty()) restoreCounter(prefix + names[i], values[block * count + i]);
}

void SavingData::restoreLevels(const Record& record) const {
  for (const auto& [names, values, prefix] : snapshot::levels)
    GetValuesArray(this->*names, record.*values, 0, prefix);
}

void SavingData::restoreCollections(const Record& record) const {
  for (const auto& [names, values, prefix] : snapshot::collections)
    GetValuesArray(this->*names, record.*values, 0, prefix);
  GetValuesArray(towerModifiers, record.towerModifiers, 0, keys::towerMods_temp_);
  if (record.mobs.empty()) return;
  for (const auto& [names, values, prefix] : snapshot::bestiary)
    GetValuesArray(this->*names, record.*values, 0, prefix);
  // The length of a block is the number of creatures in the version that created the snapshot.
  Names creatures = mobs;
  if (record.mobsUppers.size() == snapshot::affixEntries(record.mobs.size()))
    creatures.resize(record.mobs.size());
  for (int block = 0; block < snapshot::affixes; ++block)
    GetValuesArray(creatures, record.mobsUppers, std::size_t(block), snapshot::affixPrefix(block));
}

void SavingData::LoadConfirm(const Record& record) {
  restoreLevels(record);
  const int gift = Prefs::GetInt(snapshot::communityGift);
  for (const auto& [field, key] : snapshot::numbers) Prefs::SetInt(key, record.*field);
  if (record.join == 0) Prefs::SetInt(snapshot::communityGift, gift);  // missing in older snapshots
  restoreHeroes(record);
  restoreMine(record);
  restoreChests(record);
  restoreCollections(record);
  for (const auto& [key, field] : snapshot::discoveries)
    Prefs::SetString(this->*key, record.*field);
  Prefs::SetInt(snapshot::oblivionPrice, std::clamp(record.oblivionPriceMob, 0, 15));
  restoreStatistics(record);
  restoreRaids(record);
  restoreQuestDays(record.questDate);
  restoreQuests(record.questsDaily);
  restoreVariables(serializedVariables, record.serializedVariables);
  restoreVariables(dialogueVariables, record.dialogueVariables);
  repairStoredValues();
  // The skills are already the current ones. Otherwise, a new installation would reset them.
  Prefs::SetInt(keys::resetSkillPoints_137, 1);
  for (const char* key : {keys::accountSave, keys::fileSave, keys::platformSave})
    Prefs::DeleteKey(key);  // the snapshot can be from anyone
  // Otherwise, it would store its old notes at the end of the scene.
  if (NotesManager::Instance) NotesManager::Instance->LoadNotes();
}
