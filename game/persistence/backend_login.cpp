#include "game/persistence/backend_login.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/net/server.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/analytics.h"
#include "game/flow/fading.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/persistence/account_answer.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(BackendLogin, SignInGO, WarningGo, DebugWindow, login_fieldEmail, login_fieldPassword,
          login_fieldPlayerName, ErrorMessage, WarningMessage, WarningButtonText, DebugMessage,
          WarningConfirmBtn, Btn_ResetPassword, itemsMessagePopupTemplate, ButtonLoginWithEmail,
          LoginWithGameServices, AddUser, Btn_ShowResetPassword,
          InputField_OnChangeNickname_BeforeRegistr, WarningConfirm, HideWarning, Hide, HideDebug,
          ReloadScene, ShowGetSavingDataResults)

namespace account = engine::account;
using account::Code;
using engine::Ref;
using engine::texts::isBlank, engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;

namespace {

constexpr double between = 0.1;  // real seconds between checks
constexpr double beforeReload = 0.5;
constexpr const char* error = "Network/Debug/warnWindow_error";

std::string errorWithReason(const std::string& reason) {
  return translate(error) + "\n\n<color=RED>" + reason + "</color>";
}

void logFailure(const std::string& what, const account::Answer& answer) {
  engine::log::warning(what + answer.message());
}

Ref<NetworkConnectManager> lobby() { return NetworkConnectManager::Instance; }

// Tells a player whose game ended during a shared run that the other players are gone, and why the
// bag has turned into gold. Players who left that run, or a camp, only need to know about the gold.
void tellOfLostCompanions(BackendLogin& login) {
  if (!BaseManager::Instance) return;
  const int run = Prefs::GetInt(keys::sharedRun), gold = BaseManager::Instance->soldBag;
  const std::string sale =
      gold > 0 ? translate("UI/ResultLines/Sold") + ": " + engine::texts::number(gold, "N0") : "";
  if (run == 0) {
    if (gold > 0) show::notice(sale, {1, 1, 1, 1}, {}, 8);
    return;
  }
  storeOption(keys::sharedRun, 0);
  const std::string text = translate(run == 1 ? "Network/UI/LostCompanions" : "Network/UI/LostRun");
  login.ShowWarning(BackendLogin::WarningTypes::Error, sale.empty() ? text : text + "\n\n" + sale);
}

}  // namespace

// --- Coming and going of scenes ---

void BackendLogin::created() {
  const Ref<engine::SceneObject> root(&object());
  if (Instance) return engine::destroy(root);
  Instance = this;
  engine::scenes::keep(root);
  EnsureItemsMessagePopup();
  login_fieldEmail->setSilent(Prefs::GetString(keys::eml, ""));
  ShowErrorMessage("");
  DefaultLogin();
}

void BackendLogin::enabled() {
  engine::scenes::onLoaded.add(this, &BackendLogin::sceneLoaded);
  engine::scenes::onUnloaded.add(this, &BackendLogin::sceneUnloaded);
}

void BackendLogin::disabled() {
  engine::scenes::onLoaded.remove(this, &BackendLogin::sceneLoaded);
  engine::scenes::onUnloaded.remove(this, &BackendLogin::sceneUnloaded);
}

void BackendLogin::started() {
  if (!startWasDone_) start(StartRoutine());
}

void BackendLogin::sceneLoaded(Ref<engine::Scene>) { start(sceneLoadedRoutine()); }

void BackendLogin::sceneUnloaded(Ref<engine::Scene>) { startWasDone_ = false; }

engine::Routine BackendLogin::sceneLoadedRoutine() {
  co_await engine::frameEnd();
  if (connected)
    CheckPlayerData(login_success, "", "");
  else if (const auto settings = SettingsManager::Instance)
    settings->ShowAccountMessage(translate("Settings/Backend/Authentication") + "...");
  if (!startWasDone_) co_await StartRoutine();
}

// Returns to the place from which the player has just signed in or out.
engine::Routine BackendLogin::StartRoutine() {
  startWasDone_ = true;
  co_await engine::frameEnd();
  tellOfLostCompanions(*this);
  if (Prefs::GetInt(keys::showSettingsAccount, 0) != 1) co_return;
  Prefs::SetInt(keys::showSettingsAccount, 0);
  if (lobby()) {
    lobby()->ShowProgressText(translate("Settings/Backend/LoginToAccount"));
    co_await engine::realSeconds(1);
    if (lobby()) lobby()->Btn_ShowLobby();
  } else if (BaseManager::Instance && SettingsManager::Instance) {
    SettingsManager::Instance->SelectTab(SettingsManager::tabs::account);
    BaseManager::Instance->ShowSettings(true);
  }
}

