#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/component.h"
#include "engine/core/types/enums.h"
#include "game/persistence/forward.h"

namespace engine::account {
struct Answer;
}

class BaseManager;

// The player's account on our server. It signs in automatically, stores his progress, and receives
// gifts. The object of the first scene is kept with its windows until the player signs in or out.
class BackendLogin : public engine::Component {
 public:
  static constexpr const char *CODE_GOLD = "XM", *CODE_CRYSTALS = "CG";
  // Keys of the account's data
  static constexpr const char *DataBackendKey = "Data", *DataBackupBackendKey = "Data_Bckp",
                              *ItemsGrantedBackendKey = "ItemsGranted",
                              *HistoryBackendKey = "MultiplayerHistory";
  static constexpr const char* ItemsGrantedPrefsNotifiedRevision =
      "ItemsGranted_LastNotifiedRevision";

  static inline engine::Ref<BackendLogin> Instance;

  // Windows
  engine::Ref<engine::SceneObject> SignInGO, WarningGo, DebugWindow;
  engine::Ref<engine::TextInput> login_fieldEmail, login_fieldPassword;
  engine::Ref<engine::TextInput> login_fieldPlayerName;  // in the warning; also for e-mails
  engine::Ref<engine::Label> ErrorMessage, WarningMessage, WarningButtonText, DebugMessage;
  engine::Ref<engine::Button> WarningConfirmBtn, Btn_ResetPassword;
  engine::Ref<engine::SceneObject> itemsMessagePopupTemplate;

  // State
  NESTED_ENUM(WarningTypes, Error = 0, CreateAccount = 1, ResetPassword = 2, Saving = 3,
              Loading = 4, UnlinkAccount = 5, _CLOSE = 6)
  WarningTypes WarningType = WarningTypes::_CLOSE;
  std::string BackendID;  // from the last sign-in; not secret
  std::string PlayerName;
  bool initialized = false;    // the account has answered at least once
  bool connected = false;      // the first sign-in has ended, successfully or not
  bool crash = false;          // it has failed, and none has succeeded since
  std::string trouble;         // why it is not known whether this device has an account
  bool login_success = false;  // signed in to a registered account
  bool showDebug = true;       // whether progress and warnings are shown
  int passwordError = 0;       // wrong passwords in a row

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;

  // Signing in and out
  void SignInAgain();       // tries again after a failure
  void ShowSignInScreen();  // if signed in, asks whether to sign out
  void ButtonLoginWithEmail();
  void LoginWithGameServices();
  void AddUser();
  void SetNickName(const std::string& newNick);
  void ReloadScene();

  // Windows. During a run, they wait until the player returns or opens the settings.
  void ShowWarning(WarningTypes type, const std::string& text = {},
                   const std::string& buttonText = {});
  void Btn_ShowResetPassword() { ShowWarning(WarningTypes::ResetPassword); }
  void InputField_OnChangeNickname_BeforeRegistr();
  void WarningConfirm();
  void HideWarning();
  void Hide();  // closes the sign-in window
  void HideDebug() { ShowDebug(""); }

  // Progress, stored as one snapshot
  bool savingSucces = false;  // the last upload has ended, successfully or not
  bool complete = false;      // the last download has ended
  std::string GameData;       // last downloaded; "null": the account has none
  std::optional<std::string> GameDataBestiaryRewards;
  static bool IsCloudAutosaveEnabled();
  void SetSavingData(const std::string& data);         // asks before replacing a different snapshot
  void SetSavingData_Silent(const std::string& data);  // only replaces one with less progress
  void CloudSaveConfirm(const std::string& data, bool showDebug);
  void GetDataFromCloud_ToString();  // failures are not shown
  void GetSavingData(bool silent,
                     bool retryOnNull);  // downloads the snapshot, then offers to load it
  void ShowGetSavingDataResults();       // offers the last download
  // Whether to back up progress that is about to be replaced by less. Sets the text for the backup.
  static bool TryGetCloudDowngradeBackup(const std::string& newData,
                                         const std::string& previousCloudData,
                                         const std::string& existingBackup,
                                         std::string& backupToWrite);

