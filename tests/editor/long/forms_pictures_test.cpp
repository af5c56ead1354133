/*
 * Takes pictures of the sandbox_forms scene: as it opens, with a question and with many rows.
 */
#include "engine/scene/scene.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheFormsOfTheEditor) {
  engine::scenes::load("sandbox_forms");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  take("forms");
  visitor.use("thing/special");
  take("forms, question");
  visitor.use("btn_cancel");
  visitor.use("showMany");
  take("forms, many rows");
}
