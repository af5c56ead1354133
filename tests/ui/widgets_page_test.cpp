// The editor's widgets, used with every input device on a page that shows them all.
#include "game/sandbox/widgets_page.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/context_menu.h"
#include "engine/ui/widgets/tree_row.h"
#include "tests/visitor.h"

using engine::Ref, engine::TreeNode, engine::Vec2;
using With = Visitor::With;
namespace fake = engine::input::fake;

// Loads the page with all widgets into a game without a window. The destructor expects an empty
// error log, so each test also fails on an error that its own checks would miss.
class EditorWidgets : public testing::TestWithParam<With> {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Ref<WidgetsPage> page;

  EditorWidgets() {
    engine::scenes::load("sandbox_widgets");
    // The scene gets half a second to start before the page is looked up.
    game.run(0.5);
    page = engine::findFirst<WidgetsPage>();
  }
  ~EditorWidgets() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Counts from 0 in the present order of the tree. After a move the same numbers may mean another
  // node, so tests that move a row keep a reference to it. at() throws if there is no such row.
  TreeNode& event(int folder, int index) const {
    return *page->events->root()
                .children()
                .at(std::size_t(folder))
                ->children()
                .at(std::size_t(index));
  }
  // Returns a point on a row. `share`: 0 is its upper edge.
  Vec2 on(const TreeNode& node, float share = 0.5f) const {
    // Works only for a row that is in view, as others have no widget. The y axis points up, so a
    // larger `share` gives a lower point: 0.95 is just above the lower edge.
    const auto rect = page->events->rowOf(node)->get<engine::RectTransform>()->onScreen();
    return {rect.x + 200, rect.max().y - share * rect.height};
  }
  void rightClick(Vec2 at) {
    fake::mouseMove(at);
    // Press and release each get a frame of their own, or the page could miss the click.
    for (const bool down : {true, false}) fake::mouseButton(1, down), game.frame();
  }
};
INSTANTIATE_TEST_SUITE_P(EveryDevice, EditorWidgets, testing::ValuesIn(Visitor::everyDevice));

TEST_P(EditorWidgets, chooseFromLongLists) {
  Visitor visitor(GetParam());
  const engine::ComboBox& box = *page->creature;
  ASSERT_GT(box.options.size(), 40u);
  visitor.use("creature");
  ASSERT_TRUE(box.isOpen());
  // Typing narrows the list whatever the case of the letters. With the other devices the row
  // itself is chosen.
  if (GetParam() == With::Mouse) {  // which has a keyboard
    visitor.type("SKEL");
    visitor.press("Return");
    EXPECT_EQ(box.text(), "Skeleton");
  } else {
    visitor.use("Item 3: " + box.options[3]);
    EXPECT_EQ(box.value(), 3);
  }
  EXPECT_FALSE(box.isOpen());
  EXPECT_EQ(page->title->text(), box.text());

  visitor.use("creature");
  visitor.back();
  EXPECT_FALSE(box.isOpen());
}

TEST_P(EditorWidgets, mixAColour) {
  Visitor visitor(GetParam());
  // Looks the dialog up at each call, as it is gone after closing and opens anew.
  const auto dialog = [] { return engine::findFirst<engine::ColourDialog>(); };
  const engine::Colour before = page->colour->colour;
  visitor.use("colour");
  ASSERT_TRUE(dialog());
  dialog()->greenSlider->value(20);
  // Going back must drop the change of the green slider.
  visitor.back();
  EXPECT_FALSE(dialog());
  EXPECT_EQ(page->colour->colour, before);

  visitor.use("colour");
  // 51 of 255 is 0.2, or 33 in hex, which is the end of the text expected below.
  dialog()->alphaSlider->value(51);
  if (GetParam() == With::Gamepad) {
    visitor.use("swatch");
  } else {
    visitor.use("hex");
    // The text has nine characters, # and eight digits, so nine presses empty it. The six digits
    // typed next leave out the alpha, which must keep the slider's value.
    for (int i = 0; i < 9; ++i) visitor.press("Backspace");
    visitor.type("ffffff");
    visitor.press("Return");
  }
  EXPECT_EQ(dialog()->hex->text(), "#FFFFFF33");
  visitor.use("acceptColour");
  EXPECT_EQ(page->colour->colour, engine::rgb(0xFFFFFF, 0.2f));
}

