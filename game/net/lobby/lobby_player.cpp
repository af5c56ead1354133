/*
 * Joins a player's networked state to his row in the lobby and to the messages sent about him. On
 * attaching, a player takes a row if a lobby is open, listens to his state and, if he belongs to
 * this game, fills that state in; later changes redraw the row. A routine then waits for the
 * network manager, for the other players and at last for the run, which it counts in the
 * statistics. Kicking and chat travel as events on the player's entity and end in the OnEvent
 * overloads. The row and the lobby can both be missing, so the drawing methods test for them.
 */
#include "game/net/lobby/lobby_player.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/profanity.h"
#include "game/foundation/show.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/statistics.h"
#include "game/net/character_net_controller.h"
#include "game/net/chat.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/lobby_rules.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/result/death_screen.h"

COMPONENT(LobbyPlayer)

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

constexpr double goodbye = 2;  // real seconds until a player who does not leave is removed
// The highest place, counted from 0.
constexpr int lastPlace = 4;

Ref<NetworkConnectManager> lobby() { return NetworkConnectManager::Instance; }

}  // namespace

// Without a stored name, the player goes by the name of his chosen class.
std::string ownNickname() {
  return Prefs::GetString(keys::playerName, GameManager::charClass(classOfPlayer(onlyPlayer)));
}

std::vector<Ref<LobbyPlayer>> LobbyPlayer::all() {
  std::vector<Ref<LobbyPlayer>> players;
  for (const Ref<net::Entity>& entity : net::entities())
    if (const auto player = entity->get<LobbyPlayer>()) players.push_back(player);
  // Players with the same index keep their order in net::entities().
  std::ranges::stable_sort(players, {}, [](const auto& player) { return player->GetIndex(); });
  return players;
}

int LobbyPlayer::GetIndex() const { return isAttached() ? state().Index() : -1; }
bool LobbyPlayer::isHost() const {
  constexpr int hostNumber = 1;
  return isAttached() && entity()->owner() == hostNumber;
}
int LobbyPlayer::playerColor() const { return isAttached() ? state().ColorIndex() : -1; }
bool LobbyPlayer::Ready() const { return isAttached() && state().Ready(); }
// Unlike the getter, this does not test isAttached, so the caller needs a player who is still in
// the session.
void LobbyPlayer::Ready(bool ready) { state().Ready(ready); }
bool LobbyPlayer::PerkSelectDone() const { return isAttached() && state().PerkSelectDone(); }
void LobbyPlayer::PerkSelectDone(bool done) { state().PerkSelectDone(done); }

// --- Coming and going ---

void LobbyPlayer::Attached() {
  // The row is taken before the listeners are added, so that their reactions already have
  // something to draw in. The listeners in turn come before introduce, whose changes they are
  // meant to see.
  if (lobby())
    if (const auto row = lobby()->AddPlayerInRoom(entity())) PC = row->get<PlayerContainer>();
  listenTo("Nickname", &LobbyPlayer::drawName);
  listenTo("ColorIndex", &LobbyPlayer::ChangeColor);
  listenTo("ClassIndex", &LobbyPlayer::drawClass);
  listenTo("BaseLvl", &LobbyPlayer::drawLevels);
  listenTo("CharacterLvl", &LobbyPlayer::drawLevels);
  listenTo("Index", &LobbyPlayer::updateList);
  listenTo("Ready", &LobbyPlayer::OnReady);
  if (isOwner()) introduce();
  updateList();
  start(WaitLobbyManager());
}

void LobbyPlayer::introduce() {
  PlayerInfo& own = state();
  const int hero = classOfPlayer(onlyPlayer);
  // The own place is proposed as the colour. Other players may not be known yet, so
  // WaitLobbyManager checks the colour once more.
  own.ColorIndex(LobbyManager::CheckSelectedColor(entity(), net::ownPlace()));
  own.Nickname(ownNickname());
  // The host counts as ready from the start, while clients begin as not ready.
  own.Ready(net::isHost());
  own.BaseLvl(Prefs::GetInt(keys::guildLvl, 1));
  own.CharacterLvl(Prefs::GetInt(keys::realLvl_ + std::to_string(hero), 0));
  own.IsHost(net::isHost());
  // Places past the last one share it: place 6 becomes 4.
  own.Index(std::min(net::ownPlace(), lastPlace));
  own.ClassIndex(hero);
  own.PlayerID(Prefs::GetString(keys::BackendID, ""));
}

engine::Routine LobbyPlayer::WaitLobbyManager() {
  co_await engine::until([] { return !!DungeonNetworkManager::Instance; });
  auto& players = DungeonNetworkManager::Instance->lobbyPlayers;
  // The player is looked up first, so that he is not listed twice.
  if (std::ranges::find(players, Ref(this)) == players.end()) players.emplace_back(this);
  OnReady();
  if (isOwner()) {
    // The colour can be compared with everybody's only when as many players have attached as the
    // room counts.
    co_await engine::until(
        [] { return int(all().size()) >= NetworkConnectManager::PlayersCount(); });
    state().ColorIndex(LobbyManager::CheckSelectedColor(entity(), state().ColorIndex()));
  }
  // Has to be read before the wait below, after which GameManager::Instance is always set. If the
  // run had already begun, only allRaids_asRaid is counted, so that allRaids does not count the
  // same run twice.
  const bool isRunBegun = bool(GameManager::Instance);  // begun alone, and already counted
  co_await engine::until([] { return !!GameManager::Instance; });
  initialed = true;
  if (!isOwner()) co_return;
  using Statistics = CharacterStatisticDatabase;
  if (!isRunBegun) Statistics::AddValue_All_Simple(Statistics::StatisticTypes::allRaids, false);
  Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::allRaids_asRaid, false);
  // Stores 2 for the host and 1 for a client; Detached sets it back to 0.
  storeOption(keys::sharedRun, net::isHost() ? 2 : 1);
}

