#include "engine/render/pages.h"

#include <gtest/gtest.h>

#include "engine/render/shelves.h"
#include "engine/scene/game.h"
#include "room.h"

using namespace engine;

TEST(Shelves, giveEachItsOwnRoomAndEmptyTheOldestPage) {
  Shelves shelves(100);
  shelves.addPages(2);
  std::vector<std::pair<int, Rect>> taken;
  for (int i = 0;; ++i) {
    const Int2 size{10 + i * 7 % 30, 10 + i * 11 % 30};
    const auto spot = shelves.take(size);
    if (!spot) break;
    const Rect inside{float(spot->corner.x) + 0.1f, float(spot->corner.y) + 0.1f,
                      float(size.x) - 0.2f, float(size.y) - 0.2f};
    EXPECT_LT(std::max(inside.max().x, inside.max().y), 100);
    for (const auto& [page, other] : taken)
      EXPECT_FALSE(page == spot->page && other.overlaps(inside)) << i;
    taken.push_back({spot->page, inside});
  }
  EXPECT_GE(taken.size(), 14u);
  for (int page : {0, 1, 0}) {
    EXPECT_EQ(shelves.emptyOldest(), page);
    EXPECT_EQ(shelves.take({100, 100}).value().page, page);
  }
}

TEST(Pages, keepPicturesWhileTheyGrowAndBeginAnewWithAScene) {
  Game game({.content = "content", .baked = "baked", .headless = true, .pictures = true});
  Ref<RenderTexture> view = makeAsset<RenderTexture>();
  view->width = view->height = 32;
  Ref<SceneObject> stage = createObject("stage");
  scenes::keep(stage);
  CameraView& camera = stage->add<CameraView>();
  camera.target = view;
  camera.size = 0.5f;
  camera.lighting = false;
  room::sprite(stage, "chest", SortingLayer::Mob);
  game.frame();
  const std::vector<std::uint8_t> chest = view->pixels();
  ASSERT_GT(std::ranges::count_if(chest, [](int v) { return v > 100 && v < 255; }), 50);

  int last = -1;
  for (const Ref<Picture>& picture : resources::all<Picture>()) {
    if (picture->uv.width < 1) continue;  // a tile sheet
    last = picture->page;
    if (pages::use(last).layer >= 5) break;
  }
  ASSERT_GE(pages::use(last).layer, 5);
  game.frame();
  EXPECT_EQ(view->pixels(), chest);

  scenes::setActive(scenes::create("next"));
  game.frame();
  EXPECT_EQ(view->pixels(), chest);
  EXPECT_EQ(pages::use(last).layer, 0);
}
