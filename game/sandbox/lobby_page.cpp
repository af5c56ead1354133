/*
 * Writes the rooms and players that the network knows into two labels and passes the page's
 * commands on to NetworkConnectManager. Both texts are built anew in each frame, so they follow
 * the network without events or stored state. The manager must exist before the first frame, since
 * lobby() dereferences its instance unchecked.
 */
#include "game/sandbox/lobby_page.h"

#include "engine/core/types/type.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/ui/kit/display.h"

COMPONENT(LobbyPage, rooms, players, Open, Look, Join, Lock, Leave, ToggleReady, NextStartFloor,
          KickLast)

namespace {

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

std::string line(const net::Session& room) {
  const auto token = RoomProtocolToken::of(room);
  // A room whose token can't be read still gets a line, so it can be seen that it exists.
  if (!token) return "?\n";
  // Falls back to the host's name if the room has no title. Two connections of at most four appear
  // as "2/4".
  return (token->roomTitle.empty() ? token->hostNickname : token->roomTitle) + ", " +
         GameManager::charClass(token->hostClassIndex) + " " +
         std::to_string(token->hostLvlCharacter) + ", floor " + std::to_string(token->startFloor) +
         ", " + std::to_string(room.connections) + "/" + std::to_string(token->maxPlayers) +
         (token->hasPassword ? ", locked" : "") + (token->gameWasStarted ? ", started" : "") +
         ", version " + token->gameVersion + "\n";
}

std::string line(const LobbyPlayer& player) {
  const PlayerInfo& state = player.state();
  // The index counts from 0, so the player with index 0 is shown as [1].
  return "[" + std::to_string(state.Index() + 1) + "] " + state.Nickname() + ", " +
         GameManager::charClass(state.ClassIndex()) + " " + std::to_string(state.CharacterLvl()) +
         ", guild " + std::to_string(state.BaseLvl()) + ", colour " +
         std::to_string(state.ColorIndex()) + (state.Ready() ? ", ready" : "") +
         (state.IsHost() ? ", host" : "") + "\n";
}

}  // namespace

void LobbyPage::frame() {
  std::string all;
  if (const net::Session* own = net::session()) all = "In: " + line(*own);
  for (const net::Session& room : net::sessions()) all += line(room);
  // Titles and nicknames are chosen by players, so the text goes through plainText before the
  // labels get it.
  rooms->text(engine::plainText(all));
  all.clear();
  for (const auto& player : LobbyPlayer::all()) all += line(*player);
  players->text(engine::plainText(all));
  lobby().UpdateNetworkStateText();
}

void LobbyPage::Open() { lobby().Btn_ConfirmCreateNewRoom(); }
void LobbyPage::Lock() { lobby().InRoomBtn_ConfirmTokenChanges(); }
void LobbyPage::Leave() { lobby().Btn_RoomLeft(); }
void LobbyPage::Look() { lobby().StartNetwork(false); }

// Joins the first room of the list. A room with a password can take two calls: while the password
// window is shown, a call submits that window instead of choosing a room again.
void LobbyPage::Join() {
  if (net::sessions().empty()) return;
  if (display::isShown(lobby().SetPasswordGo)) return lobby().PasswordWindow_TryJoinBtn();
  lobby().Btn_JoinSession(net::sessions()[0]);
}

void LobbyPage::ToggleReady() {
  if (const auto own = lobby().MyEntity)
    own->get<LobbyPlayer>()->Ready(!own->get<LobbyPlayer>()->Ready());
}

void LobbyPage::NextStartFloor() {
  // Goes through the indexes 0 to 4 and then starts over: 3 leads to 4, and 4 to 0.
  lobby().Btn_SelectStartFloor((lobby().startFloorIndex + 1) % 5);
}

void LobbyPage::KickLast() {
  // Does nothing unless there are at least two players, so someone alone in a room isn't asked to
  // kick themselves.
  if (const auto all = LobbyPlayer::all(); all.size() > 1) lobby().AskKickPlayer(all.back());
}
