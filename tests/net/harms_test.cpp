// Whatever harms a hero does the same to a guest, to his host, and to whoever plays alone.
#include "tests/net/harms.h"

#include <gtest/gtest.h>

#include "tests/party.h"

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = harms::frame};

const harms::Names monsters{"Bies", "Beholder"};  // one charges, and one shoots
const harms::Names things{"BarrelFumes", "GraveHands", "Rune_Fire"};

void suffer(Partner& partner) {
  // Which he does by no animation: only the host's game knows of it.
  harms::compare(partner, monsters, things, {"MiniBoss_DARK_WIZARD"}, "ActivateShield");
}

}  // namespace

TEST(Harms, areTheSameForAll) { EXPECT_EQ(playInStep(options, {suffer, suffer, suffer}), ""); }
