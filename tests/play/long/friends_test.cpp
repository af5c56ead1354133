// Friends who play together from their own homes, with input events only.
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/flow/fading.h"
#include "tests/friend.h"
#include "tests/meeting.h"
#include "tests/networks.h"
#include "tests/party.h"
#include "tests/play/runs/friends.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

std::string scene() { return engine::scenes::active()->name(); }

void raid(Partner& partner, int count, double pause) {
  Friend me(partner, Friend::names[partner.number], partner.number, Visitor::With::Mouse);
  goDownFromTheMap(partner, me, count);
  partner.pause = pause;
  playUntil(partner, me, 30, [] { return isOnFloor(3); });
  partner.meet("the third floor");
  partner.meet("the same floor", cellsOfFloor());
  goDownTogether(partner, "floor_catacombsBoss", 5);
  playUntil(partner, me, 30,
            [] { return scene() != "floor_catacombsBoss" && Fading::GameStarted(); });
  partner.meet("past the boss", scene());
}

std::string play(int count, const Distance& distance = {}) {
  const double pause = distance.delay > 0 ? 16 : 4;  // game time must match the server's
  const auto part = [=](Partner& partner) { raid(partner, count, pause); };
  return playInStep(options, std::vector<std::function<void(Partner&)>>(count, part), distance);
}

}  // namespace

// If this machine allows it, each player is in a network of their own that only reaches the server.
TEST(Friends, goDownTogether) { EXPECT_EQ(play(2, {.isElsewhere = Networks::areAllowed()}), ""); }
TEST(Friends, areFour) { EXPECT_EQ(play(4), ""); }
TEST(Friends, liveFarAway) { EXPECT_EQ(play(4, {.delay = 75, .lost = 5}), ""); }
