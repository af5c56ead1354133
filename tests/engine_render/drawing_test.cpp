/*
 * Draws small scenes without a window and checks the order of drawing and the resulting pixels.
 * The tests of order give each square its own red value, so the vertices collected for a camera
 * tell which square came when. The tests of pictures change a scene, run a frame and then read a
 * texture's pixels, a screenshot or the answer of groundHides. Several compare a camera that has
 * kept its painted ground with one that paints it for the first time, since both must show the
 * same.
 */
#include <gtest/gtest.h>

#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/drawing.h"
#include "engine/render/textures/png.h"
#include "engine/scene/game.h"
#include "room.h"

using namespace engine;

namespace {

// Draws a coloured square, without any baked picture.
Line& square(const Ref<SceneObject>& o, Colour colour, SortingLayer layer = SortingLayer::Default) {
  // A line from -0.5 to 0.5 with a width of 1 covers one cell around the object. The points are
  // relative to it, so the square follows when the object moves.
  Line& line = o->add<Line>();
  line.points = {{-0.5f, 0}, {0.5f, 0}};
  line.inWorld = false;
  line.widthStart = line.widthEnd = 1;
  line.colourStart = line.colourEnd = colour;
  line.sortingLayer = layer;
  return line;
}

// The different red values that a camera draws, in order.
std::vector<int> drawn(const CameraView& camera) {
  // The picture is reused between calls, so collect has to start it afresh; otherwise squares of
  // an earlier call would turn up in the list.
  static Drawing::Picture picture;
  Drawing::collect(camera, camera.seen(), 0.01f, picture);
  std::vector<int> order;
  // Neighbouring vertices of the same red count once. A square whose vertices were torn apart by
  // another one would therefore appear twice and fail the comparison.
  for (const Batch* batch : {&picture.below, &picture.above})
    for (const Batch::Vertex& v : batch->vertices())
      if (order.empty() || order.back() != v.colour.r) order.push_back(v.colour.r);
  return order;
}

}  // namespace

TEST(Order, goesByLayerThenOrderThenNearnessThenPlace) {
  Game game({.headless = true, .frameSeconds = 0.02});
  CameraView& camera = createObject("eye")->add<CameraView>();
  using L = SortingLayer;
  // The numbers give the order in which they must be drawn.
  const struct {
    int number;
    L layer;
    int order;
    Vec3 at;
  } cases[] = {{12, L::Front, -5, {0, 0}},
               {1, L::Default, 3, {0, 0}},
               {2, L::Environment, -50, {0, 0}},
               {3, L::Environment, 7, {0, 0, 1}},
               {4, L::Environment, 7, {0, 0, -1}},  // closer to the camera
               {5, L::Environment, 7, {0, 1, -1}},  // created later; its height has no effect here
               {8, L::Mob, 0, {0, -1}},
               {6, L::Mob, 0, {0, 1}},
               {7, L::Character, 0, {0, 0}},  // bodies of both layers are sorted together
               {9, L::Mob, 1, {0, 2}},
               {11, L::Glow, 0, {0, 0}}};
  // Squares 6, 7 and 8 have heights of 1, 0 and -1: what stands lower is drawn later, in front.
  // Number 9 stands highest of all, but its order of 1 counts before its place. Squares 4 and 5
  // tie in all that matters, so the one created first goes first.
  for (const auto& c : cases) {
    Ref<SceneObject> o = createObject("square");
    o->position(c.at);
    // Shifted by 16 bits, the number lands in the red byte, where drawn reads it back: 12 becomes
    // 0x0C0000.
    square(o, rgb(std::uint32_t(c.number) << 16), c.layer).order = c.order;
  }
  EXPECT_EQ(drawn(camera), (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 12}));
}

