// DungeonSaving: texts of a saved run in the store, the reserve, and files of older versions.
#include <algorithm>
#include <array>
#include <ranges>

#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/storage/split.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/persistence/waiting_floor.h"

namespace {

using Prefs = FileBasedPrefs;

// Keys for one kind of save.
struct Family {
  std::array<const char*, 4> needed;  // floor record first; same order as the old files
  const char* traders;
  const char* connections;  // null: not used
  const char* fileStem;

  const char* record() const { return needed[0]; }
  const char* objects() const { return needed[1]; }
  std::array<std::string, 4> oldFiles() const {
    std::array<std::string, 4> paths;
    for (std::size_t i = 0; i < paths.size(); ++i)
      paths[i] = fileStem + std::to_string(i) + ".json";
    return paths;
  }
};

constexpr Family floorSave{
    {keys::dungData_data, keys::dungData_objData, keys::dungData_mobsData, keys::dungData_invData},
    keys::dungData_tradersData,
    keys::dungData_connections,
    "data/_data"};
constexpr Family campSave{{keys::staticData_data, keys::staticData_objData,
                           keys::staticData_mobsData, keys::staticData_invData},
                          keys::staticData_tradersData,
                          nullptr,
                          "data/_dataStatic"};

std::string reserveOf(const char* key) { return std::string(keys::reserve_) + key; }

void forEachKey(const Family& family, void (*function)(const char*)) {
  std::ranges::for_each(family.needed, function);
  function(family.traders);
  if (family.connections) function(family.connections);
}

bool isComplete(const Family& family, const std::string& prefix = "") {
  return std::ranges::none_of(
      family.needed, [&](const char* key) { return Prefs::GetString(prefix + key, "").empty(); });
}

// --- What came into the run since its last save: from fallen heroes, and from home ---

constexpr int heroClasses = 6;

std::string fallenHeroKey(int heroClass) {
  return keys::DeadCharacterData_ + std::to_string(heroClass);
}

std::string foundHeroKey(int heroClass) { return "found_" + fallenHeroKey(heroClass); }

void renameKey(const std::string& key, const std::string& newKey) {
  if (!Prefs::HasKey(key)) return;
  Prefs::SetString(newKey, Prefs::GetString(key, ""));
  Prefs::DeleteKey(key);
}

constexpr const char* takenAlong = "takenAlong";  // "hood:150;bread:2;"

void forgetUnsaved() {
  Prefs::DeleteKey(takenAlong);
  for (int heroClass = 0; heroClass < heroClasses; ++heroClass)
    Prefs::DeleteKey(foundHeroKey(heroClass));
}

// --- Saves ---

// Replaces a save by its reserve if that is complete, so as not to mix texts of different saves.
void restoreReserve(const Family& family) {
  Dung record;
  if (!isComplete(family, keys::reserve_) ||
      !engine::json::load(record, Prefs::GetString(reserveOf(family.record()), "")))
    return;
  forEachKey(family,
             [](const char* key) { Prefs::SetString(key, Prefs::GetString(reserveOf(key), "")); });
  record.fullSaving = true;
  Prefs::SetString(family.record(), engine::json::save(record));
  DungeonSaving::undoUnsaved();
}

bool findSave(const Family& family, bool checkReserve) {
  if (checkReserve) restoreReserve(family);
  return isComplete(family);
}

bool hasOldFiles(const Family& family) {
  return std::ranges::all_of(family.oldFiles(), engine::files::exists);
}

void removeOldFiles(const Family& family) {
  if (hasOldFiles(family)) std::ranges::for_each(family.oldFiles(), engine::files::remove);
}

void removeSave(const Family& family) {
  removeOldFiles(family);
  for (const char* list : family.needed | std::views::drop(1)) Prefs::SetString(list, "");
  Prefs::SetString(family.record(), "");
}

// Deletes the files only if all four were read and the store has been written to disk.
void takeOverOldFiles(const Family& family) {
  std::vector<std::string> texts;
  for (const std::string& path : family.oldFiles())
    if (auto text = engine::files::read(path)) texts.push_back(std::move(*text));
  if (texts.size() != family.needed.size()) return;
  for (std::size_t i = 0; i < texts.size(); ++i) Prefs::SetString(family.needed[i], texts[i]);
  engine::store::flushNow();
  if (!engine::store::cannotSave()) removeOldFiles(family);
}

std::vector<std::string> keysOfSizeReport() {
  std::vector<std::string> all;
  for (const Family& family : {floorSave, campSave})
    all.insert(all.end(), family.needed.begin(), family.needed.end());
  for (const Family& family : {floorSave, campSave}) {
    for (const char* key : family.needed) all.push_back(reserveOf(key));
    all.push_back(reserveOf(family.traders));
  }
  all.push_back(keys::prevLocation);
  for (int heroClass = 0; heroClass < heroClasses; ++heroClass)
    all.push_back(fallenHeroKey(heroClass));
  return all;
}

}  // namespace

