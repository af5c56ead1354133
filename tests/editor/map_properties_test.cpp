// Changing a map's properties by mouse and keyboard.
#include <filesystem>

#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/properties/map_window.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/form_author.h"
#include "tests/start.h"

class MapProperties : public FormAuthor {
 protected:
  MapProperties() {
    makeMap();
    hands.use("properties");
  }
  InEditor_UI_MapPropertiesWindow& window() { return *system()._windowMapProperties; }
  void typeTitle(const std::string& text) {  // the title is the first field
    hands.use("mapProperties/rows/value");
    hands.press("Backspace");
    hands.type(text);
    hands.press("Tab");
  }
};

TEST_F(MapProperties, areADraftUntilTheyAreApplied) {
  const std::string before = saved();
  for (const char* tab : {"tabStart", "tabEnvironment", "tabRules", "tabDebug", "tabEditors"}) {
    hands.use(tab);
    EXPECT_FALSE(window().IsDirty()) << tab;
  }
  hands.use("tabGeneral");
  typeTitle("The Old Mill");
  EXPECT_TRUE(window().IsDirty());
  EXPECT_EQ(saved(), before);
  hands.use("mapProperties/Btn_Close");  // asks first
  hands.use("question/btn_cancel");
  EXPECT_TRUE(Visitor::find("mapProperties"));
  hands.use("mapProperties/apply");
  EXPECT_EQ(manager().MapManifestTitle, "The Old Mill");
  EXPECT_FALSE(window().IsDirty() || window()._btnApply->interactable());
  hands.use("mapProperties/Btn_Close");
  EXPECT_FALSE(Visitor::find("mapProperties"));
}

TEST_F(MapProperties, showTheirLightUntilTheyAreDiscarded) {
  const auto camera = engine::CameraView::main();
  const std::string before = saved();
  const engine::Colour usual = camera->ambient;
  hands.use("tabEnvironment");
  edit("Ambient Light Color:");
  hands.use("colourWindow/hex");
  hands.press("Backspace");
  hands.type("204060");
  hands.press("Tab");
  hands.use("acceptColour");
  game.run(0.5);
  EXPECT_NEAR(camera->ambient.b, 0x60 / 255.f, 0.01f);
  EXPECT_EQ(saved(), before);
  hands.use("mapProperties/Btn_Close");
  hands.use("question/btn_third");
  game.run(0.5);
  EXPECT_EQ(camera->ambient, usual);
  EXPECT_EQ(saved(), before);
}

TEST_F(MapProperties, areNotAppliedWithAMistake) {
  const std::string before = saved();
  hands.use("tabStart");
  choose("Start character mode:", "Class Selection");
  for (const char* hero : {"Warrior", "Archer", "Mage", "Hunter", "Berserker", "Necromancer"})
    edit(hero);
  EXPECT_TRUE(window().IsDirty() && !window()._btnApply->interactable());
  hands.use("mapProperties/Btn_Close");
  hands.use("question/btn_confirm");  // apply them
  EXPECT_TRUE(Visitor::find("mapProperties"));
  EXPECT_EQ(saved(), before);
  hands.use("mapProperties/apply");  // all heroes are allowed again
  EXPECT_EQ(map().scenarioData.MapSettings().startSettings.allowedClasses.size(), 6u);
}

TEST_F(MapProperties, takeTheZoneThatTheyShow) {
  openMap("TollHouse");
  hands.use("tabRules");
  choose("On Player Death:", "Respawn");
  choose("Respawn Location:", "Custom Zone");
  const auto& rules = window().CurrentDraft().MapSettings.rulesSettings;
  EXPECT_EQ(rules.respawnCustomZoneId, shown("Custom Zone:"));
  EXPECT_TRUE(window()._btnApply->interactable());
}

TEST_F(MapProperties, keepWordsThatTheyDoNotOffer) {
  manager().MapManifestBaseLanguage = "eo";
  manager().MapManifestDifficulty = "Cruel";
  hands.use("mapProperties/Btn_Close");
  hands.use("properties");
  EXPECT_EQ(shown("Base language:"), "eo");
  EXPECT_EQ(shown("Difficulty:"), "Cruel");
  choose("Difficulty:", "Hard");
  EXPECT_EQ(window().CurrentDraft().Difficulty, "Hard");
  choose("Difficulty:", "(none)");
  EXPECT_EQ(window().CurrentDraft().Difficulty, "");
  hands.use("mapProperties/Btn_Close");
  hands.use("question/btn_third");
  manager().MapManifestBaseLanguage = "";
  hands.use("properties");
  EXPECT_EQ(shown("Base language:"), "ru");  // the language that will be saved
}

