/*
 * Checks that steps in the editor can be undone and redone, by comparing the text of the saved map
 * before and after them. One test makes random steps from a seed; the others drive the mouse, the
 * keys and the toolbar along fixed paths. Most helpers work on cells of the map and leave the
 * chosen tool or selection behind for the next step, so their order matters. Further tests check
 * where undoing must stop: behind windows and while a question is open.
 */
#include <functional>

#include "engine/input/devices.h"
#include "engine/input/letters.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "tests/editor/tireless_author.h"
#include "tests/forms.h"

namespace fake = engine::input::fake;
using engine::Vec2;

// The parameter is the seed of the random steps, so a failing history can be repeated by its
// number.
class EditorHistory : public TirelessAuthor, public testing::WithParamInterface<unsigned> {};

TEST_P(EditorHistory, canBeUndoneAndDoneAgain) { tryHistory(40, GetParam()); }

// The end of the range is excluded: the seeds are 1 and 2.
INSTANTIATE_TEST_SUITE_P(Seeds, EditorHistory, testing::Range(1u, 3u));

namespace {

class EditorSteps : public TileAuthor, protected Forms {
 protected:
  EditorSteps() : Forms(hands) { makeMapWithoutWalls(); }

  // Places an object from one category of a palette.
  void place(const std::string& tab, const std::string& heading, const std::string& thing,
             Vec2 cell) {
    hands.use(tab + "Tab");
    if (!heading.empty()) {
      // Without a heading, the category stays as it is. Deeds rely on this when they have set it
      // themselves.
      hands.use(tab + "Kind");
      hands.use("Item " + heading);
    }
    const auto offered = Visitor::find(thing);
    // The palette is scrolled first, since a thing outside its visible part could not be clicked.
    offered->getInParents<engine::ScrollView>()->show(*offered->get<engine::RectTransform>());
    hands.use(thing);
    drawAt(cell);
  }
  // Selects only the object at this cell, and shows a handle, unless it is "Q".
  void select(Vec2 cell, const std::string& handle = "Q") {
    hands.use("objectsTab");
    tap("Q");
    game.run(0.4);  // otherwise, it would be a double click
    // Clicks on a cell that should stay empty, so that nothing from before remains selected.
    drawAt({26, 27});
    if (handle != "Q") tap(handle);
    drawAt(cell);
    // This ends only select() itself; the calling test goes on, but is marked as failed.
    ASSERT_EQ(manager().SelectedObjects.size(), 1u);
  }
  void open(Vec2 cell) {
    select(cell);
    // Keeps the click made by select() apart from the two below, which have to count as one double
    // click.
    game.run(0.4);
    for (int i = 0; i < 2; ++i) hands.point(onScreen(cell));
    game.run(0.3);
  }
  void chooseLink(Vec2 cell) {
    open(cell);
    hands.use("Properties_SelectGO/open");
    hands.use("objectsList/link_target");
    hands.use("objectProperties/Btn_Close");
  }
  void turnWheel(const std::string& key, int notches) {
    // The key is held during all notches, so that they belong to one turn.
    fake::key(key, true);
    for (int i = 0; i < notches; ++i) {
      fake::wheel(1);
      game.run(0.05);
    }
    fake::key(key, false);
    game.run(0.05);
  }
  void selectCells(Vec2 from, Vec2 to) {
    hands.use("tilesTab");
    tap("Q");
    drag(from, to);
  }
};

}  // namespace

