/*
 * Two players vote for the next floor and go there together, and the first of them, the host,
 * saves and leaves. Then the host starts again from the same data folder, without the partner, and
 * must reach the saved dungeon. Loading it must not change any stored value.
 */
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "tests/homes.h"
#include "tests/meeting.h"
#include "tests/party.h"
#include "tests/play/runs/stored.h"
#include "tests/scratch.h"
#include "tests/start.h"

namespace {

GameManager& run() { return *GameManager::Instance; }

// The host saves the floor for which all have voted.
void vote(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  migrations::beforeScreenSetup();
  migrations::afterScreenSetup();
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  const auto shared = DungeonNetworkManager::Instance;
  shared->Player_Mine()->PerkSelectDone(true);
  shared->Player_Mine()->Ready(true);
  partner.run(1);
  // Both must have voted before the host goes on. Each meeting has to be reached by both players,
  // so its place in the order matters.
  partner.meet("all have voted");
  if (partner.number == 0) shared->NextFloor();
  partner.until("they go on", [] { return run().curDungLvl == 2 && Fading::GameStarted(); });
  partner.run(1);
  partner.meet("both are there");
  if (partner.number == 0) run().ButtonSaveAndExit();
  partner.run(1);
}

void goOnAlone(engine::Game& game) {
  // Taken before the menu loads, so that a change made by the menu is noticed as well as one made
  // by loading the run.
  const auto before = storedValues();
  engine::scenes::load("mainMenu");
  game.run(3);
  engine::findFirst<MainMenuManager>()->LoadDungConfirm();
  if (!arrivesAt("floor_catacombs")) throw std::runtime_error("he does not come back");
  std::string changed;
  for (const std::string& key : changes(before, storedValues())) changed += " " + key;
  if (!changed.empty()) throw std::runtime_error("changed:" + changed);
}

}  // namespace

TEST(Vote, leadsTheHostToAFloorWhereHeCanGoOnAlone) {
  const engine::GameOptions home{
      .content = "content", .baked = "baked", .data = newScratchFolder(), .headless = true};
  // Both calls get the same folder, which is how the host finds his run again. The second player
  // has nothing to do there.
  EXPECT_EQ(playInStep(home, {vote, vote}), "");
  EXPECT_EQ(playAtHomes(home, {goOnAlone, [](engine::Game&) {}}), "");
  removeScratchFolder(home.data);
}
