/*
 * Photographs player-made maps from the list to the result. Each map is edited as text, stored
 * under one key and played by loading the same scene again, so the text must be stored before each
 * load. The last two maps are broken on purpose.
 */
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/maps.h"
#include "tests/play/long/pictures/pictures.h"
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
  // Inserts right after the opening brace. The comma at the end needs another setting to follow.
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
  visitor.press("F8");
  visitor.press("Escape");
  take("maps, pause");

  // A shop at the start, objectives, and the end.
  map = engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text;
  const std::string touched = R"("eventData": {"type": 8, "stringParam": "scales"})";
  // The text must match the map exactly, or replace throws. It changes map itself, so the faulty
  // scenario below builds on this edit.
  FileBasedPrefs::SetString(keys::customMapDATA, map.replace(map.find(touched), touched.size(),
                                                             R"("eventData": {"type": 0})"));
  engine::scenes::load("CUSTOM_MAP");
  game.run(2);
  take("maps, shop");
  visitor.use("leave");
  game.run(1);
  take("maps, goals");
  GameManager::Instance->ReturnToTheFortress();
  game.run(6);
  take("maps, result");

  FileBasedPrefs::SetString(
      keys::customMapDATA, map.replace(map.find("\"variableId\": \""), 15, "\"variableId\": \"un"));
  engine::scenes::load("CUSTOM_MAP");
  game.run(2);
  take("maps, faulty scenario");

  FileBasedPrefs::SetString(keys::customMapDATA, "{}");
  engine::scenes::load("CUSTOM_MAP");
  game.run(2);
  take("maps, unreadable");
}