// The toolbar can still be used, so another map may be opened.
TEST_F(MapProperties, belongToTheMapThatIsOpen) {
  typeTitle("The Old Mill");
  hands.use("properties");
  EXPECT_EQ(window().CurrentDraft().Title, "The Old Mill");
  openMap("TollHouse");
  EXPECT_EQ(window().CurrentDraft().Title, manager().MapManifestTitle);
  EXPECT_FALSE(window().IsDirty());
}

TEST_F(MapProperties, openInFrontOfOtherWindows) {
  const auto place = [](const InEditor_UI_Window& window) {
    return window.object().siblingIndex();
  };
  const auto& scenario = *system().Window_Scenario;
  hands.use("tabEditors");
  edit("Global Variables");
  const auto& variables = *scenario.window_scenarioVariables;
  EXPECT_GT(place(variables), place(window()));
  hands.use("scenario");
  EXPECT_GT(place(variables), place(scenario)) << "for that has opened them";
  hands.use("properties");
  EXPECT_GT(place(window()), place(variables));
  const auto all = variables.get<engine::RectTransform>()->onScreen();
  hands.point({all.x + 20, all.centre().y});
  EXPECT_GT(place(variables), place(window())) << "pressed beside what covers it";
}

TEST_F(MapProperties, countThePoolsThatWereMadeMeanwhile) {
  const auto isShown = [](const char* text) {
    return std::ranges::any_of(engine::findAll<engine::Label>(),
                               [&](const auto& label) { return label->text() == text; });
  };
  hands.use("tabEditors");
  EXPECT_TRUE(isShown("0 pools"));
  edit("Creature Spawn Pools");
  hands.use("poolsWindow/addPool");
  hands.use("poolsWindow/Btn_Close");
  game.frame();
  EXPECT_TRUE(isShown("1 pool"));
}

TEST_F(MapProperties, keepTheTitleUnderWhichTheMapWasSaved) {
  edit("Author:");
  hands.type("Anna");
  hands.use("saveMap");  // asks nothing, because the map has no name yet
  hands.use("saveMap");
  hands.use("saveWindow/mapTitle");
  hands.press("Backspace");
  hands.type("The Old Mill");
  hands.press("Tab");
  hands.use("saveWindow/overwrite");
  hands.use("saveWindow/save");
  hands.use("mapProperties/apply");
  EXPECT_EQ(manager().MapManifestTitle, "The Old Mill");
  EXPECT_EQ(manager().MapManifestAuthor, "Anna");
}

TEST_F(MapProperties, areNotForgottenWhenTheMapIsLeft) {
  typeTitle("The Old Mill");
  hands.use("newMap");
  hands.use("newMapWindow/Btn_Create");
  hands.use("question/btn_cancel");
  hands.use("newMapWindow/Btn_Close");
  hands.use("test");
  hands.use("question/btn_confirm");
  EXPECT_EQ(manager().MapManifestTitle, "The Old Mill");
  hands.use("test");
  EXPECT_TRUE(arrivesAt("CUSTOM_MAP"));
}

TEST_F(MapProperties, areInTheBackupWhenTheGameIsQuit) {
  typeTitle("The Old Mill");
  system().quitting();
  ASSERT_TRUE(system().LoadAutosave());
  EXPECT_EQ(manager().MapManifestTitle, "The Old Mill");
}

TEST_F(MapProperties, ofBuiltInMapsAreNotChangedByLooking) {
  hands.use("mapProperties/Btn_Close");
  for (const auto& file : std::filesystem::directory_iterator("content/Maps")) {
    if (file.path().extension() != ".qdm") continue;
    openMap(file.path().stem().string());
    const std::string before = saved();
    hands.use("layers/preferences");
    hands.use("layerWindow/Btn_Close");
    hands.use("properties");
    for (const char* tab : {"tabStart", "tabEnvironment", "tabRules", "tabDebug", "tabEditors"})
      hands.use(tab);
    hands.use("mapProperties/Btn_Close");
    EXPECT_FALSE(Visitor::find("mapProperties"));
    EXPECT_TRUE(saved() == before) << file.path();
  }
}

TEST(MapTags, areReadAsPlayersTypeThem) {
  EXPECT_EQ(MapPropertiesDraft::ParseTagsCsv("a;b,, a ,B"),
            (std::vector<std::string>{"a", "b", "B"}));
}
