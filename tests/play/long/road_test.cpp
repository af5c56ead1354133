#include "tests/play/road.h"

#include <gtest/gtest.h>

#include "tests/play/journey.h"
#include "tests/play/together.h"

// With nothing but what they find on the way.
TEST(Road, takesEitherHeroPastTheSlime) {
  constexpr int seeds = 8;
  const auto ends = doTogether(2 * seeds, 600, [](int i) {
    Road road;
    const auto end = Journey{
        .seed = std::uint64_t(i / 2 + 1),
        .hero = CharacterClasses(i % 2),
        .lastFloor = 6,
        .minutes = 45,
        .look = [&](const Player&, long) {
          road.look();
        }}.play();
    return end.text() + ", in " + road.places.back();
  });
  int passed[2] = {};
  for (int i = 0; i < 2 * seeds; ++i) {
    const std::string& end = ends[std::size_t(i)];
    std::printf("%s, seed %d: %s\n", i % 2 ? "archer" : "warrior", i / 2 + 1, end.c_str());
    EXPECT_TRUE(end.starts_with("reached") || end.starts_with("died"));
    passed[i % 2] += end.starts_with("reached");
  }
  EXPECT_GT(passed[0], 0);
  EXPECT_GT(passed[1], 0);
}

TEST(Road, leadsOnToTheSecondSlime) {
  Road road;
  const auto look = [&](const Player& player, long) {
    Road::bless(player);
    road.look();
  };
  const auto end = Journey{.lastFloor = 12, .patience = 0, .look = look}.play();
  EXPECT_EQ(end.faults, std::vector<std::string>{});
  EXPECT_EQ(road.bosses, (std::vector<std::string>{"Slime King", "Slime King II"}));
}
