// BackendLogin: the player's progress in his account.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/server.h"
#include "engine/storage/texts.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/persistence/account_answer.h"
#include "game/persistence/known_save.h"
#include "game/persistence/snapshot.h"
#include "game/ui/settings/settings_manager.h"

namespace account = engine::account;
using engine::Ref;
using engine::texts::isBlank, engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char* none = "null";
constexpr double patience = 10, between = 0.05;  // real seconds

std::string valueOf(const account::Texts& values, const char* key) {
  const auto found = values.find(key);
  return found == values.end() ? "" : found->second;
}

// Returns null if the save is broken.
Ref<SavingData> parsed(const std::string& text) try {
  const auto save = SavingData::fresh();
  save->loadMe = false;
  save->StringToGameData(text);
  return save->DATA() ? save : nullptr;
} catch (const std::exception& e) {
  engine::log::warning(std::string("The save of the account is broken: ") + e.what());
  return {};
}

// Whether the stored save can be replaced without asking: `data` has at least as much progress.
bool isOvertaken(const std::string& stored, const std::string& data) try {
  const auto earlier = SavingDataClass::LoadFromCloud(stored),
             now = SavingDataClass::LoadFromCloud(data);
  if (!earlier || !now) return !earlier;
  engine::log::info("Data getted successfull - sd.lvl: " + std::to_string(earlier->guildLvl()) +
                    ", curLvl: " + std::to_string(now->guildLvl()) +
                    ", sd.maxRaids: " + std::to_string(earlier->maxRaids) +
                    ", curMaxRaids: " + std::to_string(now->maxRaids));
  return !earlier->manualEdited && !earlier->isAheadOf(now->guildLvl(), now->maxRaids) &&
         SavingDataClass::CompareProgress(now, earlier) > 0;
} catch (const std::exception& e) {
  engine::log::warning(std::string("The save of the account is broken: ") + e.what());
  return false;
}

void askToReplace(const std::string& stored, const std::string& data) {
  saves::account.noteQuestion(stored);
  constexpr bool loading = false, cloud = true;
  SettingsManager::Instance->ShowLoadingScreen(parsed(stored), loading, cloud,
                                               [login = BackendLogin::Instance, data] {
                                                 if (login) login->CloudSaveConfirm(data, true);
                                               });
}

enum class Next { Save, Ask, Leave };

// Another device may have saved in the meantime. Automatic uploads ask once about each save.
Next decideUpload(const std::string& stored, const std::string& data, bool byHand) {
  if (!byHand && !isOvertaken(stored, data)) return Next::Leave;
  if (saves::account.isContinued(stored)) return Next::Save;
  if (!saves::account.wasAskedAbout(stored)) return Next::Ask;
  return byHand ? Next::Save : Next::Leave;
}

}  // namespace

// On by default for advanced players, who have more to lose.
bool BackendLogin::IsCloudAutosaveEnabled() {
  return Prefs::GetInt(keys::set_autosaveCloud, Prefs::GetInt(keys::guildLvl) > 10) == 1;
}

// --- Saving ---

void BackendLogin::SetSavingData(const std::string& data) {
  savingSucces = false;
  stop(temp_);
  temp_ = start(SetUserDataRoutine(data));
}

void BackendLogin::SetSavingData_Silent(const std::string& data) { CloudSaveConfirm(data, false); }

engine::Routine BackendLogin::SetUserDataRoutine(std::string data) {
  ShowDebug(translate("Settings/Backend/SavingCloud"));
  engine::log::warning(std::string("Initialized: ") + (initialized ? "True" : "False") +
                       ", crash: " + (crash ? "True" : "False"));
  for (const double until = engine::time::unscaledNow() + patience; !initialized;) {
    if (crash || engine::time::unscaledNow() > until) {
      ShowDebug("");
      ShowWarning(WarningTypes::Error, translate("Settings/Backend/SavingError"));
      savingSucces = true;
      co_return;
    }
    co_await engine::realSeconds(between);
  }
  GameData.clear();
  GetDataFromCloud_ToString();
  while (!complete) co_await engine::realSeconds(between);
  ShowDebug("");
  if (GameData.empty()) {
    ShowWarning(WarningTypes::Error,
                translate("Settings/Backend/SavingError") + "\n" + readingFailed_);
    savingSucces = true;
    co_return;
  }
  if (GameData == none) {
    CloudSaveConfirm(data, true);
    co_return;
  }
  if (!isInFortress()) {
    savingSucces = true;
    askInFortress(&BaseManager::CloudSave);
    co_return;
  }
  askToReplace(GameData, data);
}

