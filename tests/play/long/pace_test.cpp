// How fast a new player gets on: he raids twenty times in a row, mostly until he dies, and spends
// the gold in the fortress. The mine's comes on top.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "tests/play/journey.h"
#include "tests/play/together.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace {

using Prefs = FileBasedPrefs;

constexpr const char* firstWishes[] = {keys::bld_veterans, keys::bld_pockets, keys::bld_map};

bool hasHisWishes() {
  return std::ranges::all_of(firstWishes, [](const char* key) { return Prefs::GetInt(key) > 0; });
}

// Behind his first wishes he takes the cheapest.
int nextPurchase() {
  const auto& buildings = BaseManager::Instance->buildingsDB;
  int best = -1, leastPrice = 0;
  for (int i = 0; i < int(buildings.size()); ++i) {
    const Building& building = *buildings[std::size_t(i)];
    if (building.isComplete() || !building.isAffordable()) continue;
    if (building.lvl == 0 && !building.canBeBuilt()) continue;
    const bool isWish =
        building.lvl == 0 && std::ranges::count(firstWishes, "bld_" + building.nameID);
    const int price = isWish ? -1 : building.price();
    if (best < 0 || price < leastPrice) best = i, leastPrice = price;
  }
  return best;
}

// Those of a new building and of the day's quests.
void closeWindows() {
  using enum BaseManager::ScreenStates;
  Visitor visitor(Visitor::With::Mouse);
  engine::Game::current()->run(1.5);
  for (int tries = 0; tries < 5; ++tries) {
    const auto state = BaseManager::Instance->StateObjects.GetCurrentState();
    if (state == _default) return;
    state == bldUpgradeUnlock ? visitor.use("unlocks/goOn") : visitor.back();
    engine::Game::current()->run(1);
  }
  ADD_FAILURE() << "a window stays open";
}

// What he buys, with the prices.
std::vector<std::string> spendGold() {
  std::vector<std::string> bought;
  closeWindows();
  BaseManager& camp = *BaseManager::Instance;
  for (int i = nextPurchase(); i >= 0; i = nextPurchase()) {
    const int price = camp.buildingsDB[std::size_t(i)]->price();
    camp.ButtBuilding(i);
    camp.ButBuy();
    closeWindows();
    bought.push_back(fmt::format("{} {} for {}", camp.temp->nameID, camp.temp->lvl, price));
  }
  return bought;
}

// Begins with the raid that fulfilled his first wishes, and the number of those after which he
// bought something.
std::string getOn(std::uint64_t seed) {
  constexpr int raids = 20;
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
  Prefs::SetInt("helloWorld", 1);  // he has been greeted
  int wishedUntil = 0, goodRaids = 0;
  std::string report;
  for (int raid = 1; raid <= raids; ++raid) {
    const int gold = Prefs::GetInt(keys::money), gems = Prefs::GetInt(keys::gems);
    const Journey::End end = Journey{.seed = seed,
                                     .isNew = true,
                                     .style = styles::beginner,
                                     .lastFloor = 12,
                                     .endsRun = true,
                                     .draws = false}
                                 .play(game);
    Visitor(Visitor::With::Mouse).use("ButLeave");
    if (!arrivesAt("Base")) return "never came home";
    report += fmt::format("{:3} {} floor {:2} after {:4.1f} min: {:5} gold, {:3} gems;", raid,
                          end.died ? "died on" : "reached", end.floor, end.minutes,
                          Prefs::GetInt(keys::money) - gold, Prefs::GetInt(keys::gems) - gems);
    const auto bought = spendGold();
    for (const std::string& level : bought) report += " " + level + ",";
    report += fmt::format(" {} left\n", Prefs::GetInt(keys::money));
    goodRaids += !bought.empty();
    if (wishedUntil == 0 && hasHisWishes()) wishedUntil = raid;
  }
  return fmt::format("{} {}\n{}", wishedUntil, goodRaids, report);
}

}  // namespace

TEST(Pace, bringsTheFirstWishesSoonAndSomethingToBuyAfterMostRaids) {
  const auto reports = doTogether(4, 900, [](int i) { return getOn(std::uint64_t(i + 1)); });
  for (const std::string& report : reports) {
    std::printf("%s\n", report.c_str());
    int wishedUntil = 0, goodRaids = 0;
    ASSERT_EQ(std::sscanf(report.c_str(), "%d %d", &wishedUntil, &goodRaids), 2);
    EXPECT_TRUE(wishedUntil >= 1 && wishedUntil <= 3);
    EXPECT_GE(goodRaids, 15);
  }
}
