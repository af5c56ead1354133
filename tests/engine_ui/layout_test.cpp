/*
 * Checks where rectangles end up on the screen: by hand-set anchors and margins, by the canvas
 * scale, by a LayoutGroup and by the size of a text. Most places are compared as short strings
 * that placeOf builds from onScreen(). Some tests read a place straight after a change, while the
 * group test runs a frame first so that the children get arranged. Coordinates start at the lower
 * left corner, so tops are calculated downwards from the parent's height.
 */
#include "support.h"

using namespace engine;

namespace {

std::string text(Rect r) {
  char all[80];
  // %g drops trailing zeros and keeps six significant digits, so 22.5 stays "22.5", 110 has no
  // decimals and tiny float errors don't show.
  std::snprintf(all, sizeof all, "%g,%g %gx%g", double(r.x), double(r.y), double(r.width),
                double(r.height));
  return all;
}
std::string placeOf(const Ref<SceneObject>& o) { return text(o->get<RectTransform>()->onScreen()); }

}  // namespace

class Layout : public InterfaceTest {};

TEST_F(Layout, knowsPlacesAtOnceAndFollowsTheParent) {
  auto window = box("window", {100, 50, 400, 300});
  auto title = createObject("title", window);
  auto& rect = title->add<RectTransform>();
  // The margins are left, bottom, right and top: x = 100 + 10, y = 50 + 250, width = 400 - 10 - 30
  // and height = 300 - 250 - 5.
  rect.stretch(10, 250, 30, 5);
  EXPECT_EQ(placeOf(title), "110,300 360x45");
  EXPECT_EQ(title->position(), Vec3(290, 322.5f, 0));

  window->get<RectTransform>()->size = {200, 300};
  EXPECT_EQ(placeOf(title), "110,300 160x45");
  // The pivot of the window is its lower left corner, so that stays at 100,50 and the margins are
  // halved: 100 + 5 and 50 + 125.
  window->localScale(0.5f);
  EXPECT_EQ(placeOf(title), "105,175 80x22.5");

  // Moving the object also moves its rectangle.
  title->position({200, 200});
  EXPECT_EQ(placeOf(title), "160,188.75 80x22.5");
  // With a new parent, it keeps its position on the screen.
  title->setParent(canvas);
  EXPECT_EQ(title->position(), Vec3(200, 200, 0));
}

TEST_F(Layout, canvasesKeepTheirHeightOnEveryScreen) {
  const struct {
    int width, height;
    // The smaller of width / 1280 and height / 720. For 1024 x 768 that is 0.8 from the width, not
    // 1.07 from the height.
    float scale;
  } screens[] = {{1280, 720, 1}, {2340, 1080, 1.5f}, {1024, 768, 0.8f}};
  for (auto [width, height, scale] : screens) {
    const_cast<GameOptions&>(game.options()).width = width;
    const_cast<GameOptions&>(game.options()).height = height;
    auto dot = box("dot", {10, 10, 20, 20});
    EXPECT_FLOAT_EQ(canvas->get<Canvas>()->scale(), scale);
    EXPECT_FLOAT_EQ(dot->get<RectTransform>()->onScreen().x, 10 * scale);
    EXPECT_FLOAT_EQ(canvas->get<RectTransform>()->onScreen().width, float(width));
  }
}

TEST_F(Layout, groupsArrangeTheirChildren) {
  const struct {
    const char* what;
    std::function<void(LayoutGroup&)> setUp;
    Diary places;  // of three boxes of 40 x 20 in a group of 300 x 200
  } cases[] = {
      {"one below the other",
       [](LayoutGroup& g) {
         g.left = 5, g.top = 10, g.spacing = {0, 4};
       },
       {"5,170 40x20", "5,146 40x20", "5,122 40x20"}},
      {"in a row, lower right",
       [](LayoutGroup& g) {
         g.direction = LayoutGroup::Direction::Horizontal;
         g.align = LayoutGroup::Align::LowerRight;
       },
       {"180,0 40x20", "220,0 40x20", "260,0 40x20"}},
      {"sharing the width, each as high as it wants",
       [](LayoutGroup& g) {
         g.direction = LayoutGroup::Direction::Horizontal;
         g.controlWidth = g.expandWidth = true;
       },
       {"0,180 100x20", "100,180 100x20", "200,180 100x20"}},
      {"in a grid",
       [](LayoutGroup& g) {
         g.direction = LayoutGroup::Direction::Grid;
         // Two cells need 120 + 10 + 120 = 250 of the 300 units and a third doesn't fit, so it
         // starts the next row at 200 - 50 - 10 - 50 = 90.
         g.cell = {120, 50}, g.spacing = {10, 10};
       },
       {"0,150 120x50", "130,150 120x50", "0,90 120x50"}},
  };
  for (const auto& c : cases) {
    auto group = box("group", {0, 0, 300, 200});
    c.setUp(group->add<LayoutGroup>());
    for (int i = 0; i < 3; ++i) box("child", {0, 0, 40, 20}, group);
    // An inactive child must not take a share: otherwise the shared width would be 75 instead of
    // 100.
    createObject("hidden", group)->setActive(false);
    frames();
    Diary places;
    for (int i = 0; i < 3; ++i) places.push_back(placeOf(group->child(i)));
    EXPECT_EQ(places, c.places) << c.what;
    destroy(group);
  }
}

TEST_F(Layout, rectanglesGrowWithTheirTextAlsoWhileHidden) {
  auto tip = box("tip", {100, 500, 100, 10});
  tip->get<RectTransform>()->anchorMin = tip->get<RectTransform>()->anchorMax = {0, 1};
  tip->get<RectTransform>()->pivot = {0, 1};
  tip->get<RectTransform>()->anchored = {100, -20};
  auto& group = tip->add<LayoutGroup>();
  group.left = group.right = group.top = group.bottom = 10;
  group.controlWidth = group.controlHeight = group.expandWidth = true;
  tip->add<FitContent>();
  auto& label = createObject("text", tip)->add<Label>();
  label.object().add<RectTransform>();
  label.fontSize = 20;
  label.text("12345 78 01");  // letters are 10 wide, so this takes two lines at a width of 80
  tip->setActive(false);
  // Called directly, since the object is inactive. Two lines of 24 and the padding of 20 make 68,
  // and the top stays at 720 - 20 = 700, so the lower edge is at 632.
  layout::rebuild(tip->get<RectTransform>());
  EXPECT_EQ(label.lineCount(), 2);
  EXPECT_EQ(placeOf(tip), "100,632 100x68");
}

TEST_F(Layout, textsBreakAtWordsAndWhereTheyMust) {
  const struct {
    const char* text;
    float width;
    int lines;
  } cases[] = {{"one two", 200, 1}, {"one two", 40, 2},        {"a\nb\n", 200, 3},
               {"", 100, 1},        {"endlessword", 50, 3},    {"nine to", 70, 1},
               {"a b", 15, 2},      {"<b>one</b> two", 40, 2}, {"ab\u00A0cd ef", 50, 2}};
  auto& label = box("text", {0, 0, 100, 100})->add<Label>();
  label.fontSize = 20;
  for (const auto& c : cases) {
    label.text(c.text);
    // A line is 1.2 times the font size high, here 24. A newline at the end opens another line,
    // tags have no width, and a text exactly as wide as the room still fits.
    EXPECT_FLOAT_EQ(label.preferredHeight(c.width), float(c.lines) * 24) << c.text;
  }
}
