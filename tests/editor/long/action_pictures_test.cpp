// Takes pictures of the forms for all types of actions, with a map that has some of everything.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/flow_rows.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/action_catalog.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

// Makes a single action and switches it through all types, taking a picture of each form.
TEST_F(Pictures, ofEveryTypeOfAction) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor author(Visitor::With::Mouse);
  author.use("newMapWindow/Btn_Create");
  const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Ring.qdm";
  // The map comes from the game's resources, but LoadFile_Function wants a path, so it is first
  // written to the maps folder.
  engine::files::write(path, engine::resources::find<engine::TextAsset>("Maps/GrubnaksRing")->text);
  ASSERT_TRUE(InEditor_System::Instance->LoadFile_Function(path));
  game.run(0.5);
  author.use("scenario");
  // The form can only be opened for an existing action, so an event and a step in its flow are
  // made first. Clicking the step's row opens the window that the loop below works in.
  author.use("btn_createEvent");
  author.use("btn_actionFlowAddLeaf");
  author.use("flow_add/Button1");
  author.use("action_row");
  using Catalog = QD_ScenarioActionCatalog;
  for (const std::string& category : Catalog::Categories())
    for (const auto& item : Catalog::GetItemsInCategory(category)) {
      author.use("window_actionEditor/type");
      // The list is searched by what the player reads, so the name is translated for typing. The
      // picture keeps the untranslated name.
      author.type(inPlayersLanguage(item.displayName));
      author.press("Return");
      game.run(0.3);
      take(std::string("action, ") + item.displayName);
    }
}

// Shows the rows of a switch and a loop, the menus of the rows, and the questions before deleting
// and leaving.
TEST_F(Pictures, ofTheBlocksOfAnEvent) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor author(Visitor::With::Mouse);
  author.use("newMapWindow/Btn_Create");
  author.use("scenario");
  author.use("btn_createFolder");
  author.use("btn_createEvent");
  author.use("btn_addCondition");
  author.use("conditionWindow/Btn_Close");
  // The blocks are built in code and put straight into the event, without going through the
  // windows.
  const auto wait = QD_ActionFlowTreeUi::CreateLeafForActionType(QD_ActionData::ActionTypes::Wait);
  const auto branches = QD_ActionFlowTreeUi::CreateSwitchNode();
  branches->switchCases[0]->children = {wait};
  auto& scenario = InEditor_Manager::Instance->CurrentMap->scenarioData;
  scenario.variables = {std::make_shared<QD_ScenarioVariable>()};
  scenario.triggers[0]->actionFlowRoots = {branches, QD_ActionFlowTreeUi::CreateLoopWhileNode()};
  const auto window = InEditor_System::Instance->Window_Scenario;
  // The window doesn't notice that the data was changed behind it, so it has to be told.
  window->RefreshScenarioUiAfterCommand();
  game.run(0.1);
  take("editor, events");
  const auto tree = window->get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  // The numbers are places among the shown rows: the switch is 0, its first case 1, the wait
  // inside that case 2, and the default 3.
  for (const auto& [row, place] : {std::pair("switch", 0u), {"case", 1u}, {"default", 3u}}) {
    tree->onClicked(*tree->shown()[place], {.position = {900, 560}, .button = 1});
    game.run(0.3);
    take(std::string("editor, menu of a ") + row);
    // Closes the menu before the next row is clicked.
    author.press("Escape");
  }
  author.use("tv_actionFlowTree/action_row");
  game.run(0.3);
  take("editor, switch");
  author.use("btn_deleteEvent");
  game.run(0.5);
  take("editor, question");
  author.press("Escape");
  game.run(0.5);
  // Nothing is to happen after leaving, so the callback is empty. Only the question is wanted.
  InEditor_System::Instance->leaveMap([] {});
  game.run(0.5);
  take("editor, question to save");
}