using EditorWidgetsByMouse = EditorWidgets;

// These tests run once and name their device themselves. They must not call GetParam(), which has
// no value under TEST_F. Here Return on a search without a result must leave the list open, so
// that the second word still finds its entry.
TEST_F(EditorWidgetsByMouse, keepTypingWhenNothingIsFound) {
  Visitor visitor(With::Mouse);
  visitor.use("creature");
  for (const char* typed : {"skl", "SKEL"}) {
    visitor.type(typed);
    visitor.press("Return");
  }
  EXPECT_EQ(page->creature->text(), "Skeleton");
}

TEST_F(EditorWidgetsByMouse, moveRowsOfATree) {
  Visitor visitor(With::Mouse);
  TreeNode& moved = event(0, 1);
  // A drop near the lower edge puts the row behind the other, near the upper edge before it, and
  // in the middle inside it. Taking out row 1 shifts row 5 to 4, so the place behind it is 5
  // again.
  visitor.drag(on(moved), on(event(0, 5), 0.95f));
  EXPECT_EQ(moved.index(), 5);
  visitor.drag(on(moved), on(event(0, 0), 0.05f));
  EXPECT_EQ(moved.index(), 0);
  // The order is now 1.2, 1.1, 1.3, 1.4, so row 3 is Event 1.4.
  visitor.drag(on(moved), on(event(0, 3)));
  EXPECT_EQ(moved.parent()->name, "Event 1.4");
  EXPECT_TRUE(moved.parent()->isExpanded);
  visitor.drag(on(*moved.parent()), on(moved));  // cannot go into itself
  EXPECT_EQ(moved.parent()->parent()->name, "Folder 1");
}

TEST_F(EditorWidgetsByMouse, moveRowsOfAList) {
  Visitor visitor(With::Mouse);
  const auto& rows = page->loot->root().children();
  const std::string first = rows[0]->name, third = rows[2]->name;
  const auto middle = [&](int index) {
    return page->loot->rowOf(*rows[std::size_t(index)])
        ->get<engine::RectTransform>()
        ->onScreen()
        .centre();
  };
  // The point lies 8 below the middle of the third row. In a tree such a drop could go into the
  // row, but the rows of this list must take no children.
  visitor.drag(middle(0), middle(2) - Vec2{0, 8});
  EXPECT_EQ(rows[2]->name, first);
  EXPECT_EQ(rows[1]->name, third);
  EXPECT_TRUE(rows[1]->children().empty());
}

// Dragging with a finger scrolls the list. If the finger first rests on a row, it moves the row.
TEST_F(EditorWidgetsByMouse, tellAFingerThatScrolls) {
  Visitor visitor(With::Touch);
  TreeNode& node = event(0, 4);
  const Vec2 from = on(node), to = on(event(0, 8), 0.95f);
  // The finger rests for half a second first, which turns the drag into a move.
  fake::touch(0, from, true);
  game.run(0.5);
  for (const float way : {0.3f, 0.7f, 1.f, 1.f})
    fake::touch(0, engine::lerp(from, to, way), true), game.frame();
  fake::touch(0, to, false);
  game.frame();
  EXPECT_EQ(node.index(), 8);
  // Without the rest, the same way of dragging scrolls. The node keeps its place, and the first
  // row leaves the view and loses its widget.
  visitor.drag(from, from + Vec2{0, 300});
  EXPECT_EQ(node.index(), 8);
  EXPECT_FALSE(page->events->rowOf(event(0, 0)));
}

TEST_F(EditorWidgetsByMouse, walkATreeByKeys) {
  Visitor visitor(With::Mouse);
  TreeNode& folder = *event(0, 0).parent();
  std::vector<std::string> chosen;
  page->events->onSelected.add(page.get(), [&](TreeNode& node) { chosen.push_back(node.name); });
  engine::selection::set(&page->events->rowOf(event(0, 1))->object());
  // The second Return on the same row reports nothing new. Left then goes up to the folder, and
  // Left again closes it.
  for (const char* key : {"Return", "Return", "Left", "Left"}) visitor.press(key);
  EXPECT_FALSE(folder.isExpanded);
  // Return reports the folder, Right opens it, and Down leads to its first event.
  for (const char* key : {"Return", "Right", "Down", "Return"}) visitor.press(key);
  EXPECT_TRUE(folder.isExpanded);
  EXPECT_EQ(chosen, (std::vector<std::string>{"Event 1.2", "Folder 1", "Event 1.1"}));
  visitor.press("Menu");
  for (const char* key : {"Down", "Right", "Return"}) visitor.press(key);
  EXPECT_EQ(folder.children().back()->name, "Event");
  // After the menu closes, the keys must work on the tree again, so a row has to be selected.
  EXPECT_EQ(Visitor::selected(), "tree_row (Clone)");
}

