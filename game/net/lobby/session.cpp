// NetworkConnectManager: starting and stopping the network, and players joining or leaving.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/combat/difficulty.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/net/chat.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/account_answer.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/settings/settings_manager.h"

using engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

// Used both by StartNetworkCoroutine, while the old connection closes, and by watchStart, while
// the new one opens.
constexpr double patience = 10;        // game seconds for starting or stopping
constexpr float accountPatience = 15;  // game seconds for the account

// The term is a translation key, not text to be shown.
std::string suggestOtherRoom(const char* term) {
  return translate(term) + "\n\n" + translate("Network/Debug/OtherRooms");
}

// Returns why the last network request failed, and what the player can do.
std::string connectionFailureText() {
  switch (net::trouble()) {
    // Leaves the switch for the general "no answer" text at the end.
    case net::Trouble::NoServer:
      break;
    case net::Trouble::TooMuch:
      return translate("Network/Debug/ErrorTooMuch");
    case net::Trouble::Crowd:
      return translate("Network/Debug/ErrorCrowd");
    case net::Trouble::NoRelay:
      return translate("Network/Debug/ErrorNoRelay");
    case net::Trouble::Gone:
      return suggestOtherRoom("Network/Debug/ErrorRoomGone");
  }
  return noAnswerText();
}

}  // namespace

// The lobby can open on the world map or inside a run. Much of this class uses this test to tell
// the two apart.
bool NetworkConnectManager::InWorldLobby() { return !!WorldManager::Instance; }
// The peers do not include this machine, so a player alone counts as 1.
int NetworkConnectManager::PlayersCount() { return net::peerCount() + 1; }

bool NetworkConnectManager::IsShowed() {
  // Can be asked before created() has set Instance; nothing is shown then.
  if (!Instance) return false;
  const auto& all = {Instance->LobbyContainer, Instance->RoomContainer, Instance->askGo,
                     Instance->warningGo, Instance->progressGo};
  return std::ranges::any_of(all, display::isShown);
}

void NetworkConnectManager::created() {
  Instance = this;
  for (const auto& window : {LobbyContainer, RoomContainer, CreateRoomGo, progressGo, warningGo,
                             askGo, debugDeleteCB, debugDeleteBP, debugShutdown})
    display::show(window, false);
  // Inside a run the network may be in use, so it is closed only when there is no GameManager.
  if (!GameManager::Instance) net::leaveNow();
  if (!BackendLogin::Instance && BackendLoginPrefab) engine::spawn(BackendLoginPrefab);
}

// --- Starting ---

void NetworkConnectManager::StartNetwork(bool server) {
  // Only one attempt may run at a time; a second one would start or stop the network under the
  // first.
  stop(starting_);
  starting_ = start(StartNetworkCoroutine(server));
}

// Waits until the old connection is gone, then starts the network in the new role. The result
// comes later, through NetworkStartDone or NetworkStartFailed.
engine::Routine NetworkConnectManager::StartNetworkCoroutine(bool server) {
  const double begun = engine::time::now();
  if (net::connected() && !netShutdownBegin) net::leave();
  while (net::connected() || netShutdownBegin) {
    // begun is never moved forward, so once patience has run out, each further pass forces the
    // network closed again until the loop can end.
    if (engine::time::now() - begun > patience) {
      net::leaveNow();
      netShutdownBegin = false;
      co_await engine::realSeconds(0.5);
    }
    co_await engine::realSeconds(1);
  }
  ShowProgressText(prgrsReConnect.text());
  co_await engine::realSeconds(0.5);
  if (net::isRunning()) {  // it is listing rooms, or stuck
    // This attempt ends here. When the network has stopped, NetworkShutdownDone calls StartNetwork
    // again with the same role.
    leaveFor(server ? AfterDisconnectProcess::ConnectAsServer
                    : AfterDisconnectProcess::ConnectAsClient);
    co_return;
  }
  net::start(server ? net::Role::Host : net::Role::Client);
  if (InWorldLobby()) co_return;
  co_await engine::realSeconds(0.5);
  // This wait has no time limit of its own. It ends with a session, with the next StartNetwork, or
  // when Btn_CloseNetwork stops all routines.
  co_await engine::until([] { return !!net::session(); });  // needed to announce the run
  if (GameManager::Instance) GameManager::Instance->InitializeMultiplayer();
}

