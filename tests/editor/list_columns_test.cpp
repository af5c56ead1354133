// The columns of the editor's tables.
#include "game/editor/properties/list_columns.h"

#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

using Layout = QD_ContainerLootTableLayout;

namespace {

// Lays out bare cells without any window, so that only the arithmetic of the columns is tested.
class ListColumns : public testing::Test {
 protected:
  // Without a parent, the part becomes a root object, as the row does.
  Layout::Part part(const Layout::Part& around = {}) {
    const auto object = engine::createObject("part", around ? &around->object() : nullptr);
    return &object->add<engine::RectTransform>();
  }
  // The left and right edges, relative to the row's left edge.
  std::string span(const Layout::Part& part) const {
    // A hidden cell reads "none", whatever its size was.
    if (!part->object().isActive()) return "none";
    const float left = part->onScreen().x - row->onScreen().x;
    char text[40];
    std::snprintf(text, sizeof text, "%g-%g", double(left), double(left + part->realSize().x));
    return text;
  }

  // Must stay above the parts: members are initialised in this order, and the parts need a running
  // game. For the same reason, the row comes before its cells.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  Layout::Part row = part();
  Layout::Part first = part(row), title = part(row), quality = part(row), weight = part(row),
               count = part(row);
};

}  // namespace

TEST_F(ListColumns, standBelowEachOther) {
  row->size = {600, 40};
  const struct {
    // The flags stand for weight, quality and count, in this order. Without weight, quality takes
    // over its 50 units and the gap of 9, and ends at 536 instead of 477.
    Layout::Columns columns;
    const char *title, *quality, *weight, *count, *header;
  } cases[] = {
      {{true, true, true}, "119-328.5", "342-477", "486-536", "545-595", "119-333"},
      {{false, true, true}, "119-328.5", "342-536", "none", "545-595", "119-333"},
      {{true, false, false}, "119-531.5", "none", "545-595", "none", "119-536"},
      {{}, "119-595", "none", "none", "none", "119-595"},
  };
  for (const auto& one : cases) {
    const auto expectValues = [&] {
      EXPECT_EQ(span(quality), one.quality);
      EXPECT_EQ(span(weight), one.weight);
      EXPECT_EQ(span(count), one.count);
    };
    Layout::ApplyRow(row, title, quality, weight, count, one.columns, true, true, true);
    EXPECT_EQ(span(title), one.title);
    expectValues();
    // The same cells are laid out again as a header, and the values must not move. Only the title
    // may end later, at 333 instead of 328.5, which is half a gap.
    Layout::ApplyHeader(row, first, title, quality, weight, count, one.columns, 0);
    EXPECT_EQ(span(title), one.header);
    EXPECT_EQ(span(first), "55-119");
    expectValues();
  }
  // A row keeps space for a count that it lacks, but a header without that cell doesn't.
  Layout::ApplyRow(row, title, quality, weight, count, {true, true, false}, true, false, false);
  EXPECT_EQ(span(weight) + " " + span(count), "486-536 none");
  Layout::ApplyHeader(row, first, title, quality, weight, {}, {true, true, false}, 0);
  EXPECT_EQ(span(weight), "545-595");
  // Too narrow for all columns: the title must be hidden rather than get a negative width.
  row->size.x = 250;
  Layout::ApplyHeader(row, first, title, quality, weight, count, {true, true, true}, 0);
  EXPECT_EQ(span(title), "none");
}