bool DungeonSaving::HasSavePrefs(bool checkReserve) { return findSave(floorSave, checkReserve); }

bool DungeonSaving::HasStaticPrefs(bool checkReserve) { return findSave(campSave, checkReserve); }

bool DungeonSaving::HaveSave() { return hasOldFiles(floorSave); }

bool DungeonSaving::HaveStaticSave() { return hasOldFiles(campSave); }

std::shared_ptr<Dung> DungeonSaving::GetDungFromFile() {
  auto record = std::make_shared<Dung>();
  const auto text = engine::files::read(campSave.oldFiles()[0]);
  return text && engine::json::load(*record, *text) ? record : nullptr;
}

void DungeonSaving::RemoveSaves() {
  engine::log::info(" === REMOVE SAVES!");
  removeSave(floorSave);
}

void DungeonSaving::RemoveStaticSaves() { removeSave(campSave); }

// --- What the next start offers ---

namespace {

void offerReserve() {
  forgetUnsaved();
  WaitingFloor::keepReserveOfHere();
  Prefs::ManualySave();
}

}  // namespace

// AutoSave sets "loc" to the current scene, but when changing scenes, it must stay the next.
void DungeonSaving::saveReserve(GameManager& run) {
  hasExchanged_ = false;  // so that a floor that is being removed is not saved again
  if (run.IsConnected()) return run_end::keepSharedRaid(run);
  const std::string onTheWayTo = Prefs::GetString(keys::loc, "");
  if (!run.AutoSave(true)) return;
  if (!onTheWayTo.empty()) Prefs::SetString(keys::loc, onTheWayTo);
  offerReserve();
}

void DungeonSaving::keepAsReserve(Place place) {
  const Family &family = place == Place::Camp ? campSave : floorSave,
               &other = place == Place::Camp ? floorSave : campSave;
  forEachKey(family,
             [](const char* key) { Prefs::SetString(reserveOf(key), Prefs::GetString(key, "")); });
  Prefs::SetString(reserveOf(other.objects()), "");
  offerReserve();
}

void DungeonSaving::dropSavedRun() {
  forgetUnsaved();
  WaitingFloor::forgetAll();
  Prefs::ManualySave();
}

void DungeonSaving::noteFoundHero(int heroClass) {
  renameKey(fallenHeroKey(heroClass), foundHeroKey(heroClass));
}

void DungeonSaving::noteTakenAlong(const std::string& item, int stock) {
  Prefs::SetString(takenAlong,
                   Prefs::GetString(takenAlong, "") + item + ":" + std::to_string(stock) + ";");
}

bool DungeonSaving::isTakenAlong(const std::string& item) {
  return (";" + Prefs::GetString(takenAlong, "")).find(";" + item + ":") != std::string::npos;
}

void DungeonSaving::undoUnsaved() {
  for (int heroClass = 0; heroClass < heroClasses; ++heroClass)
    renameKey(foundHeroKey(heroClass), fallenHeroKey(heroClass));
  // If something was taken several times, the first count is restored.
  for (const std::string& entry :
       engine::texts::split(Prefs::GetString(takenAlong, ""), ';') | std::views::reverse) {
    const auto fields = engine::texts::split(entry, ':');
    const auto stock = fields.size() == 2 ? engine::texts::wholeNumber(fields[1]) : std::nullopt;
    if (stock) Prefs::SetInt(fields[0], *stock);
  }
  Prefs::DeleteKey(takenAlong);
}

// --- Older versions, and the report ---

void DungeonSaving::RewriteFromFileToPrefs() {
  takeOverOldFiles(floorSave);
  takeOverOldFiles(campSave);
}

std::int64_t DungeonSaving::GetSaveDataSizeBytes() {
  const auto inUnits = [](std::int64_t bytes, double unit) {
    return engine::texts::plainNumber(double(bytes) / unit, "F2");
  };
  std::int64_t total = 0;
  std::string report = "Размер сохранения в хранилище настроек:\n";
  for (const std::string& key : keysOfSizeReport()) {
    if (!Prefs::HasKey(key)) continue;
    const auto bytes = std::ssize(Prefs::GetString(key, ""));
    total += bytes;
    report += engine::texts::format("  {0}: {1} KB\n", {key, inUnits(bytes, 1024)});
  }
  engine::log::info(report + "---\n" +
                    engine::texts::format("Итого: {0} KB ({1} MB)",
                                          {inUnits(total, 1024), inUnits(total, 1024 * 1024)}));
  return total;
}