TEST(Order, keepsThePartsOfAFigureTogether) {
  Game game({.headless = true, .frameSeconds = 0.02});
  CameraView& camera = createObject("eye")->add<CameraView>();
  using Kind = FigurePart::Kind;
  auto figure = [&](Vec2 at, int first) {
    Ref<SceneObject> root = createObject("figure");
    root->position(at);
    root->add<Figure>();
    // The parts are created in a different order from the one their numbers stand for, so the
    // result can only come from their kinds.
    for (auto [kind, number] : {std::pair(Kind::Weapon, first + 3),
                                {Kind::Shadow, first},
                                {Kind::Head, first + 1},
                                {Kind::OffHand, first + 2}}) {
      Ref<SceneObject> part = createObject("part", root);
      part->add<FigurePart>().kind = kind;
      square(part, rgb(std::uint32_t(number) << 16), SortingLayer::Mob);
    }
    return root;
  };
  // The rear one is created last but stands 0.3 higher, so all its parts come before those of the
  // front one.
  Ref<SceneObject> front = figure({0, 0}, 20), rear = figure({0, 0.3f}, 10);
  game.frame();
  EXPECT_EQ(drawn(camera), (std::vector<int>{10, 11, 12, 13, 20, 21, 22, 23}));
  // The weapon, 13, moves from the end to just after the shadow. The figure called front now
  // stands at 1, above 0.3, and so is drawn first.
  rear->angle(90);  // it aims up, so its weapon is behind it
  front->position(Vec2{0, 1});
  game.frame();
  EXPECT_EQ(drawn(camera), (std::vector<int>{20, 21, 22, 23, 10, 13, 11, 12}));
  // Now the off hand, 12, goes behind the head together with the weapon. No frame is needed, as
  // drawn collects from the figures' present state.
  rear->get<Figure>()->join = 1;  // both hands hold it
  EXPECT_EQ(drawn(camera), (std::vector<int>{20, 21, 22, 23, 10, 12, 13, 11}));
  // For sorting it now counts as standing at 1 - 0.8 = 0.2, below the other's 0.3, so it is drawn
  // last again without having moved.
  front->get<Figure>()->ahead = 0.8f;
  EXPECT_EQ(drawn(camera), (std::vector<int>{10, 12, 13, 11, 20, 21, 22, 23}))
      << "like a hero in a crowd";
}

namespace {

// The folders are relative, so these tests must run where content and baked can be found. The size
// must stay 320 by 180, because screenOf and the pixel positions in the tests rely on it.
GameOptions withPictures() {
  return {.content = "content",
          .baked = "baked",
          .width = 320,
          .height = 180,
          .headless = true,
          .pictures = true,
          .seed = 1,
          .frameSeconds = 0.02};
}

}  // namespace

TEST(Pictures, ofATextureCameraStayAndCanBeStored) {
  Game game(withPictures());
  Ref<RenderTexture> fog = makeAsset<RenderTexture>();
  fog->width = fog->height = 8;
  CameraView& camera = createObject("eye")->add<CameraView>();
  camera.target = fog;
  // Nothing is wiped between frames, so the spot's first place must stay red after it has moved
  // on.
  camera.clear = CameraView::Clear::Nothing;
  camera.lighting = false;
  camera.size = 4;  // one pixel per cell
  Ref<SceneObject> spot = createObject("spot");
  square(spot, {1, 0, 0, 1});
  spot->position(Vec2{-3.5f, 3.5f});  // the upper left corner
  game.frame();
  spot->position(Vec2{-2.5f, 3.5f});
  game.frame();

  // Rows run from the top, with four bytes per pixel: (1, 0) starts at byte 4 and (0, 1) at byte
  // 32.
  auto red = [](const RenderTexture& t, std::size_t x, std::size_t y) {
    return int(t.pixels().at((y * 8 + x) * 4));
  };
  EXPECT_EQ(red(*fog, 0, 0), 255);  // from the last frame
  EXPECT_EQ(red(*fog, 1, 0), 255);
  EXPECT_EQ(red(*fog, 2, 0), 0);
  EXPECT_EQ(red(*fog, 0, 1), 0);

  Ref<RenderTexture> loaded = makeAsset<RenderTexture>();
  loaded->width = loaded->height = 8;
  EXPECT_TRUE(loaded->png(fog->png()));
  EXPECT_EQ(loaded->pixels(), fog->pixels());
  EXPECT_FALSE(loaded->png("no picture"));
}