  // Moves gold and gems from the account to this game, or subtracts a debt.
  void SyncCurrencyWithLocalBalance();
  void SubtractVirtualCurrency(const std::string& currencyCode, int amount);
  void AddVirtualCurrency(const std::string& currencyCode, int amount);
  void UpdatePlayerData();  // sends statistics
  void SendMultiplayerHistory(MultiplayerHistoryItem newElement);

  // Items given to the player
  std::shared_ptr<ItemsGrantedData> cachedItemsGranted;  // null: nothing new
  bool itemsGrantedFetchComplete = false;
  bool pendingGrantNotificationThisSession = false;
  void FetchItemsGranted();
  static std::shared_ptr<ItemsGrantedData> ParseItemsGrantedData(const std::string& value);
  void TryProcessItemsGrant(bool pushCloudSaveAfterStage);
  static void ResetGrantNotificationAcknowledged(int revision);  // shows it again
  void ClearItemsGrantedBodyOnServer(const ItemsGrantedData& consumed,
                                     std::function<void()> onCleared = {});
  void TryQueuePendingItemsGrantNotification();
  void EnsureItemsMessagePopup();

 private:
  using Answer = engine::account::Answer;
  using Values = std::map<std::string, std::string>;

  void DefaultLogin();
  void OnLoginSuccess(const Answer& result);
  void OnLoginFailure(const Answer& error);
  void remember(const std::string& id);
  void CheckPlayerData(bool signedIn, const std::string& userName, const std::string& displayName);
  void sceneLoaded(engine::Ref<engine::Scene> scene);
  void sceneUnloaded(engine::Ref<engine::Scene> scene);
  engine::Routine sceneLoadedRoutine();
  engine::Routine StartRoutine();
  engine::Routine LoginWithEmail(std::string email, std::string password);
  void askAgain(engine::TextInput& field, const std::string& error);
  void loginFailed(const Answer& error);
  void LinkAndroid(std::optional<Answer> result, std::string email);
  void linkFailed(const Answer& error, std::optional<Answer> result, std::string email);
  void RegisterNewUser_Email();
  void registrationFailed(const Answer& error);
  void renamingFailed(const Answer& error);
  engine::Routine addUser();
  void UnlinkAll(bool forgetAll);
  engine::Routine waitUntilUnlinked();
  void signOut();
  engine::Routine WaitWhileUnlink();
  engine::Routine ReloadSceneRoutine();
  void reload();
  engine::Routine showAccount();

  engine::Routine showWarningWhenFree(WarningTypes type, std::string text, std::string buttonText);
  void ShowDebug(const std::string& value);
  engine::Routine animateDots(std::string value);
  void ShowErrorMessage(const std::string& value);
  void showResetButton();
  void confirmName();

  engine::Routine SetUserDataRoutine(std::string data);
  void CommitCloudSave(const std::string& data, const std::string& previousCloudData,
                       const std::string& existingBackup, bool showDebug);
  void CacheBestiaryRewardsFromResult(const Values& values);
  void offerToLoad();
  void askInFortress(void (BaseManager::*question)());
  engine::Routine askOnceInFortress(void (BaseManager::*question)());
  void restore(const std::string& data, const std::optional<std::string>& rewards);
  void claim(std::shared_ptr<ItemsGrantedData> grant);

  bool startWasDone_ = false;  // for this scene
  bool getResult_ = false;     // unlinking has ended, successfully or not
  bool reLink_ = false;        // already tried to link a second time
  int looksForGifts_ = 0;
  std::string readingFailed_;  // reason, for the player
  std::optional<Values> resTemp_;
  engine::Ref<engine::SceneObject> itemsMessagePopupInstance_;
  engine::RoutineHandle temp_, tempDebug_;    // upload or signing out; moving dots
  engine::RoutineHandle question_, message_;  // waiting until the player is back
};