TEST_F(EditorSteps, areWhatTheirAuthorDid) {
  // Each deed has to be exactly one step of the history. They build on each other: the barrel
  // placed at {20, 22} is dragged to {20, 24}, where the next deed looks for it. Inserting, moving
  // or removing one can therefore break later ones.
  const struct {
    const char* what;
    std::function<void()> act;
  } deeds[] = {
      {"draw floor",
       [&] {
         take("cryptFloor"), drag({18, 20}, {25, 20});
       }},
      {"draw it wider",
       [&] {
         hands.use("brush3"), drag({18, 24}, {22, 26});
       }},
      {"erase",
       [&] {
         hands.use("eraser"), drag({19, 20}, {19, 24});
       }},
      {"fill",
       [&] {
         take("gardenFloor"), hands.use("fill"), drawAt({24, 23});
       }},
      {"draw walls",
       [&] {
         // The deed before left the fill tool active, so the brush has to be chosen again.
         hands.use("kindWalls"), hands.use("brush"), take("cryptWall"), drag({20, 19}, {22, 19});
       }},
      {"draw an overlay",
       [&] {
         hands.use("kindOverlay"), take("catacombsBones"), drawAt({21, 20});
       }},
      {"move cells",
       [&] {
         // The handle's position is asked only after the cells are selected, because it depends on
         // them.
         selectCells({19, 19}, {22, 21}), drag(manager().MoveAxis->position(), {23, 23});
       }},
      {"erase cells",
       [&] {
         selectCells({17, 24}, {19, 26}), tap("Delete");
       }},
      {"place a barrel",
       [&] {
         place("objects", "1: CONTAINERS", "Barrel", {20, 22});
       }},
      {"place a turned one",
       [&] {
         // The barrel is still chosen from the deed before, so a click is enough to place another.
         tap("R"), drawAt({22, 22});
       }},
      {"place a ladder",
       [&] {
         place("objects", "4: INTERACTIVEOBJECTS", "Teleport_Ladder_Down", {18, 25});
       }},
      {"place another",
       [&] {
         drawAt({18, 22});
       }},
      {"place a start",
       [&] {
         place("objects", "0: SYSTEM", "_SYSTEM__PLAYER_SPAWN_POSITION", {24, 25});
       }},
      {"place it elsewhere",
       [&] {
         drawAt({24, 20});
       }},
      {"place a creature",
       [&] {
         place("creatures", "", "Rat", {22, 25});
       }},
      {"place an item",
       [&] {
         place("items", "5: CONSUMABLES", "healthPotion", {21, 20});
       }},
      {"move by the mouse",
       [&] {
         select({20, 22}, "W"), drag({20, 22}, {20, 24});
       }},
      {"move by keys",
       [&] {
         select({20, 24});
         // While the key is held for 0.3 seconds, the barrel may move several times, yet a single
         // undo must take it all back.
         fake::key("Down", true);
         game.run(0.3);
         fake::key("Down", false);
         game.run(0.05);
       }},
      {"turn by the handle",
       [&] {
         // The drag starts 1.1 cells beside the object's centre, so it grips the handle and not
         // the object.
         select({22, 22}, "E"), drag({23.1f, 22}, {23, 24});
       }},
      {"turn by the wheel",
       [&] {
         // Three notches must form one step. The next deed turns the object again without
         // selecting it, so the selection has to outlast the undo and redo in between.
         select({22, 22}), turnWheel("Left Ctrl", 3);
       }},
      {"turn again", [&] { turnWheel("Left Shift", 2); }},
      {"resize",
       [&] {
         select({22, 22}, "R"), drag({23.4f, 22}, {24, 22});
       }},
      {"copy and paste",
       [&] {
         select({22, 25});
         tapWithCtrl("C");
         // The copy goes to where the mouse is. The next two deeds look for it at {20, 26}.
         fake::mouseMove(onScreen({20, 26}));
         tapWithCtrl("V");
       }},
      {"double",
       [&] {
         select({20, 26}), tapWithCtrl("D");
       }},
      {"delete",
       [&] {
         select({20, 26}), tap("Delete");
       }},
      {"cut",
       [&] {
         select({18, 22}), tapWithCtrl("X");
       }},
      {"paste",
       [&] {
         fake::mouseMove(onScreen({17, 22})), tapWithCtrl("V");
       }},
      {"link",
       [&] {
         chooseLink({17, 22});
       }},
      {"place a door",
       [&] {
         place("objects", "4: INTERACTIVEOBJECTS", "DoorIron_Locked", {18, 19});
       }},
      {"choose its key",
       [&] {
         chooseLink({18, 19});
       }},
      {"place a chest",
       [&] {
         place("objects", "1: CONTAINERS", "Chest1", {20, 18});
       }},
      {"place its owner",
       [&] {
         hands.use("creaturesTab");
         // Set directly, before place() is called without a heading, which keeps this category.
         manager().dd_Creatures->value(int(InEditor_Manager::CreaturesTabs::NPCs));
         place("creatures", "", "_Trader", {22, 18});
       }},
      {"give it to him",
       [&] {
         chooseLink({20, 18});
       }},
      {"place a zone",
       [&] {
         place("objects", "0: SYSTEM", "ScenarioZone", {25, 18});
       }},
      {"name it",
       [&] {
         open({25, 18}), type("Zone ID", "arena"), hands.use("objectProperties/Btn_Close");
       }},
      {"rename",
       [&] {
         open({22, 22}), type("Label", "the barrel"), hands.use("objectProperties/Btn_Close");
       }},
      {"change a property",
       [&] {
         open({22, 22}), type("Container HP", "77"), hands.use("objectProperties/Btn_Close");
       }},
      {"change a creature",
       [&] {
         open({22, 25});
         type("Group for events", "pack");
         hands.use("creatureProperties/Btn_Close");
       }},
  };
  const std::string empty = saved();
  int steps = 0;
  for (const auto& deed : deeds) {
    SCOPED_TRACE(deed.what);
    const std::string before = saved();
    deed.act();
    const std::string after = saved();
    // A deed that changes nothing would make the checks below meaningless. They are ASSERTs
    // because the following deeds need the result of this one.
    ASSERT_NE(after, before);
    tapWithCtrl("Z");
    ASSERT_EQ(saved(), before);
    tapWithCtrl("Y");
    ASSERT_EQ(saved(), after);
    ++steps;
  }
  const std::string all = saved();
  // Goes all the way back and forth again, which also shows that the single undos and redos above
  // have left the history whole.
  for (int i = 0; i < steps; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), empty);
  for (int i = 0; i < steps; ++i) tapWithCtrl("Y");
  EXPECT_EQ(saved(), all);
}

