/*
 * Checks that coins and gems thrown at the counters pay their value once, whether they land, are
 * destroyed on the way or lose their scene.
 */
#include "game/ui/hud/counters.h"

#include "engine/core/time.h"
#include "game/foundation/prefs.h"
#include "tests/start.h"
#include "tests/ui/rows_support.h"

using Counters = RowsTest;

TEST_F(Counters, aCoinPaysOnceHoweverItsFlightEnds) {
  FileBasedPrefs::SetInt("money", 12340);
  auto& panel = make<MoneyGemsPanel>("ui/money/counters");
  // Time stands still, yet the coin must land within the 1.5 seconds below.
  engine::time::scale(0);
  const auto thrown = [&](const char* model, int value, bool active = true) {
    const engine::Ref coin(&make<BaseCoinsUpper>(model));
    coin->value = value;
    coin->active = active;
    coin->targetPosition = {300, 200};
    coin->Initialize();
    return coin;
  };
  thrown("ui/money/flying_coin", 5)->StartCoinAnimation();
  thrown("ui/money/flying_coin", 100, false);
  const auto cutShort = thrown("ui/money/flying_gem", 9);
  game.frame();
  engine::destroy(engine::Ref(&cutShort->object()));
  game.frame();
  // The destroyed gem pays its 9 at once, while the coin is still flying. The inactive coin worth
  // 100 never pays: 12,340 + 5 = 12,345.
  EXPECT_EQ(panel.txt_gems->text(), "9");
  EXPECT_EQ(panel.txt_money->text(), "12,340");
  game.run(1.5);
  EXPECT_EQ(panel.txt_money->text(), "12,345");
  EXPECT_EQ(panel.txt_money->colour, engine::Colour{});
  EXPECT_TRUE(engine::findAll<BaseCoinsUpper>().empty());

  thrown("ui/money/flying_gem", 2);
  skipLessons();
  engine::scenes::load("Base");
  game.run(0.1);
  // The 2 were still in flight when the scene changed: 9 + 2 = 11.
  EXPECT_EQ(FileBasedPrefs::GetInt("gems"), 11);
}
