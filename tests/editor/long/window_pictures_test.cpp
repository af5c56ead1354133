/*
 * Leads the map editor through its windows by mouse and takes a picture of each state worth
 * seeing. Every test loads the editor's scene afresh and creates a map in the first window, since
 * the other windows are reached from there. Where clicking would take too long, a map is loaded
 * from the resources or data is put straight into the current map. Windows are closed again before
 * the next one is used.
 */
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "tests/forms.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheMapEditor) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  take("editor, new map");
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  take("editor");
  visitor.use("saveMap");
  visitor.use("saveMap");  // asks for a name the second time
  take("editor, save");
  visitor.use("saveWindow/Btn_Close");
  visitor.use("openMap");
  take("editor, open");
  visitor.use("loadWindow/Btn_Close");
  visitor.use("consoleUp");
  visitor.use("showSteps");
  take("editor, console");
  // Provokes the question about a lost file: the map is autosaved, its own file is removed, and
  // the editor starts again.
  auto& system = *InEditor_System::Instance;
  EXPECT_TRUE(system.Autosaving());
  engine::files::remove(system.currentMapPath());
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  take("editor, question about a lost file");
}

TEST_F(Pictures, ofWhatIsPlacedInTheMapEditor) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("newMapWindow/walls");
  // The entries of the list are found by their text, so it is translated as the editor does it.
  visitor.use("wallsList/" + engine::texts::translate("UI/Editor/NoWalls"));
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  // Chooses a thing, clicks to place it, and presses Q so that the next clicks don't place more.
  // The two quick clicks on the same point then open its properties.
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
  visitor.use("objectsKind");
  // Entries of this list are named by their number and their text in capitals. Counting starts at
  // 0, so this is the second one.
  visitor.use("Item 1: " + engine::texts::upper(inPlayersLanguage("Containers")));
  place("Chest1", {560, 460});
  visitor.use("objectProperties/toggle");
  take("editor, container");
  visitor.use("objectProperties/add");
  take("editor, items");
}

// Shows the properties of a ladder, a door and a chest, each with the list of things that it can
// be linked with.
TEST_F(Pictures, ofWhatPlacedThingsAreLinkedWith) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("newMapWindow/Btn_Create");
  const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Hall.qdm";
  engine::files::write(path, engine::resources::find<engine::TextAsset>("Maps/CuratorsHall")->text);
  ASSERT_TRUE(InEditor_System::Instance->LoadFile_Function(path));
  // The master of a container is an NPC, so one is added for the chest to be linked with.
  const auto model = engine::resources::find<engine::SceneObject>("People/NPC_Mystic");
  engine::spawn(model, InEditor_Manager::Instance->CreaturesParent);
  // Opens the properties directly, without looking for the thing on the map. The list is closed at
  // the end, so that it doesn't cover the next thing's properties.
  const auto show = [&](const engine::Component& thing, const std::string& name) {
    InEditor_System::Instance->ShowProperties(engine::Ref(&thing.object()));
    game.run(0.3);
    take("editor, " + name);
    visitor.use("Properties_SelectGO/open");
    take("editor, links of a " + name);
    visitor.use("objectsList/Btn_Close");
  };
  // The loaded map must contain all three, because the results are used without a check.
  show(*engine::findFirst<UO_ManualTeleport>(), "ladder");
  show(*engine::findFirst<UO_Door>(), "door");
  show(*engine::findFirst<Container>(), "chest");
}

