/*
 * Takes pictures of the map editor while a visitor operates it by mouse and keys: first its
 * windows for new, saved and opened maps and its console, then a creature and a container with
 * their properties. Each window is closed before the next step.
 */
#include "engine/scene/scene.h"
#include "tests/play/long/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheMapEditor) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  take("editor, new map");
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  take("editor");
  visitor.use("groupFile");
  visitor.use("saveMap");
  visitor.use("saveMap");
  visitor.use("saveWindow/save");
  take("editor, save");
  visitor.use("saveWindow/Btn_Close");
  visitor.use("openMap");
  take("editor, open");
  visitor.use("loadWindow/Btn_Close");
  visitor.use("consoleUp");
  visitor.use("showSteps");
  take("editor, console");
}

TEST_F(Pictures, ofWhatIsPlacedInTheMapEditor) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("newMapWindow/walls");
  visitor.use("wallsList/No walls");
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  // Choosing a thing only selects it; pressing Q with the pointer on the map puts it there.
  // Pointing at it again brings up its properties for the pictures.
  const auto place = [&](const char* thing, engine::Vec2 at) {
    visitor.use(thing);
    visitor.point(at);
    visitor.press("Q");
    for (int i = 0; i < 2; ++i) visitor.point(at);
    game.run(0.5);
  };
  visitor.use("creaturesTab");
  place("Rat", {500, 400});
  visitor.use("deathLootOn/toggle");
  take("editor, creature");
  visitor.use("creatureProperties/Btn_Close");
  visitor.use("objectsTab");
  // The list of kinds must be opened and set to containers before the chest can be chosen.
  visitor.use("objectsKind");
  visitor.use("Item 1: CONTAINERS");
  place("Chest1", {560, 460});
  visitor.use("objectProperties/toggle");
  take("editor, container");
  visitor.use("objectProperties/add");
  take("editor, items");
}
