// BaseManager: copies of all progress in a file, the account and the platform's cloud.
#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/server.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/flow/trusted_time.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/known_save.h"
#include "game/persistence/platform_save.h"
#include "game/persistence/snapshot.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr const char *testBuild = keys::BETAVERSION, *inviteKey = "loginInvite";

// Returns true once per hour.
bool tryOncePerHour(const char* dayKey, const char* hourKey) {
  const engine::Date now = engine::Date::local();
  const int day = now.dayOfYear();
  if (Prefs::GetInt(hourKey, -1) == now.hour() && Prefs::GetInt(dayKey, -1) == day) return false;
  Prefs::SetInt(hourKey, now.hour());
  Prefs::SetInt(dayKey, day);
  return true;
}

// Unlike GetDATA, shows no message if there is no file. Throws if the file is damaged.
std::optional<SavingDataClass> readSaveFile() {
  return engine::files::exists(SavingData::path) ? SavingData::GetDATA() : std::nullopt;
}

bool isAheadOfUs(const SavingDataClass& save) {
  return save.isAheadOf(SavingData::fresh()->storedGuildLevel(), Prefs::GetInt(keys::maxRaids));
}

// Waits until a question may be shown, then reads the file again, as its text may have changed
// meanwhile. A text that was already asked about is left alone, so the hourly save does not repeat
// a question the player has turned down.
engine::Routine askToReplaceFile(Ref<BaseManager> fortress) {
  while (!isFreeForQuestion()) co_await engine::nextFrame();
  const std::string save = SavingData::textOfFile();
  if (!saves::file.isContinued(save) && !saves::file.wasAskedAbout(save)) fortress->LocalSave();
}

// Starts again from loading instead of keeping the text that raised the question, since the cloud
// may hold something newer once the player is free.
engine::Routine askToReplacePlatformSave(Ref<BaseManager> fortress) {
  while (!isFreeForQuestion()) co_await engine::nextFrame();
  fortress->SavePlatformCloud();
}

// The label and the button are looked up among inactive children too, because the window is still
// closed when its text is set.
void tell(const Ref<engine::SceneObject>& window, const std::string& text) {
  if (!window) return;
  window->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)->text(text);
  window->getInChildren<engine::Button>(engine::SceneObject::Inactive::Include)->interactable(true);
  display::open(window);
}

void warnOfMissingSave(BaseManager& fortress) {
  tell(fortress.LoadGameNotFoundWarning, translate("Settings/Account/LoadNotFound"));
}

}  // namespace

// --- By itself ---

void BaseManager::Autosave_Local() {
  if (Prefs::GetInt(keys::set_autosaveLocal, 1) != 1 || Prefs::GetInt(testBuild) != 0) return;
  Prefs::ManualySave();
  if (!tryOncePerHour(keys::lastAutoSaveDay, keys::lastAutoSaveHour)) return;
  try {
    const auto earlier = readSaveFile();
    if (earlier && isAheadOfUs(*earlier)) return;
    if (!saves::file.isContinued(SavingData::textOfFile())) {
      if (Instance) Instance->start(askToReplaceFile(Instance));
      return;
    }
    // A failed write is thrown into the handler below, so it ends the same way as a damaged file:
    // the setting is switched off and later calls return at the first line.
    if (!SavingData::fresh()->CreateSave()) throw std::runtime_error("the file cannot be written");
  } catch (const std::exception& e) {
    Prefs::SetInt(keys::set_autosaveLocal, 0);
    engine::log::warning(std::string("The hourly save is switched off: ") + e.what());
    if (Instance) Instance->needSaving = false;
  }
}

namespace {

// Sends the progress to the account once the player is signed in, waiting for about 10 seconds at
// most. Progress below guild level 9 is not sent: level 8 clears needSaving, which also ends the
// wait in leave(), while level 9 goes on.
engine::Routine saveToAccount(Ref<BaseManager> fortress) {
  constexpr int leastGuildLevel = 9;
  constexpr double patience = 10, pause = 0.05;
  const auto save = SavingData::fresh();
  engine::log::info("try get data from cloud");
  if (save->storedGuildLevel() < leastGuildLevel) {
    fortress->needSaving = false;
    co_return;
  }

  const auto account = BackendLogin::Instance;
  // The deadline is fixed once, when the lambda is created, and not moved by later calls. Unscaled
  // time lets it pass even if game time stands still. A missing account or a crash gives up at
  // once, without using the remaining seconds.
  const auto gaveUp = [&, until = engine::time::unscaledNow() + patience] {
    if (account && !account->crash && engine::time::unscaledNow() < until) return false;
    engine::log::warning("try get data from cloud : CRASH");
    return true;
  };
  while (!account || !account->login_success) {
    if (gaveUp()) co_return;
    co_await engine::realSeconds(pause);
  }
  // Not enabled if the player has only just signed in, as the progress may be somebody else's.
  if (BackendLogin::IsCloudAutosaveEnabled())
    account->SetSavingData_Silent(save->GameDataToString());
}

// The control in the settings window wins if it exists, as it shows the current choice. Otherwise
// the stored setting decides, and counts as on if it was never stored.
bool savesToPlatform() {
  const auto settings = SettingsManager::Instance;
  return settings && settings->login_autosaveGameServices
             ? settings->login_autosaveGameServices->value()
             : Prefs::GetInt(keys::set_CloudGameServices, 1) == 1;
}

}  // namespace

