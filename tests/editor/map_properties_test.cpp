// The properties of a map, changed by mouse and keyboard.
#include "engine/ui/control.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/map_window.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/author.h"

class MapProperties : public Author {
 protected:
  MapProperties() {
    makeMap();
    openTools("OtherTools");
    hands.use("properties");
  }
  InEditor_UI_MapPropertiesWindow& window() { return *system()._windowMapProperties; }
  void type(const std::string& text) {  // into the title, which is the first field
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
  type("The Old Mill");
  EXPECT_TRUE(window().IsDirty());
  EXPECT_EQ(saved(), before);
  hands.use("mapProperties/Btn_Close");  // it asks
  hands.use("question/btn_cancel");
  EXPECT_TRUE(Visitor::find("mapProperties"));
  hands.use("mapProperties/apply");
  EXPECT_EQ(manager().MapManifestTitle, "The Old Mill");
  EXPECT_FALSE(window().IsDirty() || window()._btnApply->interactable());
  hands.use("mapProperties/Btn_Close");
  EXPECT_FALSE(Visitor::find("mapProperties"));
}

TEST(MapTags, areReadAsPlayersTypeThem) {
  EXPECT_EQ(MapPropertiesDraft::ParseTagsCsv("a;b,, a ,B"),
            (std::vector<std::string>{"a", "b", "B"}));
}
