// NetworkConnectManager: choosing the start floor, and starting the run.
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/combat/difficulty.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/raid.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/lobby_rows.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/net/lobby/token.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/multiplayer_history.h"
#include "game/ui/kit/display.h"
#include "game/ui/rows/location_row.h"

using engine::Ref, engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

// The highest index into startFloors, not a depth.
constexpr int lastFloor = int(std::size(NetworkConnectManager::startFloors)) - 1;

// The name is part of the saved "Endless" key and of the scene name, so both depend on the enum's
// spelling. Needs the world map to be loaded.
std::string chosenPlace() { return engine::enumName(WorldManager::Instance->selected().location); }

}  // namespace

// --- The floor ---

void NetworkConnectManager::UpdateStartFloorButtons(int index) {
  // Only a host on the world map can choose. For others each button is closed, but the chosen
  // floor is still highlighted.
  const bool canChoose = net::isHost() && InWorldLobby();
  const int deepest = canChoose ? Prefs::GetInt(chosenPlace() + "Endless", 0) : 0;
  for (int i = 0; i < int(startFloorList.size()); ++i) {
    const auto& button = startFloorList[std::size_t(i)];
    // The first floor is open to every host who can choose. Another one opens once the saved depth
    // reaches it: for a start floor of 10, a saved 9 keeps it closed and 10 opens it.
    const bool isOpen = canChoose && (i == 0 || deepest >= startFloors[i]);
    button->interactable(isOpen);
    if (i > 0) display::show(button->object().child(1), canChoose && !isOpen);
    button->get<engine::Image>()->colour =
        i == index ? engine::Colour{} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
    constexpr float bright = 1, faint = 0.35f;
    // The chosen number stays bright even on a closed button, so guests can see which floor the
    // host picked.
    if (const auto number = button->object().getInChildren<engine::Label>())
      number->colour.a = isOpen || i == index ? bright : faint;
  }
  startFloorIndex = index;
}

void NetworkConnectManager::UpdateStartFloorButtons_Deep(int depth) {
  // A depth that is not in startFloors selects the first floor.
  const auto* found = std::ranges::find(startFloors, depth);
  UpdateStartFloorButtons(found == std::end(startFloors) ? 0 : int(found - startFloors));
}

void NetworkConnectManager::Btn_SelectStartFloor(int index) {
  const auto isOpen = [&](int i) {
    return startFloorList.empty() || startFloorList[std::size_t(i)]->interactable();
  };
  // Clamped first, so that the index is valid for both lists, then lowered to the nearest open
  // floor. If 3 is asked for and both 3 and 2 are closed, the result is 1. Index 0 is accepted
  // without a test, so the loop always ends.
  index = std::clamp(index, 0, lastFloor);
  while (index > 0 && !isOpen(index)) --index;
  markStartFloor(index);
  UpdateStartFloorButtons(index);
  // Guests stop here, with only their own buttons changed. The host passes the choice on twice: as
  // an index in the state of the run, and as a depth in the token.
  const auto token = RoomProtocolToken::current();
  if (!net::isHost() || !token) return;
  const auto run = DungeonNetworkManager::Instance;
  if (run && run->isAttached()) run->state().StartFloorIndex(startFloorIndex);
  // Must follow each choice, because drawRoom sets the buttons and startFloorIndex back to the
  // token's floor at the next redraw.
  token->startFloor = startFloors[startFloorIndex];
  net::updateSession(token);
}

void NetworkConnectManager::markStartFloor(int index) {
  // The mark is for gamepads only. Its two children show whether a lower floor exists and whether
  // the next one is open.
  const bool isShown = KeyBinding::menusUseGamepad() && !startFloorList.empty();
  display::show(startFloorMark, isShown);
  if (!isShown || !startFloorMark) return;
  const auto next = std::size_t(index) + 1;
  startFloorMark->position(startFloorList[std::size_t(index)]->object().position());
  display::show(startFloorMark->child(0), index > 0);
  display::show(startFloorMark->child(1),
                next < startFloorList.size() && startFloorList[next]->interactable());
}

// --- Starting the run ---

void NetworkConnectManager::Btn_StartGame() {
  // Without the world map a run is already going on, so the button only closes the lobby.
  if (!InWorldLobby()) return display::show(LobbyContainer, false);
  const auto run = DungeonNetworkManager::Instance;
  if (!net::connected() || !run || !run->isAttached()) return;
  if (net::isHost())
    ShowAskWindow(askWindow_startGame.text(), "", "", [this] { StartGame(); });
  else if (const auto own = MyEntity ? MyEntity->get<LobbyPlayer>() : nullptr)
    own->Ready(!own->Ready());
  Prefs::SetInt(keys::Endless, 1);
  RaidSessionTracker::MarkNewRaidPending(classOfLeader());
}

void NetworkConnectManager::skipFloorsAbove(int place, int depth) {
  const auto& places = WorldManager::Instance->locationsList;
  // The place can come from another player's token, so an index outside the list is ignored.
  if (place < 0 || place >= int(places.size())) return;
  const std::string name = engine::enumName(places[std::size_t(place)]->location);
  KeptRaid::of(classOfLeader(), place).skipFloors(depth, Prefs::GetInt(name + "Endless", 0));
}

// Checked again, because players may have changed their minds or joined while the host was asked.
// After this, nobody can join.
void NetworkConnectManager::StartGame() {
  const auto token = RoomProtocolToken::current();
  if (!token) return;
  if (!isEverybodyReady())
    return ShowWarning(translate("Network/Debug/warnNotReady"), WarningTypes::_none);
  // Set and published before the scene is loaded, because answerGuest and Connected both use this
  // flag to turn late guests away.
  token->gameWasStarted = true;
  token->difficulty = DifficultySettings::GetDifficulty();
  net::updateSession(token);
  const int depth = startFloors[startFloorIndex];
  // The depth goes both into this machine's saved values and into the network state of the run,
  // and must be the same in both.
  Prefs::SetInt(keys::oldCurDeep, depth);
  Prefs::SetInt(keys::curDeep, depth);
  DungeonNetworkManager::Instance->state().FloorDeep(depth);
  if (InWorldLobby()) {
    // The kept raid must be moved to the chosen depth before the floor's scene begins to load.
    skipFloorsAbove(WorldManager::Instance->locationIndex, depth);
    Fading::LoadScene_Network("floor_" + chosenPlace(), false, false);
  }
  reportRun(depth);
}

void NetworkConnectManager::reportRun(int depth) {
  const auto account = BackendLogin::Instance;
  if (!account) return;
  MultiplayerHistoryItem run;
  for (const Ref<PlayerContainer>& row : AllPlayers) {
    // Destroyed rows and rows whose player has left are skipped, so the report holds only those
    // who are attached when the run starts.
    const auto player = row ? row->lobbyPlayer : nullptr;
    if (!player || !player->isAttached()) continue;
    const PlayerInfo& state = player->state();
    run.players.push_back({.playerID = state.PlayerID(),
                           .playerNickname = state.Nickname(),
                           .charIndex = state.ClassIndex(),
                           .charLvl = state.CharacterLvl(),
                           .guildLvl = state.BaseLvl()});
  }
  run.startDeep = depth;
  run.location = chosenPlace();
  account->SendMultiplayerHistory(run);
}
