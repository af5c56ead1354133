#include "tests/editor/tireless_author.h"

#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/context_menu.h"
#include "engine/ui/widgets/tree_row.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"

namespace fake = engine::input::fake;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

static Vec2 middleOf(const SceneObject& part) {
  return part.get<engine::RectTransform>()->onScreen().centre();
}

static bool isInSight(const SceneObject& part) {
  const auto front = engine::pointer::objectAt(middleOf(part));
  return front && front->isBelow(part);
}

// These colours are not in the undo history, and some random clicks change them.
static std::string withoutColoursOfEvents(std::string map) {
  for (std::size_t at; (at = map.find("\"treeLabelColor\"")) != map.npos;)
    map.erase(at, map.find('}', at) - at);
  return map;
}

void TirelessAuthor::tryHistory(int steps, unsigned seed) {
  SCOPED_TRACE("seed " + std::to_string(seed));
  dice.seed(seed);
  makeMapWithoutWalls();
  openScenario();
  hands.use("btn_createEvent");
  closeWindows();
  tap("T");  // allows objects to overlap
  const auto count = [] { return int(manager().HistoryCommands().size()); };
  const auto note = [this] { states[manager().HistoryIndex()] = withoutColoursOfEvents(saved()); };
  for (note(); count() < steps && !HasFailure(); note()) doSomething();
  while (manager().HistoryIndex() < count() - 1) tapWithCtrl("Y");
  note();
  const std::string last = saved();
  for (const char* key : {"Z", "Y"})
    for (int i = count(); i > 0 && !HasFailure(); --i) {
      tapWithCtrl(key);
      const auto known = states.find(manager().HistoryIndex());
      if (known == states.end()) continue;
      EXPECT_EQ(withoutColoursOfEvents(saved()), known->second)
          << key << " led to step " << known->first;
      expectShown();
    }
  EXPECT_EQ(manager().HistoryIndex(), count() - 1);
  EXPECT_EQ(saved(), last) << "the colours of events are not what they were";
}

void TirelessAuthor::doSomething() {
  void (TirelessAuthor::*const deeds[])() = {
      &TirelessAuthor::workOnTiles,  &TirelessAuthor::workOnTiles,   &TirelessAuthor::place,
      &TirelessAuthor::place,        &TirelessAuthor::workOnThings,  &TirelessAuthor::workOnThings,
      &TirelessAuthor::workOnThings, &TirelessAuthor::workOnActions, &TirelessAuthor::workOnActions,
      &TirelessAuthor::undoSome};
  (this->*deeds[std::size_t(roll(int(std::size(deeds))))])();
}

Vec2 TirelessAuthor::anywhere() { return {float(17 + roll(10)), float(20 + roll(7))}; }

void TirelessAuthor::undoSome() {
  for (int i = roll(4); i >= 0; --i) tapWithCtrl("Z");
  for (int i = roll(3); i > 0; --i) tapWithCtrl("Y");
  // The next change replaces the undone steps.
  states.erase(states.upper_bound(manager().HistoryIndex()), states.end());
}

// --- Tiles ---

void TirelessAuthor::workOnTiles() {
  hands.point(middleOf(*Visitor::find("tilesTab")));
  if (manager().CursorMod() || roll(4) == 0) {
    for (int i = roll(3); i >= 0; --i) tap("C");  // selects another kind of tile
    tap(std::to_string(1 + roll(4)));
  }
  const char* tools[] = {"B", "V", "F"};
  for (int i = roll(4); i >= 0; --i) {
    tap(tools[roll(3)]);
    drag(anywhere(), anywhere());
  }
  if (roll(3) == 0) clickRight(anywhere());
  if (roll(3) != 0) return;
  tap("Q");
  drag(anywhere(), anywhere());
  if (roll(2)) return tap("Delete");
  if (manager().MoveAxis->isActive()) drag(manager().MoveAxis->position(), anywhere());
  clickRight(anywhere());
}

// --- Objects ---

void TirelessAuthor::place() {
  const Palette palette = palettes()[std::size_t(roll(3))];
  hands.point(middleOf(*Visitor::find(palette.tab)));
  game.frame();
  palette.kinds->value(roll(int(palette.kinds->options.size())));
  game.frame();
  const auto entry = palette.entries->child(roll(palette.entries->childCount()));
  if (!isInSight(*entry)) return;
  hands.point(middleOf(*entry));
  game.frame();
  for (int i = roll(4); i >= 0; --i) {
    if (roll(3) == 0) tap("R");
    drawAt(anywhere());
  }
  tap("Q");
}

void TirelessAuthor::selectSome() {
  if (roll(2)) return drag(anywhere(), anywhere());
  std::vector<Vec2> places;
  for (const auto& parent : {manager().ObjectsParent, manager().CreaturesParent,
                             manager().ItemsParent, manager().PrefabsParent})
    for (const auto* thing : parent->children())
      if (thing->isActive() && !engine::pointer::objectAt(onScreen(thing->position())))
        places.push_back(thing->position());  // not covered by a button
  if (!places.empty()) drawAt(places[std::size_t(roll(int(places.size())))]);
}

