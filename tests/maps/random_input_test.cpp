/*
 * Clicks at random through the map menu and then through a played map, and checks that the map can
 * be left and that no error was logged. The map is made from an asset's text, changed so that it
 * begins with menus. Fixed seeds let a failing run be repeated.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/scenario/runtime/menu_views.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace {

bool isIn(const char* scene) { return engine::scenes::active()->name() == scene; }

// A map that starts with the selection of a class, and opens a shop right afterwards.
std::string mapOfMenus() {
  std::string map = engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text;
  // ASSERT_NE returns from the lambda alone, so a text that is not found is reported and the map
  // stays unchanged.
  const auto replace = [&](const std::string& old, const std::string& now) {
    ASSERT_NE(map.find(old), map.npos) << old;
    map.replace(map.find(old), old.size(), now);
  };
  replace(R"("eventData": {"type": 8, "stringParam": "scales"})", R"("eventData": {"type": 0})");
  replace("\"mapSettings\": {",
          R"("mapSettings": {"startSettings": {"startCharacterMode": "ClassSelection"}, )");
  return map;
}

// Leaves the map with whatever window is open. Returns whether that worked.
bool leavesTheMap() {
  Visitor visitor(Visitor::With::Mouse);
  for (int i = 0; i < 60 && isIn("CUSTOM_MAP"); ++i) {
    // Later finds win: a usable leave or close button replaces a scenario's choice, and going back
    // is the last resort.
    std::string way;
    for (const auto& choice : engine::findAll<QD_ScenarioCustomMenuButtonView>())
      if (choice->_button->isUsable()) way = choice->object().name;
    for (const char* button : {"BtnLeave", "btn_confirm", "ButLeave", "buttonClose"})
      if (const auto found = Visitor::find(button);
          found && found->get<engine::Button>()->isUsable())
        way = button;
    way.empty() ? visitor.back() : visitor.use(way);
    engine::Game::current()->run(0.5);
  }
  return !isIn("CUSTOM_MAP");
}

}  // namespace

TEST(MapMenus, bearRandomInputAndCanBeLeft) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  skipLessons();
  FileBasedPrefs::SetString(keys::customMapDATA, mapOfMenus());
  for (const std::uint64_t seed : {1, 2, 3, 4}) {
    engine::scenes::load("Base");
    game.run(1);
    Visitor visitor(Visitor::With::Mouse);
    visitor.use("openMaps");
    // The input differs in each round: seed 2 in round 5 gives 2005, and rounds stay below 1000.
    for (int i = 0; i < 60 && Visitor::find("Txt_Title"); ++i)
      visitor.mash(1, seed * 1000 + std::uint64_t(i));

    // The random clicks might have stored another map, so the text is set again.
    FileBasedPrefs::SetString(keys::customMapDATA, mapOfMenus());
    engine::scenes::load("CUSTOM_MAP");
    game.run(1);
    for (int i = 0; i < 12 && isIn("CUSTOM_MAP"); ++i) {
      visitor.mash(8, seed * 1000 + std::uint64_t(i));
      // Pressed after every third round, at i = 2, 5, 8 and 11.
      if (i % 3 == 2) visitor.press("F8");
    }
    EXPECT_TRUE(leavesTheMap()) << seed;
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0) << seed;
  }
}
