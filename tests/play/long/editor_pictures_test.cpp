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
