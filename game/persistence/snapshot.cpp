#include "game/persistence/snapshot.h"

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/storage/split.h"
#include "engine/storage/trimmed.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/foundation/variable.h"
#include "game/heroes/statistics.h"
#include "game/persistence/known_save.h"
#include "game/persistence/snapshot_keys.h"

ASSET(SavingData, buildings, heroes, locations, itemsEquipment, itemsUsed, itemsArtifacts, score,
      achievements, mobs, towerModifiers, petSkills, serializedVariables, dialogueVariables,
      forgeProgress_stoneEffects, forgeProgress_knownRecipes, forgeProgress_knownRecipesDuplicates,
      forgeProgress_knownRecipesWithSteel, notesProgress_founded, listsFolder, isSaving, loadMe)

using Prefs = FileBasedPrefs;
using snapshot::numbered;
using snapshot::Record;

// --- The lists ---

std::span<const SavingData::List> SavingData::lists() {
  static constexpr List all[] = {
      {"buildings", &SavingData::buildings}, {"heroes", &SavingData::heroes},
      {"locations", &SavingData::locations}, {"itemsEquipment", &SavingData::itemsEquipment},
      {"itemsUsed", &SavingData::itemsUsed}, {"itemsArtifacts", &SavingData::itemsArtifacts},
      {"score", &SavingData::score},         {"achievements", &SavingData::achievements},
      {"mobs", &SavingData::mobs},           {"towerModifiers", &SavingData::towerModifiers},
      {"petSkills", &SavingData::petSkills}};
  return all;
}

engine::Ref<SavingData> SavingData::fresh() {
  return engine::clone(engine::resources::find<SavingData>(resource));
}

void SavingData::loaded() {
  for (const auto& [list, names] : lists()) {
    const auto file = engine::resources::find<engine::TextAsset>(listsFolder + "/" + list);
    if (!file) continue;
    (this->*names).clear();
    for (const std::string& line : engine::texts::split(file->text, '\n'))
      if (const auto name = engine::texts::trimmed(line); !name.empty() && name[0] != '#')
        (this->*names).emplace_back(name);
  }
}

// --- Building a snapshot ---

namespace {

// Returns the results of `read` for 0 to `count` - 1.
auto collect(int count, auto read) {
  std::vector<decltype(read(0))> values;
  for (int i = 0; i < count; ++i) values.push_back(read(i));
  return values;
}

auto valuesOfHeroes(auto read) { return collect(snapshot::classes, read); }

Record::Numbers numbersOfHeroes(const char* key) {
  return valuesOfHeroes([&](int hero) { return Prefs::GetInt(numbered(key, hero)); });
}

Record::Texts textsOfHeroes(const char* key) {
  return valuesOfHeroes([&](int hero) { return Prefs::GetString(numbered(key, hero), ""); });
}

std::string storedNumber(const std::string& key, int otherwise = 0) {
  return std::to_string(Prefs::GetInt(key, otherwise));
}

void addVersionAndDate(Record& record) {
  const engine::Date now = engine::Date::local();
  record.gameVersion = BaseChangelog::GetCurrentVersion();
  record.date_year = now.year();
  record.date_month = now.month();
  record.date_day = now.day();
  record.date_hour = now.hour();
  record.date_minute = now.minute();
}

AllPets petsOf(int hero) {
  return {collect(snapshot::pets, [&](int kind) {
    PetData pet;
    for (const auto& [field, end] : snapshot::petNumbers)
      pet.*field = Prefs::GetInt(snapshot::petNumberKey(hero, kind, end));
    for (const auto& [field, prefix] : snapshot::petTexts)
      pet.*field = Prefs::GetString(snapshot::petTextKey(hero, kind, prefix), "");
    return pet;
  })};
}

void readHeroes(Record& record) {
  record.freeSkillPoints = numbersOfHeroes(keys::curPoints);
  for (int hero = 0; hero < snapshot::classes; ++hero)
    for (int slot = 0; slot < 3; ++slot)
      record.*snapshot::chosenSkills[hero][slot] =
          Prefs::GetInt(snapshot::chosenSkillKey(hero, slot));
  record.allPets = valuesOfHeroes(petsOf);
  record.curPet = textsOfHeroes(snapshot::chosenPet);
  for (const auto& attribute : snapshot::attributes)
    record.*attribute.field = valuesOfHeroes(
        [&](int hero) { return Prefs::GetInt(snapshot::attributeKey(hero, attribute.key)); });
  record.towerBossLvls = numbersOfHeroes(keys::towerBossLvlCounter);
}

void readRaids(Record& record) {
  record.characters_place = numbersOfHeroes(keys::CurLocation_);
  record.characters_shared = numbersOfHeroes(keys::sharedRaid_);
  for (const auto& [field, key] : snapshot::raidTexts) record.*field = textsOfHeroes(key);
  for (const snapshot::PlaceList& list : snapshot::placeLists)
    record.*list.texts = valuesOfHeroes([&](int hero) {
      std::string text;
      for (int place = 0; place < snapshot::places(); ++place)
        text += storedNumber(list.key(hero, place), list.otherwise) + ":";
      return text;
    });
}

void readStatistics(Record& record) {
  using Statistics = CharacterStatisticDatabase;
  const auto database = engine::resources::find<Statistics>(snapshot::statistics);
  const auto texts = [&](auto valueOf) {
    return valuesOfHeroes([&](int hero) {
      std::string text;
      for (const auto [type, entry] : database->Data()) {
        text += std::to_string(valueOf(type, CharacterClasses(hero)));
        for (const auto part : entry.childsData)
          text += ":" + std::to_string(valueOf(part, CharacterClasses(hero)));
        text += "|";
      }
      return text;
    });
  };
  record.character_statistics = texts([](auto... of) { return Statistics::GetValue_Main(of...); });
  record.character_statistics_current =
      texts([](auto... of) { return Statistics::GetValue_CurrentRaid(of...); });
}

void readChests(Record& record) {
  for (const snapshot::Chest& chest : snapshot::chests) {
    record.*chest.size = Prefs::GetInt(chest.sizeKey, snapshot::firstChestSlots);
    record.*chest.content = collect(snapshot::chestSlots, [&](int slot) {
      return slot < record.*chest.size ? Prefs::GetString(numbered(chest.slotKey, slot), "") : "";
    });
  }
}

void readQuests(Record& record) {
  record.questsDaily = record.questDate = "";
  for (const std::string& id :
       engine::texts::split(Prefs::GetString(snapshot::todaysQuests, ""), '*')) {
    if (id.empty()) continue;
    record.questsDaily += id;
    for (const char* end : snapshot::questEnds) record.questsDaily += ":" + storedNumber(id + end);
    record.questsDaily += "*";
  }
  for (const char* key : snapshot::questDays)
    record.questDate += (record.questDate.empty() ? "" : ":") + storedNumber(key);
}

void readVariables(const std::vector<engine::Ref<SerializedVariable>>& variables,
                   Record::Texts& values) {
  if (variables.empty()) return;
  values.clear();
  for (const auto& variable : variables) values.push_back(variable->GetValue());
}

}  // namespace