TEST(Pictures, areAsSharpAloneAsAmongOthers) {
  Game game(withPictures());
  Ref<RenderTexture> view = makeAsset<RenderTexture>();
  view->width = view->height = 128;
  CameraView& camera = createObject("eye")->add<CameraView>();
  camera.target = view;
  camera.lighting = false;
  // Both sprites show the same picture at different sizes. The little one must not make the large
  // one blurred, so the large one's pixels are compared with and without it.
  Ref<SceneObject> large = createObject("large"), little = createObject("little");
  Sprite& blade = room::sprite(large, "worn_winSword", SortingLayer::Default);
  room::sprite(little, "worn_winSword", SortingLayer::Default).size = {0.2f, 0.2f};
  little->position(Vec2{-3.5f, 3.5f});
  camera.size = 4;
  for (const float size : {1.f, 2.f, 6.f}) {
    blade.size = {size, size};
    little->setActive(false);
    game.frame();
    const auto alone = view->pixels();
    little->setActive(true);
    game.frame();
    const auto among = view->pixels();
    // A quarter of the bytes is the top 32 of 128 rows. A cell has 16 pixels, so the little sprite
    // is centred at row (4 - 3.5) * 16 = 8 and is left out of the comparison.
    const std::size_t below = alone.size() / 4;  // the small one is in the upper half
    EXPECT_TRUE(std::equal(alone.begin() + below, alone.end(), among.begin() + below)) << size;
  }
}

static std::vector<std::uint8_t> screenOf(Game& game) {
  game.screenshot("room.png");
  std::ifstream in("room.png", std::ios::binary);
  std::string file{std::istreambuf_iterator<char>(in), {}};
  Int2 size;
  std::vector<std::uint8_t> pixels = png::read(file, size);
  EXPECT_EQ(size, (Int2{320, 180}));
  // A failed check above doesn't stop the test, so this makes sure that the callers can still
  // index a whole picture.
  pixels.resize(320 * 180 * 4);
  return pixels;
}

TEST(Pictures, ofARoomShowFireAndStoneAndCostLittle) {
  Game game(withPictures());
  room::make();
  for (int i = 0; i < 3; ++i) game.frame();
  const std::vector<std::uint8_t> pixels = screenOf(game);
  // Averages the red bytes only, which is enough to tell firelight from dark rock. The rectangle
  // must lie within the picture, as nothing checks it here.
  auto brightness = [&](int left, int top, int width, int height) {
    int sum = 0;
    for (int y = top; y < top + height; ++y)
      for (int x = left; x < left + width; ++x) sum += pixels[std::size_t(y * 320 + x) * 4];
    return sum / (width * height);
  };
  EXPECT_GT(brightness(88, 26, 8, 8), 120);    // a torch
  EXPECT_GT(brightness(110, 50, 60, 20), 50);  // the floor in front of it
  EXPECT_LT(brightness(10, 160, 60, 15), 30);  // rock behind the wall
  EXPECT_LE(drawingCost.calls, 60);
  EXPECT_LE(drawingCost.fullScreen, 4);
}