void NetworkConnectManager::NetworkStartBegin() {
  GlobalEventListener::NetworkStartBegin();
  ShowProgressText(prgrsServerConnect.text());
  net::registerToken<RoomProtocolToken>();
  net::registerToken<RoomJoinToken>();
  // The watchdog of an earlier start must go first, or it would restart the network in the middle
  // of this one.
  stop(watchdog_);
  watchdog_ = start(watchStart());
}

engine::Routine NetworkConnectManager::watchStart() {
  // Looks at the clock after each two-second wait, so a start that hangs is repeated at the first
  // look after at least 10 game seconds. NetworkStartDone and NetworkStartFailed stop it before
  // that.
  const double begun = engine::time::now();
  do co_await engine::realSeconds(2);
  while (engine::time::now() - begun < patience);
  // The role is not stored, so an open room window stands for the host.
  StartNetwork(display::isShown(RoomContainer));
}

void NetworkConnectManager::NetworkStartDone() {
  stop(watchdog_);
  GlobalEventListener::NetworkStartDone();
  // Rows from the last room must not reach the new one. rowOf builds new ones when players appear.
  ReloadPlayersInRoom();
  ShowProgressText("");
  display::write(roomTitleText, "");
  // The host still has no session at this point; openRoom asks for one. A client gets the list of
  // rooms, and the greeting if the saved value is still 0.
  if (net::isHost()) return openRoom();
  showList();
  if (Prefs::GetInt(keys::HelloMultiplayerBeta, 0) != 0) return;
  const auto greet = [this] {
    ShowWarning(warnWindow_helloMultiplayer.text(), WarningTypes::HelloMultiplayer);
  };
  later("greeting", 0.1, greet, engine::Clock::Real);  // after the list has got the focus
}

void NetworkConnectManager::NetworkStartFailed(const std::string& reason) {
  GlobalEventListener::NetworkStartFailed(reason);
  stop(watchdog_);
  ShowProgressText("");
  // Yes tries again through the list of rooms, and no closes multiplayer altogether.
  ShowAskWindow(
      connectionFailureText() + "\n\n" + translate("Network/Debug/ErrorReconnect"), "", "",
      [this] { Btn_UpdateRoomsList(); }, [this] { Btn_CloseNetwork(); });
}

engine::Routine NetworkConnectManager::WaitBackend() {
  // Looks the instance up at each call, because it may appear only during the wait.
  const auto account = [] { return BackendLogin::Instance; };
  // Ends early once the account has connected or crashed. Otherwise the code below goes on after
  // 15 seconds with whatever is known by then.
  for (float waited = 0; waited < accountPatience; waited += engine::time::step()) {
    if (account() && (account()->connected || account()->crash)) break;
    co_await engine::nextPhysicsStep();
  }
  ShowProgressText("");
  if (!account()) co_return;
  // Three outcomes: signed in opens the lobby, connected without trouble asks the player to sign
  // in, and the rest shows the reason and offers another try.
  if (account()->login_success) co_return Btn_ShowLobby();
  if (account()->connected && account()->trouble.empty()) co_return account()->ShowSignInScreen();
  // Signing in or registering is not possible now.
  const std::string reason = account()->connected ? account()->trouble : noAnswerText();
  ShowAskWindow(reason + "\n\n" + translate("Network/Debug/ErrorReconnect"), "", "",
                [this] { Btn_ShowLobby(); });
}

// --- Stopping ---

void NetworkConnectManager::leaveFor(AfterDisconnectProcess next) {
  // Must be set before leaving, because NetworkShutdownDone reads it to decide what comes next. If
  // no network is running, no shutdown will report back, so that method is called directly.
  afterDisconnectProcess = next;
  net::isRunning() ? net::leave() : NetworkShutdownDone();
}

void NetworkConnectManager::NetworkShutdownBegin(const WhenDone& whenDone,
                                                 const std::string& reason) {
  // Holds StartNetworkCoroutine in its waiting loop until NetworkShutdownDone clears it.
  netShutdownBegin = true;
  GlobalEventListener::NetworkShutdownBegin(whenDone, reason);
  tellEverybodyToLeave();
  whenDone([this] { NetworkShutdownDone(); });
}

