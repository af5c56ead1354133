// Takes pictures of rooms in the styles of all lands. They must not be too dark.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/render/textures/png.h"
#include "engine/scene/game.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/engine_render/room.h"

namespace {

// Creates the folder for the pictures as well, so it exists before a test takes its first
// screenshot.
engine::GameOptions drawn(std::uint64_t seed) {
  std::filesystem::create_directories("pictures/lands");
  return {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = seed};
}

// Returns the share of pixels, in percent, with a brightness under 24. The weights are the usual
// ones for red, green and blue, and the fourth value of a pixel is skipped. For example, (30, 20,
// 10) gives 8.97 + 11.74 + 1.14 = 21.85 and counts as dark.
double percentNearBlack(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  engine::Int2 size;
  const auto pixels = engine::png::read(std::string(std::istreambuf_iterator<char>(in), {}), size);
  int dark = 0;
  for (std::size_t i = 0; i < pixels.size(); i += 4)
    dark += 0.299 * pixels[i] + 0.587 * pixels[i + 1] + 0.114 * pixels[i + 2] < 24;
  return 100. * dark / (size.x * size.y);
}

}  // namespace

TEST(PicturesOfLands, areAtMostTwoFifthsNearBlack) {
  for (const auto& entry : std::filesystem::directory_iterator("content/Lands")) {
    const std::string name = entry.path().stem();
    std::string figures;
    for (std::uint64_t seed = 1; seed <= (name == "land_catacombs" ? 12 : 4); ++seed) {
      engine::Game game(drawn(seed));
      const auto look = engine::resources::find<engine::Land>(name),
                 land = engine::resources::find<engine::Land>("land_catacombs");
      // The floor loaded below is the catacombs' for all styles, so their land borrows the sheets,
      // the ambient light and the fire of the land in question. This must happen before the floor
      // is loaded.
      land->sheets = look->sheets, land->ambient = look->ambient, land->fire = look->fire;
      SettingsManager::StaticResetAllSettings();  // with the options of a new game
      FileBasedPrefs::SetInt("helloWorld", 1);    // or a floor that can be dug would greet him
      engine::scenes::load("floor_catacombs");
      game.draws = false;
      game.run(6);  // until the floor's title is gone
      game.draws = true;
      game.frame();
      const std::string file = "pictures/lands/" + name + "_" + std::to_string(seed) + ".png";
      game.screenshot(file);
      const double dark = percentNearBlack(file);
      // The rounding is for the printed line. The check takes the exact share, so 40.3 is printed
      // as 40 and still fails.
      figures += " " + std::to_string(std::lround(dark));
      EXPECT_LE(dark, 40) << file;
    }
    std::cout << name << ", % near black:" << figures << "\n";
  }
}

TEST(PicturesOfLands, showEveryShapeOfWall) {
  engine::Game game(drawn(1));
  room::map({"################", "#....#.###..#..#", "#.#..#..#..#...#", "#.....#...#..#.#",
             "#.##.....#..##.#", "#.##.~~~....#..#", "#....~~..###...#", "##.#.....###.#.#",
             "################"});
  const auto eye = engine::createObject("eye");
  // The middle of the map: its columns 0 to 15 centre on 7.5, and its nine rows, counted downwards
  // from 0, on -4. The size below is half of the nine rows.
  eye->position(engine::Vec2{7.5f, -4});
  eye->add<engine::CameraView>().size = 4.5f;
  room::light(eye, 9, 0.8f, engine::rgb(0xF2D9D4));
  game.frame();
  game.screenshot("pictures/lands/walls.png");
  EXPECT_LE(percentNearBlack("pictures/lands/walls.png"), 40);
}
