/*
 * Measures how long windows take to open. windowOpened() prepares a game, runs the given opening
 * function and times it, then watches the following frames for late work. inRun() supplies
 * functions that need the GameManager, and byButton() supplies a click on a named button. The
 * result is passed on as manual time, so every benchmark here is registered through once().
 */
#include <benchmark/benchmark.h>

#include <functional>

#include "bench/clock.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/scenario/debug/debug_console.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/settings/settings_manager.h"

namespace {

// The time for opening a window the first time, including its first frame. The goal is 50 ms. Other
// programs can only make it slower, so the fastest run counts.
void windowOpened(benchmark::State& state, const char* scene, const std::function<void()>& open) {
  // Both hold minimums over the five runs and start high so that the first run replaces them. For
  // worst later frames of 9, 7, 12, 8 and 10 ms, worstAfter ends at 7 ms.
  double least = 1e9, worstAfter = 1e9;
  for (auto _ : state) {
    for (int i = 0; i < 5; ++i) {
      // Each run needs a new Game, because a second opening in the same one would no longer be the
      // first.
      engine::Game game(
          {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1});
      SettingsManager::StaticResetAllSettings();
      for (const char* key : {keys::bld_trader, keys::bld_campLevel, keys::bld_campForge})
        FileBasedPrefs::SetInt(key, 4);
      FileBasedPrefs::SetInt("metTrader", 1);  // or the trader would talk first
      engine::scenes::load(scene);
      game.run(3);
      const double start = processorSeconds();
      open();
      game.frame();
      least = std::min(least, processorSeconds() - start);
      // Some windows only get their content while they slide in.
      double worst = 0;
      for (int frame = 0; frame < 300; ++frame) {
        const double began = processorSeconds();
        game.frame();
        worst = std::max(worst, processorSeconds() - began);
      }
      worstAfter = std::min(worstAfter, worst);
      // If the game still counts as being in play after all these frames, no window has taken over
      // and the time would mean nothing.
      if (GameManager::isInGame()) state.SkipWithError("the window did not open");
    }
    state.SetIterationTime(least);
  }
  state.counters["worst_after_ms"] = worstAfter * 1e3;
}

void inRun(benchmark::State& state, void (*open)(GameManager&),
           const char* scene = "floor_catacombs") {
  // Instance is read when the lambda runs, after the scene has loaded, and not when it is created.
  windowOpened(state, scene, [=] { open(*GameManager::Instance); });
}

void byButton(benchmark::State& state, const char* scene, const char* button) {
  // Capturing by reference works because windowOpened() calls the lambda only before it returns.
  windowOpened(state, scene, [&] {
    // Inactive buttons are searched too, and the first one with the name is clicked. The return
    // leaves the lambda, so the error below is reached only if none matches.
    for (const auto& one : engine::findAll<engine::Button>(engine::SceneObject::Inactive::Include))
      if (one->object().name == button) return one->onClick();
    state.SkipWithError("the button is missing");
  });
}

// One iteration is enough, since windowOpened() already repeats the opening five times within it.
void once(benchmark::internal::Benchmark* b) {
  b->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
}

void bag(GameManager& run) { run.ShowInventory(0); }
void pauseMenu(GameManager& run) { run.ShowPauseMenu(true); }
// The settings are opened from the pause menu, so the measured time includes both. The same holds
// for the console.
void settings(GameManager& run) {
  pauseMenu(run);
  run.ShowSettings(true);
}
void perks(GameManager& run) { run.ShowGetSkillsScreen(GameManager::localHero()); }
void result(GameManager& run) { run.FinishGame(); }
void console(GameManager& run) {
  pauseMenu(run);
  engine::findFirst<QD_ScenarioDebugConsoleUI>()->OpenConsole();
}
void forge(GameManager&) { CraftingForgeUI::Instance->Show(0); }
void trader(GameManager&) { engine::findByName("_Trader")->getInChildren<UO_Shop>()->OnUse(); }

BENCHMARK_CAPTURE(inRun, bag, bag)->Name("windowOpened/bag")->Apply(once);
BENCHMARK_CAPTURE(inRun, pause, pauseMenu)->Name("windowOpened/pause")->Apply(once);
BENCHMARK_CAPTURE(inRun, settings, settings)->Name("windowOpened/settings")->Apply(once);
BENCHMARK_CAPTURE(inRun, perks, perks)->Name("windowOpened/perks")->Apply(once);
BENCHMARK_CAPTURE(inRun, result, result)->Name("windowOpened/result")->Apply(once);
// The last argument replaces inRun's default scene.
BENCHMARK_CAPTURE(inRun, forge, forge, "_shop")->Name("windowOpened/forge")->Apply(once);
BENCHMARK_CAPTURE(inRun, console, console, "sandbox_map")
    ->Name("windowOpened/console")
    ->Apply(once);
BENCHMARK_CAPTURE(inRun, trader, trader, "_shop")->Name("windowOpened/trader")->Apply(once);

const bool registered = [] {
  // byButton() receives these pointers after the lambda has returned. They stay valid because they
  // point to string literals.
  constexpr std::pair<const char*, const char*> buttons[] = {
      {"Base", "openSettings"},   {"Base", "openQuests"},       {"Base", "news"},
      {"Base", "bestiaryButton"}, {"Base", "openMaps"},         {"characters", "skill1"},
      {"characters", "gearTab"},  {"characters", "itemsTab"},   {"characters", "perksTab"},
      {"characters", "openShop"}, {"characters", "companions"}, {"characters", "wornWeapon"},
  };
  for (const auto& [scene, button] : buttons)
    benchmark::RegisterBenchmark((std::string("windowOpened/") + scene + "/" + button).c_str(),
                                 byButton, scene, button)
        ->Apply(once);
  return true;
}();

}  // namespace
