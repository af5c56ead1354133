// The forms of all types of actions, as an author of a furnished map sees them.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "game/editor/core/editor_system.h"
#include "game/scenario/actions/action_catalog.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofEveryTypeOfAction) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor author(Visitor::With::Mouse);
  author.use("newMapWindow/Btn_Create");
  const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Ring.qdm";
  engine::files::write(path, engine::resources::find<engine::TextAsset>("Maps/GrubnaksRing")->text);
  ASSERT_TRUE(InEditor_System::Instance->LoadFile_Function(path));
  game.run(0.5);
  if (Visitor::find("groupOtherTools")) author.use("groupOtherTools");
  author.use("scenario");
  author.use("btn_createEvent");
  author.use("btn_actionFlowAddLeaf");
  author.use("flow_add/Button1");
  author.use("action_row");
  using Catalog = QD_ScenarioActionCatalog;
  for (const std::string& category : Catalog::Categories())
    for (const auto& item : Catalog::GetItemsInCategory(category)) {
      author.use("window_actionEditor/type");
      author.type(item.displayName);
      author.press("Return");
      game.run(0.3);
      take(std::string("action, ") + item.displayName);
    }
}