TEST_F(EditorWidgetsByMouse, openAFolderThatARowRestsOn) {
  TreeNode& folder = *event(0, 0).parent();
  TreeNode& moved = event(1, 0);
  page->events->toggle(folder);
  // The positions are taken after the folder is closed, because the rows below it have moved up.
  fake::mouseMove(on(moved));
  fake::mouseButton(0, true);
  game.frame();
  fake::mouseMove(on(folder));
  // The folder must still be closed after 0.4 s and open after 0.8 s, so that passing over it does
  // not open it.
  game.run(0.4);
  EXPECT_FALSE(folder.isExpanded);
  game.run(0.4);
  EXPECT_TRUE(folder.isExpanded);
  fake::mouseButton(0, false);
  game.frame();
  EXPECT_EQ(folder.children().back().get(), &moved);
}

TEST_F(EditorWidgetsByMouse, scrollARowAlong) {
  TreeNode& moved = event(0, 0);
  const auto list = page->events->get<engine::RectTransform>()->onScreen();
  fake::mouseMove(on(moved));
  fake::mouseButton(0, true);
  game.frame();
  // Holds the row 4 above the lower edge of the list, where the list scrolls on by itself. After 2
  // s the row must land beyond index 20 and be in view.
  fake::mouseMove({list.x + 200, list.y + 4});
  game.run(2);
  fake::mouseButton(0, false);
  game.frame();
  EXPECT_GT(moved.index(), 20);
  EXPECT_TRUE(page->events->rowOf(moved));
}

// Each level opens beside the last one. Escape closes one level at a time.
TEST_F(EditorWidgetsByMouse, nestMenus) {
  Visitor visitor(With::Mouse);
  const auto isShown = [](const char* text) {
    for (const auto& row : engine::findAll<engine::MenuRow>())
      if (row->text->text() == text) return true;
    return false;
  };
  const auto pointAt = [&](const char* text) {
    for (const auto& row : engine::findAll<engine::MenuRow>())
      if (row->text->text() == text)
        fake::mouseMove(row->get<engine::RectTransform>()->onScreen().centre());
    // Gives the level beside the row time to open.
    game.run(0.1);
  };
  const auto open = [&] {
    rightClick(on(event(0, 2)));
    pointAt("Add");
    pointAt("Action");
    EXPECT_TRUE(isShown("Spawn"));
  };
  open();
  visitor.back();
  EXPECT_FALSE(isShown("Spawn"));
  EXPECT_TRUE(isShown("Action"));
  visitor.back();
  EXPECT_FALSE(isShown("Action"));
  EXPECT_TRUE(isShown("Delete"));
  visitor.back();
  EXPECT_FALSE(page->menu->isOpen());

  open();
  pointAt("Spawn");
  // The count is taken before the click, which must add one event to the folder and close all
  // levels.
  const std::size_t before = event(0, 0).parent()->children().size();
  for (const bool down : {true, false}) fake::mouseButton(0, down), game.frame();
  EXPECT_FALSE(page->menu->isOpen());
  EXPECT_EQ(event(0, 0).parent()->children().size(), before + 1);

  rightClick(on(event(0, 2)));  // from here on with keys only
  // Two levels are entered by Right and left again by Left, so the first level must still be open.
  for (const char* key : {"Down", "Right", "Down", "Right", "Left", "Left"}) visitor.press(key);
  EXPECT_FALSE(isShown("Action"));
  EXPECT_TRUE(isShown("Delete"));
  visitor.point({640, 30});
  EXPECT_FALSE(page->menu->isOpen());
}

// Has no checks of its own and relies on the one for logged errors in the fixture's destructor.
TEST_F(EditorWidgetsByMouse, bearRandomInput) { Visitor(With::Mouse).mash(400, 7); }
