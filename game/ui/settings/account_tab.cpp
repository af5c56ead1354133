// SettingsManager: the account, the player's name, and automatic saving.
#include "engine/core/log.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/profanity.h"
#include "game/foundation/replace_text.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using controls::setSilently, controls::store;
using display::show;
using engine::Ref;
using engine::texts::translate;

namespace {

// loadAccount reads the same keys that the handlers below write, so a changed key has to reach
// both.
constexpr const char *signsIn = "set_logToGpgs", *syncs = keys::set_CloudSync,
                     *savesToServices = keys::set_CloudGameServices;
// Both ends are allowed: lengths of 3 and 20 pass, 2 and 21 don't.
constexpr int shortestName = 3, longestName = 20;

// Returns the message to show, or an empty string if the name is acceptable. The length is tested
// first, so the word filter sees just names of a valid length.
std::string nameProblem(const std::string& name) {
  const int length = engine::texts::length16(name);
  if (length < shortestName) return translate("Settings/Warning/AccountNameShort");
  if (length > longestName) return translate("Settings/Warning/AccountNameLong");
  const engine::WordFilter& filter = profanityFilter();
  if (!filter.finds(name)) return {};
  // The name is already rejected here. This second check merely chooses between the message about
  // capitals and the one about bad words.
  const bool shouts = filter.finds(name, engine::WordFilter::Check::Capitals);
  return replaceAll(
      translate(shouts ? "Settings/Warning/TextCaps" : "Settings/Warning/AccountNameBad"),
      "{[TEXT]}", translate("UI/Words/Name"));
}

// Replaces a translated text.
void say(const engine::SceneObject& object, const std::string& text) {
  const auto label = object.getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
  // Unties the label from its translation term, so that the text set next isn't replaced by the
  // translated one.
  label->term = {};
  label->text(text);
}

engine::Label& captionIn(const engine::SceneObject& object) {
  // Hidden labels count too, because the panel may be switched off while it is read. The object
  // must have a label, as the result isn't checked.
  return *object.getInChildren<engine::Label>(engine::SceneObject::Inactive::Include);
}

// If the name is missing, it is read from the second line of the account's panel.
std::string currentName(SettingsManager& settings) {
  const auto account = settings.BackendAccount();
  if (account && !account->PlayerName.empty()) return account->PlayerName;
  engine::log::error("PlayerName is empty!");
  // Relies on the layout written by ShowAccount, a heading and then the name on the second line:
  // "LOGIN:\nKnight" gives "Knight". The "-" of a signed-out panel has no line break and gives an
  // empty name.
  const std::string panel = captionIn(*settings.login_inAccount).text();
  const std::size_t end = panel.find_first_of("\r\n");
  if (end == panel.npos) return {};
  // A "\r\n" pair counts as one break. In "A:\r\nKnight" the break is found at 2, so the name
  // starts at 4; a single "\n" would be skipped by 1.
  const std::string rest = panel.substr(end + (panel.compare(end, 2, "\r\n") == 0 ? 2 : 1));
  return rest.substr(0, rest.find_first_of("\r\n"));
}

// Switches between the normal view and the editing of the name. The sign-in button is hidden while
// editing, and the button for renaming returns only if the account's login has succeeded. Leaving
// the editor also clears its warning.
void showNameField(SettingsManager& settings, bool editing) {
  show(settings.login_fieldNewNickname, editing);
  show(settings.login_buttonChangeNameFinish, editing);
  const auto account = settings.BackendAccount();
  show(settings.login_buttonChangeName, !editing && account && account->login_success);
  show(settings.login_buttonSignUp, !editing);
  if (!editing) display::write(settings.login_onChangeNicknameWarning, "");
}

// Signing in or out leads to the fortress, so it is not allowed during a run, which would be lost.
void allowToSignIn(SettingsManager& settings) {
  controls::allow(settings.login_buttonSignUp, settings.BackendAccount() && !GameManager::Instance);
}

}  // namespace

// Can be empty, which is why the callers here test the result before using it.
Ref<BackendLogin> SettingsManager::BackendAccount() { return BackendLogin::Instance; }

void SettingsManager::ShowAccount(bool signedIn, const std::string& name) {
  using engine::texts::upper;
  // Must come first: it shows the panel for no account and hides the other whatever signedIn says,
  // and the calls below then set both correctly.
  ShowAccountMessage(upper(translate("Settings/Backend/NotLoggedIn")));
  show(login_noAccount, !signedIn);
  show(login_inAccount, signedIn);
  show(login_buttonChangeName, signedIn);
  show(login_autosaveCloud, signedIn);
  if (!login_inAccount || !login_buttonSignUp) return;
  // currentName reads the name back from the second line when the account has none, so this layout
  // must not change without it.
  say(*login_inAccount, signedIn ? upper(translate("Settings/Tabs/Login")) + ":\n" + name : "-");
  say(login_buttonSignUp->object(),
      upper(translate(signedIn ? "Settings/Backend/Change" : "Settings/Backend/LogIn")));
  login_buttonSignUp->get<engine::Image>()->colour =
      signedIn ? engine::Colour{1, 0.92156863f, 0.015686275f, 1} : engine::Colour{1, 0, 0, 1};
  allowToSignIn(*this);
}