// Frames leave out parts of the ground that cannot be seen. Nothing else may be missing.
TEST(Pictures, ofTheGroundShowWaterHolesDarkCornersAndNothingBesideThem) {
  Game game(withPictures());
  const Ref<SceneObject> ground = room::map(std::vector<std::string>(9, "......~~........"));
  // The hole is 2.5 cells to the right of the camera. The square read at 208 has its middle at
  // 216, 56 pixels right of the centre at 160, which fits about 22 pixels per cell.
  ground->get<Tilemap>()->set({10, -4}, nullptr);
  const Ref<SceneObject> eye = createObject("eye");
  eye->position(Vec2{7.5f, -4});
  eye->add<CameraEffects>();
  CameraView& camera = eye->add<CameraView>();
  camera.background = {1, 0, 0, 1};
  using Mean = std::array<int, 3>;
  const auto colourAt = [&](int left, int top) {
    const std::vector<std::uint8_t> pixels = screenOf(game);
    Mean sum{};
    for (int y = top; y < top + 16; ++y)
      for (int x = left; x < left + 16; ++x)
        for (std::size_t c = 0; c < 3; ++c) sum[c] += pixels[std::size_t(y * 320 + x) * 4 + c];
    // The division rounds down, so a mean of 255 means that all 256 pixels have the full value.
    // One darker pixel behind the hole would fail the test.
    for (int& part : sum) part /= 16 * 16;
    return sum;
  };
  game.frame();
  EXPECT_GT(colourAt(130, 82)[2], 40) << "water";
  EXPECT_EQ(colourAt(208, 82), (Mean{255, 0, 0})) << "what lies behind a hole";
  EXPECT_LT(colourAt(2, 2)[2], colourAt(180, 82)[2] * 3 / 4) << "a corner";
  // The picture now ends at column 160. What lies beyond must be black, not the red background.
  camera.viewport.width = 0.5f;
  game.frame();
  EXPECT_EQ(colourAt(302, 82), (Mean{0, 0, 0})) << "beside half a picture";
}

TEST(Pictures, takeTheFlashOfAHitAndTheColourOfDarkCorners) {
  Game game(withPictures());
  const Ref<SceneObject> eye = createObject("eye");
  eye->add<CameraView>().size = 4;
  CameraEffects& effects = eye->add<CameraEffects>();
  effects.vignette = 1;
  effects.vignetteColour = {1, 0, 0, 1};
  const Ref<SceneObject> hit = createObject("hit"), corner = createObject("corner");
  room::sprite(hit, "chest", SortingLayer::Mob).flash = {0, 1, 0, 1};
  room::sprite(corner, "chest", SortingLayer::Mob);
  // With a size of 4, a cell is 180 / 8 = 22.5 pixels. The sprite's centre is at 160 + 6.8 * 22.5
  // = 313 across and 90 - 3.7 * 22.5 = 6.75 down, next to the pixel checked as a corner.
  corner->position(Vec2{6.8f, 3.7f});
  game.frame();
  const std::vector<std::uint8_t> pixels = screenOf(game);
  const std::tuple<const char*, std::size_t, std::size_t, std::array<int, 3>> places[] = {
      {"a hit", 160, 84, {0, 255, 0}}, {"a corner", 313, 3, {255, 0, 0}}};
  for (const auto& [what, x, y, colour] : places)
    for (std::size_t c = 0; c < 3; ++c)
      EXPECT_NEAR(pixels[(y * 320 + x) * 4 + c], colour[c], 40) << what;
}

TEST(Pictures, ofFloorsShowTheHigherOne) {
  Game game(withPictures());
  room::make();
  // The maps all use the same cell and stay, so each call adds a floor to those already there.
  const auto lay = [](Tile::Kind kind, int order) {
    Tilemap& map = createObject("floor")->add<Tilemap>();
    const Ref<Tile> tile = makeAsset<Tile>();
    tile->kind = kind;
    map.order = order;
    map.set({50, 50}, tile);
  };
  lay(Tile::Kind::Water, 2);
  game.frame();
  EXPECT_TRUE(groundHides({50, 50}, 4)) << "nothing lies on water";
  // The bridge has order 3: something of order 4 lies on it and is seen, something of order 2 lies
  // below and is hidden.
  lay(Tile::Kind::Floor, 3);
  game.frame();
  EXPECT_FALSE(groundHides({50, 50}, 4)) << "a bridge";
  EXPECT_TRUE(groundHides({50, 50}, 2)) << "and what lies below it";
  lay(Tile::Kind::Snow, 3);
  game.frame();
  EXPECT_FALSE(groundHides({50, 50}, 4)) << "grass on the bridge";
  EXPECT_TRUE(groundHides({50, 50}, 4, true)) << "a mosaic on it";
}

