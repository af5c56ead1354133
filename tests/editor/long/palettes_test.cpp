// Selects and places everything in the palettes by mouse.
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "tests/editor/tile_author.h"

namespace fake = engine::input::fake;
using engine::SceneObject;
using engine::Vec2;

namespace {

class EditorPalettes : public TileAuthor {
 protected:
  // Scrolls the palette until the entry is visible.
  Vec2 reach(const SceneObject& entry) {
    // The middle of the visible palette. The mouse must be here for the wheel to scroll it.
    const Vec2 palette =
        entry.parent()->parent()->get<engine::RectTransform>()->onScreen().centre();
    for (int rolls = 0; rolls < 60; ++rolls) {
      const Vec2 at = entry.get<engine::RectTransform>()->onScreen().centre();
      // Being inside the palette's list isn't enough: the entry counts as reached only if nothing
      // else is in front at its centre.
      const auto front = engine::pointer::objectAt(at);
      if (front && front->isBelow(entry)) return at;
      fake::mouseMove(palette);
      // Y grows upwards, so an entry below the middle needs a turn down.
      fake::wheel(at.y < palette.y ? -1.f : 1.f);
      game.run(0.05);
    }
    // After 60 turns the test fails but goes on, with a point that is at least in the palette.
    ADD_FAILURE() << entry.name << " cannot be reached";
    return palette;
  }

  void placeAll(const Palette& palette) {
    const auto& [tab, kinds, entries] = palette;
    hands.use(tab);
    for (int kind = 0; kind < std::ssize(kinds->options); ++kind) {
      kinds->value(kind);
      game.frame();
      EXPECT_GT(entries->childCount(), 0) << kinds->options[std::size_t(kind)];
      for (int i = 0; i < entries->childCount(); ++i, ++placed) {
        const SceneObject& entry = *entries->child(i);
        const int before = steps();
        game.run(0.4);  // otherwise, two quick clicks would open the placed object
        hands.point(reach(entry));
        game.frame();
        // Fills 9 columns and 8 rows from (18, 19): number 9 goes to (18, 20), and number 72
        // starts again at the first place, on top of older things.
        drawAt({float(18 + placed % 9), float(19 + placed / 9 % 8)});
        // Exactly one new step in the history proves that the click placed something, and did so
        // once.
        EXPECT_EQ(steps(), before + 1) << entry.name;
      }
    }
  }
  static int steps() { return int(manager().HistoryCommands().size()); }
  int placed = 0;
};

}  // namespace

TEST_F(EditorPalettes, allThatTheyOfferStandsStillAndIsSaved) {
  makeMapWithoutWalls();
  tap("T");  // allows objects to overlap
  for (const Palette& palette : palettes()) placeAll(palette);
  tap("Q");
  const std::string before = saved();
  // Gives creatures and moving parts twenty seconds in which they could change what is saved.
  game.run(20);
  EXPECT_EQ(saved(), before) << "something has moved or changed";
}