TEST_F(Pictures, ofTheListsOfAnAction) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  visitor.use("scenario");
  visitor.use("btn_createEvent");
  // Replaces the whole flow of the first event with one step that holds the given action, then
  // opens it by its row. The event must exist already, and the window must be refreshed, because
  // the data changes behind it. Close the previous action's window before calling this again.
  const auto open = [&](QD_ActionData action) {
    const auto step = std::make_shared<QD_ActionNode>();
    step->leafAction = std::make_shared<QD_ActionData>(std::move(action));
    InEditor_Manager::Instance->CurrentMap->scenarioData.triggers[0]->actionFlowRoots = {step};
    InEditor_System::Instance->Window_Scenario->RefreshScenarioUiAfterCommand();
    visitor.use("tv_actionFlowTree/action_row");
    game.run(0.5);
  };

  const auto creature = [](const char* path, int weight) {
    return std::make_shared<QD_SpawnCreatureEntryData>(
        QD_SpawnCreatureEntryData{.prefabPath = path, .weight = weight});
  };
  // Two creatures fill the table, and one default behaviour gives the list of behaviours something
  // to open.
  open({.type = QD_ActionData::ActionTypes::SpawnCreature,
        .spawnEntryMode = QD_SpawnCreatureEntryModes::RandomWeightedOne,
        .spawnCreatureEntries = {creature("Mobs/Rat", 1), creature("Mobs/SkeletonWarrior", 3)},
        .spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>()}});
  take("editor, wave");
  visitor.use("behaviours/open");
  take("editor, behaviour");
  visitor.use("behaviour/Btn_Close");
  visitor.use("spawned/add");
  take("editor, creatures");
  // The picker lies over the action's window, so it is closed first.
  visitor.use("creature_picker/Btn_Close");
  visitor.use("window_actionEditor/Btn_Close");

  open({.type = QD_ActionData::ActionTypes::SpawnObject,
        .spawnObjectEntries = {std::make_shared<QD_SpawnObjectEntryData>(
            QD_SpawnObjectEntryData{.prefabPath = "Objects/Chest1"})}});
  take("editor, things to spawn");
  visitor.use("spawned/add");
  visitor.use("object_picker/category");
  // The category is chosen by typing its name in the player's language and confirming it.
  visitor.type(inPlayersLanguage("All Objects"));
  visitor.press("Return");
  take("editor, things to choose from");
  visitor.use("object_picker/Btn_Close");
  visitor.use("window_actionEditor/Btn_Close");

  // The action starts without buttons. Adding one opens the form whose toggle is used next.
  open({.type = QD_ActionData::ActionTypes::ShowCustomButtons});
  visitor.use("menuButtons/add");
  visitor.use("menu_button_form/toggle");
  take("editor, menu button");
  visitor.use("menu_button_form/Btn_Close");
  take("editor, menu");
}

// Goes through what isn't tied to a single placed thing: layers, the tabs of the map's properties,
// spawn pools, conditions, the flow and variables.
TEST_F(Pictures, ofWhatBelongsToAWholeMap) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("newMapWindow/Btn_Create");
  game.run(0.5);
  visitor.use("layers/preferences");
  take("editor, layer");
  visitor.use("layerWindow/Btn_Close");

  visitor.use("properties");
  for (const char* tab :
       {"tabGeneral", "tabStart", "tabEnvironment", "tabRules", "tabDebug", "tabEditors"}) {
    visitor.use(tab);
    game.run(0.3);
    take(std::string("editor, ") + tab);
  }
  Forms(visitor).edit("Creature Spawn Pools");
  visitor.use("poolsWindow/addPool");
  take("editor, pools");
  visitor.use("poolsWindow/Btn_Close");
  visitor.use("tabEnvironment");
  // Changes something and closes the window without saving, which raises the question in the
  // picture. The third button answers it, so that the scenario can be opened.
  visitor.use("mapProperties/toggle");
  visitor.use("mapProperties/Btn_Close");
  take("editor, unsaved properties");
  visitor.use("btn_third");
  visitor.use("scenario");
  // Conditions and blocks of the flow belong to an event, so one is created before their windows
  // are opened.
  visitor.use("btn_createEvent");
  visitor.use("btn_addCondition");
  game.run(0.3);
  take("editor, condition");
  visitor.use("conditionWindow/Btn_Close");
  visitor.use("btn_actionFlowAddStructuredNode");
  take("editor, add to the flow");
  visitor.use("flow_add/Btn_Close");
  visitor.use("btn_openScenarioVariablesWindow");
  visitor.use("variablesWindow/add");
  take("editor, variables");
}
