// NetworkConnectManager: the list of rooms, and joining one.
#include "game/foundation/keys/lobby.h"
#include "engine/core/types/type.h"
#include "engine/net/server.h"
#include "engine/platform/account.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/flow/kept_raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/profanity.h"
#include "game/heroes/chosen_class.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/location_row.h"

using engine::Ref;
using engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;

namespace {

// Returns the room's place, or empty if this game does not know it.
Ref<LocationsClass> placeOf(const net::Session& session) {
  // The index comes from the host's token, so it is tested against this game's own list. With 5
  // known places, 0 to 4 are accepted, while -1, 5 or a missing token give an empty result.
  const auto token = RoomProtocolToken::of(session);
  const auto& known = WorldManager::Instance->locationsList;
  if (!token || token->locationIndex < 0 || token->locationIndex >= int(known.size())) return {};
  return known[std::size_t(token->locationIndex)];
}

}  // namespace

// --- Opening the lobby ---

void NetworkConnectManager::Btn_ShowLobby() {
  display::write(GameVersion, "");
  // Ends a WaitBackend left from an earlier press, so that two waits do not run side by side.
  stopAllRoutines();
  const auto account = BackendLogin::Instance;
  const bool isSignedIn = account && account->login_success && engine::account::isSignedIn();
  if (InWorldLobby())
    KeptRaid::choosePlace(classOfPlayer(onlyPlayer), WorldManager::Instance->locationIndex);
  // Signing in is tried again before the branches below, because they read the account's connected
  // and crash flags.
  if (!isSignedIn && account && !account->trouble.empty()) account->SignInAgain();
  // The first branch that fits decides: wait for a backend that has neither connected nor crashed,
  // then sign in, then ask about the missing name, and only then open the lobby.
  if (!isSignedIn && account && !account->connected && !account->crash) {
    ShowProgressText(translate("Network/UI/Authentication"));
    start(WaitBackend());
  } else if (!isSignedIn) {
    ShowProgressText("");
    ShowLoginScreen();
  } else if (Prefs::GetString(keys::playerName, "").empty()) {
    ShowLogScreenAsk();
  } else if (InWorldLobby()) {
    ShowLobby();
    ClearRoomsList();
    ShowProgressText(prgrsRoomsListUpdate.text());
    // With a connection already open, it goes through leaveFor and does not start the client a
    // second time on top of it.
    if (net::connected()) return leaveFor(AfterDisconnectProcess::ConnectAsClient);
    net::start(net::Role::Client);
  } else {
    // ShowLobby hides the window for a new room along with the others, so it has to run before the
    // call that opens that window.
    ShowLobby();
    Btn_ShowCreateNewRoom();
  }
}

void NetworkConnectManager::ShowLogScreenAsk() {
  ShowAskWindow(
      translate("Network/UI/NeedAccount") + "\n\n" + translate("UI/Warning/Continue") + "?", "", "",
      [this] { ShowLoginScreen(); });
}

void NetworkConnectManager::ShowLoginScreen() {
  if (const auto account = BackendLogin::Instance) account->ShowSignInScreen();
}

void NetworkConnectManager::ShowLobby() {
  // CreateRoomGo has to be hidden before showList, which shows LobbyUI only while that window is
  // closed.
  for (const auto& window :
       {RoomContainer, CreateRoomGo, SetPasswordGo, HostSetPasswordGo, askGo, NicknameGo})
    display::show(window, false);
  showList();
  if (InWorldLobby()) display::show(WorldManager::Instance->locationsCounter, false);
  display::write(roomLocationTitle, "");
}

// Shows the list with the current place and nickname.
void NetworkConnectManager::showList() {
  display::show(LobbyContainer, true);
  if (InWorldLobby())
    display::write(lobbyLocationTitle, upper(WorldManager::Instance->selected().Name()));
  display::show(LobbyUI, !display::isShown(CreateRoomGo));
  display::show(nicknameButton, true);
  drawNickname();
  UpdateGameVersionString();
}

void NetworkConnectManager::drawNickname() {
  if (!nicknameButton) return;
  using Inactive = engine::SceneObject::Inactive;
  // The label also reads tags such as <color>, so the nickname goes through plainText after the
  // profanity filter. Inactive::Include finds the label even while it is hidden.
  display::write(nicknameButton->getInChildren<engine::Label>(Inactive::Include),
                 engine::plainText(profanityFilter().clean(ownNickname())));
}

void NetworkConnectManager::UpdateGameVersionString() {
  // A hero without a saved level gives 0 here and is shown as level 1.
  const int level =
      std::max(Prefs::GetInt(keys::realLvl_ + std::to_string(classOfPlayer(onlyPlayer)), 0), 1);
  display::write(GameVersion, "<color=white>Quarrydeep [" + Prefs::GetString(keys::version, "") +
                                  "]</color>\n<size=20>" + translate("Network/UI/LvlBaseShort") +
                                  ": " + std::to_string(Prefs::GetInt(keys::guildLvl, 1)) + "\n" +
                                  translate("Network/UI/LvlCharacterShort") + ": " +
                                  std::to_string(level) + "</size>");
}

std::string NetworkConnectManager::GetMyRoomTitle() const {
  return strRoomOfPlayer.text() + " " + profanityFilter().clean(ownNickname());
}

std::string NetworkConnectManager::GetOtherPlayerRoomTitle(const std::string& hostName) const {
  return strRoomOfPlayer.text() + " " + profanityFilter().clean(hostName);
}

// --- The list ---

