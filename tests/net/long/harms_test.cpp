// Everything that harms heroes, in all three games. Set ONLY='Rat|Rune' to run only what matches.
#include "tests/net/harms.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <regex>

#include "tests/party.h"

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = harms::frame};

constexpr int shares = 8;  // parts, because one test would take too long

// Deals names out by their index in the whole list: with 8 shares, share 3 takes entries 3, 11, 19
// and so on. The index counts before ONLY filters, so a name stays in the same share with or
// without ONLY. A share may end up empty.
harms::Names ofShare(int share, const harms::Names& all) {
  const char* only = std::getenv("ONLY");
  harms::Names names;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (int(i) % shares == share && (!only || std::regex_search(all[i], std::regex(only))))
      names.push_back(all[i]);
  return names;
}

class AllHarms : public testing::TestWithParam<int> {};
class BossHarms : public testing::TestWithParam<int> {};

}  // namespace

TEST_P(AllHarms, areTheSameForAll) {
  // All three players run this same function, so they walk through equal lists in equal order.
  const auto suffer = [share = GetParam()](Partner& partner) {
    harms::compare(partner, ofShare(share, harms::monsters()), ofShare(share, harms::things()));
  };
  EXPECT_EQ(playInStep(options, {suffer, suffer, suffer}), "");
}
INSTANTIATE_TEST_SUITE_P(Shares, AllHarms, testing::Range(0, shares));

TEST_P(BossHarms, areTheSameForAll) {
  const auto suffer = [share = GetParam()](Partner& partner) {
    // Bosses go in the third list; the first two stay empty here.
    harms::compare(partner, {}, {}, ofShare(share, harms::bosses()));
  };
  EXPECT_EQ(playInStep(options, {suffer, suffer, suffer}), "");
}
INSTANTIATE_TEST_SUITE_P(Shares, BossHarms, testing::Range(0, shares));