void SavingData::SetValuesArray(const Names& names, std::vector<int>& values, std::size_t block,
                                const std::string& prefix) {
  for (std::size_t i = 0; i < names.size(); ++i)
    values.at(block * names.size() + i) =
        Prefs::GetInt(prefix + names[i], snapshot::defaultOf(names[i]));
}

void SavingData::readLists(Record& record) const {
  const auto read = [&](const snapshot::NamedList& list) {
    (record.*list.values).assign((this->*list.names).size(), 0);
    SetValuesArray(this->*list.names, record.*list.values, 0, list.prefix);
  };
  std::ranges::for_each(snapshot::levels, read);
  std::ranges::for_each(snapshot::collections, read);
  std::ranges::for_each(snapshot::bestiary, read);
  record.mobsUppers.assign(snapshot::affixEntries(mobs.size()), 0);
  for (int block = 0; block < snapshot::affixes; ++block)
    SetValuesArray(mobs, record.mobsUppers, std::size_t(block), snapshot::affixPrefix(block));
}

int SavingData::storedGuildLevel() const {
  Record record;
  record.buildingsLvls.resize(buildings.size());
  SetValuesArray(buildings, record.buildingsLvls, 0, "");
  return record.guildLvl();
}

std::string SavingData::GameDataToString() {
  Record& record = data_ ? *data_ : data_.emplace();
  addVersionAndDate(record);
  readLists(record);
  for (const auto& [field, key] : snapshot::numbers) record.*field = Prefs::GetInt(key);
  record.oblivionPriceMob = Prefs::GetInt(snapshot::oblivionPrice);
  for (const auto& [key, field] : snapshot::discoveries)
    record.*field = Prefs::GetString(this->*key, "");
  readHeroes(record);
  readRaids(record);
  readStatistics(record);
  readChests(record);
  readQuests(record);
  readVariables(serializedVariables, record.serializedVariables);
  readVariables(dialogueVariables, record.dialogueVariables);
  return engine::json::save(record);
}

// --- The file ---

bool SavingData::CreateSave() {
  const std::string file = engine::files::dataFolder() + "/" + path;
  engine::log::info(file);
  try {
    const std::string save = GameDataToString();
    if (!engine::files::write(path, save)) throw std::runtime_error(file + " cannot be written");
    saves::file.continueFrom(save);
    return true;
  } catch (const std::exception& e) {
    engine::log::warning(std::string("<color=red>Create save error:</color> ") + e.what());
    return false;
  }
}

std::string SavingData::textOfFile() { return engine::files::read(path).value_or(""); }

void SavingData::LoadData() {
  LoadSavingDataClas();
  if (!data_) throw std::runtime_error(std::string("There is no save in ") + path);
  LoadConfirm(*data_);
  saves::file.continueFrom(textOfFile());
}

void SavingData::StringToGameData(const std::string& text) {
  data_ = Record::LoadFromCloud(text);
  if (data_ && loadMe) LoadConfirm(*data_);
  engine::log::info(std::string("StringToGameData (loadMe: ") + (loadMe ? "True" : "False") + ")");
}
