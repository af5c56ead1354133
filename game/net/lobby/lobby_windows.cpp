// NetworkConnectManager: windows for a new room, passwords and the player's name.
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/profanity.h"
#include "game/foundation/replace_text.h"
#include "game/input/key_binding.h"
#include "game/net/chat.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"

using engine::Ref;
using engine::texts::length, engine::texts::translate;
using Check = engine::WordFilter::Check;
using Prefs = FileBasedPrefs;

namespace {

// The title's minimum doesn't apply to an empty title. The limits for names are inclusive, so 3
// and 20 letters both pass, and an empty name is too short.
constexpr int shortestTitle = 5, shortestName = 3, longestName = 20;

// Returns texts like "Room name: choose other words".
std::string complaint(const char* about, const char* word) {
  // The sentence and the word are translated separately; the word then replaces the mark {[TEXT]}
  // in the sentence.
  return replaceAll(translate(std::string("Settings/Warning/") + about), "{[TEXT]}",
                    translate(std::string("UI/Words/") + word));
}

bool hasProfanity(const std::string& text, Check check = Check::All) {
  return profanityFilter().finds(text, check);
}

void setUsable(const Ref<engine::Button>& button, bool on) {
  if (button) button->interactable(on);
}

void empty(const Ref<engine::TextInput>& field) {
  if (field) field->setSilent("");
}

// Sets how the field shows its text, then writes the same text back under the new content type.
// What the player typed stays as it is, and nothing happens if either control is absent.
void applyPasswordVisibility(const Ref<engine::TextInput>& field,
                             const Ref<engine::Toggle>& toggle) {
  if (!field || !toggle) return;
  using Content = engine::TextInput::Content;
  field->content = toggle->value() ? Content::Any : Content::Password;
  field->setSilent(field->text());
}

}  // namespace

// --- A new room ---

void NetworkConnectManager::Btn_ShowCreateNewRoom() {
  display::show(CreateRoomGo, true);
  display::show(LobbyUI, false);
  display::write(newRoomTitleWarning, "");
  display::write(newRoomPasswordWarning, "");
  // The default title is only a placeholder, so the field's text can stay empty; that is why the
  // checks below accept an empty title.
  if (newRoomTitle) display::write(newRoomTitle->placeholder, GetMyRoomTitle());
  empty(newRoomPassword);
  if (newRoomUsePassword)
    newRoomUsePassword->setSilent(Prefs::GetInt(keys::newRoomUsePassword, 0) == 1);
  if (newRoomShowPassword) newRoomShowPassword->setSilent(false);
  // The toggles above were set silently, so their handlers are called by hand. They have to come
  // after the toggles, because they read the values from them.
  OnChangeUsePasswordToggle();
  OnChangeShowPasswordToggle();
  // Index 0 is the choice of 2 players, so each new room starts with the smallest size.
  Btn_NewRoomSelectMaxPlayers(0);
  // Comes after the fields and toggles are filled, since it derives the state of the create button
  // from them.
  CheckCanCreateRoom();
  ChatSystem::ClearChatAndDraft();
}

void NetworkConnectManager::Btn_HideCreateNewRoom() {
  display::show(CreateRoomGo, false);
  // On the world map the player returns to the list of rooms. In a run there is no list to go back
  // to, so the whole lobby is hidden.
  InWorldLobby() ? showList() : display::show(LobbyContainer, false);
}

void NetworkConnectManager::Btn_NewRoomSelectMaxPlayers(int index) {
  // The buttons stand for 2, 3 and 4 players, so index 1 gives a maximum of 3.
  newRoomMaxOfPlayers = index + 2;
  for (int i = 0; i < int(newRoomPlayersMaxArray.size()); ++i) {
    const auto& button = newRoomPlayersMaxArray[std::size_t(i)];
    // The size and colour of each button are set again, so the previous choice loses its highlight
    // without being remembered.
    const bool isChosen = i == index;
    button->get<engine::RectTransform>()->size =
        isChosen ? engine::Vec2{50, 75} : engine::Vec2{45, 50};
    button->get<engine::Image>()->colour =
        isChosen ? engine::Colour{0.41f, 0.47f, 0.57f, 1} : engine::Colour{0.1f, 0.1f, 0.15f, 1};
  }
}

void NetworkConnectManager::CheckCanCreateRoom() {
  const std::string title = newRoomTitle ? newRoomTitle->text() : "";
  const int letters = length(title);
  // An empty title is not short: "" passes, "abcd" with 4 letters is refused and "abcde" passes.
  const bool isShort = letters > 0 && letters < shortestTitle;
  // Only the first matching complaint is shown: length comes before capitals, and capitals before
  // other findings. The narrower check for capitals has to precede the full one to get its own
  // text.
  display::write(newRoomTitleWarning,
                 isShort                                ? warnRoomTitleTooShort.text()
                 : hasProfanity(title, Check::Capitals) ? complaint("TextCaps", "TitleRoom")
                 : hasProfanity(title)                  ? complaint("AccountNameBad", "TitleRoom")
                                                        : "");
  display::write(newRoomPasswordWarning, "");
  const bool usesPassword = newRoomUsePassword && newRoomUsePassword->value();
  // The password only matters while its toggle is on, so words left in a disabled field don't
  // block the button.
  setUsable(createRoomButton, !isShort && !hasProfanity(title) &&
                                  !(usesPassword && newRoomPassword &&
                                    hasProfanity(newRoomPassword->text(), Check::BadWords)));
}

