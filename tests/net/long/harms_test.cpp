// All that harms heroes on a floor, in all three games.
// ONLY='Rat|Rune' before it plays only what fits. Off until all rows agree. With
// --gtest_also_run_disabled_tests it runs.
#include "tests/net/harms.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <regex>

#include "tests/party.h"

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = harms::frame};

constexpr int shares = 8;  // one alone would take too long

class AllHarms : public testing::TestWithParam<int> {};

}  // namespace

TEST_P(AllHarms, areTheSameForAll) {
  const auto ofShare = [share = GetParam()](const harms::Names& all) {
    const char* only = std::getenv("ONLY");
    harms::Names names;
    for (std::size_t i = 0; i < all.size(); ++i)
      if (int(i) % shares == share && (!only || std::regex_search(all[i], std::regex(only))))
        names.push_back(all[i]);
    return names;
  };
  const auto suffer = [&](Partner& partner) {
    harms::compare(partner, ofShare(harms::monsters()), ofShare(harms::things()));
  };
  EXPECT_EQ(playInStep(options, {suffer, suffer, suffer}), "");
}
INSTANTIATE_TEST_SUITE_P(DISABLED_Shares, AllHarms, testing::Range(0, shares));
