/*
 * Takes pictures of the list of maps, of one map from the choice of a class to its console, and of
 * an empty map. CUSTOM_MAP gets its map through the preferences, so these are written before the
 * scene is loaded.
 */
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/foundation/keys/maps.h"
#include "tests/play/long/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofPlayerMaps) {
  skipLessons();
  engine::scenes::load("Base");
  game.run(2);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("openMaps");
  take("maps, list");

  std::string map = engine::resources::find<engine::TextAsset>("Maps/FloodedWell")->text;
  const std::string settings = "\"mapSettings\": {";
  // Goes in right behind the opening brace. The comma at its end joins it to the settings that
  // follow.
  map.insert(map.find(settings) + settings.size(),
             R"("startSettings": {"startCharacterMode": "ClassSelection"},)");
  FileBasedPrefs::SetString(keys::customMapDATA, map);
  engine::scenes::load("CUSTOM_MAP");
  game.run(2);
  take("maps, choice of a class");
  visitor.use("HUNTER");
  game.run(2);
  take("maps, a map begins");
  visitor.press("F8");
  visitor.use("buttonTrace");
  take("maps, console");

  FileBasedPrefs::SetString(keys::customMapDATA, "{}");
  engine::scenes::load("CUSTOM_MAP");
  game.run(2);
  take("maps, unreadable");
}