TEST_F(EditorSteps, ofTheMapAreNotTakenBackBehindAWindow) {
  place("objects", "1: CONTAINERS", "Barrel", {20, 22});
  hands.use("scenario");
  hands.use("btn_createEvent");
  const std::string before = saved();
  // Neither the barrel nor the new event may disappear.
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), before);
  hands.use("btn_actionFlowAddLeaf");
  hands.use("flow_add/Button1");
  EXPECT_NE(saved(), before);
  // The first undo takes back the added action, which is a step of the window. The second finds
  // none there and must not go on to the barrel.
  for (int i = 0; i < 2; ++i) tapWithCtrl("Z");
  EXPECT_EQ(saved(), before);
}

TEST_F(EditorSteps, ofTheMapAreNotTakenBackBehindAWindowByTheToolbar) {
  place("objects", "1: CONTAINERS", "Barrel", {20, 22});
  select({20, 22});
  // Something has been copied, so an empty clipboard cannot be why paste is unusable below.
  hands.use("tools/copy");
  for (const auto& [tool, window] :
       {std::pair{"properties", "mapProperties"}, {"scenario", "scenarioWindow"}}) {
    hands.use(tool);
    const std::string before = saved();
    hands.use("tools/undo");
    EXPECT_EQ(saved(), before) << window;
    for (const char* button : {"copy", "cut", "paste"})
      EXPECT_FALSE(Visitor::find(std::string("tools/") + button)->get<engine::Button>()->isUsable())
          << button << " behind " << window;
    // With the scenario window open, the toolbar's undo has to work on the window's own steps: the
    // action goes, the event stays.
    if (window == std::string("scenarioWindow")) {
      hands.use("btn_createEvent");
      const std::string empty = saved();
      hands.use("btn_actionFlowAddLeaf");
      hands.use("flow_add/Button1");
      hands.use("tools/undo");
      EXPECT_EQ(saved(), empty);
    }
    hands.use(std::string(window) + "/Btn_Close");
  }
  hands.use("tools/paste");
  // The barrel and its copy: what was copied before the windows opened can still be pasted.
  EXPECT_EQ(manager().ObjectsParent->childCount(), 2);
  hands.use("tools/undo");
  hands.use("tools/undo");
}

// While the game asks whether to save the map, it must not change.
TEST_F(EditorSteps, waitForTheAnswerToAQuestion) {
  place("objects", "1: CONTAINERS", "Barrel", {20, 22});
  select({20, 22});
  const std::string before = saved();
  hands.use("exit");
  ASSERT_TRUE(Visitor::find("question"));
  tap("Delete");
  EXPECT_EQ(saved(), before);
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), before);
}

// Keys are found by their letters, as on German keyboards. Either key may be released first.
TEST_F(EditorSteps, areTakenBackByWhatTheKeysPrint) {
  const std::string empty = saved();
  take("cryptFloor");
  drawAt({20, 22});
  const std::string drawn = saved();
  // Swaps the two letters: the key named "Y" now prints Z, so pressing it with Ctrl has to undo,
  // and the key named "Z" has to redo.
  fake::keyPrinting("Z", "Y");
  fake::keyPrinting("Y", "Z");
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), empty);
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), drawn);
  for (const char* key : {"V", "C"}) {
    fake::key("Left Ctrl", true);
    fake::key(key, true);
    game.run(0.05);
    // The letter is still held for a moment after Ctrl is released. It must not then count as
    // pressed alone, so the brush and the kind of tiles have to stay as they were.
    fake::key("Left Ctrl", false);
    game.run(0.05);
    fake::key(key, false);
    game.run(0.05);
  }
  EXPECT_EQ(system().BrushType(), InEditor_System::BrushTypes::Brush);
  EXPECT_EQ(manager().GetTilesMod(), TilesType::Floor);
}
