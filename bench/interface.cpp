/*
 * Times single parts of the interface: layout, the collecting of quads, the refresh of a tree and
 * the shaping of text. The frame steps are called directly, so the rest of a game frame stays out
 * of the results. Nothing here is sent to the screen inside the loops.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/resources.h"
#include "engine/render/batch.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/text_layout.h"
#include "engine/ui/widgets/tree_view.h"

using namespace engine;

// A page with every kind of widget.
static void pageLaidOut(benchmark::State& state) {
  Game game({.content = "content", .baked = "baked", .headless = true});
  spawn(resources::find<SceneObject>("ui/developer/sample"));
  // One whole frame first, so that the work of a new page isn't part of the loop.
  game.frame();
  for (auto _ : state) steps::layOutInterface();
}
BENCHMARK(pageLaidOut)->Unit(benchmark::kMicrosecond);

static void pageDrawn(benchmark::State& state) {
  Game game({.content = "content", .baked = "baked", .headless = true});
  spawn(resources::find<SceneObject>("ui/developer/sample"));
  game.frame();
  Batch batch;
  for (auto _ : state) {
    // Without this, every round would add the page again, and the counters below would grow with
    // the number of rounds.
    batch.clear();
    steps::drawInterface(batch);
  }
  // Four vertices make a quad, so 400 vertices are 100 quads.
  state.counters["quads"] = double(batch.vertices().size()) / 4;
  state.counters["calls"] = double(batch.calls().size());
}
BENCHMARK(pageDrawn)->Unit(benchmark::kMicrosecond);

// A tree with 2,000 open rows, after its nodes have changed.
static void treeRefreshed(benchmark::State& state) {
  Game game({.content = "content", .baked = "baked", .headless = true});
  const auto page = createObject("page");
  page->add<RectTransform>();
  page->add<Canvas>();
  const auto tree =
      spawn(resources::find<SceneObject>("ui/widgets/lists/tree"), page)->get<TreeView>();
  // Each folder shows itself and 19 events, so 100 folders give 2,000 rows. If they were closed,
  // only 100 would show.
  for (int i = 0; i < 100; ++i) {
    TreeNode& folder = tree->root().add("Folder");
    folder.isExpanded = true;
    for (int k = 1; k < 20; ++k) folder.add("Event " + std::to_string(k));
  }
  for (auto _ : state) {
    tree->refresh();
    steps::layOutInterface();
  }
}
BENCHMARK(treeRefreshed)->Unit(benchmark::kMicrosecond);

// The time for each new letter of a text that appears letter by letter.
static void textShaped(benchmark::State& state) {
  Game game({.baked = "baked", .headless = true});
  for (auto _ : state) {
    TextLayout text("The <color=yellow>Bone King</color> has not left his hall for 300 years.",
                    fonts::Text, 18, true);
    // Breaks the text into lines at a width of 300, and keeps the compiler from dropping the
    // unused result.
    benchmark::DoNotOptimize(text.broken(300, 1).lines.data());
  }
}
BENCHMARK(textShaped)->Unit(benchmark::kMicrosecond);