// Cameras keep the ground that they have painted. What they showed before must not matter.
TEST(Pictures, ofTheGroundAreTheSameForACameraThatHasJustCome) {
  Game game(withPictures());
  const Ref<SceneObject> ground =
      room::map(std::vector<std::string>(12, "....#....~~...##....#....~~...##....#....~~...##"));
  Tilemap& floor = *ground->get<Tilemap>();
  const Ref<SceneObject> walls = findByName("walls");
  // A later change leaves the cameras only bit 0 of their layers. The walls are then on a layer
  // outside it, and taking one away must still change the picture.
  walls->layer = 5;
  Tilemap& carpet = createObject("carpet")->add<Tilemap>();
  carpet.sortingLayer = SortingLayer::Environment;
  const Ref<Tile> tile = makeAsset<Tile>();
  tile->pictures = {room::picture("chest")};
  const Ref<SceneObject> bone = createObject("bone");
  bone->position(Vec2(4, -4));
  struct Sight {
    Vec2 at{4, -3};
    Int2 pixels{170, 90};
    float size = 2;
  } sight;
  // Applies the shared sight to a camera. The witness and a newcomer both go through here, so they
  // differ only in what they have painted before.
  const auto look = [&](const Ref<SceneObject>& eye) {
    eye->position(sight.at);
    CameraView& camera = *eye->get<CameraView>();
    camera.target->resize(sight.pixels);
    camera.size = sight.size;
  };
  const auto makeEye = [&] {
    const Ref<SceneObject> eye = createObject("eye");
    eye->add<CameraView>().target = makeAsset<RenderTexture>();
    look(eye);
    return eye;
  };
  // The witness lives through all changes and needs this first frame to have ground to keep.
  const Ref<SceneObject> witness = makeEye();
  game.frame();
  std::vector<std::uint8_t> before;
  // The steps add up, from (4, -3) over (4.3, -3) and (7.2, -4.3) to (36, -6.5), so the order of
  // the changes matters. x and y are copied because they end with this call, while sight is
  // shared.
  const auto go = [&](float x, float y) { return [&, x, y] { sight.at += Vec2(x, y); }; };
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"a little to the right", go(0.3f, 0)},
      {"down", go(2.9f, -1.3f)},
      {"beyond the textures' edge", go(3.1f, 0.2f)},
      {"further", go(5.7f, -2.4f)},
      {"far away", go(20, 0)},
      {"back", [&] { sight.at = Vec2(4, -4); }},
      {"a hole", [&] { floor.set(Int2(3, -4), nullptr); }},
      {"something on the floor", [&] { carpet.set(Int2(2, -4), tile); }},
      {"its colour", [&] { carpet.colour = Colour(1, 0, 0, 1); }},
      {"its place", [&] { carpet.object().position(Vec2(1, 0)); }},
      {"its end", [&] { carpet.setEnabled(false); }},
      {"its return", [&] { carpet.setEnabled(true); }},
      {"its glow", [&] { carpet.glows = true; }},
      {"a bone on the floor",
       [&] {
         // The class is found by its registered name and used as a Sprite; the cast throws if it
         // is something else.
         auto& sprite = dynamic_cast<Sprite&>(bone->add(*Type::find("engine::PaintedSprite")));
         sprite.picture = room::picture("chest");
         sprite.sortingLayer = SortingLayer::Environment;
       }},
      {"its new place", [&] { bone->position(Vec2(5, -5)); }},
      {"a layer that is not seen",
       [&] { carpet.object().layer = 5, witness->get<CameraView>()->layers.bits = 1; }},
      {"a wall of that layer", [&] { walls->get<Tilemap>()->set(Int2(4, -4), nullptr); }},
      {"nearer", [&] { sight.size = 1.7f; }},
      {"a wider picture", [&] { sight.pixels = Int2(230, 90); }},
      {"a smaller one", [&] { sight.pixels = Int2(100, 70); }},
  };
  for (const auto& [what, change] : changes) {
    change();
    look(witness);
    const Ref<SceneObject> newcomer = makeEye();
    // A new camera starts with its own layers, so the witness's must be copied or the two would
    // show different things.
    newcomer->get<CameraView>()->layers = witness->get<CameraView>()->layers;
    game.frame();
    const std::vector<std::uint8_t> seen = witness->get<CameraView>()->target->pixels();
    EXPECT_EQ(seen, newcomer->get<CameraView>()->target->pixels()) << what;
    // Each change must also be visible compared with the last picture, or the equality above would
    // prove nothing. exchange stores the new picture for the next round.
    EXPECT_NE(seen, std::exchange(before, seen)) << what;
    // Without this, the next round's camera would not be the only fresh one beside the witness.
    destroy(newcomer);
  }
}

