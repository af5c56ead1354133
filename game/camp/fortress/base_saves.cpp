// BaseManager: all progress into the save file, and back.
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/storage/files.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"
#include "game/ui/settings/settings_manager.h"

using Prefs = FileBasedPrefs;

namespace {

// True once in each hour of each day.
bool takeThisHour() {
  constexpr const char *hourKey = "lastAutoSaveHour", *dayKey = "lastAutoSaveDay";
  const engine::Date now = engine::Date::local();
  const int day = now.year() * 1000 + now.dayOfYear();
  if (Prefs::GetInt(hourKey, -1) == now.hour() && Prefs::GetInt(dayKey, -1) == day) return false;
  Prefs::SetInt(hourKey, now.hour());
  Prefs::SetInt(dayKey, day);
  return true;
}

// Without telling the player that there is none. Throws when it is broken.
std::optional<SavingDataClass> saveInFile() {
  return engine::files::exists(SavingData::path) ? SavingData::GetDATA() : std::nullopt;
}

}  // namespace

void BaseManager::Autosave_Local() {
  if (Prefs::GetInt(keys::set_autosaveLocal, 1) != 1 || Prefs::GetInt("BETAVERSION") != 0) return;
  Prefs::ManualySave();
  if (!takeThisHour()) return;
  try {
    const auto save = SavingData::fresh();
    const auto earlier = saveInFile();
    if (!earlier || save->storedGuildLevel() >= earlier->guildLvl()) save->CreateSave();
  } catch (const std::exception& e) {
    Prefs::SetInt(keys::set_autosaveLocal, 0);
    engine::log::warning(std::string("The hourly save is switched off: ") + e.what());
  }
}

bool BaseManager::canLoadFile() {
  try {
    return saveInFile().has_value();
  } catch (const std::exception&) {
    return false;
  }
}

void BaseManager::LocalLoad() {
  if (!canLoadFile()) return;
  const auto save = SavingData::fresh();
  save->LoadSavingDataClas();
  constexpr bool loading = true, cloud = false;
  SettingsManager::Instance->ShowLoadingScreen(save, loading, cloud, LoadComplete);
}

void BaseManager::LoadComplete() {
  SavingData::fresh()->LoadData();
  Fading::LoadScene("mainMenu", true, false, true);
}