void LobbyPlayer::Detached() {
  if (isOwner()) storeOption(keys::sharedRun, 0);
  // If the own player goes or the whole session ends, there is nobody left to tell and no single
  // row to remove.
  if (!net::connected() || !net::session() || isOwner()) return;
  // Comes before the test for the lobby, because the notice is also wanted in a run without one.
  announceLeaving();
  if (!lobby()) return;
  lobby()->RemovePlayerInRoom(entity());
  lobby()->InRoomUpdatePlayerList();
}

// Only in a run. In the lobby, it is enough that his row disappears.
void LobbyPlayer::announceLeaving() {
  if (!GameManager::Instance || DeathScreenNew::isOpen()) return;
  show::notice(
      engine::texts::format(engine::texts::translate("Network/UI/AllyLeft"), {shownName()}),
      {1, 1, 1, 1}, {}, 8);
}

// --- His row ---

void LobbyPlayer::listenTo(const char* property, void (LobbyPlayer::*reaction)()) {
  // The number passed by the listener is ignored, since each reaction reads the current state
  // itself.
  state().changed(property).add(
      this, std::function<void(int)>([this, reaction](int) { (this->*reaction)(); }));
}

void LobbyPlayer::drawRow() {
  drawName();
  drawClass();
  drawLevels();
  if (PC) PC->ChangeReadyState(Ready());
}

std::string LobbyPlayer::shownName() const {
  return engine::plainText(profanityFilter().clean(state().Nickname()));
}

void LobbyPlayer::drawName() {
  // Places count from 0 but are shown from 1, so the player at place 0 appears as "[1]  Name".
  if (PC)
    display::write(PC->Title, "[" + std::to_string(state().Index() + 1) + "]  " + shownName());
}

void LobbyPlayer::drawClass() {
  if (!PC || !PC->charIcon || !lobby()) return;
  const auto& icons = lobby()->charIcons;
  // A negative class index turns into a huge unsigned number, so the one comparison below rejects
  // it as well as an index past the end, and the icon stays empty.
  const auto icon = std::size_t(state().ClassIndex());
  PC->charIcon->picture = icon < icons.size() ? icons[icon] : nullptr;
}

void LobbyPlayer::drawLevels() {
  if (!PC) return;
  display::write(PC->lvl_Base, std::to_string(state().BaseLvl()));
  display::write(PC->lvl, std::to_string(state().CharacterLvl()));
}

void LobbyPlayer::ChangeColor() {
  // In a run, the hero has to take on the new colour too, not just the row.
  if (NetCharacter) NetCharacter->LoadColors();
  updateList();
}

void LobbyPlayer::OnReady() {
  if (!lobby() || !PC) return;
  PC->ChangeReadyState(Ready());
  if (net::isHost()) updateList();
}

void LobbyPlayer::updateList() {
  if (lobby()) lobby()->InRoomUpdatePlayerList();
}

// --- Sending him away ---

void LobbyPlayer::SendKickPlayerEvent(bool serverDisconnect) {
  // Only the host can send a player away, and the event goes to that player's game alone.
  if (!net::isHost() || !isAttached()) return;
  LobbyEvent_KickPlayer event(entity(), net::EntityTargets::OnlyOwner,
                              net::Reliability::ReliableOrdered);
  event.ServerDisconnect(serverDisconnect);
  event.Send();
  // When the host is leaving, or the player is the host's own, nobody is removed by force.
  // Otherwise the connection's number is copied now, because the entity may be gone when the two
  // seconds are over.
  if (serverDisconnect || isOwner()) return;
  // In case a modified game ignores the message.
  later(
      "goodbye", goodbye, [player = entity()->owner()] { net::remove(player); },
      engine::Clock::Real);
}

void LobbyPlayer::OnEvent(LobbyEvent_KickPlayer& event) {
  // Only the game of the player concerned reacts, and not on the host.
  if (!net::isClient() || !isOwner() || !net::session()) return;
  // The next step has to be set before net::leave, so that it is known when the connection ends.
  // Outside the room window, the player leaves without a warning.
  if (lobby() && display::isShown(lobby()->RoomContainer)) {
    lobby()->afterDisconnectProcess =
        NetworkConnectManager::AfterDisconnectProcess::ConnectAsClient;
    lobby()->ShowWarning(
        engine::texts::translate(event.ServerDisconnect() ? "Network/Debug/warnHostLeft"
                                                          : "Network/Debug/warnHostDisconnected") +
            "\n\n" + engine::texts::translate("Network/Debug/OtherRooms"),
        NetworkConnectManager::WarningTypes::_none);
  }
  net::leave();
}

// --- Chat ---

void LobbyPlayer::SendMessageToChat(const std::string& message) {
  if (!net::connected()) return;
  // The sender's own game is left out, so it does not receive its own message back.
  Chat_SendMessage event(entity(), net::EntityTargets::EveryoneExceptOwnerAndController,
                         net::Reliability::ReliableOrdered);
  event.Sender(GetIndex());
  event.Message(message);
  event.Send();
}

// The message is from this player, whatever the event says about its sender.
void LobbyPlayer::OnEvent(Chat_SendMessage& event) {
  if (net::connected()) ChatSystem::SendMessageFunction(Ref(this), event.Message(), false);
}
