// MainMenuManager: updating stored values of older versions.
#include <span>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/grants.h"
#include "game/persistence/known_save.h"
#include "game/persistence/platform_save.h"
#include "game/persistence/snapshot.h"
#include "game/ui/settings/settings_manager.h"

using Prefs = FileBasedPrefs;

namespace {

// The flag is a key in the stored values. Renaming it would make the migration run again for
// everyone who has already had it.
struct Migration {
  const char* flag;  // 1: has already run
  void (*run)();
};

void repairRatioSprintAndLanguage() {
  constexpr int german = 4;
  SettingsManager::ValidateAndFixAspectRatioSettings();
  Prefs::SetInt("inp_gamepadManualSprint", 1);
  // Without a known system language the optional is empty and never equals 4, so the stored
  // language is kept.
  if (SettingsManager::SystemLanguage() == german) Prefs::SetInt(keys::lang, german);
}

void copyTowerBossLevelToAllHeroes() {
  const int level = Prefs::GetInt(keys::towerBossLvlCounter);
  if (level == 0) return;
  // Each hero's key is the old key with the number 0 to 5 appended. An old level of 3 is written
  // to all six, and the shared counter is then cleared.
  for (int hero = 0; hero < 6; ++hero)
    Prefs::SetInt(keys::towerBossLvlCounter + std::to_string(hero), level);
  Prefs::SetInt(keys::towerBossLvlCounter, 0);
}

void markCampaignAsComplete() {
  if (Prefs::GetInt(keys::obsidianTowerEndless) > 0) Prefs::SetInt("campaingComplete", 1);
}

void raiseCampBuildings() {
  // Levels 1 to 4 move up by one, so 4 becomes 5, while 0 and levels from 5 on stay. A second run
  // would raise them again, so this depends on the flag.
  if (const int level = Prefs::GetInt(keys::bld_attributes); level >= 1 && level <= 4)
    Prefs::Increment(keys::bld_attributes);
  if (Prefs::GetInt("bld_arch") > 0 && Prefs::GetInt(keys::bld_campLevel) == 0)
    Prefs::SetInt(keys::bld_campLevel, 2);
  // Raises the chance to at least the trader's level. Trader 3 with chance 1 gives 3, but a chance
  // of 4 is kept.
  if (const int trader = Prefs::GetInt(keys::bld_trader);
      trader > 0 && Prefs::GetInt(keys::bld_campChance) < trader)
    Prefs::SetInt(keys::bld_campChance, trader);
}

void buildLandfillForFilters() {
  if (Prefs::GetInt(keys::set_destrFilters) == 1 && Prefs::GetInt(keys::bld_landfill) == 0)
    Prefs::SetInt(keys::bld_landfill, 1);
}

// Old versions stored gifts in one place for all accounts of the device.
void moveGiftsToTheirAccount() {
  const auto waiting = ItemsGrantStorage::Load("");
  // Gifts without an account cannot be assigned, so they stay in the shared place.
  if (!waiting || waiting->account.empty()) return;
  ItemsGrantStorage::Clear("");
  // Gifts that are already stored for this account are not overwritten.
  if (!ItemsGrantStorage::Load(waiting->account)) ItemsGrantStorage::Save(waiting);
}

// Old versions only stored when the fortress had written the file.
void recogniseOwnSaveFile() try {
  const auto save = SavingData::GetDATA();
  // A save that is ahead of the progress stored here is not taken for the player's own.
  if (!save ||
      save->isAheadOf(SavingData::fresh()->storedGuildLevel(), Prefs::GetInt(keys::maxRaids)))
    return;
  // Clamps the year first, so that a damaged value such as 0 still gives a date to compare.
  const auto written =
      engine::Date::of(std::clamp(save->date_year, 1, 9999), save->date_month, save->date_day);
  // The file counts as our own only if day and hour both match the last autosave. Without an
  // autosave the default -1 matches no day of the year.
  if (Prefs::GetInt(keys::lastAutoSaveDay, -1) == written.dayOfYear() &&
      Prefs::GetInt(keys::lastAutoSaveHour, -1) == save->date_hour)
    saves::file.continueFrom(SavingData::textOfFile());
} catch (const std::exception& e) {
  engine::log::warning(std::string("The save file cannot be read: ") + e.what());
}

// These run before the window is set up, the others after it.
constexpr Migration first[] = {{"1.38.2", repairRatioSprintAndLanguage},
                               {"1.38", copyTowerBossLevelToAllHeroes},
                               {"1.35.2", markCampaignAsComplete}};
constexpr Migration others[] = {
    {"resetSaveSystem1.34.1", DungeonSaving::RewriteFromFileToPrefs},
    {"update1.33", raiseCampBuildings},
    {"update1.34", [] { Prefs::SetInt(GameServicesCloudManager::switchKey, 1); }},
    {"update1.37", buildLandfillForFilters},
    {"autoResetSettings130", [] { Prefs::SetInt(keys::autoTarget, 1); }},
    {"giftsWaitForTheirAccount", moveGiftsToTheirAccount},
    {"ownSaveFileIsKnown", recogniseOwnSaveFile},
    // Old versions always stored the detected style as if the player had chosen it.
    {"gamepadStyleIsFollowed", [] { Prefs::DeleteKey(keys::gamepadStyle_forced); }}};

void runOnce(std::span<const Migration> list) {
  for (const auto& [flag, run] : list) {
    if (Prefs::GetInt(flag) != 0) continue;
    run();
    // Set after the work is done, so a migration that was interrupted runs again the next time.
    // Each one must therefore cope with values that it has partly changed.
    Prefs::SetInt(flag, 1);
  }
}

}  // namespace

void migrations::beforeScreenSetup() { runOnce(first); }

void migrations::afterScreenSetup() { runOnce(others); }
