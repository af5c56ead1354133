#include <benchmark/benchmark.h>

#include "engine/render/drawing.h"
#include "engine/scene/game.h"
#include "tests/engine_render/room.h"

using namespace engine;

namespace {

GameOptions options(bool pictures) {
  return {
      .content = "content", .baked = "baked", .headless = true, .pictures = pictures, .seed = 1};
}

// A camera that sees sprites of several atlases, most of them parts of figures.
void sprites(benchmark::State& state) {
  Game game(options(false));
  Ref<SceneObject> eye = createObject("camera");
  CameraView& camera = eye->add<CameraView>();
  camera.size = 60;
  const char* names[] = {"barrel", "chest", "rat", "item_torch"};
  for (int i = 0; i < int(state.range(0)); ++i) {
    Vec2 at{float(i % 200) - 100, float(i / 200) * 2 - 50};
    if (i % 5 == 0)
      room::sprite(createObject("decal"), "affix_big", SortingLayer::Environment)
          .object()
          .position(at);
    else
      room::sprite(createObject("body"), names[i % 4], SortingLayer::Mob).object().position(at);
  }
  game.frame();
  Drawing::Picture picture;
  for (auto _ : state) Drawing::collect(camera, camera.seen(), 1 / 90.f, picture);
  state.counters["calls"] = double(picture.below.calls().size());
  state.counters["quads"] = double(picture.below.vertices().size()) / 4;
}
BENCHMARK(sprites)->Arg(10000)->Unit(benchmark::kMillisecond);

// What a frame of a lit room costs the processor, without the graphics card's share.
void room_(benchmark::State& state) {
  Game game(options(true));
  room::make();
  for (int i = 0; i < 10; ++i) game.frame();
  for (auto _ : state) {
    game.frame();
    state.SetIterationTime(drawingCost.seconds);
  }
  state.counters["calls"] = drawingCost.calls;
  state.counters["fullScreen"] = drawingCost.fullScreen;
  state.counters["quads"] = drawingCost.quads;
}
BENCHMARK(room_)->Name("room")->UseManualTime()->Iterations(100)->Unit(benchmark::kMillisecond);

// A large floor with a hundred figures and forty lights in sight.
void crowd(benchmark::State& state) {
  Game game(options(true));
  std::vector<std::string> rows(80, std::string(80, '.'));
  for (std::size_t y = 0; y < 80; ++y)
    for (std::size_t x = 0; x < 80; ++x)
      if (y % 79 == 0 || x % 79 == 0 || (y % 7 == 3 && x % 5 < 2)) rows[y][x] = '#';
  room::map(rows);
  Ref<SceneObject> eye = createObject("camera");
  eye->position(Vec2{40, -40});
  eye->add<CameraView>();
  eye->add<CameraEffects>();
  for (int i = 0; i < 100; ++i)
    room::person({"skeleton", "ribcage", "gladius", ""}, {33 + float(i % 14), -37 - float(i / 14)},
                 float(i) * 20);
  for (int i = 0; i < 40; ++i) room::torch({33 + float(i % 14), -36.5f - float(i / 14) * 3});
  for (int i = 0; i < 5; ++i) game.frame();
  for (auto _ : state) {
    game.frame();
    auto begin = std::chrono::steady_clock::now();
    Drawing::pose(0.02f);
    std::chrono::duration<double> posing = std::chrono::steady_clock::now() - begin;
    state.SetIterationTime(drawingCost.seconds + posing.count());
  }
  state.counters["calls"] = drawingCost.calls;
  state.counters["quads"] = drawingCost.quads;
}
BENCHMARK(crowd)->UseManualTime()->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
