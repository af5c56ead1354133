// Things: placed, selected, moved, copied and deleted, by mouse and keys.
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/markers.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/tile_author.h"

namespace fake = engine::input::fake;
using engine::Vec2;

namespace {

class EditorThings : public TileAuthor {
 protected:
  EditorThings() { makeMapWithoutWalls(); }

  // A palette, at one of its headings.
  void open(const std::string& tab, const std::string& heading) {
    hands.use(tab + "Tab");
    hands.use(tab + "Kind");
    hands.use("Item " + heading);
  }
  void stopPlacing() { tap("Q"); }
  static std::vector<Vec2> places() {  // of all objects
    std::vector<Vec2> found;
    for (const auto* thing : manager().ObjectsParent->children())
      if (thing->isActive()) found.push_back(thing->position());
    return found;
  }
  void clickWith(const std::string& key, Vec2 cell) {
    fake::key(key, true);
    drawAt(cell);
    fake::key(key, false);
    game.frame();
  }
};

using Places = std::vector<Vec2>;

}  // namespace

TEST_F(EditorThings, arePlacedSelectedMovedAndDeleted) {
  const std::string empty = saved();
  open("objects", "1: CONTAINERS");
  hands.use("Barrel");
  tap("G");
  for (const Vec2 cell : {Vec2{20, 22}, {23, 22}, {23, 22}, {2, 22}}) {
    fake::key("Left Ctrl", true);
    drawAt(cell);
    fake::key("Left Ctrl", false);
  }
  EXPECT_EQ(places(), (Places{{20, 22}, {23, 22}}))
      << "nothing stands in another thing, or in the border";
  const std::string placed = saved();

  stopPlacing();
  tap("W");
  drawAt({20, 22});
  ASSERT_EQ(manager().SelectedObjects.size(), 1u);
  drag({20, 22}, {20, 25});
  EXPECT_EQ(places(), (Places{{20, 25}, {23, 22}}));
  const std::string moved = saved();

  drag({18, 20}, {25, 27});
  EXPECT_EQ(manager().SelectedObjects.size(), 2u);
  tap("Delete");
  EXPECT_EQ(saved(), empty);
  for (const std::string& earlier : {moved, placed}) {
    tapWithCtrl("Z");
    EXPECT_EQ(saved(), earlier);
  }
  tapWithCtrl("Z");
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), empty);
  for (int i = 0; i < 3; ++i) tapWithCtrl("Y");
  EXPECT_EQ(saved(), moved);
}