void BackendLogin::ReloadScene() { start(ReloadSceneRoutine()); }

engine::Routine BackendLogin::ReloadSceneRoutine() {
  co_await engine::realSeconds(beforeReload);
  reload();
}

void BackendLogin::reload() {
  Instance = nullptr;
  Fading::LoadScene(lobby() ? "world" : "Base", false, true, true);
  engine::destroy(Ref<engine::SceneObject>(&object()));
}

// If the answer comes late, the player may be in a run or on his way to one, and stays there.
engine::Routine BackendLogin::showAccount() {
  co_await engine::realSeconds(beforeReload);
  while (Fading::Instance && !Fading::GameStarted()) co_await engine::realSeconds(between);
  if (GameManager::Instance || !(BaseManager::Instance || lobby())) {
    DefaultLogin();
    co_return;
  }
  Prefs::SetInt(keys::showSettingsAccount, 1);
  reload();
}

// --- By itself ---

void BackendLogin::SignInAgain() {
  connected = crash = false;
  DefaultLogin();
}

void BackendLogin::DefaultLogin() {
  trouble.clear();
  const auto welcome = [this](const Answer& answer) {
    answer ? OnLoginSuccess(answer) : OnLoginFailure(answer);
  };
  if (!account::isSignedIn()) return account::signInByDevice(whileAlive(this, welcome));
  account::profile(whileAlive(this, [this](const Answer& answer) {
    if (answer) return OnLoginSuccess(answer);
    logFailure("<color=red>--ERROR: Can't Get Account Info!</color> ", answer);
    trouble = failureText(answer);
    CheckPlayerData(false, "", "");
    connected = true;
  }));
}

void BackendLogin::OnLoginSuccess(const Answer& result) {
  initialized = true;
  crash = false;
  remember(result.id);
  CheckPlayerData(!result.name.empty(), result.name, result.shownName);
  connected = true;
}

void BackendLogin::remember(const std::string& id) {
  BackendID = id;
  storeOption(keys::BackendID, id);
  EventAnalyticsManager::SetCustomID(id);
}

void BackendLogin::OnLoginFailure(const Answer& error) {
  engine::log::info("Not signed in: " + error.message() + " (" + error.codeName() + ")");
  if (error.code != Code::AccountNotFound) trouble = failureText(error);
  CheckPlayerData(false, "", "");
  if (const auto settings = SettingsManager::Instance;
      settings && error.code != Code::AccountNotFound)
    settings->ShowAccountMessage(upper(error.code == Code::ServiceUnavailable
                                           ? translate("Network/Debug/ErrorConnectServer")
                                           : translate(::error) + "\n" + error.codeName()));
  crash = connected = true;
}

void BackendLogin::CheckPlayerData(bool signedIn, const std::string& userName,
                                   const std::string& displayName) {
  login_success = signedIn;
  ShowDebug("");
  if (!displayName.empty() || !userName.empty())
    PlayerName = displayName.empty() ? userName : displayName;
  if (!isBlank(PlayerName)) storeOption(keys::playerName, PlayerName);
  if (const auto settings = SettingsManager::Instance) settings->ShowAccount(signedIn, PlayerName);
  if (signedIn) {
    SyncCurrencyWithLocalBalance();
    FetchItemsGranted();
  } else {
    cachedItemsGranted = nullptr;
    itemsGrantedFetchComplete = true;
  }
}

// --- By the player ---

// Asks first if the player is signed in, because he needs his password to sign in again.
void BackendLogin::ShowSignInScreen() {
  if (account::isSignedIn() && login_success) {
    ShowWarning(WarningTypes::UnlinkAccount, translate("Settings/Backend/AskSignOut"),
                upper(translate("Settings/Backend/Change")));
  } else {
    display::open(SignInGO);
    // On a local server, the account reaches no friends and is no backup.
    const char* limits = lobby() ? "Network/UI/NoServer" : "Settings/Backend/OnlyHere";
    ShowErrorMessage(engine::net::server::isOwn() ? translate(limits) : "");
    showResetButton();
    awaitText(*login_fieldEmail);
  }
  if (lobby()) lobby()->ShowProgressText("");
}