// While a hero's camera zooms, the painted ground is only stretched.
TEST(Pictures, ofTheGroundAreStretchedUntilTheCameraHasZoomed) {
  Game game(withPictures());
  room::map(std::vector<std::string>(30, ".....#....~~...##....#....~~..."));
  const auto makeEye = [](float size) {
    const Ref<SceneObject> eye = createObject("eye");
    eye->position({12, -12});
    CameraView& camera = eye->add<CameraView>();
    camera.size = size;
    camera.target = makeAsset<RenderTexture>();
    camera.target->resize({320, 180});
    return eye;
  };
  const Ref<SceneObject> eye = makeEye(4);
  CameraView& camera = *eye->get<CameraView>();
  for (int i = 0; i < 2; ++i) game.frame();
  // The cost of a frame that reuses the painted ground. It must be read before the newcomer
  // exists, because a second camera would add calls of its own.
  const int calls = drawingCost.calls;
  for (const float size : {4.1f, 4.3f, 4.45f, 3.6f}) {
    camera.size = size;
    game.frame();
    EXPECT_EQ(drawingCost.calls, calls) << size;
  }
  // Painted at the final size of 3.6 from the start, this is the picture that the stretched one
  // has to come close to.
  const Ref<SceneObject> newcomer = makeEye(camera.size);
  const auto difference = [&] {
    game.frame();
    const auto one = camera.target->pixels(), other = newcomer->get<CameraView>()->target->pixels();
    double sum = 0;
    // The bytes become int before the subtraction, so a negative difference doesn't wrap around.
    for (std::size_t i = 0; i < one.size(); ++i) sum += std::abs(one[i] - other[i]);
    return sum / double(one.size());
  };
  EXPECT_LT(difference(), 1.5);
  // Once the size has stayed the same for some frames, the ground is painted anew and the two
  // cameras match exactly.
  for (int i = 0; i < 10; ++i) game.frame();
  EXPECT_EQ(difference(), 0);
}

TEST(Pictures, showTheShadeOfWallsThatChangedUnseen) {
  Game game(withPictures());
  const Ref<SceneObject> floor = room::map({"......", "......", "......"});
  Tilemap& walls = *findByName("walls")->get<Tilemap>();
  const Ref<SceneObject> eye = createObject("eye");
  CameraView& camera = eye->add<CameraView>();
  camera.target = makeAsset<RenderTexture>();
  camera.target->resize({90, 90});
  const Ref<Tile> wall = makeAsset<Tile>(), ground = floor->get<Tilemap>()->get({0, 0});
  wall->kind = Tile::Kind::Wall;
  wall->land = ground->land;
  const auto look = [&](Vec2 at) {
    eye->position(at);
    game.frame();
    return camera.target->pixels();
  };
  look({2, -1});
  Tilemap& more = createObject("more")->add<Tilemap>();
  more.set({2, 30}, ground);
  look({100, 0});
  // The camera is at x = 100 now, so the wall at (2, -1) appears while the ground kept from the
  // first look is out of sight.
  more.setEnabled(false);
  walls.set({2, -1}, wall);
  const std::vector<std::uint8_t> seen = look({2, -1});
  // The same wall is removed and set again with the camera watching. This gives the picture that
  // the unseen change must have led to.
  walls.set({2, -1}, nullptr);
  look({2, -1});
  walls.set({2, -1}, wall);
  EXPECT_EQ(look({2, -1}), seen);
}

