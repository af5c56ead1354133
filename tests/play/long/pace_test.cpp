// How fast a new player makes progress, by playing twenty runs, mostly until death, and spending
// the gold in the fortress. The gold from the mine is extra.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "tests/play/runs/errands.h"
#include "tests/play/runs/journey.h"
#include "tests/start.h"
#include "tests/together.h"
#include "tests/visitor.h"

namespace {

using Prefs = FileBasedPrefs;

constexpr int players = 4, raids = 20;

// The result starts with the run that brought the first things that players want, and the number of
// later runs after which something could be bought.
std::string getOn(std::uint64_t seed) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
  Prefs::SetInt("helloWorld", 1);  // the greeting was shown
  int wishedUntil = 0, goodRaids = 0;
  std::string report;
  for (int raid = 1; raid <= raids; ++raid) {
    const int gold = Prefs::GetInt(keys::money), gems = Prefs::GetInt(keys::gems);
    game.reseed(100 * seed + std::uint64_t(raid));  // new floors
    const Journey::End end = Journey{
        .seed = seed,
        .isNew = true,
        .style = styles::beginner,
        .lastFloor = 12,
        .endsRun = true,
        .draws = false,
        .prepare = [] {
          errands::equip(CharacterClasses::WARRIOR);
        }}.play(game);
    Visitor(Visitor::With::Mouse).use("ButLeave");
    if (!arrivesAt("Base")) return "never came home";
    report += fmt::format("{:3} {} floor {:2} after {:4.1f} min: {:5} gold, {:3} gems;", raid,
                          end.died ? "died on" : "reached", end.floor, end.minutes,
                          Prefs::GetInt(keys::money) - gold, Prefs::GetInt(keys::gems) - gems);
    const auto bought = errands::build();
    for (const std::string& level : bought) report += " " + level + ",";
    report += fmt::format(" {} left\n", Prefs::GetInt(keys::money));
    goodRaids += !bought.empty();
    if (wishedUntil == 0 && errands::hasFirstWishes()) wishedUntil = raid;
  }
  return fmt::format("{} {}\n{}", wishedUntil, goodRaids, report);
}

}  // namespace

TEST(Pace, bringsTheFirstWishesSoonAndSomethingToBuyAfterMostRaids) {
  const auto reports = doTogether(players, 900, [](int i) { return getOn(std::uint64_t(i + 1)); });
  int allGoodRaids = 0;
  for (const std::string& report : reports) {
    std::printf("%s\n", report.c_str());
    int wishedUntil = 0, goodRaids = 0;
    ASSERT_EQ(std::sscanf(report.c_str(), "%d %d", &wishedUntil, &goodRaids), 2);
    EXPECT_TRUE(wishedUntil >= 1 && wishedUntil <= 3);
    EXPECT_GT(goodRaids, raids / 2);
    allGoodRaids += goodRaids;
  }
  EXPECT_GE(allGoodRaids, players * raids * 3 / 4);  // one player may be unlucky
}
