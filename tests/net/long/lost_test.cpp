#include <gtest/gtest.h>

#include <thread>

#include "engine/assets/resources.h"
#include "engine/ui/control.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "services/watch.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};
constexpr int players = 3;

GameManager& run() { return *GameManager::Instance; }
DungeonNetworkManager& shared() { return *DungeonNetworkManager::Instance; }

constexpr int gold = 40;

engine::Ref<SO_Item> silver() { return engine::resources::find<SO_Item>("silver"); }

// What he has by now must not be lost with the others.
void findThings() {
  run().AddMoney(gold, false, true, false);
  GameManager::localHero()->inventory = {Character::ItemCopy(silver())};
}

void bringThingsHome(Partner& partner) {
  comeHome(partner, 90);
  if (FileBasedPrefs::GetInt(keys::money) != gold + silver()->PriceSell())
    throw std::runtime_error("he has " + std::to_string(FileBasedPrefs::GetInt(keys::money)));
}

// Whoever is cut off is soon missed.
void loseOthers(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  meetInRoom(partner, players);
  goDownTogether(partner, "floor_catacombs");
  findThings();
  partner.pause = 2;
  const engine::Ref<LobbyPlayer> self = shared().Player_Mine();
  self->Ready(partner.number == 0);
  self->PerkSelectDone(partner.number != 1);
  partner.run(1);
  if (partner.number == 0) shared().NextFloor();
  partner.until("all are asked", [&] { return run().showCustomTxtButton || self->Ready(); });
  if (partner.number == 2) partner.die();
  run().UseCustomButton();
  partner.pause = 50;  // the relay has the patience of the wall's time
  partner.until("the others go on", [] { return run().curDungLvl == 2 && Fading::GameStarted(); });

  if (partner.number == 0) partner.die();
  bringThingsHome(partner);
}

// Then nobody is a host any more.
void loseServer(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) FileBasedPrefs::SetInt(key, 1);
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  findThings();
  if (partner.number == 0) partner.killServer();
  bringThingsHome(partner);
}

// While he loads, the others hear nothing of him for longer than the relay waits for a lost one.
void loadSlowly(Partner& partner) {
  meetInRoom(partner, 2);
  if (partner.number == 1) {
    std::this_thread::sleep_for(std::chrono::milliseconds(services::longestSilence + 5000));
    shared().Player_Mine()->Ready(true);
  }
  partner.until("both hear that he is ready", [] {
    const auto players = LobbyPlayer::all();
    return players.size() == 2 && players[0]->Ready() && players[1]->Ready();
  });
  partner.meet("both go on");
}

}  // namespace

TEST(SharedRun, goesOnWithoutAGuestAndLeadsHomeWithoutTheHost) {
  EXPECT_EQ(playInStep(options, {loseOthers, loseOthers, loseOthers}), "");
}

TEST(SharedRun, leadsHomeWithoutTheServer) {
  EXPECT_EQ(playInStep(options, {loseServer, loseServer}), "");
}

TEST(SharedRun, waitsForSlowFrames) {
  EXPECT_EQ(playInStep(options, {loadSlowly, loadSlowly}), "");
}
