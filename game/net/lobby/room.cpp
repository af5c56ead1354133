// NetworkConnectManager: the players in the room.
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/flow/world_map.h"
#include "game/foundation/profanity.h"
#include "game/net/lobby/custom_dropdown.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/location_row.h"

using engine::Ref;

namespace {

// Slots run from 0 to 3. AddPlayerInRoom refuses a player who would need slot 4.
constexpr int mostRows = 4;

// A Ref turns false once its object is destroyed. Dropping such entries first lets the loops below
// dereference each row without testing it, but it also shifts the later rows down, so a slot
// number must not be kept across this call.
void forgetDestroyed(std::vector<Ref<PlayerContainer>>& rows) {
  std::erase_if(rows, [](const Ref<PlayerContainer>& row) { return !row; });
}

// If two players have the same colour, the one who came first keeps it.
bool mustChangeColour(const LobbyPlayer& player) {
  // The comparison is strict, so a player never clashes with himself and only the later one
  // yields. If players 0 and 2 both have colour 1, this is true for player 2 and false for player
  // 0.
  return std::ranges::any_of(LobbyPlayer::all(), [&](const Ref<LobbyPlayer>& other) {
    return other->GetIndex() < player.GetIndex() && other->playerColor() == player.playerColor();
  });
}

// Only the owner's own row can yield, so each machine moves nothing but its own player to another
// colour. SelectColor runs when the row is new, must yield or shows a different colour than the
// player has; otherwise the selection stays and only the locked entries are refreshed.
void drawColour(PlayerContainer& row, const LobbyPlayer& player, bool isNew) {
  if (!row.choseColorDD) return;
  const bool yields = player.isOwner() && mustChangeColour(player);
  if (isNew || yields || row.choseColorDD->selectedIndex != player.playerColor())
    row.SelectColor(player.playerColor(), yields);
  else
    row.choseColorDD->UpdateLocked();
}

}  // namespace

// --- Rows ---

// Creates a row in the first free slot.
Ref<engine::SceneObject> NetworkConnectManager::AddPlayerInRoom(const Ref<net::Entity>&) {
  if (!playerTemplate) return {};
  forgetDestroyed(AllPlayers);
  // Stops at the first row that is not initialized, or one past the end. With rows 0 and 1
  // initialized and row 2 not, slot is 2 and that row is replaced; with only rows 0 and 1 in the
  // list, slot is also 2 and a new entry is appended.
  std::size_t slot = 0;
  while (slot < AllPlayers.size() && AllPlayers[slot]->initialized) ++slot;
  // The caller gets an empty Ref, so rowOf returns no row and InRoomUpdatePlayerList skips the
  // player.
  if (slot >= mostRows) {
    engine::log::info("!!! AddPlayerInRoom ERROR");
    return {};
  }
  // The unused row's object must go before its slot is overwritten, or it would stay in the scene
  // with nothing in AllPlayers pointing to it.
  if (slot < AllPlayers.size())
    engine::destroy(Ref<engine::SceneObject>(&AllPlayers[slot]->object()));
  else
    AllPlayers.emplace_back();
  const auto row = engine::spawn(playerTemplate, playersRoot);
  AllPlayers[slot] = row->get<PlayerContainer>();
  row->name += " (def index: " + std::to_string(slot) + ")";
  if (const auto colours = AllPlayers[slot]->choseColorDD) colours->selectedIndex = int(slot);
  return row;
}

// Finds the row by the entity of its player. Rows without a player are kept, and a row that
// matches loses both its scene object and its entry.
void NetworkConnectManager::RemovePlayerInRoom(const Ref<net::Entity>& entity) {
  forgetDestroyed(AllPlayers);
  std::erase_if(AllPlayers, [&](const Ref<PlayerContainer>& row) {
    if (!row->lobbyPlayer || row->lobbyPlayer->entity() != entity) return false;
    engine::destroy(Ref<engine::SceneObject>(&row->object()));
    return true;
  });
}

// Returns the player's row, and creates it if missing: when a lobby is opened in a run, the players
// are already there.
Ref<PlayerContainer> NetworkConnectManager::rowOf(const Ref<LobbyPlayer>& player) {
  // PC also counts as missing after its object was destroyed, for example by ReloadPlayersInRoom,
  // so the row is then built anew. The result is still empty if AddPlayerInRoom had no template or
  // no free slot.
  if (!player->PC)
    if (const auto row = AddPlayerInRoom(player->entity()))
      player->PC = row->get<PlayerContainer>();
  return player->PC;
}

// Redraws the whole room from the current token and the list of players, so it can be called after
// any change. Without a token there is no room to draw yet, and nothing happens.
void NetworkConnectManager::InRoomUpdatePlayerList() {
  const auto token = RoomProtocolToken::current();
  if (!token) return;
  drawRoom(*token);
  const auto players = LobbyPlayer::all();
  for (const Ref<LobbyPlayer>& player : players) {
    const int index = player->GetIndex();
    // A player with a negative index gets no row, but still counts in SetPlayersCount below.
    const auto row = index < 0 ? nullptr : rowOf(player);
    if (!row) continue;
    // Must be read before Initialize, so that drawColour learns what the row was before this pass.
    const bool isNew = !row->initialized;
    display::show(row, true);
    row->Initialize(player->entity(), index, player->isOwner(), player->isHost());
    drawColour(*row, *player, isNew);
  }
  NormalizePlayerList();
  token->SetPlayersCount(int(players.size()));
  drawStart();
}

