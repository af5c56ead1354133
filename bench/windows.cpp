#include <benchmark/benchmark.h>

#include "bench/clock.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/settings/settings_manager.h"

namespace {

// The first opening, with its first frame. The goal is 50 ms.
void windowOpened(benchmark::State& state, void (*open)(GameManager&),
                  const char* scene = "floor_catacombs") {
  engine::Game game(
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1});
  SettingsManager::StaticResetAllSettings();
  for (const char* key : {keys::bld_trader, keys::bld_campLevel, keys::bld_campForge})
    FileBasedPrefs::SetInt(key, 4);
  FileBasedPrefs::SetInt("metTrader", 1);  // else he talks first
  engine::scenes::load(scene);
  game.run(3);
  for (auto _ : state) {
    const double start = processorSeconds();
    open(*GameManager::Instance);
    game.frame();
    state.SetIterationTime(processorSeconds() - start);
  }
  // Some fill themselves while they slide in.
  double worst = 0;
  for (int frame = 0; frame < 300; ++frame) {
    const double start = processorSeconds();
    game.frame();
    worst = std::max(worst, processorSeconds() - start);
  }
  state.counters["worst_after_ms"] = worst * 1e3;
  if (GameManager::isInGame()) state.SkipWithError("the window did not open");
}

void once(benchmark::internal::Benchmark* b) {
  b->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
}

void bag(GameManager& run) { run.ShowInventory(0); }
void pauseMenu(GameManager& run) { run.ShowPauseMenu(true); }
void settings(GameManager& run) {
  pauseMenu(run);
  run.ShowSettings(true);
}
void perks(GameManager& run) { run.ShowGetSkillsScreen(GameManager::localHero()); }
void result(GameManager& run) { run.FinishGame(); }
void forge(GameManager&) { CraftingForgeUI::Instance->Show(0); }
void trader(GameManager&) { engine::findByName("_Trader")->getInChildren<UO_Shop>()->OnUse(); }

BENCHMARK_CAPTURE(windowOpened, bag, bag)->Apply(once);
BENCHMARK_CAPTURE(windowOpened, pause, pauseMenu)->Apply(once);
BENCHMARK_CAPTURE(windowOpened, settings, settings)->Apply(once);
BENCHMARK_CAPTURE(windowOpened, perks, perks)->Apply(once);
BENCHMARK_CAPTURE(windowOpened, result, result)->Apply(once);
BENCHMARK_CAPTURE(windowOpened, forge, forge, "_shop")->Apply(once);
BENCHMARK_CAPTURE(windowOpened, trader, trader, "_shop")->Apply(once);

}  // namespace