// The relay closes the room at once, so the reason must be sent before.
void NetworkConnectManager::tellEverybodyToLeave() {
  if (!net::isHost() || !net::session()) return;
  for (const engine::Ref<LobbyPlayer>& player : LobbyPlayer::all())
    player->SendKickPlayerEvent(true);
}

void NetworkConnectManager::NetworkShutdownDone() {
  using enum AfterDisconnectProcess;
  netShutdownBegin = false;
  // Has to come before the exchange below, which resets the value.
  ShowProgressText(afterDisconnectProcess == _none ? "" : prgrsReConnect.text());
  // Reset before acting, because the cases can lead to leaveFor, which sets a new value. It also
  // makes the next shutdown that nobody asked for arrive as _none.
  switch (std::exchange(afterDisconnectProcess, _none)) {
    case _none:
      // Nobody asked for this shutdown, so the connection was lost. Only a player in a room is
      // told; with no room open there is nothing to leave.
      if (!display::isShown(RoomContainer)) return;
      ShowWarning(warnWindow_errorNet.text() + ":\n\n" + connectionFailureText(),
                  WarningTypes::_none);
      RoomLeft();
      // Set after the warning was opened with _none and RoomLeft has run, so that LeftRoom is the
      // type that remains.
      currentWarnType = WarningTypes::LeftRoom;
      return;
    case ConnectAsServer:
      return StartNetwork(true);
    case ConnectAsClient:
      if (display::isShown(RoomContainer)) showList();
      ClearRoomsList();
      display::show(RoomContainer, false);  // still open if the player was removed
      return StartNetwork(false);
    case DisconnectAll:
      // Nothing is started again here, so the progress text has to be cleared now.
      ShowProgressText("");
      display::show(LobbyContainer, false);
  }
}

void NetworkConnectManager::Btn_CloseNetwork(bool showDebug) {
  netShutdownBegin = false;
  // Set before leaveNow, so that a shutdown reported during that call closes the lobby instead of
  // warning of a lost connection.
  afterDisconnectProcess = AfterDisconnectProcess::DisconnectAll;
  // Also ends a pending start and its watchdog, which would otherwise bring the network back.
  stopAllRoutines();
  net::leaveNow();
  afterDisconnectProcess = AfterDisconnectProcess::_none;  // also if no network was running
  ShowProgressText(showDebug ? translate("UI/Warning/Disconnection") : "");
  display::show(LobbyContainer, false);
  display::show(RoomContainer, false);  // it is shown before the room exists
  if (InWorldLobby()) {
    display::show(WorldManager::Instance->locationsCounter, true);
    // These were set for the run in the room.
    Prefs::SetInt(keys::Endless, 0);
    Prefs::SetInt(keys::oldCurDeep, 0);
    Prefs::SetInt(keys::curDeep, 1);
  }
  // If the network is still stopping, the text stays until NetworkShutdownDone clears it.
  if (!net::isRunning()) ShowProgressText("");
}

// --- The host's room ---

// A guest can continue the run at home, but at the host's place, not the one on his own map.
static void takePlaceOfHost() {
  // Does nothing until the host has started the run. The index comes from the host, so it is
  // checked: with the default limit of 16, place 15 is accepted and place 16 is not.
  const auto room = RoomProtocolToken::current();
  if (!room || !room->gameWasStarted || room->locationIndex < 0 ||
      room->locationIndex >= Prefs::GetInt(keys::maxLocationsInWM, 16))
    return;
  KeptRaid::choosePlace(classOfPlayer(onlyPlayer), room->locationIndex);
  // skipFloorsAbove reads the list of places from the world map, which does not exist inside a
  // run.
  if (NetworkConnectManager::InWorldLobby())
    NetworkConnectManager::skipFloorsAbove(room->locationIndex, room->startFloor);
}

