// Friends in a shared run disappear one after the other, as if by power cuts.
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/flow/fading.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "tests/friend.h"
#include "tests/party.h"
#include "tests/play/runs/friends.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

// The values are the partners' numbers, and a role is named after the moment when its player
// disappears. The host stays to the end. Count is the size of the full party, four.
enum Who { Host, InPerkStage, WhileLoading, InRoom, Count };

int players() { return int(LobbyPlayer::all().size()); }

// Seconds. The relay notices a lost player earlier.
constexpr double patience = 20;

// All four partners run this function and part ways where it checks who they are. The party
// shrinks from 4 to 3 in the room, to 2 during loading and to 1 after the perk stage. The
// survivors wait for each new count before they go on, so a loss isn't mixed up with the next one.
void loseOthers(Partner& partner) {
  const int who = partner.number;
  Friend me(partner, Friend::names[who], who, Visitor::With::Mouse);
  me.enterLobby();
  if (who == Host) me.openRoom(Count);
  me.meet("the room is open");
  if (who != Host) me.join();
  me.until("all are there", [] { return players() == Count; });
  me.meet("all are there");
  me.pause();
  if (who == InRoom) partner.die();
  me.until(
      "one is missed in the room", [] { return players() == Count - 1; }, patience);
  me.meet("one is missed");

  who == Host ? me.startRun() : me.getReady();
  if (who == WhileLoading) {
    me.until("he begins to load", [] { return engine::scenes::active()->name() != "world"; });
    partner.die();
  }
  me.until("the others arrive", [] { return isOnFloor(1); });
  me.until(
      "he is missed below", [] { return players() == Count - 2; }, patience);

  if (who == InPerkStage) DungeonNetworkManager::Instance->Player_Mine()->PerkSelectDone(false);
  // The two who are left stop at different signs: the one about to disappear when his perk screen
  // is active, the host when the game no longer counts as started.
  playUntil(partner, me, 0, [&] {
    return who == InPerkStage ? PassiveSkillsUI::isActive() : !Fading::GameStarted();
  });
  if (who == InPerkStage) partner.die();
  me.until(
      "he goes on alone", [] { return isOnFloor(2) && players() == 1; }, patience);
}

}  // namespace

TEST(LostFriends, areMissedAndTheOthersGoOn) {
  EXPECT_EQ(playInStep(options, {loseOthers, loseOthers, loseOthers, loseOthers}), "");
}
