#include <benchmark/benchmark.h>

#include "bench/clock.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/model/map_model.h"

namespace fake = engine::input::fake;

namespace {

// The largest map that authors can create, with a tile selected.
class LargestMap {
 public:
  explicit LargestMap(InEditor_System::BrushTypes brush) {
    engine::scenes::load("EDITOR_Scene_New");
    game.run(1);
    const auto editor = InEditor_Manager::Instance;
    const auto system = InEditor_System::Instance;
    system->CreateNewFile_Map(200, 200, editor->GetDefaultFillQdTileForNewMapFloor(), {}, false);
    editor->ChangeTilesMod(int(TilesType::Walls));
    editor->SelectTile(0, false);
    if (brush == InEditor_System::BrushTypes::Brush) editor->SwitchBrushSize(3);
    system->Btn_ChangeBrushType(int(brush));
    game.run(1);
  }

  // Fills the map with rooms of ten cells, each with a door, and turns on the game's light.
  void lightRooms() {
    const auto editor = InEditor_Manager::Instance;
    for (int y = 0; y < editor->CurrentMap->SizeY(); ++y)
      for (int x = 0; x < editor->CurrentMap->SizeX(); ++x)
        if ((x % 10 == 0 && y % 10 != 5) || (y % 10 == 0 && x % 10 != 5))
          editor->CurrentMap->DrawOnMap(editor->DrawedTile, x, y, 0);
    editor->RedrawMap();
    if (!InEditor_System::Instance->generateLight) InEditor_System::Instance->Btn_SwitchLight();
    game.run(1);
  }

  double frame() {
    const double start = processorSeconds();
    game.frame();
    return processorSeconds() - start;
  }

  engine::Vec2 middle = engine::Vec2(engine::window::size()) * 0.5f;

 private:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1}};
};

// The brush of 16 cells reaches new cells in every frame. The goal is 4 ms.
void strokeFrame(benchmark::State& state) {
  LargestMap map(InEditor_System::BrushTypes::Brush);
  if (state.range(0)) map.lightRooms();
  fake::mouseMove(map.middle);
  fake::mouseButton(0, true);
  double worst = 0;
  int step = 0;
  for (auto _ : state) {
    const engine::Vec2 way{float(step % 8) * 90 - 340, float(step / 8) * 90 - 180};
    ++step;
    fake::mouseMove(map.middle + way);
    const double took = map.frame();
    state.SetIterationTime(took);
    worst = std::max(worst, took);
  }
  state.counters["worst_ms"] = worst * 1e3;
}
BENCHMARK(strokeFrame)
    ->ArgName("light")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Iterations(40)
    ->Unit(benchmark::kMillisecond);

// Fills as many cells as possible at once. The goal is 1 s.
void fillFrame(benchmark::State& state) {
  for (auto _ : state) {
    LargestMap map(InEditor_System::BrushTypes::Fill);
    fake::mouseMove(map.middle);
    fake::mouseButton(0, true);
    state.SetIterationTime(map.frame());
  }
}
BENCHMARK(fillFrame)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