void BackendLogin::CloudSaveConfirm(const std::string& data, bool showDebug) {
  if (showDebug) ShowDebug(translate("Settings/Backend/Saving"));
  account::read({DataBackendKey, DataBackupBackendKey},
                whileAlive(this, [this, data, showDebug](const Answer& answer) {
                  const std::string stored = valueOf(answer.values, DataBackendKey);
                  const bool byHand = showDebug;
                  const Next next = answer   ? decideUpload(stored, data, byHand)
                                    : byHand ? Next::Save
                                             : Next::Leave;
                  if (next != Next::Save) {
                    savingSucces = true;
                    if (byHand) ShowDebug("");
                    if (next == Next::Leave) return;
                    if (byHand ? isInFortress() : isFreeForQuestion())
                      return askToReplace(stored, data);
                    // The first answer often comes before the fortress is visible.
                    if (byHand)
                      askInFortress(&BaseManager::CloudSave);
                    else if (!question_)
                      askInFortress(&BaseManager::Autosave_Cloud);
                    return;
                  }
                  if (!answer)
                    engine::log::warning(
                        "[CloudSave] Failed to read previous Data before save, writing without "
                        "backup: " +
                        answer.message());
                  CommitCloudSave(data, stored, valueOf(answer.values, DataBackupBackendKey),
                                  showDebug);
                }));
}

void BackendLogin::CommitCloudSave(const std::string& data, const std::string& previousCloudData,
                                   const std::string& existingBackup, bool showDebug) {
  account::Texts payload{
      {DataBackendKey, data},
      {BestiaryRewardsData::BackendKey, BestiaryRewardsData::CollectJsonFromSaveAsset()}};
  std::string backup;
  const bool hasBackup =
      TryGetCloudDowngradeBackup(data, previousCloudData, existingBackup, backup);
  if (hasBackup) {
    payload[DataBackupBackendKey] = backup;
    engine::log::info(
        "[CloudSave] Writing Data_Bckp (new progress lower than cloud being overwritten: "
        "maxRaids/guildLvl)");
  }
  account::write(
      payload, whileAlive(this, [this, showDebug, hasBackup, data](const Answer& answer) {
        savingSucces = true;
        if (showDebug) ShowDebug("");
        if (answer) {
          engine::log::info(std::string("Successfully updated user data (Data") +
                            (hasBackup ? " + Data_Bckp" : "") + " + BestiaryRewards)");
          Prefs::SetInt(keys::lastConnectChest_cloud, -10);
          saves::account.continueFrom(data);
        } else {
          engine::log::warning("Got error user data Data to data: " + answer.message());
        }
        if (!showDebug) return;
        const std::string done = engine::net::server::isOwn()
                                     ? translate("Settings/Account/SaveComplete") + "\n\n" +
                                           translate("Settings/Backend/OnlyHere")
                                     : translate("Settings/Backend/SavingCompleted");
        ShowWarning(
            WarningTypes::Error,
            answer ? done : translate("Settings/Backend/SavingError") + "\n" + failureText(answer));
      }));
}

bool BackendLogin::TryGetCloudDowngradeBackup(const std::string& newData,
                                              const std::string& previousCloudData,
                                              const std::string& existingBackup,
                                              std::string& backupToWrite) try {
  const auto earlier = SavingDataClass::LoadFromCloud(previousCloudData),
             now = SavingDataClass::LoadFromCloud(newData);
  if (!earlier || !now || SavingDataClass::CompareProgress(now, earlier) >= 0) return false;
  const auto kept = SavingDataClass::LoadFromCloud(existingBackup);
  if (kept && SavingDataClass::CompareProgress(kept, earlier) > 0) return false;
  backupToWrite = previousCloudData;
  return true;
} catch (const std::exception& e) {
  engine::log::warning(std::string("[CloudSave] progress compare for backup failed: ") + e.what());
  return false;
}

// --- Loading ---

