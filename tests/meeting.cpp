/*
 * Brings the players of a party from the lobby into one room, down to a floor and home again, and
 * describes a floor as text. Each player runs the same functions, and `partner.number` decides the
 * part he plays: 0 is the host, the others are guests. `until` waits for something in the player's
 * own game, and `meet` makes all wait for each other, so all must pass the same meetings in the
 * same order. `meetInRoom` has to come first, as going down uses the network manager it waits for.
 */
#include "tests/meeting.h"

#include "engine/net/session.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/display.h"
#include "tests/party.h"

using Prefs = FileBasedPrefs;

namespace {

NetworkConnectManager& lobby() { return *NetworkConnectManager::Instance; }

// Meant to be called again and again while waiting, and takes at most one step each time: first it
// starts the network, then, once a room is listed, it joins the first. While connecting is in
// progress it does nothing, so no step is repeated.
void joinFirstRoom() {
  if (net::connected() || display::isShown(lobby().progressGo)) return;
  if (!net::isRunning()) return lobby().StartNetwork(false);
  if (!net::sessions().empty()) lobby().Btn_JoinSession(net::sessions()[0]);
}

}  // namespace

void meetInRoom(Partner& partner, int count, const Guest& guest) {
  const std::string name = "Player " + std::to_string(partner.number + 1);
  // Stored before the lobby is loaded, so that the lobby finds them in place.
  Prefs::SetString(keys::playerName, guest.name.empty() ? name : guest.name);
  Prefs::SetInt(keys::curChar, int(guest.hero));
  Prefs::SetInt(keys::HelloMultiplayerBeta, 1);
  engine::scenes::load("sandbox_lobby");
  partner.until("the lobby is there", [] { return !!NetworkConnectManager::Instance; });
  if (partner.number == 0) {
    lobby().newRoomMaxOfPlayers = count;
    lobby().Btn_ConfirmCreateNewRoom();
  }
  // The host's room must exist before the others look for one.
  partner.until("the room opens", [&] { return partner.number > 0 || net::session(); });
  partner.meet("the room is open");
  // The condition also does the guests' work, by trying to join each time it is tested. Counting
  // the players alone is not enough, since `goDownAhead` uses the network manager at once.
  partner.until("all are in the room", [&] {
    if (partner.number > 0) joinFirstRoom();
    return int(LobbyPlayer::all().size()) == count && DungeonNetworkManager::Instance;
  });
  partner.meet("all are in the room");
}

void goDownTogether(Partner& partner, const std::string& scene, int depth) {
  goDownAhead(partner, scene, depth, {});
}

void goDownAhead(Partner& partner, const std::string& scene, int depth,
                 const std::function<void()>& deed) {
  Prefs::SetInt(keys::Endless, 1);
  if (deed) partner.meet("all go down to " + scene);
  // Guests are held up before they load, until the host reaches the point with this name. The text
  // must therefore stay the same as the one the host uses below.
  if (deed && partner.number > 0) partner.stallUntil(0, "they arrive at " + scene);
  if (partner.number == 0) {
    // Only the host sets the depth, in both saved values and in the shared state, and does so
    // before the scene change is asked for.
    for (const char* key : {keys::oldCurDeep, keys::curDeep}) Prefs::SetInt(key, depth);
    DungeonNetworkManager::Instance->state().FloorDeep(depth);
    // Must happen within a frame, as in the game, or it would mistake the old scene for the new.
    DungeonNetworkManager::Instance->later("go down", 0, [scene] { net::loadScene(scene); });
  }
  partner.until("they arrive at " + scene, [&] {
    return engine::scenes::active()->name() == scene && GameManager::Instance &&
           Fading::GameStarted();
  });
  // Done before the last meeting, so the guests find its results when they arrive.
  if (deed && partner.number == 0) deed();
  partner.meet("they arrive at " + scene);
}

void comeHome(Partner& partner, double patience) {
  partner.until(
      "he comes home",
      [] {
        // Tested again on each try, because the manager may be missing while scenes change. The
        // button is pressed as soon as it is usable.
        const auto run = GameManager::Instance;
        if (run && run->ButLeave->isUsable()) run->ButtonLeave();
        return engine::scenes::active()->name() == "Base" && Fading::GameStarted();
      },
      patience);
}

std::string cellsOfFloor() {
  const auto floor = GenerationManager::Instance->GEN->floor;
  if (!floor) return {};
  const Grid<bool> walkable = floor->GetBoolMap();
  // A floor of 3 by 2 cells gives `3 x 2` and then one line for each row, such as `110` and `011`,
  // starting with y = 0.
  std::string all = std::to_string(walkable.width()) + " x " + std::to_string(walkable.height());
  for (int y = 0; y < walkable.height(); ++y) {
    all += '\n';
    for (int x = 0; x < walkable.width(); ++x) all += walkable(x, y) ? '1' : '0';
  }
  return all;
}

std::string waterOfFloor() {
  const auto generator = GenerationManager::Instance->GEN;
  if (!generator->floor) return {};
  const auto layers = generator->gridController;
  std::string cells;
  // Both layers are written one after the other without a mark between them, column by column, as
  // in `4/7 4/8 5/7 `. A cell with a tile in both appears twice.
  for (const auto& water : {layers->tilemap_waterLayer(), layers->tilemap_movementObstacles()})
    for (int x = 0; x < generator->floor->GetWidth(); ++x)
      for (int y = 0; y < generator->floor->GetHeight(); ++y)
        if (water->get({x, y})) cells += std::to_string(x) + "/" + std::to_string(y) + " ";
  return cells;
}
