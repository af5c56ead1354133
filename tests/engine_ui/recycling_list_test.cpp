/*
 * Scrolls, edits and reshapes a list of 2,000 items and checks that few row objects serve them.
 * The fill handler names each row after its item, so looking up the object under a point tells
 * which item is shown there. The set of numbers grows when a row is filled and shrinks when it is
 * recycled, which shows whether both events stay in balance.
 */
#include "engine/ui/widgets/recycling_list.h"

#include <set>

#include "engine/ui/scroll_view.h"
#include "tests/engine_ui/support.h"

using engine::Ref;
using engine::SceneObject;

// 2,000 rows with a height of 20, in a view of 200. Each is a button with its item's number.
class RecyclingListTest : public InterfaceTest {
 protected:
  engine::RecyclingList* list = nullptr;
  std::set<int> numbers;  // shown by the rows

  RecyclingListTest() {
    const auto view = box("list", {0, 0, 100, 200});
    auto& scroll = view->add<engine::ScrollView>();
    scroll.content = box("content", {0, 0, 100, 200}, view)->get<engine::RectTransform>();
    scroll.viewport = view->get<engine::RectTransform>();
    list = &view->add<engine::RecyclingList>();
    list->rowTemplate = engine::createTemplate("row");
    list->rowTemplate->add<engine::RectTransform>().size = {100, 20};
    list->rowTemplate->add<engine::Image>();
    list->rowTemplate->add<engine::Button>();
    // Both handlers must be there before reload(), or the first rows would get neither a name nor
    // an entry in the set.
    list->onFill.add(list, [this](SceneObject& row, int index) {
      row.name = std::to_string(index);
      numbers.insert(index);
    });
    list->onRecycle.add(list, [this](SceneObject&, int index) { numbers.erase(index); });
    list->reload(2000);
    frames();
  }
  std::string at(float fromTop) {
    // Screen coordinates count upwards and the view is 200 high, so a distance from the top has to
    // be turned round.
    const auto object = engine::pointer::objectAt({50, 200 - fromTop});
    return object ? object->name : "";
  }
  void wheel(float notches) {
    // The pointer has to be over the view for the wheel to scroll it.
    engine::input::fake::mouseMove({50, 100});
    engine::input::fake::wheel(notches);
    frames(2);
  }
};

TEST_F(RecyclingListTest, hasOnlyTheRowsThatCanBeSeen) {
  EXPECT_EQ(at(1), "0");
  EXPECT_EQ(at(199), "9");
  EXPECT_LE(list->rows().size(), 13u);
  // 100 notches are 6,000 units, which is 300 rows of 20.
  wheel(-100);  // 60 units per notch
  EXPECT_EQ(at(1), "300");
  list->show(1999);
  frames();
  EXPECT_EQ(at(199), "1999");
  EXPECT_EQ(list->indexOf(*list->rowAt(1999)), 1999);
  EXPECT_FALSE(list->rowAt(0));
  list->glideTo(1000, 0.3f);
  // 0.3 seconds are 15 frames of 0.02 seconds; the others are a reserve.
  frames(20);
  EXPECT_EQ(at(101), "1000");
  EXPECT_LE(numbers.size(), 13u);
  EXPECT_LE(list->view()->content->object().childCount(), 26);
}

// The arrow keys start from the selected row and scroll to its neighbours.
TEST_F(RecyclingListTest, keepsTheSelectedRow) {
  click({50, 190});
  wheel(-100);
  EXPECT_EQ(at(1), "300");
  ASSERT_TRUE(engine::selection::get());
  EXPECT_EQ(engine::selection::get()->name, "0");
  for (int i = 0; i < 30; ++i) key("Down");
  EXPECT_EQ(engine::selection::get()->name, "30");
  EXPECT_EQ(at(199), "30");
}

TEST_F(RecyclingListTest, letsRowsFollowTheirItems) {
  const auto third = list->rowAt(2), fifth = list->rowAt(4);
  // Five rows before item 3 turn item 4 into item 9, which is still in view and keeps its object.
  // Removing items 2 to 7 then makes it item 3.
  list->insertRows(3, 5);
  EXPECT_EQ(list->rowAt(2), third);
  EXPECT_EQ(list->rowAt(9), fifth);
  EXPECT_EQ(fifth->name, "9");
  list->removeRows(2, 6);
  EXPECT_EQ(list->rowAt(3), fifth);
  EXPECT_EQ(at(41), "2");
  list->show(1998);
  list->reload(5);  // too few items to keep the position
  frames();
  EXPECT_EQ(at(1), "0");
  // Five rows cover 100 units, so below them the pointer hits the view itself.
  EXPECT_EQ(at(101), "list");
  EXPECT_EQ(numbers, (std::set<int>{0, 1, 2, 3, 4}));
}

TEST_F(RecyclingListTest, canBeAGrid) {
  list->columns = 3;
  list->rowTemplate->get<engine::RectTransform>()->size = {30, 40};
  list->spacing = {5, 10};
  list->reload(100);
  frames();
  const auto row = list->rowAt(4)->get<engine::RectTransform>()->onScreen();
  // Item 4 is in the second column and second row: x = 30 + 5, y = 200 - (40 + 10) - 40.
  EXPECT_EQ(row, (engine::Rect{35, 110, 30, 40}));
  list->columns = 0;  // 0: as many as fit
  list->spacing = {0, 0};
  list->reload(100);
  // Three columns of 30 fit into 100, so item 3 starts the second row. Unlike onScreen(),
  // placeOf() counts y from the top.
  EXPECT_EQ(list->placeOf(3), (engine::Rect{0, 40, 30, 40}));
}
