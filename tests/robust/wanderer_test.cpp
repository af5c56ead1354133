/*
 * Sends one random wanderer into each of six scenes, with the scene's index as its seed, and
 * expects an empty report from all.
 */
#include "tests/robust/wanderer.h"

#include <gtest/gtest.h>

#include "tests/together.h"

TEST(Wanderer, randomInputBreaksNothing) {
  constexpr const char* scenes[] = {
      "launch", "Base", "characters", "world", "floor_catacombs", "EDITOR_Scene_New"};
  const auto faults = doTogether(std::size(scenes), 60, [&](int i) {
    return Wanderer{.scene = scenes[i], .seed = unsigned(i), .minutes = 0.25}.wander();
  });
  for (const std::string& fault : faults) EXPECT_EQ(fault, "");
}
