/*
 * Tests the way from a file's bytes to a picture on the screen: rectangles are packed onto pages,
 * pixels are copied out of a baked file, and pages get layers while a camera draws. The first two
 * tests work without a Game. The last one draws into a 32 by 32 target, so that it can compare
 * whole images.
 */
#include "engine/render/textures/pages.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/render/textures/baked_texture.h"
#include "engine/render/textures/shelves.h"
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
    // Smaller by 0.1 on each side, so that neighbours that merely touch do not count as
    // overlapping.
    const Rect inside{float(spot->corner.x) + 0.1f, float(spot->corner.y) + 0.1f,
                      float(size.x) - 0.2f, float(size.y) - 0.2f};
    EXPECT_LT(std::max(inside.max().x, inside.max().y), 100);
    for (const auto& [page, other] : taken)
      EXPECT_FALSE(page == spot->page && other.overlaps(inside)) << i;
    taken.push_back({spot->page, inside});
  }
  EXPECT_GE(taken.size(), 14u);
  // Page 0, filled again, is newer than page 1, so the order is 0, 1, 0. The 100 by 100 piece fits
  // only if the page is completely empty.
  for (int page : {0, 1, 0}) {
    EXPECT_EQ(shelves.emptyOldest(), page);
    EXPECT_EQ(shelves.take({100, 100}).value().page, page);
  }
}

TEST(BakedTexture, refusesDamagedFilesAndPartsThatLieOutside) {
  // The length is given because the literal contains zeros. 16 bytes of header and 85 * 4 = 340
  // bytes of pixels make 356, so 355 is one byte short.
  std::string whole("QTEX\x8\0\0\0\x8\0\0\0\x4\0\0\0", 16);
  for (int i = 0; i < (64 + 16 + 4 + 1) * 4; ++i) whole += char(i);
  const std::string file = testing::TempDir() + "damaged.tex";
  const auto widthOf = [&](const std::string& bytes) {
    std::ofstream(file, std::ios::binary) << bytes;
    return BakedTexture(file).size().x;
  };
  for (const std::string& bad :
       {std::string(), whole.substr(0, 10), whole.substr(0, 355), "Q" + whole})
    EXPECT_EQ(widthOf(bad), 0) << bad.size();
  EXPECT_EQ(widthOf(whole), 8);
  std::array<std::uint8_t, 16> part{};
  // Pixel (6, 6) begins at byte (6 * 8 + 6) * 4 = 216 and the row above it at 62 * 4 = 248.
  BakedTexture(file).copy({6, 6}, {2, 2}, part.data(), 2);
  EXPECT_EQ(part, (std::array<std::uint8_t, 16>{216, 217, 218, 219, 220, 221, 222, 223,  //
                                                248, 249, 250, 251, 252, 253, 254, 255}));
  BakedTexture(file).copy({7, 7}, {2, 2}, part.data(), 2);
  // Four damaged files and the copy at (7, 7), which leaves the 8 by 8 pixels.
  EXPECT_EQ(log::count(log::Level::Error), 5);
  log::forget();
}

TEST(Pages, keepPicturesWhileTheyGrowAndBeginAnewWithAScene) {
  Game game({.content = "content", .baked = "baked", .headless = true, .pictures = true});
  Ref<RenderTexture> view = makeAsset<RenderTexture>();
  view->width = view->height = 32;
  Ref<SceneObject> stage = createObject("stage");
  // The stage must outlive the change of scene below.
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
    if (picture->uv.width < 1) continue;  // a sheet of tiles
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