void TirelessAuthor::workOnThings() {
  if (manager().CurrentTab() == InEditor_Manager::Tabs::Tiles) {
    hands.point(middleOf(*Visitor::find("objectsTab")));
    game.frame();
  }
  if (!manager().CursorMod()) tap("Q");
  selectSome();
  if (manager().SelectedObjects.empty()) return;
  const char* const arrows[] = {"Up", "Down", "Left", "Right"};
  for (int i = roll(3); i >= 0 && !manager().SelectedObjects.empty(); --i) {
    const auto handleAt = [&](const char* mode, const Ref<SceneObject>& handle) {
      if (!handle->isActive()) tap(mode);
      return Vec2(handle->position());
    };
    switch (roll(11)) {
      case 0:
        drag(handleAt("W", manager().MoveAxis), anywhere());
        break;
      case 1:
        drag(handleAt("E", manager().RotateAxis) + Vec2{1.1f, 0}, anywhere());
        break;
      case 2:
        drag(handleAt("R", manager().ScaleAxis) + Vec2{1.4f, 0}, anywhere());
        break;
      case 3:
        tap(arrows[roll(4)]);
        break;
      case 4:
        tapWithCtrl(roll(2) ? "C" : "X");
        break;
      case 5:
        fake::mouseMove(onScreen(anywhere()));
        tapWithCtrl("V");
        break;
      case 6:
        tapWithCtrl("D");
        break;
      case 7:
        tap("Delete");
        break;
      default:
        changeProperties();
    }
  }
}

// --- Windows ---

void TirelessAuthor::pressSomething(const Ref<SceneObject>& window) {
  std::vector<Ref<engine::Control>> controls;
  for (const auto& control : window->getAllInChildren<engine::Control>())
    if (isInSight(control->object())) controls.push_back(control);
  if (controls.empty()) return;
  hands.point(middleOf(controls[std::size_t(roll(int(controls.size())))]->object()));
  game.frame();
  const char *const texts[] = {"7", "-3", "0.5", "gate"}, *const keys[] = {"Return", "Tab", "Down"};
  if (roll(2)) hands.type(texts[roll(4)]);
  if (roll(2)) tap(keys[roll(3)]);
}

void TirelessAuthor::closeWindows() {
  for (int i = 0; i < 20 && system().IsAnyWindowActive(); ++i) {
    tap("Escape");
    for (const auto& button : engine::findAll<engine::Button>())
      if (button && button->object().templateName() == "Btn_Close" && isInSight(button->object()))
        hands.point(middleOf(button->object()));
    game.run(0.1);
  }
  ASSERT_FALSE(system().IsAnyWindowActive());
}

void TirelessAuthor::changeProperties() {
  const Vec2 place = onScreen(manager().SelectedObjects.front().first->position());
  game.run(0.3);  // otherwise, earlier clicks would count for a double click
  hands.point(place);
  hands.point(place);
  game.run(0.1);
  for (int i = 0; i < 6; ++i)
    for (const char* window : {"objectProperties", "creatureProperties"})
      if (const auto open = Visitor::find(window)) pressSomething(open);
  closeWindows();
}

// --- Events and their actions ---

void TirelessAuthor::openScenario() {
  hands.point(middleOf(*Visitor::find("scenario")));
  game.run(0.1);
}

void TirelessAuthor::addAction(const char* button) {
  if (const auto found = Visitor::find(button)) hands.point(middleOf(*found));
  game.run(0.05);
  const auto form = Visitor::find("flow_add");
  if (!form) return;
  for (std::size_t i = 0; i < form->getAllInChildren<engine::ComboBox>().size(); ++i) {
    hands.point(middleOf(form->getAllInChildren<engine::ComboBox>()[i]->object()));
    for (int steps = roll(5); steps > 0; --steps) tap("Down");
    tap("Return");
  }
  if (const auto add = Visitor::find("flow_add/Button1")) hands.point(middleOf(*add));
  game.run(0.05);
}

void TirelessAuthor::workOnActions() {
  openScenario();
  const auto tree = system().Window_Scenario->get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  const auto anyRow = [&]() -> Vec2 {
    std::vector<engine::Rect> rows;
    for (const auto& row : tree->shown())
      if (const auto shown = tree->rowOf(*row); shown && isInSight(shown->object()))
        rows.push_back(shown->get<engine::RectTransform>()->onScreen());
    if (rows.empty()) return middleOf(tree->object());
    const auto& rect = rows[std::size_t(roll(int(rows.size())))];
    return {rect.centre().x, rect.y + rect.height * float(1 + roll(9)) / 10};
  };
  for (int i = roll(6); i >= 0 && Visitor::find("scenarioWindow"); --i) {
    switch (roll(6)) {
      case 0:
        addAction("btn_actionFlowAddLeaf");
        break;
      case 1:
        addAction("btn_actionFlowAddStructuredNode");
        break;
      case 2:
        hands.drag(anyRow(), anyRow());
        game.frame();
        break;
      case 3:
        fake::mouseMove(anyRow());
        for (const bool down : {true, false}) {
          fake::mouseButton(1, down);
          game.frame();
        }
        game.run(0.05);
        if (const auto items = engine::findAll<engine::MenuRow>(); !items.empty())
          hands.point(middleOf(items[std::size_t(roll(int(items.size())))]->object()));
        break;
      case 4:
        undoSome();
        break;
      default:
        hands.point(anyRow());
        game.run(0.05);
        for (int presses = 0; presses < 4; ++presses)
          for (const char* editor :
               {"window_actionEditor", "conditionWindow", "flow_switch", "flow_add"})
            if (const auto window = Visitor::find(editor)) pressSomething(window);
    }
    game.run(0.05);
    Visitor::readQuestion();  // otherwise, it closes
    if (Visitor::find("question")) hands.use("question/btn_confirm");
  }
  closeWindows();
}