// The account and the platform are separate copies with separate switches, so either can be saved
// without the other. Only the platform's copy is limited to once per hour here.
void BaseManager::Autosave_Cloud() {
  if (Prefs::GetInt(testBuild) != 0) return;
  if (BackendLogin::IsCloudAutosaveEnabled()) start(saveToAccount(this));
  // The setting is tested first, so the hour is not used up while saving to the platform is off.
  if (savesToPlatform() && tryOncePerHour("autosaveGameServices_day", "autosaveGameServices_hours"))
    SavePlatformCloud();
}

// Nothing is written from here directly. The stored text is fetched first, and
// ActionOnLoadFromCloud() decides whether it may be replaced. If no text arrives, nothing is
// saved. The answer can come after the fortress is gone, hence the test of self.
void BaseManager::SavePlatformCloud() {
  GameServicesCloudManager::Instance()->LoadFromCloud(
      [self = Ref(this)](const std::optional<std::string>& text) {
        if (self && text) self->ActionOnLoadFromCloud(*text);
      });
}

// Chooses between four outcomes for the text found in the cloud: keep it if it is ahead, overwrite
// it if this progress continues it, stay silent if it was asked about before, or else ask.
// Unreadable text is not treated as ahead, so it goes through the last three checks with an empty
// stored.
void BaseManager::ActionOnLoadFromCloud(const std::string& text) {
  Ref<SavingData> stored;  // empty: unreadable
  try {
    const auto earlier = SavingDataClass::LoadFromCloud(text);
    if (earlier && isAheadOfUs(*earlier)) return;
    if (earlier) (stored = SavingData::fresh())->SetData(earlier);
  } catch (const std::exception& e) {
    engine::log::warning(std::string("The platform's saved game is broken: ") + e.what());
  }
  if (saves::platform.isContinued(text))
    return GameServicesCloudManager::Instance()->SaveToCloud(
        SavingData::fresh()->GameDataToString());
  if (saves::platform.wasAskedAbout(text)) return;
  if (!isFreeForQuestion()) {
    start(askToReplacePlatformSave(this));
    return;
  }
  // Noted before the window opens, so that a refusal counts as well and the next autosave does not
  // ask about the same text.
  saves::platform.noteQuestion(text);
  constexpr bool loading = false, cloud = true;
  SettingsManager::Instance->ShowLoadingScreen(stored, loading, cloud, [self = Ref(this), text] {
    // Agreement is recorded for exactly this text, and then the cloud is loaded again. If it still
    // holds the same text, the second pass overwrites it; a different text goes through all the
    // checks anew.
    saves::platform.continueFrom(text);
    if (self) self->SavePlatformCloud();  // another device may have saved meanwhile
  });
}

// --- By hand: the file ---

namespace {

// Writes the file and reports the result either way. On success the message also gives the folder
// and file name in brackets, so that the player can find the copy.
engine::Routine saveToFile(Ref<BaseManager> fortress) {
  Prefs::ManualySave();
  co_await engine::nextFrame();
  const bool isSaved = SavingData::fresh()->CreateSave();
  co_await engine::nextFrame();
  tell(fortress->SaveGameCompleteWarning, isSaved ? translate("Settings/Account/SaveComplete") +
                                                        "\n(" + engine::files::dataFolder() + "/" +
                                                        SavingData::path + ")"
                                                  : translate("Settings/Account/SaveError"));
}

}  // namespace

