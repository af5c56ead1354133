/*
 * Measures the texture memory of the game. One benchmark per scene loads it and reports the
 * megabytes after three frames. Another one builds a folder in which the baked art appears five
 * times, then cycles all its pictures through a fixed set of sprites and keeps the highest memory
 * use and the slowest frame.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "bench/clock.h"
#include "bench/no_gl.h"
#include "bench/scenes.h"
#include "engine/scene/game.h"
#include "tests/engine_render/room.h"

namespace {

namespace fs = std::filesystem;

engine::GameOptions drawnFrom(std::string baked) {
  return {.content = "content", .baked = baked, .headless = true, .pictures = true, .seed = 1};
}

// The goal is 200 MB.
void sceneTextures(benchmark::State& state, const std::string& scene) {
  for (auto _ : state) {
    engine::Game game(drawnFrom("baked"));
    engine::scenes::load(scene);
    game.run(3);
    state.counters["MB"] = textureMegabytes();
  }
}
// Initializing this constant runs the lambda at program start, because the scene names are only
// known then. If no scenes are found, nothing is registered.
const bool registered = [] {
  for (const std::string& scene : sceneNames())
    benchmark::RegisterBenchmark(("textures/" + scene).c_str(), sceneTextures, scene)
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

// Creates a folder with five copies of every baked atlas.
std::string fivefoldArt() {
  const fs::path folder = "bench-art";
  // Creating a link fails if one from an earlier run is still there. remove_all deletes the links
  // themselves, not the baked folders behind them.
  fs::remove_all(folder);
  fs::create_directory(folder);
  for (const auto& part : fs::directory_iterator("baked"))
    if (part.is_directory())
      fs::create_symlink(fs::absolute(part.path()), folder / part.path().filename());
  // The loop reads this copy while `all` grows, so added atlases are not copied again.
  const nlohmann::json once = nlohmann::json::parse(std::ifstream("baked/pictures.json"));
  nlohmann::json all = once;
  for (const std::string copy : {"_2nd", "_3rd", "_4th", "_5th"})
    for (const auto& [name, atlas] : once["atlases"].items()) {
      // An atlas "a" also becomes "a_2nd" to "a_5th" with the same pages. The picture paths get
      // the suffix too, or the copies would share their names.
      nlohmann::json& again = all["atlases"][name + copy];
      again["pages"] = atlas["pages"];
      for (const auto& [path, picture] : atlas["pictures"].items())
        again["pictures"][path + copy] = picture;
    }
  // The temporary stream closes at the end of this statement, so the file is complete before a
  // Game reads it.
  std::ofstream(folder / "pictures.json") << all;
  return folder;
}

// The worst case: all pictures of five times the art are shown on a floor, five new ones per frame.
void allArtFiveTimes(benchmark::State& state) {
  for (auto _ : state) {
    engine::Game game(drawnFrom(fivefoldArt()));
    engine::scenes::load("floor_catacombs");
    game.run(3);
    engine::Ref<engine::SceneObject> stage = engine::createObject("stage");
    stage->position(engine::Vec2{-1000, -1000});
    stage->add<engine::CameraView>();
    std::vector<engine::Sprite*> sprites(100);
    for (engine::Sprite*& sprite : sprites)
      sprite = &engine::createObject("picture", stage)->add<engine::Sprite>();
    std::size_t shown = 0;
    double most = 0, worst = 0;
    for (const engine::Ref<engine::Picture>& picture : engine::resources::all<engine::Picture>()) {
      if (picture->uv.width < 1) continue;  // a sheet of tiles
      // The sprites are reused in turn: with 100 of them, the 101st picture replaces the first.
      sprites[shown++ % sprites.size()]->picture = picture;
      if (shown % 5) continue;
      const double start = processorSeconds();
      game.frame();
      worst = std::max(worst, processorSeconds() - start);
      // Measured after the clock was read, so counting the memory does not add to the frame's
      // time.
      most = std::max(most, textureMegabytes());
    }
    state.counters["pictures"] = double(shown);
    state.counters["MB"] = most;
    state.counters["worst_ms"] = worst * 1e3;
  }
}
BENCHMARK(allArtFiveTimes)
    ->Name("textures/allArtFiveTimes")
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