// Rooms of the chosen place come first, then those of other places in order. Each room keeps its
// row, so that nobody joins the wrong one by accident.
void NetworkConnectManager::PingSessions(const std::vector<net::Session>& list) {
  if (!rooms) return;
  const int here = int(WorldManager::Instance->selected().location);
  const int known = int(WorldManager::Instance->locationsList.size());
  std::vector<std::pair<int, const net::Session*>> sorted;  // by place; -1: the chosen one
  // Sessions without a token or with an unknown place are left out. With place 2 chosen, rooms at
  // 0, 2, 1, 2 get the keys 0, -1, 1, -1 and are sorted to -1, -1, 0, 1. The sort is stable, so
  // rooms of the same place stay in the order in which they came.
  for (const net::Session& session : list)
    if (const auto place = placeOf(session)) {
      const int value = int(place->location);
      if (value == here || value < known) sorted.emplace_back(value == here ? -1 : value, &session);
    }
  std::ranges::stable_sort(sorted, {}, [](const auto& room) { return room.first; });

  std::map<std::string, Ref<engine::SceneObject>> old;
  // The children are copied first, because destroying rows may change the list during the loop.
  // The word "class" is needed, since RoomContainer alone names the window that is a member here.
  // Children that are not rooms, such as the separator, are destroyed and made anew below.
  for (engine::SceneObject* row : std::vector(rooms->children().begin(), rooms->children().end()))
    if (const auto room = row->get<class RoomContainer>())
      old[room->session_id] = row;
    else
      engine::destroy(Ref(row));
  // True for the first answer after ClearRoomsList, which leaves neither rows nor the notice. It
  // has to be read before new rows and the notice are shown.
  const bool isAwaited = old.empty() && !emptyNotice->object().isActive();

  int position = 0, place = 0;
  Ref<engine::SceneObject> first;
  for (const auto& [where, session] : sorted) {
    // The separator goes only between the last room of the chosen place and the first of another.
    // For the keys -1, -1, 0, 1 it comes before the third room; before the fourth, the previous
    // key is 0, so there is no second one.
    const bool isFirstOfOthers = position > 0 && where != -1 && sorted[0].first == -1 &&
                                 sorted[std::size_t(position - 1)].first == -1;
    if (isFirstOfOthers) engine::spawn(separatorTemplate, rooms)->siblingIndex(place++);
    // Taking the row out leaves an empty entry in the map, so the loop at the end destroys only
    // rows whose rooms are gone. If an id came twice, its second room would get a new row.
    auto row = std::exchange(old[session->id], {});
    if (!row) row = engine::spawn(roomTemplate, rooms);
    // The sibling index also counts the separator, but the number shown to the player does not:
    // after two rooms and a separator, the next row has sibling index 3 and number 3.
    row->siblingIndex(place++);
    const auto room = row->get<class RoomContainer>();
    // The token can be dereferenced without a test, because placeOf has already dropped sessions
    // that have none.
    room->Initialize(++position, *session, session->id, *RoomProtocolToken::of(*session));
    if (!first && room->join->isUsable()) first = &room->join->object();
  }
  for (const auto& [id, row] : old)
    if (row) engine::destroy(row);
  selectFirst(first, isAwaited);
  showEmptyNotice(sorted.empty());
  ShowProgressText("");
}

// Selects the first room for gamepads, or the button for a new one.
void NetworkConnectManager::selectFirst(const Ref<engine::SceneObject>& room, bool wasAwaited) {
  const Ref<engine::SceneObject> otherwise(&createRoom->object());
  LobbyContainer->get<WindowLayer>()->firstSelected = room ? room : otherwise;
  const auto selected = engine::selection::get();
  // A later update leaves a valid selection where it is. The selection moves only if it is missing
  // or hidden, or if it rested on the button for a new room while the first answer was awaited.
  if (room &&
      (!selected || !selected->isActiveInHierarchy() || (wasAwaited && selected == otherwise)))
    engine::selection::set(room);
}

// If the game uses its own local server, no other player can see its rooms.
void NetworkConnectManager::showEmptyNotice(bool isEmpty) {
  display::show(emptyNotice, isEmpty);
  display::write(emptyNotice,
                 translate(net::server::isOwn() ? "Network/UI/NoServer" : "Network/UI/NoRooms"));
}

// Hides the notice as well, because PingSessions takes "no rows and no notice" to mean that an
// answer is still awaited.
void NetworkConnectManager::ClearRoomsList() {
  if (rooms) engine::destroyChildren(*rooms);
  display::show(emptyNotice, false);
}

void NetworkConnectManager::Btn_UpdateRoomsList() {
  ShowProgressText(prgrsRoomsListUpdate.text());
  ClearRoomsList();
  leaveFor(AfterDisconnectProcess::ConnectAsClient);
}

// --- Joining ---

void NetworkConnectManager::Btn_JoinSession(const net::Session& session) {
  // A press is ignored while a question, a warning, the progress window or a room is open, so that
  // a second press does not start another join.
  for (const auto& window : {askGo, warningGo, progressGo, RoomContainer})
    if (display::isShown(window)) return;
  ClearPlayersList();
  const auto token = RoomProtocolToken::of(session);
  // A session without a token or connections cannot be joined, so the list is requested again.
  if (!token || session.connections < 1) return Btn_UpdateRoomsList();
  // Stored before the password check, because that branch returns without reaching net::join.
  tempSession = session;
  drawStart();
  const std::string own = Prefs::GetString(keys::BackendID, "");
  // An empty own ID is not compared: players without an ID send an empty one too, and would all
  // look like the same player.
  if (!own.empty() && token->playerID == own)
    return ShowWarning(translate("Network/Debug/ErrorSamePlayer"), WarningTypes::_none);
  if (token->hasPassword) return ShowPasswordWindow();
  ShowProgressText(prgrsRoomConnect.text());
  display::show(SetPasswordGo, false);
  net::join(session);
}