void NetworkConnectManager::openRoom() {
  stop(answering_);  // requests for the previous room
  display::show(RoomContainer, true);
  display::show(CreateRoomGo, false);
  display::write(lobbyLocationTitle, "");

  // With the switch off, a password typed earlier must not lock the room.
  if (newRoomUsePassword && !newRoomUsePassword->value() && newRoomPassword)
    newRoomPassword->text("");
  // The password itself stays on the host. The token, which other players can read, only says
  // whether there is one.
  roomPassword = newRoomPassword ? newRoomPassword->text() : "";
  const int hero = classOfPlayer(onlyPlayer);
  const auto token = std::make_shared<RoomProtocolToken>();
  token->roomTitle = newRoomTitle ? newRoomTitle->text() : "";
  token->hostNickname = ownNickname();
  token->hasPassword = !roomPassword.empty();
  token->hostLvlBase = Prefs::GetInt(keys::guildLvl, 1);
  // A hero without a saved level, or with level 0, is announced as level 1.
  token->hostLvlCharacter = std::max(Prefs::GetInt(keys::realLvl_ + std::to_string(hero), 0), 1);
  // Each room begins at the first floor. Btn_SelectStartFloor changes the token later.
  token->startFloor = startFloors[0];
  token->maxPlayers = newRoomMaxOfPlayers;
  token->hostClassIndex = hero;
  // Inside a run there is no map to ask, so the place comes from the hero's kept raid.
  token->locationIndex =
      InWorldLobby() ? WorldManager::Instance->locationIndex : KeptRaid::placeOf(hero);
  token->gameVersion = Prefs::GetString(keys::version, "");
  token->playerID = Prefs::GetString(keys::BackendID, "");
  token->difficulty = DifficultySettings::GetDifficulty();
  // The answer comes as SessionCreatedOrUpdated or SessionCreationFailed. The session is named by
  // a new GUID, so two rooms can have the same title.
  net::createSession(engine::newLongGuid(), token, newRoomMaxOfPlayers);
}

void NetworkConnectManager::SessionCreatedOrUpdated(const net::Session& session) {
  GlobalEventListener::SessionCreatedOrUpdated(session);
  // A guest comes here for each change of the host's token. takePlaceOfHost waits for the one that
  // says the run has started.
  if (!net::isHost()) {
    takePlaceOfHost();
    return InRoomUpdatePlayerList();
  }
  ShowProgressText("");
  display::show(SetPasswordGo, false);
  // This method runs again for each update, so the manager and the player's entity are created
  // only if they are missing. Btn_SelectStartFloor updates the session itself, and the test of
  // MyEntity keeps that from repeating the first entry.
  if (!DungeonNetworkManager::Instance)
    CustomNetwork::Instantiate(DungeonNetworkManagerPrefab, {0, 0, 0});
  if (!MyEntity) {
    enterRoom();
    Btn_SelectStartFloor(0);
  }
  InRoomUpdatePlayerList();
}

void NetworkConnectManager::SessionCreationFailed() {
  GlobalEventListener::SessionCreationFailed();
  warnOfNetwork("Network/Debug/ErrorCreateRoom");
}

void NetworkConnectManager::ConnectRequest(int request, const std::shared_ptr<net::Token>& token) {
  constexpr std::size_t most = 16;
  // The answers are slow on purpose, so the queue is limited: with 16 waiting, the next request is
  // refused at once.
  if (joinRequests_.size() >= most) return net::refuse(request);
  const auto known = std::dynamic_pointer_cast<RoomJoinToken>(token);
  // A missing token, or one of another type, counts as an empty password. That is enough only for
  // a room without one.
  joinRequests_.push_back({request, known ? known->password : ""});
  // A single routine works through the queue. If it is already running, it will reach the new
  // request by itself.
  if (!answering_) answering_ = start(answerJoinRequests());
}

// One at a time, with a delay after a wrong password. Otherwise, a program could try all passwords.
engine::Routine NetworkConnectManager::answerJoinRequests() {
  // Acts however the routine ends, also when openRoom stops it, so no guest is left without an
  // answer. The queue is emptied before the refusals are sent.
  const engine::OnExit refuseRest([this] {
    for (const JoinRequest& joinRequest : std::exchange(joinRequests_, {}))
      net::refuse(joinRequest.request);
  });
  // The request is removed only after its answer, so the reference to the front stays valid during
  // the wait, while ConnectRequest may add others at the back.
  for (; !joinRequests_.empty(); joinRequests_.pop_front()) {
    const JoinRequest& joinRequest = joinRequests_.front();
    if (roomPassword.empty() || joinRequest.password == roomPassword) {
      answerGuest(joinRequest.request);
      continue;
    }
    // The whole queue waits, not just this guest: behind three wrong passwords, the fourth request
    // is looked at after about 6 seconds.
    co_await engine::realSeconds(2);
    net::refuse(joinRequest.request);
  }
}