TEST(Pictures, ofTilesNeedNoGroundBelow) {
  Game game(withPictures());
  CameraView& camera = createObject("eye")->add<CameraView>();
  Tilemap& map = createObject("map")->add<Tilemap>();
  const Ref<Tile> tile = makeAsset<Tile>();
  tile->pictures = {room::picture("chest")};
  map.set({0, 0}, tile);
  game.frame();
  // One entry means that the tile was drawn, with one red value throughout; an undrawn tile would
  // leave the list empty.
  EXPECT_EQ(drawn(camera).size(), 1u);
}

TEST(Pictures, showRimsOfBasinsAndPlantsAboveShallowWater) {
  Game game(withPictures());
  room::map({".....", "..~..", "....."});
  const Ref<SceneObject> eye = createObject("eye");
  eye->position({2.56f, -1});  // the eastern edge
  CameraView& camera = eye->add<CameraView>();
  camera.target = makeAsset<RenderTexture>();
  camera.target->resize({90, 90});
  // The 90 pixels now show one cell. Column 45 is at x = 2.56, just past the water's edge at 2.5,
  // and column 70 at about 2.84, on the floor.
  camera.size = 0.5f;
  const auto colourAt = [&](int x) {
    game.frame();
    const std::vector<std::uint8_t> pixels = camera.target->pixels();
    return std::vector(pixels.begin() + (45 * 90 + x) * 4, pixels.begin() + (45 * 90 + x) * 4 + 3);
  };
  const std::vector<std::uint8_t> rim = colourAt(45), floor = colourAt(70);
  Tilemap& puddle = createObject("puddle")->add<Tilemap>();
  puddle.order = 4;
  const Ref<Tile> shallows = makeAsset<Tile>();
  shallows->kind = Tile::Kind::Shallows;
  // Shallow water covers the column of cells east of the basin. It must change the floor at column
  // 70 but leave the rim at column 45 as it was.
  for (int y = 0; y > -3; --y) puddle.set({3, y}, shallows);
  EXPECT_NE(colourAt(70), floor);
  const auto expectNear = [](const auto& one, const auto& other) {
    for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(one[i], other[i], 3);
  };
  expectNear(colourAt(45), rim);

  Tilemap& plants = createObject("plants")->add<Tilemap>();
  plants.sortingLayer = SortingLayer::Environment;
  const Ref<Tile> plant = makeAsset<Tile>();
  plant->pictures = {room::picture("chest")};
  plants.set({3, -1}, plant);
  const std::vector<std::uint8_t> wet = colourAt(70);
  // The plant must look the same without the puddle, which shows that the water wasn't drawn over
  // it.
  puddle.setEnabled(false);
  expectNear(colourAt(70), wet);
}

TEST(Pictures, showAFloorThatWasEmptyBefore) {
  Game game(withPictures());
  createObject("eye")->add<CameraView>();
  Tilemap& map = createObject("floor")->add<Tilemap>();
  const Ref<Tile> tile = makeAsset<Tile>();
  tile->kind = Tile::Kind::Floor;
  map.order = 3;
  map.set({-5, -5}, tile);
  // The map has held a tile but is empty when the first frame runs. Setting the tile again must
  // still be noticed, and then its order of 3 hides what has order 2.
  map.set({-5, -5}, nullptr);
  game.frame();
  EXPECT_FALSE(groundHides({-5, -5}, 2));
  map.set({-5, -5}, tile);
  game.frame();
  EXPECT_TRUE(groundHides({-5, -5}, 2));
}
