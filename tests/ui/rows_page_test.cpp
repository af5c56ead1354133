// Lists, links and popups, used with every input device on the sandbox's page of rows.
#include "game/sandbox/rows_page.h"
#include "engine/core/time.h"
#include "engine/ui/control.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/ui/kit/clicks.h"
#include "game/ui/kit/links.h"
#include "game/ui/popups/event_popup.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/rows/item_preview_full.h"
#include "game/ui/rows/item_short_data_ui.h"
#include "tests/ui/rows_support.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
namespace fake = engine::input::fake;
namespace selection = engine::selection;

// Every test starts in a sandbox without monsters and fails if an error was logged by its end,
// whatever its own expectations say.
class RowsInTheSandbox : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};

  RowsInTheSandbox() {
    engine::scenes::load("sandbox");
    game.frame();
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    game.run(0.2);
  }
  ~RowsInTheSandbox() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Press and release each get their own stretch of time, so the game sees the key go down before
  // it comes up.
  void pressKey(const char* key) {
    for (const bool down : {true, false}) fake::key(key, down), game.run(0.04);
  }
  RowsPage& openPage() {
    pressKey("F3");
    game.run(0.4);
    return *engine::findAll<RowsPage>().at(0);
  }
  // Compares only top and bottom, with one unit of tolerance for rounding at the edges of the
  // viewport.
  static bool isInView(const SceneObject& row) {
    const auto view = row.getInParents<engine::ScrollView>()->viewport->onScreen();
    const auto own = row.get<engine::RectTransform>()->onScreen();
    return own.y >= view.y - 1 && own.max().y <= view.max().y + 1;
  }
  // Reads the opened addresses from the log, in the order of opening; 8 is the length of the
  // prefix that is cut off.
  static std::vector<std::string> addressesOpened() {
    std::vector<std::string> all;
    for (const auto& line : engine::log::recent())
      if (line.text.starts_with("Opening ")) all.push_back(line.text.substr(8));
    return all;
  }
};

// Takes one page through wheel, finger and gamepad in turn, each starting from where the last one
// left it. The time scale is still 0 near the end, so none of the scrolling may depend on game
// time.
TEST_F(RowsInTheSandbox, cellsScrollByWheelFingerAndGamepadWhileTimeStandsStill) {
  const RowsPage& page = openPage();
  engine::ScrollView& view = *page.slots->getInParents<engine::ScrollView>();
  const auto cell = page.slots->child(22);
  std::string clicks;
  RightClick& mouse = *cell->get<RightClick>();
  mouse.leftClick.add(&mouse, [&] { clicks += "L"; });
  mouse.rightClick.add(&mouse, [&] { clicks += "R"; });
  mouse.middleClick.add(&mouse, [&] { clicks += "M"; });
  for (int button : {0, 1, 2}) clickAt(game, middleOf(*cell), button);
  fake::wheel(-20);
  game.run(0.2);
  // Vertical scroll values run from 1 at the top to 0 at the bottom, so the wheel has reached the
  // end.
  EXPECT_FLOAT_EQ(view.value().y, 0);

  const Vec2 from = middleOf(*cell);
  for (int step = 0; step <= 10; ++step) {
    // The finger moves 30 units a frame and lifts on the eleventh. It starts on the cell whose
    // clicks are recorded, so a drag mistaken for a click would add a letter.
    fake::touch(0, from - Vec2{0, 30.f * float(step)}, step < 10);
    game.frame();
  }
  game.run(0.5);
  EXPECT_FLOAT_EQ(view.value().y, 1);
  clickAt(game, middleOf(*cell));
  EXPECT_EQ(clicks, "LRML") << "a drag is no click, and deafens nothing";

  FileBasedPrefs::SetInt("inp_autoSwitch", 1);
  const int pad = fake::connectPad();
  for (int row = 0; row < 4; ++row) pressPad(game, pad, "dpdown");
  game.run(0.2);
  // Rows hold five cells. Cell 22 was clicked last and lies in row 4, and four steps down lead to
  // row 8.
  EXPECT_EQ(selection::get()->siblingIndex() / 5, 8);
  EXPECT_TRUE(isInView(*selection::get()));
  EXPECT_EQ(engine::time::scale(), 0);

  selection::set(page.slots->child(9));  // legendary and cursed
  game.run(0.1);
  page.card->DisplayEffects({5, page.curse});
  fake::padAxis(pad, "righty", -1);
  game.run(0.5);
  EXPECT_FLOAT_EQ(page.card->scroll_effects->value().y, 0);

  selection::set(page.places->child(0));
  game.run(0.6);
  EXPECT_TRUE(isInView(*page.rows->child(page.rows->childCount() - 1)));
  pressPad(game, pad, "b");
  game.run(0.4);
  EXPECT_FALSE(page.object().isActive());
}

// Twelve steps down are more than the list has entries below the first. The extra ones must stay
// on the last entry, index 9, and not move on to a control behind the list. Choosing it hands the
// selection back to the dropdown.
TEST_F(RowsInTheSandbox, aGamepadStaysInAnOpenListAndSeesItsEntry) {
  pressKey("F1");
  const auto dropdown = engine::findByName("dropdown");
  const int pad = fake::connectPad();
  pressPad(game, pad, "dpleft");
  selection::set(dropdown);
  pressPad(game, pad, "a");
  for (int i = 0; i < 12; ++i) pressPad(game, pad, "dpdown");
  EXPECT_TRUE(isInView(*selection::get()));
  pressPad(game, pad, "a");
  EXPECT_EQ(dropdown->get<engine::Dropdown>()->value(), 9);
  EXPECT_EQ(selection::get(), dropdown);
}

