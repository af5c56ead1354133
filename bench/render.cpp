/*
 * Times Drawing::collect for an unchanging set of sprites, a fifth of them on the Environment
 * layer and the rest on Mob. Creating the objects and running one frame happen before the loop, so
 * neither is part of the result.
 */
#include <benchmark/benchmark.h>

#include "engine/render/drawing.h"
#include "engine/scene/game.h"
#include "tests/engine_render/room.h"

using namespace engine;

namespace {

// A camera that shows sprites from several atlases. Most of them are parts of figures.
void sprites(benchmark::State& state) {
  Game game({.content = "content", .baked = "baked", .headless = true});
  Ref<SceneObject> eye = createObject("camera");
  CameraView& camera = eye->add<CameraView>();
  camera.size = 60;
  const char* names[] = {"barrel", "chest", "rat", "item_torch"};
  for (int i = 0; i < int(state.range(0)); ++i) {
    // Rows of 200 sprites, two units apart: for 10000 sprites x runs from -100 to 99 and y from
    // -50 to 48.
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

}  // namespace
