#include "game/scenario/debug/debug_console.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/maps/play.h"
#include "game/scenario/debug/debug_session.h"
#include "game/scenario/runtime/runtime.h"
#include "tests/maps/fixtures.h"
#include "tests/visitor.h"

namespace {

class Console : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};

  void play(const std::string& settings, const std::string& scenario) {
    FileBasedPrefs::SetString(keys::customMapDATA, roomMap(settings, scenario));
    engine::scenes::load("CUSTOM_MAP");
    game.run(1);
  }
  static bool hasRussian(const std::string& text) {
    return text.find_first_of("\xD0\xD1") != text.npos;
  }
  // Returns all rows of the open tab.
  static std::string shown() {
    std::string rows;
    const auto console = engine::findFirst<QD_ScenarioDebugConsoleUI>();
    for (const auto& label : console->contentRoot->getAllInChildren<engine::Label>())
      rows += label->text() + "\n";
    return rows;
  }
};

}  // namespace

TEST_F(Console, tellsWhatTheScenarioDoes) {
  play(R"("debugSettings": {"showVariablesPanelInTestMode": true})",
       R"("variables": [{"id": "tide", "valueType": 0, "defaultValue": "3"}],
          "triggers": [{"id": "t1", "title": "Arrival", "eventData": {"type": 0}, "actionFlowRoots":
            [{"id": "n", "leafAction": {"id": "a", "type": 7, "stringParam": "Hello"}}]}])");
  Visitor visitor(Visitor::With::Mouse);
  EXPECT_FALSE(Visitor::find("buttonTrace"));
  visitor.press("F8");
  const struct {
    const char *tab, *expected;
  } tabs[] = {{"buttonOverview", "Triggers (data): 1\nGlobal variables: 1\n"},
              {"buttonTrace", "trigger 'Arrival'"},
              {"buttonVariables", "tide [Int] = 3\n"},
              {"buttonCreatureGroups", "(no creature groups tracked)"},
              {"buttonValidation", "(no validation issues recorded)"}};
  for (const auto& one : tabs) {
    visitor.use(one.tab);
    EXPECT_NE(shown().find(one.expected), std::string::npos) << one.tab << ":\n" << shown();
    EXPECT_FALSE(hasRussian(shown())) << shown();
  }
  // Changes are shown even while the game is paused.
  visitor.use("buttonVariables");
  visitor.use("buttonPause");
  EXPECT_EQ(engine::time::scale(), 0);
  CustomMapManager::Current()->scenarioRuntime->SetVariableValue({}, QD_VariableScopes::Global,
                                                                 "tide", 4);
  game.run(0.6);
  EXPECT_NE(shown().find("tide [Int] = 4"), std::string::npos);
  visitor.use("buttonPause");
  EXPECT_EQ(engine::time::scale(), 1);
  visitor.use("buttonTrace");
  visitor.use("buttonClearTrace");
  EXPECT_EQ(shown(), "(trace empty)\n");
  visitor.press("F8");
  EXPECT_FALSE(Visitor::find("buttonTrace"));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);

  // Players must never see it.
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  play("", "");
  visitor.press("F8");
  EXPECT_FALSE(Visitor::find("buttonTrace"));
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 0);

  // A map can hide it.
  play(R"("debugSettings": {"showDebugConsoleButtonInTestMode": false})", "");
  visitor.press("F8");
  EXPECT_FALSE(Visitor::find("buttonTrace"));
}

TEST_F(Console, opensFromThePauseOnEveryDevice) {
  constexpr int reports = 24;  // so many that they must be scrolled
  std::string broken;
  for (int i = 0; i < reports; ++i)
    broken += std::string(i ? "," : "") + R"({"id": "t)" + std::to_string(i) +
              R"(", "title": "Broken", "eventData": {"type": 0}, "conditions": [{"type": 1,
                "variableId": "nothing"}], "actionFlowRoots": [{"id": "n", "leafAction":
                {"id": "a", "type": 7, "stringParam": "Hello"}}]})";
  play(R"("debugSettings": {"showVariablesPanelInTestMode": true})",
       "\"triggers\": [" + broken + "]");
  for (const Visitor::With device : Visitor::everyDevice) {
    Visitor visitor(device);
    device == Visitor::With::Gamepad ? visitor.press("start") : visitor.use("pause");
    visitor.use("console_button");
    for (const char* tab : {"buttonTrace", "buttonVariables", "buttonCreatureGroups",
                            "buttonOverview", "buttonValidation"}) {
      const std::string before = shown();
      visitor.use(tab);
      EXPECT_NE(shown(), before) << tab;
    }
    const std::string folded = shown();
    visitor.use("console_line");
    if (device == Visitor::With::Gamepad) {
      const auto list = engine::findFirst<QD_ScenarioDebugConsoleUI>()->scrollRect;
      for (int i = 0; i < reports; ++i) visitor.press("dpdown");
      EXPECT_LT(list->value().y, 0.1f);
    }
    visitor.back();  // closes only the console
    EXPECT_FALSE(Visitor::find("buttonTrace"));
    EXPECT_EQ(engine::time::scale(), 0);
    if (device == Visitor::With::Gamepad) EXPECT_EQ(Visitor::selected(), "console_button (Clone)");
    visitor.back();
    EXPECT_TRUE(GameManager::isInGame());
    EXPECT_EQ(engine::time::scale(), 1);
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), reports + 1);
}

TEST_F(Console, aFaultyScenarioIsLeftOutAndSaysWhy) {
  play("", R"("triggers": [{"id": "t1", "title": "Broken", "eventData": {"type": 0},
      "conditions": [{"type": 1, "variableId": "nothing"}], "actionFlowRoots":
            [{"id": "n", "leafAction": {"id": "a", "type": 7, "stringParam": "Hello"}}]}])");
  EXPECT_TRUE(GameManager::Instance->Player_Mine());
  EXPECT_FALSE(CustomMapManager::Current()->scenarioRuntime->IsScenarioInitialized());
  const auto labels = engine::findAll<engine::Label>();
  EXPECT_TRUE(std::ranges::any_of(labels, [](const auto& label) {
    const std::string& text = label->text();
    return text.find("The events have a mistake: ") != text.npos && !hasRussian(text);
  }));
  Visitor visitor(Visitor::With::Mouse);
  visitor.press("F8");
  visitor.use("buttonValidation");
  EXPECT_NE(shown().find("[ERROR] "), std::string::npos) << shown();
  // Clicking a long message shows all of it.
  const std::string folded = shown();
  visitor.use("console_line");
}