// Runs while the password is typed. It repeats the rules for the title, because both fields
// control the same button and a good password must not enable it for a bad title. Both fields must
// exist.
void NetworkConnectManager::OnChangePasswordProgress() {
  const std::string title = newRoomTitle->text();
  const bool isAllowed = !hasProfanity(newRoomPassword->text(), Check::BadWords);
  display::write(newRoomPasswordWarning, isAllowed ? "" : complaint("AccountNameBad", "Password"));
  setUsable(createRoomButton,
            isAllowed && (title.empty() || length(title) >= shortestTitle) && !hasProfanity(title));
}

void NetworkConnectManager::OnChangeUsePasswordToggle() {
  if (!newRoomUsePassword || !newRoomPassword) return;
  newRoomPassword->interactable(newRoomUsePassword->value());
  // Stored as 1 or 0; Btn_ShowCreateNewRoom reads it back, so the choice is kept for the next
  // room.
  Prefs::SetInt(keys::newRoomUsePassword, newRoomUsePassword->value());
}

void NetworkConnectManager::OnChangeShowPasswordToggle() {
  applyPasswordVisibility(newRoomPassword, newRoomShowPassword);
}

void NetworkConnectManager::Btn_ConfirmCreateNewRoom() {
  // Only a halted clock is set going again; any other time scale is kept.
  if (engine::time::scale() == 0) engine::time::scale(1);
  ShowProgressText(prgrsRoomCreate.text());
  display::show(CreateRoomGo, false);
  display::show(RoomContainer, true);
  ClearPlayersList();
  // The start button gets the look for a host: without the guest's ready icon and caption.
  display::show(startReadyIcon, false);
  display::show(startClientCaption, false);
  display::show(startHostCaption, true);
  // The room isn't opened here. The current session has to end first, and ConnectAsServer tells
  // what follows.
  leaveFor(AfterDisconnectProcess::ConnectAsServer);
}

// --- Password for joining a room ---

void NetworkConnectManager::ShowPasswordWindow() {
  // tempSession must already hold a room with a token, since both are used without a check.
  const auto token = RoomProtocolToken::of(*tempSession);
  display::show(SetPasswordGo, true);
  display::write(joinRoomTitle, quotedTitle(*token));
  empty(joinPassword);
  // The field has just been emptied, so joining stays disabled until
  // PasswordWindow_OnUpdatePassword sees some text.
  setUsable(joinButton, false);
  display::write(passwordWarning, "");
  if (joinShowPassword) joinShowPassword->setSilent(false);
  PasswordWindow_toggleShow();
  awaitText(*joinPassword);
}

void NetworkConnectManager::HidePasswordWindow() { display::show(SetPasswordGo, false); }

void NetworkConnectManager::PasswordWindow_toggleShow() {
  applyPasswordVisibility(joinPassword, joinShowPassword);
}

void NetworkConnectManager::PasswordWindow_OnUpdatePassword() {
  // A warning about the last attempt disappears as soon as the player edits the password.
  display::write(passwordWarning, "");
  setUsable(joinButton, !joinPassword->text().empty());
}

void NetworkConnectManager::PasswordWindow_TryJoinBtn() {
  // The host may have changed or closed the room in the meantime.
  const auto& known = net::sessions();
  // The room is looked up again by its id, because tempSession is a copy from the time when the
  // player chose it.
  const auto found =
      std::ranges::find(known, tempSession ? tempSession->id : "", &net::Session::id);
  if (found == known.end() || found->connections < 1) {
    display::show(SetPasswordGo, false);
    ShowProgressText(prgrsCnctErrorReturn.text());
    // The room is gone or has no connections, so the player starts again as a client instead of
    // joining.
    return leaveFor(AfterDisconnectProcess::ConnectAsClient);
  }
  // The fresh entry replaces the old copy, so the token below and the join itself use the current
  // state of the room.
  tempSession = *found;
  const auto token = RoomProtocolToken::of(*tempSession);
  // The list may not be up to date, so the password is sent anyway.
  ShowProgressText(
      (token && !token->hasPassword ? prgrsCnctErrorPassNotNeed : prgrsRoomConnect).text());
  const auto answer = std::make_shared<RoomJoinToken>();
  // The password travels in a token of its own, next to the join request; without a field it is
  // empty.
  answer->password = joinPassword ? joinPassword->text() : "";
  net::join(*tempSession, answer);
}