// Saves at once if there is no file, or if this progress continues the file and is not behind it.
// Otherwise the player has to confirm. A file that is ahead leads to a question here, whereas
// Autosave_Local() just leaves it alone.
void BaseManager::LocalSave() {
  if (Prefs::GetInt(testBuild) == 1) return;
  const auto save = [self = Ref(this)] {
    if (self) self->start(saveToFile(self));
  };
  const std::string text = SavingData::textOfFile();
  Ref<SavingData> stored;  // empty: unreadable
  try {
    const auto earlier = readSaveFile();
    if (!earlier || (saves::file.isContinued(text) && !isAheadOfUs(*earlier))) return save();
    stored = SavingData::fresh();
    stored->SetData(earlier);
  } catch (const std::exception& e) {
    // A damaged file does not stop a save by hand: stored stays empty and the question below is
    // still shown.
    engine::log::warning(std::string("The save file cannot be read: ") + e.what());
  }
  // Keeps askToReplaceFile() from raising the same question later. It does not silence this
  // method, which asks again each time the player presses the button.
  saves::file.noteQuestion(text);
  constexpr bool loading = false, cloud = false;
  SettingsManager::Instance->ShowLoadingScreen(stored, loading, cloud, save);
}

// A missing file and a damaged one both give false, so callers need no handler of their own.
bool BaseManager::canLoadFile() {
  try {
    return readSaveFile().has_value();
  } catch (const std::exception& e) {
    engine::log::warning(std::string("The save file cannot be read: ") + e.what());
    return false;
  }
}

// Tests the file before showing anything, then lets the player compare and confirm. LoadComplete()
// does the actual loading, so up to that point the current progress is untouched.
void BaseManager::LocalLoad() {
  if (!canLoadFile()) {
    if (Instance) warnOfMissingSave(*Instance);
    return;
  }
  const auto save = SavingData::fresh();
  save->LoadSavingDataClas();
  constexpr bool loading = true, cloud = false;
  SettingsManager::Instance->ShowLoadingScreen(save, loading, cloud, LoadComplete);
}

void BaseManager::LoadComplete() {
  try {
    SavingData::fresh()->LoadData();
  } catch (const std::exception& e) {
    // The question window is closed before the warning opens, and the scene is not reloaded after
    // a failure.
    engine::log::warning(std::string("The save was not loaded: ") + e.what());
    if (!Instance) return;
    display::close(Instance->LoadGameWarning);
    return warnOfMissingSave(*Instance);
  }
  Fading::LoadScene("mainMenu", true, false, true);
}

void BaseManager::CloseLoadWarning() {
  for (const auto& window : {LoadGameWarning, LoadGameNotFoundWarning, SaveGameCompleteWarning})
    display::close(window);
}

engine::Routine BaseManager::SavingDelay() {
  co_await engine::realSeconds(0.5);
  engine::resources::find<SavingData>(SavingData::resource)->CreateSave();
}

// --- By hand: the account ---

void BaseManager::CloudSave() {
  if (Prefs::GetInt(testBuild) == 1) return;
  Prefs::ManualySave();
  const auto account = BackendLogin::Instance;
  if (!account) return;
  // Signing in does not continue the save by itself: the method returns, and the player has to ask
  // for the save again.
  if (!account->login_success) return account->ShowSignInScreen();
  account->SetSavingData(SavingData::fresh()->GameDataToString());
  // Someone who has saved to the account needs no invitation, so CheckSavingInvite() will find
  // this mark and stay quiet.
  Prefs::SetInt(inviteKey, 1);
}

void BaseManager::CloudLoad() {
  const auto account = BackendLogin::Instance;
  if (!account) return;
  if (account->login_success)
    account->GetSavingData(false, true);
  else
    account->ShowSignInScreen();
}

// --- The invitation to sign in ---

engine::Routine BaseManager::CheckSavingInvite() {
  constexpr double leastPlayed = 30;
  constexpr int raidsBefore = 31;
  co_await engine::realSeconds(1);
  const auto account = BackendLogin::Instance;
  const auto clock = TimeService::Instance;
  // An account on the server in this program would not be a second copy.
  if (engine::time::sinceStart() < leastPlayed || engine::net::server::isOwn() ||
      StateObjects.GetCurrentState() != ScreenStates::_default || !account ||
      account->login_success || !clock || !clock->IsTimeTrusted() ||
      Prefs::GetInt(inviteKey) != 0 || Prefs::GetInt(keys::maxRaids) < raidsBefore)
    co_return;
  // With keys::eml present the window is skipped, yet the invitation still counts as used.
  if (!Prefs::HasKey(keys::eml)) ShowSavingInvite();
  Prefs::SetInt(inviteKey, 1);
}

void BaseManager::ShowSavingInvite() {
  using engine::texts::upper;
  warningPopup->ShowWarning(
      translate("Settings/Account/Invite_1") + "\n\n" + translate("Settings/Account/Invite_2"),
      upper(translate("UI/Warning/Close")), upper(translate("UI/Warning/Confirm")), {},
      [this] {
        // The settings are opened first, and only then is the account tab selected in them.
        ShowSettings(true);
        SettingsManager::Instance->SelectTab(SettingsManager::tabs::account);
      },
      true, false);
}
