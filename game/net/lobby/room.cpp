// NetworkConnectManager: the room that the player has opened or joined.
#include "engine/core/unbuilt.h"
#include "engine/storage/texts.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "game/dungeon/run/run_display.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"

using engine::Ref;

// --- Players ---

Ref<engine::SceneObject> NetworkConnectManager::AddPlayerInRoom(const Ref<net::Entity>&) {
  return UNBUILT();
}
void NetworkConnectManager::RemovePlayerInRoom(const Ref<net::Entity>&) { UNBUILT(); }

void NetworkConnectManager::InRoomUpdatePlayerList() {
  if (const auto token = RoomProtocolToken::current())
    token->SetPlayersCount(int(LobbyPlayer::all().size()));
}

void NetworkConnectManager::ReloadPlayersInRoom() {
  for (const Ref<PlayerContainer>& row : AllPlayers)
    if (row) engine::destroy(Ref<engine::SceneObject>(&row->object()));
  AllPlayers.clear();
}

void NetworkConnectManager::AskKickPlayer(const Ref<LobbyPlayer>& player) {
  tempKickEntity = player;
  ShowAskWindow(
      askWindow_kickPlayer.text() + " " + engine::plainText(player->state().Nickname()) + "?", "",
      "", [this] { AskKickPlayer_Confirm(); }, [this] { AskKickPlayer_Cancel(); });
}

void NetworkConnectManager::AskKickPlayer_Confirm() {
  if (tempKickEntity) return tempKickEntity->SendKickPlayerEvent(false);
  ShowWarning(warnWindow_error.text() + ":\n" + warnWindow_errorPlayerLeaved.text(),
              WarningTypes::_none);
}

void NetworkConnectManager::AskKickPlayer_Cancel() { tempKickEntity = nullptr; }

// --- What the host chooses ---

void NetworkConnectManager::InRoomBtn_ConfirmTokenChanges() {
  display::show(HostSetPasswordGo, false);
  const auto token = RoomProtocolToken::current();
  if (!net::isHost() || !token || !hostPassword) return;
  roomPassword = hostPassword->text();
  token->hasPassword = !roomPassword.empty();
  net::updateSession(token);
}

void NetworkConnectManager::UpdateStartFloorButtons(int index) { startFloorIndex = index; }

void NetworkConnectManager::Btn_SelectStartFloor(int index) {
  constexpr int last = int(std::size(startFloors)) - 1;
  UpdateStartFloorButtons(std::clamp(index, 0, last));
  const auto token = RoomProtocolToken::current();
  if (!net::isHost() || !token) return;
  const auto run = DungeonNetworkManager::Instance;
  if (run && run->isAttached()) run->state().StartFloorIndex(startFloorIndex);
  token->startFloor = startFloors[startFloorIndex];
  net::updateSession(token);
}

// --- Beginning and leaving ---

void NetworkConnectManager::Btn_StartGame() { UNBUILT(); }
void NetworkConnectManager::StartGame() { UNBUILT(); }

void NetworkConnectManager::Btn_RoomLeft() {
  ShowAskWindow(askWindow_returnToLobby.text(), "", "", [this] { RoomLeft(); });
}

void NetworkConnectManager::RoomLeft() {
  leaveFor(AfterDisconnectProcess::ConnectAsClient);
  ClearRoomsList();
  display::show(RoomContainer, false);
  display::show(LobbyContainer, true);
  ShowProgressText(prgrsReturnToLobby.text());
}