void BackendLogin::ButtonLoginWithEmail() {
  start(LoginWithEmail(login_fieldEmail->text(), login_fieldPassword->text()));
}

engine::Routine BackendLogin::LoginWithEmail(std::string email, std::string password) {
  constexpr int shortest = 6, longest = 25;
  engine::log::info("Try LoginWithEmail");
  for (const auto& [field, value, name] : {std::tuple{&login_fieldEmail, &email, "UI/Login/Email"},
                                           {&login_fieldPassword, &password, "UI/Words/Password"}})
    if (value->empty()) {
      askAgain(**field, replaceAll(translate("Settings/Backend/FieldCantBeEmpty"), "{[FIELD]}",
                                   translate(name)));
      co_return;
    }
  if (const int length = engine::texts::length(password); length < shortest || length > longest) {
    askAgain(*login_fieldPassword, translate("Settings/Backend/PasswordLength"));
    co_return;
  }
  ShowDebug(translate("Settings/Backend/TryConnect"));
  if (!isBlank(Prefs::GetString(keys::eml, ""))) co_await waitUntilUnlinked();
  account::signIn(email, password, whileAlive(this, [this, email](const Answer& answer) {
                    if (!answer) return loginFailed(answer);
                    const std::string binding = translate("Settings/Backend/AccountBinding");
                    lobby() ? lobby()->ShowProgressText(binding) : ShowDebug(binding);
                    remember(answer.id);
                    LinkAndroid(answer, email);
                  }));
}

// Lets the player correct the field at once. After Enter, the field first has to end its editing.
void BackendLogin::askAgain(engine::TextInput& field, const std::string& error) {
  ShowErrorMessage(error);
  const auto edit = [this, wrong = Ref(&field)] {
    if (display::isShown(SignInGO)) awaitText(*wrong);
  };
  later("edit", 0, edit, engine::Clock::Real);
}

void BackendLogin::loginFailed(const Answer& error) {
  constexpr int mostErrors = 4, errorsAfterHelp = 2;
  logFailure("Login: ", error);
  CheckPlayerData(false, "", "");
  UnlinkAll(false);
  ShowErrorMessage("");
  switch (error.code) {
    case Code::AccountNotFound:
      return ShowWarning(WarningTypes::CreateAccount);
    case Code::InvalidPassword:
    case Code::InvalidEmailOrPassword:
      askAgain(*login_fieldPassword, failureText(error));
      if (++passwordError <= mostErrors) return;
      passwordError = errorsAfterHelp;
      return ShowWarning(WarningTypes::ResetPassword);
    case Code::InvalidParameters:
      return askAgain(*login_fieldEmail, translate("Settings/Backend/WrongFormat"));
    default:
      ShowWarning(WarningTypes::Error, failureText(error));
  }
}

void BackendLogin::LoginWithGameServices() {
  engine::services::signIn([self = Ref(this)](bool success) {
    if (!self) return;
    if (!success) return engine::log::warning("Sign-in failed. Check network and configuration.");
    engine::services::requestServerCode([self](const std::string& code) {
      if (!self) return;
      account::signInByPlatform(code, whileAlive(self.get(), [self](const Answer& answer) {
                                  answer ? self->OnLoginSuccess(answer)
                                         : self->OnLoginFailure(answer);
                                }));
    });
  });
}

void BackendLogin::SetNickName(const std::string& newNick) {
  account::rename(newNick, whileAlive(this, [this](const Answer& answer) {
                    if (!answer) return renamingFailed(answer);
                    CheckPlayerData(true, "", answer.shownName);
                    if (lobby()) lobby()->ChangeNicknameSuccess();
                  }));
}

// Returns why the server has refused the name.
static std::string rejectionText(const account::Answer& error) {
  return error.code == Code::InvalidParameters
             ? replaceAll(translate("Settings/Warning/AccountNameBad"), "{[TEXT]}",
                          translate("UI/Words/Name"))
             : failureText(error);
}

// A message is needed, because the text field in the settings is already closed.
void BackendLogin::renamingFailed(const Answer& error) {
  logFailure("ERROR WITH CHANGE NICKNAME: ", error);
  ShowWarning(WarningTypes::Error, rejectionText(error));
}

// --- The device ---