void BackendLogin::GetDataFromCloud_ToString() {
  GameDataBestiaryRewards.reset();
  complete = false;
  account::read({DataBackendKey, BestiaryRewardsData::BackendKey},
                whileAlive(this, [this](const Answer& answer) {
                  complete = true;
                  if (!answer) {
                    engine::log::warning("Got error retrieving user data: " + answer.message());
                    readingFailed_ = failureText(answer);
                    return;
                  }
                  engine::log::info("--- Got user data ---");
                  CacheBestiaryRewardsFromResult(answer.values);
                  GameData = valueOf(answer.values, DataBackendKey);
                  if (!GameData.empty()) return;
                  engine::log::info("NO DATA");
                  GameData = none;
                }));
}

void BackendLogin::CacheBestiaryRewardsFromResult(const Values& values) {
  const auto found = values.find(BestiaryRewardsData::BackendKey);
  GameDataBestiaryRewards = found == values.end() ? std::nullopt : std::optional(found->second);
}

void BackendLogin::GetSavingData(bool silent, bool retryOnNull) {
  if (!silent) ShowDebug(translate("Settings/Backend/LoadingCloud"));
  account::read({DataBackendKey, BestiaryRewardsData::BackendKey},
                whileAlive(this, [this, silent, retryOnNull](const Answer& answer) {
                  const std::string failed = translate("Settings/Backend/LoadingError");
                  const auto tell = [&](const std::string& text) {
                    if (!silent) ShowWarning(WarningTypes::Error, text);
                  };
                  ShowDebug("");
                  if (!answer) {
                    engine::log::warning("Got error retrieving user data: " + answer.message());
                    return tell(failed + "\n" + failureText(answer));
                  }
                  engine::log::info(std::string("---- Got user data [silent : ") +
                                    (silent ? "True" : "False") + "] ----");
                  const std::string data = valueOf(answer.values, DataBackendKey);
                  if (isBlank(data)) {
                    engine::log::info("NO DATA");
                    if (retryOnNull) return GetSavingData(silent, false);
                    tell(failed + "\n\n" + translate("Settings/Backend/SavingNotFound"));
                  }
                  resTemp_ = answer.values;
                  CacheBestiaryRewardsFromResult(answer.values);
                  if (silent || isBlank(data)) return;
                  if (!isInFortress()) return askInFortress(&BaseManager::CloudLoad);
                  GameData = data;
                  offerToLoad();
                }));
}

// Players who are in a run are asked when they return.
void BackendLogin::askInFortress(void (BaseManager::*question)()) {
  stop(question_);
  question_ = start(askOnceInFortress(question));
}

engine::Routine BackendLogin::askOnceInFortress(void (BaseManager::*question)()) {
  while (!isFreeForQuestion()) co_await engine::realSeconds(between);
  if (login_success) (*BaseManager::Instance.*question)();
}

void BackendLogin::offerToLoad() {
  const auto stored = parsed(GameData);
  if (!stored) return ShowWarning(WarningTypes::Error, translate("Settings/Backend/LoadingError"));
  constexpr bool loading = true, cloud = true;
  SettingsManager::Instance->ShowLoadingScreen(
      stored, loading, cloud,
      [self = Ref(this), data = GameData, rewards = GameDataBestiaryRewards] {
        if (self) self->restore(data, rewards);
      });
}

void BackendLogin::ShowGetSavingDataResults() {
  const std::string data = resTemp_ ? valueOf(*resTemp_, DataBackendKey) : "";
  const auto stored = isBlank(data) ? nullptr : parsed(data);
  if (!stored) return;
  GameData = data;
  CacheBestiaryRewardsFromResult(*resTemp_);
  const SavingDataClass& save = *stored->DATA();
  const std::string date = engine::texts::format(
      "{0}/{1}/{2} {3}:{4:00}",
      {save.date_day, save.date_month, save.date_year, save.date_hour, save.date_minute});
  ShowDebug("");
  ShowWarning(WarningTypes::Loading,
              replaceAll(replaceAll(translate("Settings/Account/LoadWarning"), "{[DATE]}", date),
                         "{[GUILD_LVL]}", std::to_string(save.guildLvl())),
              upper(translate("UI/Warning/Confirm")));
}

// Replaces all progress on this device by that of the account.
void BackendLogin::restore(const std::string& data, const std::optional<std::string>& rewards) {
  const auto save = SavingData::fresh();
  save->loadMe = true;
  save->StringToGameData(data);
  BestiaryRewardsData::ApplyFromJson(rewards.value_or(""));
  saves::account.continueFrom(data);
  ShowDebug(translate("Settings/Backend/RestartingGame"));
  ReloadScene();
}
