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

// The player's account on our server: it signs in by itself, keeps his progress and brings what he
// is given. The one of the first scene stays, with its windows, until somebody signs in or out.
class BackendLogin : public engine::Component {
 public:
  static constexpr const char *CODE_GOLD = "XM", *CODE_CRYSTALS = "CG";
  // What the account holds
  static constexpr const char *DataBackendKey = "Data", *DataBackupBackendKey = "Data_Bckp",
                              *ItemsGrantedBackendKey = "ItemsGranted",
                              *HistoryBackendKey = "MultiplayerHistory";
  static constexpr const char* ItemsGrantedPrefsNotifiedRevision =
      "ItemsGranted_LastNotifiedRevision";

  static inline engine::Ref<BackendLogin> Instance;

  // Windows
  engine::Ref<engine::SceneObject> SignInGO, WarningGo, DebugWindow;
  engine::Ref<engine::TextInput> login_fieldEmail, login_fieldPassword;
  engine::Ref<engine::TextInput> login_fieldPlayerName;  // of the warning; or an e-mail
  engine::Ref<engine::Label> ErrorMessage, WarningMessage, WarningButtonText, DebugMessage;
  engine::Ref<engine::Button> WarningConfirmBtn, Btn_ResetPassword;
  engine::Ref<engine::SceneObject> itemsMessagePopupTemplate;

  // State
  NESTED_ENUM(WarningTypes, Error = 0, CreateAccount = 1, ResetPassword = 2, Saving = 3,
              Loading = 4, UnlinkAccount = 5, _CLOSE = 6)
  WarningTypes WarningType = WarningTypes::_CLOSE;
  std::string BackendID;  // of the last sign-in. Others know it too
  std::string PlayerName;
  bool initialized = false;    // the account has answered once
  bool connected = false;      // the first sign-in has succeeded or failed
  bool crash = false;          // it has failed, and nobody has signed in since
  std::string trouble;         // why nobody knows yet whether this device has an account
  bool login_success = false;  // signed in to a registered account
  bool showDebug = true;       // progress and warnings may show
  int passwordError = 0;       // wrong ones in a row

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;

  // Signing in and out
  void SignInAgain();       // by itself, after trouble
  void ShowSignInScreen();  // asks whoever is signed in whether he wants to leave
  void ButtonLoginWithEmail();
  void LoginWithGameServices();
  void AddUser();
  void SetNickName(const std::string& newNick);
  void ReloadScene();

  // Its windows. None opens over a fight: who has gone into a run meanwhile is told when he comes
  // back, or looks at the settings.
  void ShowWarning(WarningTypes type, const std::string& text = {},
                   const std::string& buttonText = {});
  void Btn_ShowResetPassword() { ShowWarning(WarningTypes::ResetPassword); }
  void InputField_OnChangeNickname_BeforeRegistr();
  void WarningConfirm();
  void HideWarning();
  void Hide();  // the sign-in window
  void HideDebug() { ShowDebug(""); }

  // Progress: one snapshot
  bool savingSucces = false;  // the last upload has ended, well or not
  bool complete = false;      // the last download has ended
  std::string GameData;       // what it brought; "null": the account has none
  std::optional<std::string> GameDataBestiaryRewards;
  static bool IsCloudAutosaveEnabled();
  void SetSavingData(const std::string& data);         // asks before it replaces another one
  void SetSavingData_Silent(const std::string& data);  // replaces only what it has overtaken
  void CloudSaveConfirm(const std::string& data, bool showDebug);
  void GetDataFromCloud_ToString();                   // tells nobody when it fails
  void GetSavingData(bool silent, bool retryOnNull);  // offers to load it
  void ShowGetSavingDataResults();                    // the same with what came last
  // Whether progress that is about to be replaced by less should be kept, and as what.
  static bool TryGetCloudDowngradeBackup(const std::string& newData,
                                         const std::string& previousCloudData,
                                         const std::string& existingBackup,
                                         std::string& backupToWrite);

  // Gold and gems that the account holds move into the purse; what it owes is taken out.
  void SyncCurrencyWithLocalBalance();
  void SubtractVirtualCurrency(const std::string& currencyCode, int amount);
  void AddVirtualCurrency(const std::string& currencyCode, int amount);
  void UpdatePlayerData();  // statistics
  void SendMultiplayerHistory(MultiplayerHistoryItem newElement);

  // Items that somebody gave to the player
  std::shared_ptr<ItemsGrantedData> cachedItemsGranted;  // none: nothing new
  bool itemsGrantedFetchComplete = false;
  bool pendingGrantNotificationThisSession = false;
  void FetchItemsGranted();
  static std::shared_ptr<ItemsGrantedData> ParseItemsGrantedData(const std::string& value);
  void TryProcessItemsGrant(bool pushCloudSaveAfterStage);
  static void ResetGrantNotificationAcknowledged(int revision);  // it shows again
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
  void loginFailed(const Answer& error);
  void LinkAndroid(std::optional<Answer> result, std::string email);
  void linkFailed(const Answer& error, std::optional<Answer> result, std::string email);
  void RegisterNewUser_Email();
  void registrationFailed(const Answer& error);
  void renamingFailed(const Answer& error);
  engine::Routine addUser();
  void UnlinkAll(bool forgetAll);
  engine::Routine untilUnlinked();
  void signOut();
  engine::Routine WaitWhileUnlink();
  engine::Routine ReloadSceneRoutine();
  void reload();
  engine::Routine showAccount();

  engine::Routine untilHeReads(WarningTypes type, std::string text, std::string buttonText);
  void ShowDebug(const std::string& value);
  engine::Routine dots(std::string value);
  void ShowErrorMessage(const std::string& value);
  void showResetButton();
  void confirmName();

  engine::Routine SetUserDataRoutine(std::string data);
  void CommitCloudSave(const std::string& data, const std::string& previousCloudData,
                       const std::string& existingBackup, bool showDebug);
  void CacheBestiaryRewardsFromResult(const Values& values);
  void offerToLoad();
  void askInFortress(void (BaseManager::*question)());
  engine::Routine untilInFortress(void (BaseManager::*question)());
  void restore(const std::string& data, const std::optional<std::string>& rewards);
  void claim(std::shared_ptr<ItemsGrantedData> grant);

  bool startWasDone_ = false;  // in this scene
  bool getResult_ = false;     // unlinking has ended
  bool reLink_ = false;        // the second try to link is spent
  int looksForGifts_ = 0;
  std::string readingFailed_;  // why, for the player
  std::optional<Values> resTemp_;
  engine::Ref<engine::SceneObject> itemsMessagePopupInstance_;
  engine::RoutineHandle temp_, tempDebug_;    // upload or signing out; the dots
  engine::RoutineHandle question_, message_;  // wait until he is back
};