// Makes this device sign in automatically from the next start.
void BackendLogin::LinkAndroid(std::optional<Answer> result, std::string email) {
  engine::log::info("Login - Try link android!");
  account::linkDevice(whileAlive(this, [this, result, email](const Answer& answer) {
    if (!answer) return linkFailed(answer, result, email);
    engine::log::info("Login - Link android Success!");
    if (result) CheckPlayerData(true, result->name, result->shownName);
    ShowDebug("");
    ShowErrorMessage("");
    storeOption(keys::eml, email);
    display::close(SignInGO);
    storeOption(keys::set_autosaveCloud, 0);
    initialized = true;
    start(showAccount());
  }));
}

void BackendLogin::linkFailed(const Answer& error, std::optional<Answer> result,
                              std::string email) {
  logFailure("Login - Link android ERROR! ", error);
  Prefs::DeleteKey(keys::eml);
  if (std::exchange(reLink_, true)) {
    ShowDebug("");
    return ShowWarning(WarningTypes::Error, translate("Settings/Backend/AccountBindingError") +
                                                ".\n" + failureText(error));
  }
  engine::log::info("LINK ERROR! TRY UNLINK!");
  account::unlinkDevice(whileAlive(this, [this, result, email](const Answer& answer) {
    if (!answer) {
      ShowDebug("");
      return logFailure("UNLINK ERROR! ", answer);
    }
    engine::log::info("UNLINK SUCCESSED! TRY LINK AGAIN");
    LinkAndroid(result, email);
  }));
}

void BackendLogin::UnlinkAll(bool forgetAll) {
  getResult_ = !account::isSignedIn();
  if (getResult_) return engine::log::info("Unlink stopped: Player not logged in");
  account::unlinkDevice(whileAlive(this, [this](const Answer& answer) {
    answer ? engine::log::info("UNLINK SUCCESSED!") : logFailure("UNLINK ERROR! ", answer);
    getResult_ = true;
  }));
  if (forgetAll) account::forget();
}

engine::Routine BackendLogin::waitUntilUnlinked() {
  UnlinkAll(false);
  while (!getResult_) co_await engine::realSeconds(between);
}

void BackendLogin::signOut() {
  stop(temp_);
  temp_ = start(WaitWhileUnlink());
}

engine::Routine BackendLogin::WaitWhileUnlink() {
  ShowDebug(".");
  UnlinkAll(true);
  while (!getResult_) co_await engine::realSeconds(between);
  PlayerName.clear();
  login_success = false;
  login_fieldPassword->setSilent("");
  storeOption(keys::BackendID, "");
  co_await showAccount();
}

// --- New accounts ---

void BackendLogin::RegisterNewUser_Email() {
  ShowDebug(translate("Settings/Backend/NewUserReg"));
  const std::string email = login_fieldEmail->text();
  account::registerUser(
      email, login_fieldPassword->text(), login_fieldPlayerName->text(),
      whileAlive(this, [this, email](const Answer& answer) {
        if (!answer) return registrationFailed(answer);
        engine::log::info("Register success! Now user is automatically logged in as " + answer.id);
        storeOption(keys::eml, email);
        ShowDebug(translate("Settings/Backend/AccountBinding"));
        ShowWarning(WarningTypes::Error, translate("Settings/Backend/NewUserRegDone"));
        display::close(SignInGO);
        initialized = true;
        LinkAndroid({}, email);
        HideWarning();
      }));
}

void BackendLogin::AddUser() { start(addUser()); }

engine::Routine BackendLogin::addUser() {
  ShowDebug(translate("Settings/Backend/NewUserReg"));
  const std::string email = login_fieldEmail->text(), password = login_fieldPassword->text(),
                    name = login_fieldPlayerName->text();
  co_await waitUntilUnlinked();
  account::addName(email, password, name, whileAlive(this, [this, email](const Answer& answer) {
                     if (!answer) return registrationFailed(answer);
                     storeOption(keys::eml, email);
                     ShowDebug("");
                     ShowWarning(WarningTypes::Error, translate("Settings/Backend/NewUserRegDone"));
                     display::close(SignInGO);
                     LinkAndroid({}, email);
                     HideWarning();
                   }));
}

void BackendLogin::registrationFailed(const Answer& error) {
  logFailure("Register error: ", error);
  ShowDebug("");
  if (error.code == Code::LinkedToAnotherAccount)
    return ShowWarning(WarningTypes::UnlinkAccount,
                       errorWithReason(translate("Settings/Backend/LinkedToAnotherAcc")),
                       upper(translate("Settings/Backend/Unlink")));
  ShowWarning(WarningTypes::CreateAccount, errorWithReason(rejectionText(error)));
}