// Swaps the account panel for the message. The buttons keep their state, so ShowAccount is needed
// to bring the signed-in view back.
void SettingsManager::ShowAccountMessage(const std::string& text) {
  show(login_inAccount, false);
  show(login_noAccount, true);
  if (login_noAccount) say(*login_noAccount, text);
}

// Missing values get the same defaults as where they are used.
void SettingsManager::loadAccount() {
  // The switches are filled silently, because a reported change would run the handlers below,
  // which store values and can even start a save. With no stored value, cloud sync is off, while
  // signing in, local saving and saving to the game services are on.
  setSilently(login_gpgs, FileBasedPrefs::GetInt(signsIn, 1) == 1);
  setSilently(login_CloudSync, FileBasedPrefs::GetInt(syncs, 0) == 1);
  setSilently(login_autosaveCloud, BackendLogin::IsCloudAutosaveEnabled());
  setSilently(login_autosaveLocal, FileBasedPrefs::GetInt(keys::set_autosaveLocal, 1) == 1);
  setSilently(login_autosaveGameServices, FileBasedPrefs::GetInt(savesToServices, 1) == 1);
  // Without a provider these two switches have nothing to act on and are hidden; their stored
  // values stay as they are.
  const bool canSignIn = engine::services::provider() != engine::services::Provider::None;
  for (const auto& toggle : {login_gpgs, login_autosaveGameServices}) show(toggle, canSignIn);
  showNameField(*this, false);
  allowToSignIn(*this);
  Login_UpdateLinks();
}

void SettingsManager::Login_OnChangeGPGS() { store(signsIn, login_gpgs); }

void SettingsManager::Login_OnChange_AutosaveLocal() {
  store(keys::set_autosaveLocal, login_autosaveLocal);
  if (login_autosaveLocal && !login_autosaveLocal->value())
    FileBasedPrefs::DeleteKey(keys::fileSaveKept);  // asks again when switched on
}

void SettingsManager::Login_OnChange_AutosaveCloud() {
  store(keys::set_autosaveCloud, login_autosaveCloud);
}

void SettingsManager::Login_OnChange_CloudSync() { store(syncs, login_CloudSync); }

void SettingsManager::Login_OnChange_SaveGameServices() {
  // The value is read directly below, so a missing toggle has to end the method here.
  if (!login_autosaveGameServices) return;
  store(savesToServices, login_autosaveGameServices);
  if (!login_autosaveGameServices->value()) {
    // Switching off also overwrites what was stored under these two keys, so nothing from the time
    // before is left in them.
    for (const char* key : {"autosaveGameServices_day", "autosaveGameServices_hours"})
      FileBasedPrefs::SetInt(key, -1);
    FileBasedPrefs::DeleteKey(keys::platformSaveKept);  // asks again when switched on
  } else if (BaseManager::Instance) {
    // Where a BaseManager exists, switching on saves at once. Elsewhere the choice is merely
    // stored.
    BaseManager::Instance->SavePlatformCloud();
  }
}

void SettingsManager::Login_UpdateLinks() {
  // Each label holds a single underlined link, so they can share the id 0.
  for (const auto& [label, term] :
       {std::pair{txt_link_deleteAccount, "Settings/Account/link_deleteAccount"},
        {txt_link_privacy, "Settings/Account/link_privacy"},
        {txt_link_eula, "Settings/Account/link_eula"}})
    display::write(label, "<u><link=\"0\">" + translate(term) + "</link></u>");
}

void SettingsManager::LoginButton_SignUp() {
  if (const auto account = BackendAccount()) account->ShowSignInScreen();
}

// The order counts: the field is shown, filled silently with the present name, and then checked by
// hand, since a silent fill reports no change. Warning and button are thus right before the player
// types anything.
void SettingsManager::LoginButton_ChangeNickname() {
  showNameField(*this, true);
  login_fieldNewNickname->setSilent(currentName(*this));
  LoginInputField_OnChangeNickname();
  awaitText(*login_fieldNewNickname);
}

void SettingsManager::LoginInputField_OnChangeNickname() {
  // One string drives both results: empty clears the warning and unlocks the button, anything else
  // shows the reason and locks it.
  const std::string objection = nameProblem(login_fieldNewNickname->text());
  login_onChangeNicknameWarning->text(objection);
  login_buttonChangeNameFinish->interactable(objection.empty());
}

void SettingsManager::LoginButton_ChangeNicknameFinish() {
  // The button's state carries the result of the last check, so a rejected name is also stopped
  // when this is called without a click on the button.
  if (!login_buttonChangeNameFinish->interactable()) return;
  if (const auto account = BackendAccount()) account->SetNickName(login_fieldNewNickname->text());
  // The editor closes without waiting for an answer from the account, and the name in the panel
  // isn't rewritten here.
  showNameField(*this, false);
  // The button for finishing has just been hidden, so the selection moves to one outside the
  // editor; otherwise keys and gamepads could be left without a starting point.
  engine::selection::set(&login_buttonChangeName->object());
}

void SettingsManager::LoginButton_ChangeNicknameCancel() {
  // Discards what was typed. The silent fill reports no change, and the warning is cleared by
  // showNameField.
  login_fieldNewNickname->setSilent(currentName(*this));
  showNameField(*this, false);
  engine::selection::set(&login_buttonChangeName->object());
}
