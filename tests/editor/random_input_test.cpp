// Random clicks and keys in the scenario's windows.
#include "engine/scene/scene.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "tests/editor/author.h"

class ScenarioWindows : public Author {};

TEST_F(ScenarioWindows, bearRandomInput) {
  std::uint64_t seed = 0;
  for (const char* first : {"action_row", "btn_addCondition", "btn_actionFlowAddStructuredNode",
                            "btn_openScenarioVariablesWindow"}) {
    engine::scenes::load("EDITOR_Scene_New");
    game.run(0.5);
    openMap("GrubnaksRing");
    hands.use("scenario");
    system().Window_Scenario->SelectTriggerByIndex(0);
    hands.use(first);
    // The random input may also close the editor.
    for (int i = 0; i < 80 && InEditor_System::exists(); ++i) hands.mash(1, ++seed);
  }
}