// The links open in the order of the text, not of the array. In language 1 entry 2 uses its second
// alternative, and its repetition is dropped. The file address, the index that is no number and
// the indices -1 and 3, outside the three entries, open nothing.
TEST_F(RowsInTheSandbox, linksOpenOnlyWebPagesAndEachOnce) {
  RichOnlineLink& text = *openPage().object().getInChildren<RichOnlineLink>();
  const engine::Rect place = text.get<engine::RectTransform>()->onScreen();
  clickAt(game, {place.x + 5, place.centre().y});
  clickAt(game, {place.max().x - 20, place.centre().y});

  FileBasedPrefs::SetInt("lang", 1);
  text.links = {
      {"http://a.example", {"", ""}}, {"file:///bin/sh"}, {"b.example", {"", "ru.example"}}};
  text._text->text(
      "<link=2>a</link><link=0>b</link><link=2>c</link><link=x>d</link>"
      "<link=1>e</link><link=-1>f</link><link=3>g</link>");
  text.OpenAllLinks();
  EXPECT_EQ(addressesOpened(),
            (std::vector<std::string>{"https://game-icons.net", "https://ru.example",
                                      "http://a.example"}));
}

TEST_F(RowsInTheSandbox, anEventStopsTheGameGivesAtOnceAndClosesByEveryDevice) {
  PopupEventsManager& popup = *PopupEventsManager::Instance();
  const auto potion = engine::resources::find<SO_Item>("wisdomPotion");
  const auto carried = [&] {
    int count = 0;
    for (const auto& item : GameManager::localHero()->inventory)
      if (item->Name == potion->Name) count += engine::as<SO_ItemUsable>(item)->count;
    return count;
  };
  // The first potion comes with the amount 3, the empty item is skipped and the last has no amount
  // and counts as one, which makes 4 potions in two rows. They are in the inventory before a
  // single frame has passed.
  popup.ShowPopup("Quests/Messages/GreatJob", "No such term", {potion, {}, potion}, {3});
  EXPECT_EQ(carried(), 4);
  EXPECT_EQ(popup._headerText->text() + popup._messageText->text(), "GREAT JOBNo such term");
  EXPECT_EQ(popup._getItemRoot->object().childCount(), 2);
  game.frame();
  // Comes one frame after the popup opened and must be ignored. The presses in the loop below wait
  // 0.7 seconds and are accepted.
  pressKey("Return");
  EXPECT_EQ(engine::time::scale(), 0) << "a press that was meant for the fight";

  const int pad = fake::connectPad();
  const std::function<void()> ways[] = {
      [&] { pressKey("Return"); }, [&] { pressPad(game, pad, "a"); },
      [&] { pressPad(game, pad, "b"); },
      [&] { clickAt(game, middleOf(popup._confirmButton->object())); }};
  for (const auto& close : ways) {
    popup.ShowPopup("Quests/Messages/GreatJob", "");
    game.run(0.7);
    close();
    EXPECT_EQ(engine::time::scale(), 1);
    game.run(0.4);
    EXPECT_FALSE(popup.IsActive());
  }
  // The later popups bring no items, and closing must not hand out the first gifts a second time.
  EXPECT_EQ(carried(), 4);
}

// The popup is shown again without being closed, so every case also checks that the height of the
// one before is not kept.
TEST_F(RowsInTheSandbox, anEventGrowsWithItsTextAndItsGifts) {
  PopupEventsManager& popup = *PopupEventsManager::Instance();
  const auto bread = engine::resources::find<SO_Item>("bread");
  const struct {
    int letters, gifts;
    float height;
  } cases[] = {{0, 0, 150}, {250, 0, 300}, {251, 1, 480}, {9, 2, 450}, {9, 4, 500}, {9, 3, 500}};
  // Three gifts fit into the view. A fourth leaves the height at 500 and brings the scroll bar
  // instead, with its row out of sight at first.
  for (auto [letters, gifts, height] : cases) {
    std::string text;
    // This letter takes two bytes in UTF-8, so a height worked out from the bytes would treat 250
    // letters as 500.
    for (int i = 0; i < letters; ++i) text += "я";
    popup.ShowPopup("", text, PopupEventsManager::Items(std::size_t(gifts), bread));
    game.run(0.05);
    EXPECT_EQ(popup._uiRect->realSize().y, height) << letters << " letters";
    EXPECT_EQ(popup._getItemsScroll->bar->object().isActiveInHierarchy(), gifts > 3);
    const auto rows = popup._getItemRoot->object().getAllInChildren<ItemShortDataUI>();
    for (std::size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(isInView(rows[i]->object()), i < 3);
  }
}

// Both unlocks are announced at once, but the second must wait: the first shows after one second,
// the second after five, and after ten the panel is gone. Unlike an event, an unlock lets the game
// run on.
TEST_F(RowsInTheSandbox, unlocksComeAndGoOneAfterTheOther) {
  Popup_NewUnlocked& popup = *GameManager::Instance->popup_NewUnlocked;
  const SceneObject& body = popup.img_body->object();
  EXPECT_FALSE(body.isActiveInHierarchy());
  popup.Show({}, "NEW", "A sword", Popup_NewUnlocked::Types::Recipes);
  popup.Show({}, "NEW", "A bow", Popup_NewUnlocked::Types::Recipes);
  game.run(1);
  EXPECT_EQ(popup.text_description->text(), "A sword");
  EXPECT_TRUE(body.isActiveInHierarchy());
  EXPECT_GT(body.get<engine::RectTransform>()->onScreen().x, 0);
  EXPECT_EQ(engine::time::scale(), 1);
  game.run(4);
  EXPECT_EQ(popup.text_description->text(), "A bow");
  EXPECT_TRUE(body.isActiveInHierarchy());
  game.run(5);
  EXPECT_FALSE(body.isActiveInHierarchy());
}
