// The map editor's windows, with a scenario larger than any of the game's.
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "bench/clock.h"
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/markers.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/pickers/scenario_pickers.h"
#include "game/maps/model/map_model.h"

namespace {

// Enlarges one of the game's maps by copying its own parts, so that the new entries have the
// structure that the editor expects. The result has 100 more spawn zones, variables and creature
// pools.
std::string largeScenario() {
  constexpr int more = 100;
  auto map = nlohmann::json::parse(
      engine::resources::find<engine::TextAsset>("Maps/AstronomersHouse")->text);
  auto& things = map["payload"]["objects"];
  auto& scenario = map["payload"]["scenario"];
  // A copy rather than a reference, because push_back below can move the elements of the array.
  // The map must contain at least one spawn zone and one variable to copy.
  const auto zone = *std::ranges::find_if(
      things, [](const auto& thing) { return thing.contains("scenarioSpawnZoneId"); });
  const auto variable = scenario["variables"][0];
  const auto rat = nlohmann::json::parse(R"({"prefabPath": "Mobs/Rat", "count": 1, "weight": 1})");
  for (int i = 0; i < more; ++i) {
    const std::string number = std::to_string(i);
    (things.push_back(zone), things.back())["scenarioSpawnZoneId"] = "zone" + number;
    // Appends the copy first and then renames it in place, so the ids run from variable0 to
    // variable99.
    auto& variables = scenario["variables"];
    (variables.push_back(variable), variables.back())["id"] = "variable" + number;
    // Ten entries in each pool make 1,000 more entries in all.
    scenario["creatureSpawnPools"].push_back(
        {{"poolId", "pool" + number}, {"entries", std::vector(10, rat)}});
  }
  return map.dump();
}

// Runs the editor with the large map and keeps the slowest times of the steps that a scenario
// performs. The game is a member with an initializer, so it already runs when the constructor's
// body loads the scene.
class Editor {
 public:
  // The first is the slowest deed together with the frame that follows it, the second the slowest
  // of the later frames. Both only grow, until a scenario resets them.
  double longest = 0, longestAfter = 0;  // seconds

  // Sets the language before loading the scene, and writes the map to a file because the editor
  // opens maps by path.
  explicit Editor(const std::string& language) {
    engine::texts::language(language);
    engine::scenes::load("EDITOR_Scene_New");
    game.run(0.1);
    const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Large.qdm";
    engine::files::write(path, largeScenario());
    if (!system().LoadFile_Function(path)) throw std::logic_error("the map did not open");
    game.run(0.5);
  }

  // Counts the next frame as part of the deed, since a click may leave layout and drawing to it.
  template <class Deed>
  void time(const Deed& deed) {
    longest = std::max(longest, secondsOf([&] {
                         deed();
                         game.frame();
                       }));
    // Ten more frames show whether the deed has left slow work for later, or made every frame
    // slower.
    for (int i = 0; i < 10; ++i)
      longestAfter = std::max(longestAfter, secondsOf([&] { game.frame(); }));
  }
  // Clicks the first button with this name that has an object called within above it. A missing
  // button throws, so that a renamed one can't pass as a very fast step.
  void press(const std::string& button, const std::string& within = "") {
    for (const auto& one : engine::findAll<engine::Button>())
      if (one->object().name == button && isWithin(one->object(), within)) return one->onClick();
    throw std::logic_error("no button " + button);
  }
  // The search for the button is part of the measured time.
  void timePress(const std::string& button) {
    time([&] { press(button); });
  }

  static InEditor_System& system() { return *InEditor_System::Instance; }
  static InEditor_UI_ScenarioWindow& events() { return *system().Window_Scenario; }
  static int eventCount() {
    return int(InEditor_Manager::Instance->CurrentMap->scenarioData.triggers.size());
  }

 private:
  template <class Work>
  static double secondsOf(const Work& work) {
    const double start = processorSeconds();
    work();
    return processorSeconds() - start;
  }
  static bool isWithin(const engine::SceneObject& object, const std::string& name) {
    // Starts at the parent, so an object doesn't count as being within itself. Without a match,
    // only an empty name is accepted, which stands for any place.
    for (auto above = object.parent(); above; above = above->parent())
      if (above->name == name) return true;
    return name.empty();
  }

  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1}};
};

// --- The editor's windows ---

void events(Editor& editor) { editor.timePress("scenario"); }

// Opening the window isn't timed here, only the change from one event to the next.
void otherEvent(Editor& editor) {
  editor.press("scenario");
  for (int i = 0; i < Editor::eventCount(); ++i)
    editor.time([&] { Editor::events().SelectTriggerByIndex(i); });
}

// Opens every action of every event.
void action(Editor& editor) {
  editor.press("scenario");
  // Calls the tree's handler directly below, so no mouse position or scrolling is involved.
  const auto tree = Editor::events().get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  for (int i = 0; i < Editor::eventCount(); ++i) {
    Editor::events().SelectTriggerByIndex(i);
    // Reads the number of rows anew each time, so the index stays valid if a selection changes the
    // list.
    for (std::size_t row = 0; row < tree->shown().size(); ++row)
      editor.time([&] { tree->onSelected(*tree->shown()[row]); });
  }
}

