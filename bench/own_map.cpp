/*
 * Measures the processor time that it takes to load a very large map made by a player. The map is
 * generated as JSON text and stored in the preferences before the scene is loaded. Making the
 * text, starting the game and its first frame all happen before the clock is read.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "bench/clock.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"

namespace {

// 207 is 23 * 9. Walls stand at 0, 9 and so on up to 198, which leaves 22 closed rooms in each
// direction.
constexpr int size = 207, floors = 5;

int tileAt(int layer, int x, int y) {
  // A wall has a gap in the middle of each room's side: (9, 3) is a wall, but (9, 4) is a door and
  // stays empty.
  const bool isWall = x % 9 == 0 || y % 9 == 0, isDoor = x % 9 == 4 || y % 9 == 4;
  if (layer == 0) return isWall && !isDoor ? 1 : -1;
  if (layer == 1) return 0;
  // Each block of 9 x 9 cells gets one kind of cover. Block (1, 1) has the remainder 2, so only
  // layer 2 fills it.
  return (x / 9 + y / 9) % floors == layer ? layer : -1;  // some water, moss and bones
}

// A map of the largest size that the editor allows, with rooms and a creature in each.
std::string largestMap() {
  const auto join = [](int count, const auto& one) {
    std::string all;
    for (int i = 0; i < count; ++i) all += (i ? "," : "") + one(i);
    return all;
  };
  const std::string cells = std::to_string(size);
  const auto inRooms = [&](const char* path) {
    // One thing for each of the 484 rooms, row by row. The step of 900 is the width of a room. For
    // example, number 23 is in the second room of the second row, at (1200, 1200).
    return join(22 * 22, [&](int i) {
      return R"({"x": )" + std::to_string(i % 22 * 900 + 300) + R"(, "y": )" +
             std::to_string(i / 22 * 900 + 300) + R"(, "path": ")" + path + "\"}";
    });
  };
  return R"({"magic": "QDM", "formatVersion": 2, "manifest": {"layersCount": 5, "width": )" +
         cells + R"(, "height": )" + cells +
         R"(}, "payload": {"layers": [{}, {"layerType": 2}, {}, {}, {}],
    "grid": {"width": )" +
         cells + R"(, "height": )" + cells + R"(, "layers": [)" +
         join(floors + 1,
              [&](int layer) {
                // Writes each layer as a list of rows, and each row as a list of tiles from left
                // to right. Six layers make 257094 numbers.
                return "[" +
                       join(size,
                            [&](int y) {
                              return "[" +
                                     join(size,
                                          [&](int x) {
                                            return std::to_string(tileAt(layer, x, y));
                                          }) +
                                     "]";
                            }) +
                       "]";
              }) +
         R"(]}, "objects": [)" + inRooms("Objects/Barrel") + R"(], "creatures": [)" +
         inRooms("Mobs/Rat") + "]}}";
}

// From selecting the map to the third step of the hero. The goal is 2 s.
void largestOwnMap(benchmark::State& state) {
  for (auto _ : state) {
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
    game.draws = true;
    FileBasedPrefs::SetString(keys::customMapDATA, largestMap());
    game.frame();
    const double began = processorSeconds();
    engine::scenes::load("CUSTOM_MAP");
    // Limits the wait, so that the benchmark also ends when no hero appears.
    int frames = 0;
    while (!GameManager::localHero() && ++frames < 100) game.frame();
    for (int i = 0; i < 3; ++i) game.frame();
    state.SetIterationTime(processorSeconds() - began);
  }
}
BENCHMARK(largestOwnMap)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
