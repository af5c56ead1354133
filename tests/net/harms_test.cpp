// Everything that harms heroes must do the same to guests, hosts and single players.
#include "tests/net/harms.h"

#include <gtest/gtest.h>

#include "tests/party.h"

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = harms::frame};

const harms::Names monsters{"Bies", "Beholder"};  // the first charges, the second shoots
const harms::Names things{"BarrelFumes", "GraveHands", "Rune_Fire"};

void suffer(Partner& partner) {
  // This move has no animation, so only the host's game knows of it.
  harms::compare(partner, monsters, things, {"MiniBoss_DARK_WIZARD"}, "ActivateShield");
}

}  // namespace

TEST(Harms, areTheSameForAll) { EXPECT_EQ(playInStep(options, {suffer, suffer, suffer}), ""); }