// Types a letter into each visible field, and leaves the field.
void typeEverywhere(Editor& editor) {
  const std::size_t count = engine::findAll<engine::TextInput>().size();
  for (std::size_t i = 0; i < count; ++i) {
    // Finds the fields again in every round, because leaving a field can rebuild a window. If 12
    // fields have become 9, rounds 9 to 11 are skipped.
    const auto fields = engine::findAll<engine::TextInput>();
    if (i >= fields.size() || !fields[i]->isUsable()) continue;
    engine::selection::set(&fields[i]->object());
    fields[i]->edit();
    // Typing and leaving are two steps, so the longest time is the slower of them and not their
    // sum.
    editor.time([] { engine::input::fake::text("1"); });
    editor.time([&] { fields[i]->endEdit(); });
  }
}

void typing(Editor& editor) {
  editor.press("properties");
  typeEverywhere(editor);
  editor.press("scenario");
  Editor::events().SelectTriggerByIndex(0);
  const auto tree = Editor::events().get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  // Opens the last action of the first event, which must have at least one row, so that its fields
  // are there too.
  tree->onSelected(*tree->shown().back());
  editor.press("btn_openScenarioVariablesWindow");
  typeEverywhere(editor);
}

void variables(Editor& editor) {
  editor.press("scenario");
  // Only this second window is timed, although the first must be open for its button to exist.
  editor.timePress("btn_openScenarioVariablesWindow");
}

void pools(Editor& editor) {
  editor.time([] {
    std::string whyNot;
    // A refusal ends the benchmark with the editor's own reason, instead of timing a window that
    // never opened.
    if (!Editor::events().TryOpenCreatureSpawnPoolsEditor(whyNot)) throw std::logic_error(whyNot);
  });
}

void properties(Editor& editor) {
  editor.timePress("properties");
  // Together with the window itself, these make seven steps, of which the slowest counts.
  for (const char* tab :
       {"tabStart", "tabEnvironment", "tabRules", "tabDebug", "tabEditors", "tabGeneral"})
    editor.timePress(tab);
}

void placedThing(Editor& editor) {
  for (const auto& thing : engine::findAll<DoubleClickHandler>())
    editor.time([&] { thing->OnDoubleClick(); });
}

// Opens each category.
void creaturePicker(Editor& editor) {
  pools(editor);
  // The pools window has to be open for its add button, but its time belongs to another benchmark,
  // so it is forgotten here.
  editor.longest = editor.longestAfter = 0;
  // Names the window because a button called add may also exist elsewhere.
  editor.time([&] { editor.press("add", "poolsWindow"); });
  const auto kinds =
      engine::findFirst<InEditor_UI_ScenarioCreaturePickerWindow>()->_categoryCombobox;
  for (int i = 0; i < std::ssize(kinds->options); ++i)
    editor.time([&] { kinds->onChosen(i, kinds->options[std::size_t(i)]); });
}

void files(Editor& editor) {
  for (const char* button : {"newMap", "openMap", "saveMap"}) editor.timePress(button);
}

// The goal is 50 ms for the longest step. Other programs add time, so the fastest run counts.
void editorWindow(benchmark::State& state, void (*work)(Editor&), const char* language) {
  // Starts above any real time, so that the first run replaces both values.
  double least = 1e9, worstAfter = 1e9;
  for (auto _ : state) {
    for (int i = 0; i < 3; ++i) {
      // A new editor for each run, so that windows opened earlier can't make a later run faster.
      // Its start lies outside the measured steps.
      Editor editor(language);
      work(editor);
      if (!Editor::system().IsAnyWindowActive()) state.SkipWithError("no window has opened");
      // Takes the smallest of the runs' longest steps: 48, 41 and 45 ms give 41 ms.
      least = std::min(least, editor.longest);
      worstAfter = std::min(worstAfter, editor.longestAfter);
    }
    state.SetIterationTime(least);
  }
  state.counters["worst_after_ms"] = worstAfter * 1e3;
}

// The initializer registers the benchmarks before main() starts. Ten scenarios in two languages
// give 20 names, such as windowOpened/editor/pools/de.
const bool registered = [] {
  constexpr std::pair<const char*, void (*)(Editor&)> windows[] = {
      {"events", events},         {"otherEvent", otherEvent},
      {"action", action},         {"typing", typing},
      {"variables", variables},   {"pools", pools},
      {"properties", properties}, {"placedThing", placedThing},
      {"files", files},           {"creaturePicker", creaturePicker},
  };
  for (const auto& [name, work] : windows)
    for (const char* language : {"en", "de"})
      benchmark::RegisterBenchmark(
          (std::string("windowOpened/editor/") + name + "/" + language).c_str(), editorWindow, work,
          language)
          ->UseManualTime()
          ->Iterations(1)
          ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
