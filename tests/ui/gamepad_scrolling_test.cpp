// Lists must scroll to the gamepad's selection.
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "game/input/ui_navigation.h"
#include "tests/ui/settings_support.h"

TEST(GamepadScrolling, showsTheSelectedChoiceOfALongList) {
  SettingsScene scene;
  Visitor player(Visitor::With::Gamepad);
  scene.open();
  // Makes the list long enough to scroll, with item 24 as its last choice.
  for (int i = 0; i < 20; ++i) scene.settings()._main_language->options.push_back("More");
  player.use("main_language");
  // The share is 1 at the top and 0 at the bottom, 1 - index / last: item 18 gives 1 - 18 / 24 =
  // 0.25. Item 0 comes at the end, so that the list must also scroll back up.
  for (const auto& [choice, share] :
       {std::pair{"Item 18: More", 0.25f}, {"Item 24: More", 0.f}, {"Item 0: English", 1.f}}) {
    player.reach(choice);
    scene.game.run(0.3);
    const auto row = Visitor::find(choice);
    const auto scroller = row->get<GamepadAutoScroller>();
    const engine::Rect place = row->get<engine::RectTransform>()->onScreen(),
                       view = scroller->viewportRect->onScreen();
    const float margin = share > 0 ? 8 : 0;  // there is nothing below the last one
    EXPECT_GE(place.y, view.y + margin) << choice;
    EXPECT_LE(place.max().y, view.max().y + 0.1f) << choice;
    EXPECT_NEAR(scroller->CalculateIndexBasedScrollPosition(), share, 0.05f);
  }
}
