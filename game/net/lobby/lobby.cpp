// NetworkConnectManager: the list of rooms, opening one and joining one.
#include "engine/core/time.h"
#include "engine/core/unbuilt.h"
#include "engine/storage/texts.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/prefs.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"

void NetworkConnectManager::Btn_ShowLobby() { UNBUILT(); }
void NetworkConnectManager::PingSessions(const std::vector<net::Session>&) { UNBUILT(); }
void NetworkConnectManager::ClearRoomsList() { UNBUILT(); }
void NetworkConnectManager::UpdateRegionsList() { UNBUILT(); }
void NetworkConnectManager::UpdateGameVersionString() { UNBUILT(); }
void NetworkConnectManager::ChangeNicknameSuccess() { UNBUILT(); }

void NetworkConnectManager::Btn_UpdateRoomsList() {
  ShowProgressText(prgrsRoomsListUpdate.text());
  ClearRoomsList();
  leaveFor(AfterDisconnectProcess::ConnectAsClient);
}

void NetworkConnectManager::Btn_ConfirmCreateNewRoom() {
  if (engine::time::scale() == 0) engine::time::scale(1);
  ShowProgressText(prgrsRoomCreate.text());
  display::show(CreateRoomGo, false);
  display::show(RoomContainer, true);
  display::show(regionsList, false);
  leaveFor(AfterDisconnectProcess::ConnectAsServer);
}

void NetworkConnectManager::Btn_JoinSession(const net::Session& session) {
  for (const auto& window : {askGo, warningGo, progressGo, RoomContainer})
    if (display::isShown(window)) return;
  const auto token = RoomProtocolToken::of(session);
  if (!token || session.connections < 1) return Btn_UpdateRoomsList();
  tempSession = session;
  const std::string own = FileBasedPrefs::GetString(keys::BackendID, "");
  if (!own.empty() && token->playerID == own)
    return ShowWarning(engine::texts::translate("Network/Debug/ErrorSamePlayer"),
                       WarningTypes::_none);
  if (token->hasPassword) {
    if (joinPassword) joinPassword->setSilent("");
    display::write(passwordWarning, "");
    return display::show(SetPasswordGo, true);
  }
  ShowProgressText(prgrsRoomConnect.text());
  display::show(SetPasswordGo, false);
  net::join(session);
}

void NetworkConnectManager::PasswordWindow_TryJoinBtn() {
  if (!tempSession || tempSession->connections < 1) {
    ShowProgressText(prgrsCnctErrorReturn.text());
    return leaveFor(AfterDisconnectProcess::ConnectAsClient);
  }
  const auto token = RoomProtocolToken::of(*tempSession);
  if (token && !token->hasPassword) {
    ShowProgressText(prgrsCnctErrorPassNotNeed.text());
    return net::join(*tempSession);
  }
  ShowProgressText(prgrsRoomConnect.text());
  const auto answer = std::make_shared<RoomJoinToken>();
  answer->password = joinPassword ? joinPassword->text() : "";
  net::join(*tempSession, answer);
}
