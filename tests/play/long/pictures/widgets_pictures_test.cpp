/*
 * Pictures the widgets of the editors on their sandbox page. A mouse visitor opens one widget
 * after another and goes back before the next, so that no popup covers it.
 */
#include "engine/scene/scene.h"
#include "engine/ui/selection.h"
#include "engine/ui/widgets/tree_row.h"
#include "game/sandbox/widgets_page.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheWidgetsOfEditors) {
  engine::scenes::load("sandbox_widgets");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  take("widgets");
  visitor.use("creature");
  take("widgets, combo box");
  visitor.back();
  visitor.use("colour");
  game.run(0.5);
  take("widgets, colours");
  visitor.back();
  const auto page = engine::findFirst<WidgetsPage>();
  // The keys act on the selected row, the fourth shown, so the page needs at least four events.
  engine::selection::set(&page->events->rowOf(*page->events->shown()[3])->object());
  for (const char* key : {"Menu", "Down", "Right", "Down", "Right"}) visitor.press(key);
  take("widgets, menus");
  // One step back for Menu and for each Right.
  for (int i = 0; i < 3; ++i) visitor.back();
  visitor.use("texts");
  take("widgets, plain texts");
}
