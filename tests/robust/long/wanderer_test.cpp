#include "tests/robust/wanderer.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "tests/together.h"

// Plays at random for one hour in all, starting in every scene and in the lobby.
TEST(Wanderer, randomInputBreaksNothingForAnHour) {
  engine::resources::open("content");
  std::vector<std::string> scenes = engine::scenes::names();
  std::erase_if(scenes, [](const std::string& scene) { return scene.starts_with("sandbox"); });
  scenes.push_back("lobby");
  const double minutes = 60. / double(scenes.size());
  const auto faults = doTogether(int(scenes.size()), 1200, [&](int i) {
    return Wanderer{.scene = scenes[std::size_t(i)], .seed = unsigned(i), .minutes = minutes}
        .wander();
  });
  for (std::size_t i = 0; i < scenes.size(); ++i) EXPECT_EQ(faults[i], "") << scenes[i];
}