// --- Password of the player's own room ---

void NetworkConnectManager::InRoomBtn_ChangePasswordState() {
  const auto token = RoomProtocolToken::current();
  // Only a host with a current room token gets this window.
  if (!net::isHost() || !token) return;
  display::show(HostSetPasswordGo, true);
  display::write(hostPasswordWarning, "");
  if (hostShowPassword) hostShowPassword->setSilent(false);
  display::write(hostRoomTitle, quotedTitle(*token));
  // Starts with the present password, so confirming without an edit keeps it. The two calls below
  // then set the caption, the button and the visibility to match the filled field.
  hostPassword->setSilent(roomPassword);
  InRoomPasswordWindow_OnUpdatePassword();
  InRoomPasswordWindow_toggleShow();
  awaitText(*hostPassword);
}

void NetworkConnectManager::InRoomBtn_HidePassword() { display::show(HostSetPasswordGo, false); }

void NetworkConnectManager::InRoomPasswordWindow_toggleShow() {
  applyPasswordVisibility(hostPassword, hostShowPassword);
}

void NetworkConnectManager::InRoomPasswordWindow_OnUpdatePassword() {
  const std::string password = hostPassword->text();
  const bool isAllowed = !hasProfanity(password, Check::BadWords);
  display::write(hostPasswordWarning, isAllowed ? "" : complaint("AccountNameBad", "Password"));
  setUsable(hostPasswordConfirm, isAllowed);
  const auto caption = hostPasswordConfirm->object().getInChildren<engine::Label>();
  // An empty password is allowed and means that the lock is removed, so the caption tells which of
  // the two actions the button performs.
  display::write(caption,
                 engine::texts::upper((password.empty() ? strPassDisable : strPassUpd).text()));
}

void NetworkConnectManager::InRoomBtn_ConfirmTokenChanges() {
  display::show(HostSetPasswordGo, false);
  const auto token = RoomProtocolToken::current();
  // Checked again, because the session may have ended while the window was open.
  if (!net::isHost() || !token || !hostPassword) return;
  roomPassword = hostPassword->text();
  // The token only tells whether there is a password; the password itself stays in roomPassword.
  // The flag has to be set before updateSession passes the token on.
  token->hasPassword = !roomPassword.empty();
  net::updateSession(token);
  NormalizePlayerList();
}

std::string NetworkConnectManager::quotedTitle(const RoomProtocolToken& token) const {
  return quoted(engine::plainText(titleOf(token)));
}

// --- The player's name ---

void NetworkConnectManager::Btn_ChangeNicknameStart() {
  display::show(NicknameGo, true);
  empty(newNickname);
  display::show(nicknameFindings, false);
  display::write(nicknameWarning, "");
  // The present name is only a placeholder. The field itself is empty, so the confirm button stays
  // disabled until a valid name is typed.
  display::write(newNickname->placeholder, engine::plainText(ownNickname()));
  setUsable(nicknameConfirm, false);
  awaitText(*newNickname);
}

void NetworkConnectManager::Btn_HideNickname() { display::show(NicknameGo, false); }

void NetworkConnectManager::ChangeNickname_CheckNick() {
  const std::string name = newNickname->text();
  const int letters = length(name);
  const bool isWrong = hasProfanity(name);
  // The findings repeat the typed name with the refused parts in red. They appear independently of
  // the warning below, which may be about the length instead.
  display::show(nicknameFindings, isWrong);
  if (isWrong)
    display::write(nicknameFindings, profanityFilter().mark(engine::plainText(name),
                                                            "<b><color=red>", "</color></b>"));
  // Length is reported first: a name of 2 letters gets the "short" text and one of 21 the "long"
  // text, even if it also contains refused words.
  display::write(
      nicknameWarning,
      letters < shortestName  ? translate("Settings/Warning/AccountNameShort")
      : letters > longestName ? translate("Settings/Warning/AccountNameLong")
      : isWrong
          ? complaint(hasProfanity(name, Check::Capitals) ? "TextCaps" : "AccountNameBad", "Name")
          : "");
  // Uses the same conditions as the warning, so the button is enabled exactly when no complaint
  // applies.
  setUsable(nicknameConfirm, !isWrong && letters >= shortestName && letters <= longestName);
}

void NetworkConnectManager::Btn_ChangeNicknameConfirm() {
  // Only passes the name to the account. The window stays open until ChangeNicknameSuccess stores
  // the name and closes it; without an account nothing happens.
  if (const auto account = BackendLogin::Instance) account->SetNickName(newNickname->text());
}

// The account may also have been renamed in the settings, without this window.
void NetworkConnectManager::ChangeNicknameSuccess() {
  // Has to be tested before the window is hidden. If the window is closed, the field may hold an
  // old draft, which must not overwrite the saved name.
  if (display::isShown(NicknameGo)) Prefs::SetString(keys::playerName, newNickname->text());
  display::show(NicknameGo, false);
  drawNickname();
}
