// Takes the pictures for content/Maps/README.md. Convert them like this:
//   convert 'build/release/pictures/first map, things.png' -resize 960 -quality 82
//   pictures/map_things.jpg
#include "game/foundation/keys/buildings.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/first_map.h"
#include "tests/start.h"

TEST_F(Pictures, ofTheFirstMap) {
  if (screen.device == "touch") GTEST_SKIP() << "its author types";
  startNewGame();
  FileBasedPrefs::SetInt(keys::bld_veterans, 1);  // teaches rolling, or else a notice explains it
  FirstMap map([&](const std::string& step) { take("first map, " + step); });
  map.make();
  map.win();
}