// For guests with the right password. Others do not learn whether they could join.
void NetworkConnectManager::answerGuest(int request) {
  const auto room = RoomProtocolToken::current();
  if (!room) return net::refuse(request);
  // PlayersCount includes the host. In a room for 3, the host and two guests make 3, and the next
  // guest is refused.
  const bool isClosed = room->gameWasStarted || PlayersCount() >= net::session()->most;
  // ConnectRefused takes a refusal with a token as "full" or "already begun", and one without a
  // token as a question of the password.
  isClosed ? net::refuse(request, room) : net::accept(request);  // the token contains the reason
}

void NetworkConnectManager::Connected(int connection) {
  GlobalEventListener::Connected(connection);
  const auto room = RoomProtocolToken::current();
  // The run began while he was joining.
  if (net::isHost() && room && room->gameWasStarted) return net::remove(connection);
  ShowProgressText("");
  InRoomUpdatePlayerList();
}

void NetworkConnectManager::Disconnected(int connection) {
  GlobalEventListener::Disconnected(connection);
  ShowProgressText("");
  // The redraw hides the row of the one who left, and the start button is judged again with the
  // new number of players.
  InRoomUpdatePlayerList();
}

// --- Joining a room ---

void NetworkConnectManager::SessionListUpdated(const std::vector<net::Session>& list) {
  GlobalEventListener::SessionListUpdated(list);
  // Inside a run no list is shown to choose from, so the rooms are not pinged.
  if (InWorldLobby()) PingSessions(list);
}

void NetworkConnectManager::SessionConnected(const net::Session& session) {
  GlobalEventListener::SessionConnected(session);
  ChatSystem::ClearChatAndDraft();  // from the last room
  ShowProgressText("");
  display::show(CreateRoomGo, false);
  display::show(SetPasswordGo, false);
  display::show(RoomContainer, true);
  // The player's entity is created once per stay. The redraw comes after it, so that it can
  // include this player.
  if (!MyEntity) enterRoom();
  InRoomUpdatePlayerList();
  if (SettingsManager::NeedVibration(false)) KeyBinding::Vibrate(0.4f, 0.15f, false, 0);
}

void NetworkConnectManager::enterRoom() {
  // If nothing could be spawned, MyEntity stays empty and the next session event tries again.
  if (const auto player = net::spawn(PlayerInfoPrefab, {})) MyEntity = player->get<net::Entity>();
}

void NetworkConnectManager::ConnectRefused(const std::shared_ptr<net::Token>& token) {
  GlobalEventListener::ConnectRefused(token);
  if (token) {
    display::show(SetPasswordGo, false);
    const auto room = std::dynamic_pointer_cast<RoomProtocolToken>(token);
    ShowProgressText("");
    // A token of an unknown type also leads to the "room full" text, because only gameWasStarted
    // selects the other one.
    return ShowWarning(
        suggestOtherRoom(room && room->gameWasStarted ? "Network/Debug/ErrorRunBegun"
                                                      : "Network/Debug/ErrorRoomFull"),
        WarningTypes::_none);
  }
  ShowProgressText("");
  // Without a token the password was missing or wrong. If the window is not open yet, the player
  // has not been asked, so it opens without a warning. If it is open, his attempt failed: it stays
  // open with the warning, ready for another try.
  if (!display::isShown(SetPasswordGo)) return ShowPasswordWindow();  // it has just got one
  display::write(passwordWarning, warnPassError.text());
  awaitText(*joinPassword);
}

void NetworkConnectManager::ConnectFailed() {
  GlobalEventListener::ConnectFailed();
  warnOfNetwork("Network/Debug/ErrorConnect");
}

void NetworkConnectManager::SessionConnectFailed(const net::Session& session) {
  GlobalEventListener::SessionConnectFailed(session);
  warnOfNetwork("Network/Debug/ErrorConnect");
}

// Shared by each failure to create or join a room. Progress and password windows are closed first,
// so that the warning is not left behind them; its text joins what failed with the reason from
// connectionFailureText.
void NetworkConnectManager::warnOfNetwork(const char* term) {
  ShowProgressText("");
  display::show(SetPasswordGo, false);
  ShowWarning(
      warnWindow_errorNet.text() + ":\n\n" + translate(term) + "\n" + connectionFailureText(),
      WarningTypes::_none);
}
