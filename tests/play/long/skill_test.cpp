// Winning fights must take skill: the same floors are played in different styles.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/play/runs/journey.h"
#include "tests/together.h"

namespace {

const int seeds = amount(10, 20);

struct Outcome {
  int arrived = 0;
  float damagePerKill = 0;  // per kill, because players who live longer meet more monsters
};

Outcome play(const char* name, Journey journey, int count = seeds) {
  journey.draws = false;
  const auto ends = doTogether(count, 600, [&](int i) {
    journey.seed = std::uint64_t(i + 1);
    const Journey::End end = journey.play();
    return fmt::format("{} {} {} {}", end.floor, end.damage, end.kills, end.text());
  });
  Outcome outcome;
  float damages = 0, kills = 0;
  std::string floors;
  for (const std::string& end : ends) {
    int floor = 0, killed = 0;
    float damage = 0;
    EXPECT_EQ(std::sscanf(end.c_str(), "%d %f %d", &floor, &damage, &killed), 3) << end;
    EXPECT_EQ(end.find("faults"), end.npos)
        << name << ", seed " << floors.size() + 1 << ": " << end;
    outcome.arrived += floor >= journey.lastFloor;
    damages += damage;
    kills += float(killed);
    floors += std::to_string(floor);
  }
  outcome.damagePerKill = damages / kills;
  std::printf("%s: %d of %d reach floor %d (%s), %.2f damage a kill\n", name, outcome.arrived,
              count, journey.lastFloor, floors.c_str(), outcome.damagePerKill);
  return outcome;
}

class Skill : public testing::TestWithParam<CharacterClasses> {};

}  // namespace

TEST_P(Skill, dodgingHalvesTheDamageOfAPlayerWhoOnlyStrikes) {
  constexpr int enough = 40;  // with half as many, the result would be random
  const Outcome masher = play("masher", {.hero = GetParam(), .style = styles::masher}, enough);
  // Only on the floors that the other player reaches, too.
  const Outcome dodger =
      play("dodger", {.hero = GetParam(), .style = styles::dodger, .lastFloor = 3}, enough);
  EXPECT_LT(masher.arrived, enough / 2);
  EXPECT_LE(dodger.damagePerKill, masher.damagePerKill * 0.6f);  // about half, but it varies
}

TEST_P(Skill, aCarefulBeginnerClearsTheFirstFloor) {
  const Journey journey{.hero = GetParam(), .style = styles::beginner, .lastFloor = 2};
  EXPECT_GE(play("beginner", journey).arrived, seeds - 1);
}

// This is a player's very first run, without potions, and before the tutorial for rolls.
TEST(FirstRaid, isWonOnItsFirstFloorWithCare) {
  const Journey journey{.isNew = true, .style = styles::beginner, .lastFloor = 2};
  EXPECT_GE(play("newcomer", journey).arrived, seeds * 8 / 10);
}

INSTANTIATE_TEST_SUITE_P(Heroes, Skill,
                         testing::Values(CharacterClasses::WARRIOR, CharacterClasses::ARCHER,
                                         CharacterClasses::WIZARD, CharacterClasses::HUNTER,
                                         CharacterClasses::BERSERKER, CharacterClasses::NECROM),
                         [](const auto& hero) { return engine::enumName(hero.param); });