// Puts each row at its player's own place.
void NetworkConnectManager::NormalizePlayerList() {
  forgetDestroyed(AllPlayers);
  for (const Ref<PlayerContainer>& row : AllPlayers) {
    // A row whose player is gone is emptied and hidden here, not destroyed, so it keeps its entry
    // in AllPlayers.
    const auto player = row->lobbyPlayer;
    if (!player || !player->isAttached()) {
      row->Initialize({}, 0, false, false);
      display::show(row, false);
    } else if (const int place = player->GetIndex();
               rootOfDummiesInRoom && place >= 0 && place < rootOfDummiesInRoom->childCount()) {
      // The children of rootOfDummiesInRoom mark the places. A row whose index has no such child
      // stays where it is.
      row->get<engine::RectTransform>()->anchored =
          rootOfDummiesInRoom->child(place)->get<engine::RectTransform>()->anchored;
    }
  }
  // The gamepad selection survives a redraw as long as its row is in use. Otherwise it falls back
  // to this player's own row, or to nothing before MyEntity exists.
  if (gamepad_selectedPlayer && gamepad_selectedPlayer->initialized) return;
  const auto own = MyEntity ? MyEntity->get<LobbyPlayer>() : nullptr;
  gamepad_selectedPlayer = own ? own->PC : nullptr;
}

// Empties and hides the rows but keeps their objects, unlike ReloadPlayersInRoom, which destroys
// them.
void NetworkConnectManager::ClearPlayersList() {
  forgetDestroyed(AllPlayers);
  for (const Ref<PlayerContainer>& row : AllPlayers) {
    row->Initialize({}, 0, false, false);
    display::show(row, false);
  }
}

void NetworkConnectManager::ReloadPlayersInRoom() {
  for (const Ref<PlayerContainer>& row : AllPlayers)
    if (row) engine::destroy(Ref<engine::SceneObject>(&row->object()));
  AllPlayers.clear();
}

void NetworkConnectManager::SelectPlayer(int index) {
  // Needed before the clamp below, whose upper bound would be -1 for an empty list. With three
  // rows, index 5 selects row 2 and index -1 selects row 0.
  if (AllPlayers.empty()) return;
  if (gamepad_selectedPlayer) gamepad_selectedPlayer->SelectGamepad(false);
  gamepad_selectedPlayer =
      AllPlayers[std::size_t(std::clamp(index, 0, int(AllPlayers.size()) - 1))];
  gamepad_selectedPlayer->SelectGamepad(true);
}

// --- The room ---

std::string NetworkConnectManager::titleOf(const RoomProtocolToken& token) const {
  return token.roomTitle.empty() ? GetOtherPlayerRoomTitle(token.hostNickname)
                                 : profanityFilter().clean(token.roomTitle);
}

void NetworkConnectManager::drawRoom(const RoomProtocolToken& token) {
  if (InWorldLobby()) {
    const auto& known = WorldManager::Instance->locationsList;
    // A negative index becomes a huge number in this cast, so the single test below rejects it as
    // well.
    const auto place = std::size_t(token.locationIndex);
    if (place < known.size())
      display::write(roomLocationTitle, engine::texts::upper(known[place]->Name()));
  }
  display::show(lockedMark, token.hasPassword);
  display::show(unlockedMark, !token.hasPassword);
  display::show(nicknameButton, false);
  display::write(GameVersion, "");
  if (changePasswordButton) {
    changePasswordButton->interactable(net::isHost());
    display::show(changePasswordButton->object().child("Btn_Y"), net::isHost());
  }
  display::write(roomTitleText, engine::plainText(titleOf(token)));
  // The token holds a depth, not a button index, so the variant that looks up the depth is used.
  // It also overwrites startFloorIndex with what the token says.
  UpdateStartFloorButtons_Deep(token.startFloor);
  if (freePlaces)
    for (int i = 0; i < freePlaces->childCount(); ++i)
      display::show(freePlaces->child(i), i < token.maxPlayers);
}

// Players who have just joined also count, even if nothing is known about them yet.
bool NetworkConnectManager::isEverybodyReady() {
  const auto players = LobbyPlayer::all();
  // PlayersCount counts connections, while players holds the lobby objects that have arrived. With
  // two guests connected and only one of their objects here, 2 is not 3 and the answer is no. A
  // host alone is never ready.
  return players.size() > 1 && int(players.size()) == PlayersCount() &&
         std::ranges::all_of(players, [](const auto& player) { return player->Ready(); });
}

void NetworkConnectManager::drawStart() {
  display::show(startHostCaption, net::isHost());
  display::show(startReadyIcon, !net::isHost());
  display::show(startClientCaption, !net::isHost());
  // For a guest the button switches his own readiness, so it always works. For the host it starts
  // the run and waits for everybody.
  if (startButton) startButton->interactable(!net::isHost() || isEverybodyReady());
}

// --- Sending somebody away ---

void NetworkConnectManager::AskKickPlayer(const Ref<LobbyPlayer>& player) {
  // Kept as a Ref, so it turns empty if the player's object is destroyed while the question is
  // open. AskKickPlayer_Confirm then warns instead of sending.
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

// --- Leaving ---

void NetworkConnectManager::Btn_RoomLeft() {
  ShowAskWindow(askWindow_returnToLobby.text(), "", "", [this] { RoomLeft(); });
}

void NetworkConnectManager::RoomLeft() {
  // NetworkShutdownDone later picks up ConnectAsClient and starts the network again as a client,
  // which brings the list of rooms back.
  leaveFor(AfterDisconnectProcess::ConnectAsClient);
  ClearRoomsList();
  display::show(RoomContainer, false);
  showList();
  ShowProgressText(prgrsReturnToLobby.text());
}
