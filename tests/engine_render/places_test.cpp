/*
 * Tests the parts of rendering that can be checked with numbers instead of pixels: the camera's
 * conversions, the choice of the main camera, the bounds of tilemaps, the posture of figures and
 * the life of particles. Each test gets a headless Game of its own from the fixture. Where time
 * matters, the test advances it itself with frame() or run(), in steps of 0.02 seconds.
 */
#include <gtest/gtest.h>

#include "engine/physics/cells.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/render/particles.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

namespace {

// 1000 by 500 pixels, for easy calculations.
struct Places : testing::Test {
  Game game{{.width = 1000, .height = 500, .headless = true, .frameSeconds = 0.02}};
};

Ref<Tile> tile(Tile::Kind kind = Tile::Kind::Plain) {
  Ref<Tile> t = makeAsset<Tile>();
  t->kind = kind;
  return t;
}

}  // namespace

TEST_F(Places, camerasTellWherePlacesAreOnTheScreen) {
  Ref<SceneObject> eye = createObject("eye");
  eye->position(Vec2{10, 20});
  CameraView& camera = eye->add<CameraView>();
  // `size` is half the visible height in world units. With 5, ten units fill 500 pixels, so one
  // unit is 50 pixels. In the right half, (15, 25) is five units from the middle (750, 250), which
  // gives (1000, 500). In the last case only the upper 250 pixels remain, with their middle at
  // 375.
  const struct {
    Rect viewport;
    float size;
    Vec2 world, screen;
  } cases[] = {
      {{0, 0, 1, 1}, 5, {10, 20}, {500, 250}},
      {{0, 0, 1, 1}, 5, {0, 15}, {0, 0}},              // the lower left corner
      {{0.5f, 0, 0.5f, 1}, 5, {10, 20}, {750, 250}},   // the right half, for the second player
      {{0.5f, 0, 0.5f, 1}, 5, {15, 25}, {1000, 500}},  // square, so less is visible at the sides
      {{0, 0.5f, 1, 1}, 2.5f, {10, 20}, {500, 375}},   // the part outside the screen is cut off
  };
  for (const auto& c : cases) {
    camera.viewport = c.viewport;
    camera.size = c.size;
    EXPECT_EQ(camera.toScreen(c.world), c.screen) << c.screen.x << ", " << c.screen.y;
    EXPECT_EQ(camera.toWorld(c.screen), c.world) << c.world.x << ", " << c.world.y;
  }
}

TEST_F(Places, theMainCameraIsTheFirstThatShowsTheGame) {
  CameraView& loading = createObject("loading")->add<CameraView>();
  loading.neverMain = true;
  CameraView& minimap = createObject("minimap")->add<CameraView>();
  minimap.target = makeAsset<RenderTexture>();
  // Neither a camera marked neverMain nor one that draws into a target qualifies, so there is no
  // main camera yet.
  EXPECT_FALSE(CameraView::main());
  CameraView& first = createObject("first")->add<CameraView>();
  createObject("second")->add<CameraView>();
  EXPECT_EQ(CameraView::main(), Ref<CameraView>(&first));
  // The main camera is not fixed once found: when its object is switched off, the next one takes
  // over.
  first.object().setActive(false);
  EXPECT_EQ(CameraView::main()->object().name, "second");
}

TEST_F(Places, tilemapsGrowAndKeepTheirCells) {
  Tilemap& map = createObject("map")->add<Tilemap>();
  Ref<Tile> stone = tile(), grass = tile();
  const std::pair<Int2, Ref<Tile>> painted[] = {
      {{0, 0}, stone}, {{-3, 7}, grass}, {{40, -20}, stone}, {{2, 2}, grass}};
  for (auto [cell, kind] : painted) map.set(cell, kind);
  for (auto [cell, kind] : painted) EXPECT_EQ(map.get(cell), kind) << cell.x << ", " << cell.y;
  EXPECT_FALSE(map.has({1, 0}));
  // A cell far outside the painted area is simply empty.
  EXPECT_FALSE(map.has({1000, 0}));
  EXPECT_EQ(map.usedCells().min, (Int2{-3, -20}));
  // Both ends count: x from -3 to 40 is 44 cells, y from -20 to 7 is 28.
  EXPECT_EQ(map.usedCells().size, (Int2{44, 28}));

  // An empty tile clears the cell, and the bounds shrink to the three that are left: x from -3 to
  // 2, y from 0 to 7.
  map.set({40, -20}, {});
  EXPECT_EQ(map.usedCells().size, (Int2{6, 8}));
  map.clearAll();
  EXPECT_EQ(map.usedCells().size, Int2{});
}

TEST_F(Places, bodiesStayUprightWhileWeaponsTurn) {
  createObject("eye")->add<CameraView>();
  Ref<SceneObject> figure = createObject("figure");
  figure->add<Figure>().lively = false;
  auto part = [&](FigurePart::Kind kind) {
    Ref<SceneObject> o = createObject("part", figure);
    o->add<FigurePart>().kind = kind;
    return o;
  };
  Ref<SceneObject> body = part(FigurePart::Kind::Body), weapon = part(FigurePart::Kind::Weapon),
                   offHand = part(FigurePart::Kind::OffHand);
  // A figure is mirrored when it faces more than 90 degrees away from the right, so -80 is not
  // mirrored but 120 is.
  const struct {
    float facing;
    bool mirrored;
  } cases[] = {{0, false}, {60, false}, {-80, false}, {120, true}, {180, true}, {-135, true}};
  for (auto [facing, mirrored] : cases) {
    figure->angle(facing);
    game.frame();
    // Compares the turn between two angles rather than the numbers, since 180 and -180 are the
    // same direction.
    EXPECT_NEAR(turnBetween(body->angle(), 0), 0, 0.01f) << facing;
    EXPECT_EQ(Vec2(body->position()), (Vec2{0, 0.21f})) << facing;
    EXPECT_EQ(body->localScale().x < 0, mirrored) << facing;
    EXPECT_NEAR(turnBetween(weapon->angle(), facing), 0, 0.01f) << facing;
    EXPECT_EQ(offHand->position().x > 0, mirrored) << facing;
  }
}

TEST_F(Places, livingParticlesCanBeMovedAndTheirEndIsReported) {
  Particles& next = createObject("next")->add<Particles>();
  next.stop();
  Ref<SceneObject> model = createTemplate("particles");
  Particles& settings = model->add<Particles>();
  settings.loop = false;
  settings.rate = 0;
  settings.burst = 5;
  settings.duration = 0.1f;
  // Both ends of the range are 1, so all five particles die at the same known time.
  settings.lifetime = {1, 1};
  settings.destroyWhenDone = true;
  // A wired handler names its target and the operation to call, here `play` on the other system.
  settings.onStopped.wired.push_back({Ref<Object>(&next), "play"});
  Ref<Particles> p = spawn(model)->get<Particles>();
  ASSERT_EQ(p->alive().size(), 5u);
  p->alive()[0].position = {100, 0};
  p->alive()[0].velocity = {};
  // The duration of 0.1 seconds is long over, but the particles live for 1 second, and the system
  // has not stopped until they are gone. At 0.9 + 0.2 = 1.1 seconds it has.
  game.run(0.9);
  EXPECT_EQ(p->alive()[0].position, (Vec2{100, 0}));
  EXPECT_FALSE(next.isPlaying());
  game.run(0.2);
  EXPECT_FALSE(p);
  EXPECT_TRUE(next.isPlaying());
}
