/*
 * Checks what is put into rooms: containers, altars, launchers, things on walls, decorations,
 * surfaces, traps, monsters and the bodies of fallen heroes. Most tests use an empty hall and call
 * one step of the generator on it, with tagged templates whose copies are counted afterwards. The
 * last group works on generated floors and swaps in its own lists before it runs a step again.
 * Where chance decides, the expected numbers have a tolerance.
 */
#include "engine/render/tilemap.h"
#include "engine/storage/json.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "tests/floors/drawn_floor.h"
#include "tests/floors/inspect.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// A template for any object. Its copies can be found by their tag.
Ref<SceneObject> thing(const std::string& name) {
  const auto model = engine::createTemplate(name);
  model->tag = name;
  return model;
}

// Templates must not be among the objects found, since the tests compare with exact numbers of
// copies, even 0.
int countOf(const std::string& name) { return int(engine::findByTag(name).size()); }

}  // namespace

class Furnishing : public DrawnFloor {
 protected:
  // An empty room with walls around it. Its first cell is (2, 2).
  Generation::Room& hall(int width, int height) {
    // Leaves two cells on each side, one for the wall and one for the emptiness behind it. A hall
    // of 3 x 3 is drawn on 7 x 7 cells, with floor from 2 to 4 and walls at 1 and 5. Drawing also
    // clears the occupied cells.
    draw(std::vector(std::size_t(height + 4), std::string(std::size_t(width + 4), ' ')));
    generator.sizeX = width + 4;
    generator.sizeY = height + 4;
    generator.floor->FillArea(2, width, 2, height, c::TileTypes::floor);
    generator.floor->NormalizeMap(false);
    generator.rooms = {std::make_shared<Generation::Room>(2, width, 2, height)};
    return *generator.rooms[0];
  }
};

TEST_F(Furnishing, isRicherWhereItIsMoreDangerous) {
  const struct {
    int danger;
    // The share of containers from each of the three lists. The pairs 399 and 400, 1199 and 1200
    // stand on both sides of a limit.
    float shares[3];
  } cases[] = {{399, {1, 0, 0}},
               {400, {0.5f, 0.5f, 0}},
               {1199, {0.5f, 0.5f, 0}},
               {1200, {0.5f, 0.375f, 0.125f}}};
  for (const auto& [danger, shares] : cases) {
    // The danger is part of the name, so copies left from an earlier case are not counted again.
    const auto name = [danger = danger](int tier) { return fmt::format("{} {}", danger, tier); };
    generator.destrObjects1 = {thing(name(0))};
    generator.destrObjects2 = {thing(name(1))};
    generator.destrObjects3 = {thing(name(2))};
    Generation::Room& room = hall(100, 100);
    room.price = danger;
    Ref<SceneObject> copy;
    generator.BuildEnvironment(room, copy);
    // About 7 in 100 of the 10000 cells get a container.
    EXPECT_NEAR(room.containersCount, 700, 80);
    // With 700 containers at danger 1200, about 350, 262 and 88 are expected. A share of 0 has no
    // tolerance, so not even one may appear.
    for (int tier = 0; tier < 3; ++tier)
      EXPECT_NEAR(countOf(name(tier)), shares[tier] * float(room.containersCount),
                  shares[tier] ? 45 : 0)
          << name(tier);
  }
}

TEST_F(Furnishing, findsTheMiddleOfAWholeFreeWall) {
  // The floor covers x = 2 to 6 and y = 2 to 5. The upper wall loses a cell, and the middles of
  // the lower and left walls are taken below, which leaves the right wall with its middle at (6,
  // 4).
  Generation::Room& room = hall(5, 4);
  generator.floor->SetTile(5, 6, c::TileTypes::floor);  // opens the wall next to its middle
  generator.occupy({4, 2});
  generator.occupy({2, 4});
  Vec2 point;
  float angle;
  // The last argument moves the point along the line to the wall. Here -0.3 draws it back into the
  // room, from x = 6 to 5.7.
  generator.GetGoodWall(room, point, angle, -0.3f);
  EXPECT_NEAR(distance(point, Vec2{5.7f, 4}), 0, 0.001);
  EXPECT_EQ(angle, 180);
  // Now no wall is left, and the point must come back as zero.
  generator.occupy({6, 4});
  generator.GetGoodWall(room, point, angle, 0);
  EXPECT_EQ(point, Vec2{});
}

TEST_F(Furnishing, hangsLaunchersWhereTheyHitNoArrivingHero) {
  Generation::Room& room = hall(9, 9);
  const struct {
    // The launchers shoot to the right, at angle 0. The floor ends at x = 10, so from (9, 6) there
    // is just one cell before the wall.
    Vec2 launcher, heroes;
    bool mayShoot;
  } cases[] = {{{2, 6}, {8, 6}, false},
               {{2, 6}, {8, 8}, false},  // a second hero stands beside the first one
               {{2, 6}, {8, 10}, true},
               {{9, 6}, {2, 10}, false}};  // would only hit the next wall
  for (const auto& [launcher, heroes, mayShoot] : cases) {
    generator.charPos = heroes;
    EXPECT_EQ(placing::mayShootFrom(generator, launcher, 0), mayShoot) << launcher.x << heroes.y;
  }

  // Launchers that belong to a hand-made room are children of its object, so the room needs one
  // here.
  room.manualRoom = &engine::createObject("room")->add<PalaceRoom>();
  const auto hung = [&](Vec2 at) {
    const auto launcher = engine::createObject("launcher", &room.manualRoom->object());
    launcher->position(at);
    launcher->add<TrapArrow>();
    return launcher;
  };
  generator.charPos = {8, 10};
  // The first has a wall behind it and is four rows from the heroes. The second loses the wall at
  // (1, 4) in the next line. The third is one row away from the heroes, who arrive at y = 10.
  const auto atWall = hung({2, 6}), inTheWay = hung({2, 4}), atHeroes = hung({2, 9});
  generator.floor->SetTile(1, 4, c::TileTypes::floor);
  placing::removeStrayLaunchers(generator);
  // A Ref to a destroyed object counts as false.
  EXPECT_TRUE(atWall);
  EXPECT_FALSE(inTheWay);
  EXPECT_FALSE(atHeroes);
}

TEST_F(Furnishing, hangsThingsOnTheWallBehindThem) {
  hall(3, 3);
  generator.objectsOnWallCache.emplace();
  // The wall is the cell opposite to where the thing faces. At angle 0 it faces right from (3, 3),
  // so it hangs on (2, 3) and must go when that cell is destroyed.
  for (const auto& [angle, wall] :
       {std::pair{0.f, Int2{2, 3}}, {90, {3, 2}}, {-180, {4, 3}}, {-90, {3, 4}}}) {
    const auto hung = generator.CreateOnWall({thing("shelf")}, {3, 3}, angle, true, -1);
    ASSERT_TRUE(hung);
    generator.DestroyTile_Shadow(wall.x, wall.y);
    EXPECT_FALSE(hung) << angle;
  }
}

TEST_F(Furnishing, putsAChestIntoADeadEndAndLeavesTheTemplateAlone) {
  const auto root = engine::createTemplate("room");
  PalaceRoom& model = root->add<PalaceRoom>();
  model.sizeX = model.sizeY = 3;
  // Doors on three sides are in the middle of the 3 cells, the southern one is at the first.
  model.DoorNorth = model.DoorWest = model.DoorEst = 1;
  model.DoorSouth = 0;
  model.deadEndWideMod = true;
  model.chestIfDeadEnd = thing("chest");
  model.disable_IfDoorNorth = {engine::createObject("north", root)};
  model.disable_IfDoorSouth = {engine::createObject("south", root)};
  model.disable_IfDoorEst = {engine::createObject("east", root)};
  model.ObjectsWithChance = {{engine::createObject("never", root), 0},
                             {engine::createObject("always", root), 100}};
  Generation::Room& room = hall(3, 3);
  room.manualRoom = &model;
  // Just the northern door leads somewhere, so the others are open to becoming a dead end.
  room.neighbourDirections = {RoomSides::n};

  generator.CheckDeadEnds();
  generator.CheckDeadEnds();  // must not change a door that is in use
  // The picture has seven rows, so index 5 is y = 1, the wall below the room. The southern door is
  // at x = 2 + 0, and the wide dead end opens x = 3 as well.
  EXPECT_EQ(drawing()[5], " #..## ");
  ASSERT_EQ(countOf("chest"), 1);
  EXPECT_EQ(cellOf(*engine::findByTag("chest")[0]), (Int2{2, 1}));
  Ref<SceneObject> copy;
  generator.BuildEnvironment(room, copy);
  EXPECT_EQ(Vec2(copy->position()), (Vec2{3, 3}));
  // The north door leads to a neighbour and the south one to the dead end, so both count as used
  // and their objects are switched off. East stays a closed door. The chances are out of 100.
  for (const auto& [name, stays] : {std::pair{"north", false},
                                    {"south", false},
                                    {"east", true},
                                    {"never", false},
                                    {"always", true}}) {
    EXPECT_EQ(copy->child(name)->isActiveInHierarchy(), stays) << name;
    // Switching must happen on the copy: a change to the template would show in each later room
    // made from it.
    EXPECT_TRUE(root->child(name)->isActive()) << name;
  }
}

TEST_F(Furnishing, paintsSurfacesOnTheirLayers) {
  auto& layers = generator.object().add<GridController>();
  generator.gridController = &layers;
  for (auto* model :
       {&layers.waterLayerTemplate, &layers.speedModifierTemplate, &layers.floorOverlayTemplate}) {
    *model = engine::createTemplate("layer");
    (*model)->add<engine::Tilemap>();
  }
  // The speed of a surface is kept in this component of the layer, where the test reads it below.
  layers.speedModifierTemplate->add<TilemapTrigger_CustomMoveSpeed>();
  engine::Tile moss, web, water;
  using enum FloorSurfaceTypes;
  // Moss and water have chances above 1, webs do not. Water comes last and replaces the floor
  // tile, so no moss may remain at (5, 5).
  generator.randomTile = {
      {.chance = 2, .noise = 1, .tile = &moss},
      {.chance = 0.5f, .noise = 0.5f, .customSpeed = 0.6f, .surfaceType = SpiderWeb, .tile = &web},
      {.chance = 2,
       .customSpeed = 0.8f,
       .surfaceType = Water,
       .tile = &water,
       .overrideFloorTile = true}};
  generator.decorations = {thing("bone")};
  generator.UsableObjectsOnWalls = {thing("torch")};
  generator.ChanceOfUsableObjectsOnWalls = 1;
  hall(40, 40);
  generator.BuildDecorations(true);
  EXPECT_FALSE(layers.tilemap_floorOverlay()->has({5, 5}));
  EXPECT_TRUE(layers.tilemap_waterLayer()->has({1, 1})) << "it reaches under the walls";
  // (0, 0) lies outside the ring of walls, which is at 1.
  EXPECT_FALSE(layers.tilemap_waterLayer()->has({0, 0}));
  EXPECT_EQ(
      layers.tilemap_speedModifier()->object().get<TilemapTrigger_CustomMoveSpeed>()->customSpeed,
      0.6f);
  // About one in five of the 1600 cells gets a bone.
  EXPECT_NEAR(countOf("bone"), 313, 50);
  // The first pass hangs nothing on walls, even with a chance of 1; torches come with the second
  // pass below.
  EXPECT_EQ(countOf("torch"), 0);
  const auto webs = [&] {
    int cells = 0;
    for (int x = 0; x < 42; ++x)
      for (int y = 0; y < 42; ++y) cells += layers.tilemap_speedModifier()->has({x, y});
    return cells;
  };
  const int before = webs();
  EXPECT_GT(before, 100);
  generator.BuildDecorations(false);
  EXPECT_EQ(webs(), before) << "their edges are elsewhere when the floor comes back";
  EXPECT_NEAR(countOf("torch"), 23, 13);
  generator.ClearDecorations();
  EXPECT_EQ(countOf("bone") + countOf("torch"), 0);
}

TEST_F(Furnishing, choosesByWeight) {
  const auto group = thing("group"), single = thing("single");
  // With no weight at all there is nothing to choose, and the result is empty.
  EXPECT_FALSE(WeightedRandom_Object::GetRandomItem({{single, 0}, {group, 0}}));
  for (const char* name : {"a", "b"}) engine::createObject(name, group)->tag = name;
  const auto spot = thing("spot");
  // The flag makes the group stand for its children, each with the weight 10. The total is 10 + 10
  // + 20 = 40, so of 400 spots about 200 become "single" and 100 become "a". The spot itself must
  // vanish.
  spot->add<RandomObject>().objects = {{group, 10, true}, {single, 20}};
  for (int i = 0; i < 400; ++i) engine::spawn(spot);
  EXPECT_EQ(countOf("spot") + countOf("group"), 0);
  EXPECT_NEAR(countOf("single"), 200, 35);
  EXPECT_NEAR(countOf("a"), 100, 30);
}

// --- On real floors, with simple objects ---

TEST(FurnishedFloor, usesEachAltarOnce) {
  const FloorVisit visit({.seed = 1});
  Generation& floor = visit.generator();
  const auto standIn = [](const char* path) { return engine::resources::find<SceneObject>(path); };
  const auto made = [](const char* name) {
    return std::ranges::count_if(engine::scenes::active()->roots(),
                                 [&](auto* object) { return object->templateName() == name; });
  };
  floor.Altars = {standIn("Decor/Jaw"), standIn("Decor/Sword")};
  // The same altar is listed twice and may still be built just once.
  floor.AltarsOnWall = {standIn("Decor/Skulls"), standIn("Decor/Skulls")};
  for (int i = 0; i < 20; ++i) {
    // Frees the room each time, so that lack of space cannot be what prevents a second copy.
    floor.occupieds.fill(false);
    floor.BuildAltars(*floor.rooms[0]);
  }
  for (const char* name : {"Jaw", "Sword", "Skulls"}) EXPECT_EQ(made(name), 1) << name;
}

TEST(FurnishedFloor, withoutRoomsKeepsDangersAwayFromTheStart) {
  const FloorVisit visit({.seed = 3, .depth = 5});
  Generation& floor = visit.generator();
  // Monsters, stairs and rooms of the finished floor are removed first, so what is measured below
  // comes from RandomGen alone.
  for (const auto& monster : engine::findAll<Mob>()) engine::destroy(Ref(&monster->object()));
  engine::destroy(floor.stairsOnThisFloor);
  floor.rooms.clear();
  floor.AllManualRooms.clear();
  floor.occupieds.fill(false);
  floor.GenerManager->maxMobsDefault = 10;
  floor.trapsOnWalls = {thing("trap")};
  ASSERT_TRUE(floor.RandomGen());

  const auto fromStart = [&](const SceneObject& object) {
    // Squared, so the limits below are too: 120 is about 11 cells and 50 about 7.
    return (Vec2(object.position()) - floor.charPos).squaredLength();
  };
  EXPECT_GT(fromStart(*floor.stairsOnThisFloor), 120);
  const auto monsters = engine::findAll<Mob>();
  EXPECT_NEAR(monsters.size(), 8, 1);
  for (const auto& monster : monsters) EXPECT_GE(fromStart(monster->object()), 50);
  // One pass places few traps at walls, or none. Many passes try nearly every cell.
  floor.trapsObjects1 = floor.trapsObjects2 = {};
  floor.occupieds.fill(false);
  for (int pass = 0; pass < 100; ++pass) floor.RandomTraps();
  EXPECT_GT(countOf("trap"), 10);
  for (const auto& trap : engine::findByTag("trap")) EXPECT_GE(fromStart(*trap), 50);
}

TEST(FurnishedFloor, holdsTheBodyOfTheFirstHeroWhoFellThereOrAbove) {
  const FloorVisit visit({.seed = 1, .depth = 3});
  Generation& floor = visit.generator();
  DeadCharacterData fallen{.equipment = {R"({"path":"hood"})"}};
  // A save that cannot be read must be passed over without keeping the later slots from being
  // tried.
  FileBasedPrefs::SetString("DeadCharacterData_0", "{broken");
  // The hero stands on floor 3 of the catacombs. Slot 1 is from another land and slot 2 from a
  // deeper floor. Slots 3 and 4 would both fit, and the first of them wins.
  const struct {
    c::MapTypes location;
    int floor, bodies;
  } slots[] = {{c::MapTypes::PRISON, 3, 0},
               {c::MapTypes::CATACOMBS, 4, 0},
               {c::MapTypes::CATACOMBS, 2, 1},
               {c::MapTypes::CATACOMBS, 3, 0}};
  // Templates are found by the number of the slot, so slot 0 needs one as well.
  floor.deadBodyTemplates = {thing("0")};
  for (int slot = 1; slot <= 4; ++slot) {
    fallen.location = slots[slot - 1].location;
    fallen.floor = slots[slot - 1].floor;
    FileBasedPrefs::SetString("DeadCharacterData_" + std::to_string(slot),
                              engine::json::save(fallen));
    floor.deadBodyTemplates.push_back(thing(std::to_string(slot)));
  }
  floor.TryBuildCharacterDeadBody();
  for (int slot = 1; slot <= 4; ++slot)
    EXPECT_EQ(countOf(std::to_string(slot)), slots[slot - 1].bodies) << slot;

  GameManager::Instance->curDungLvl = 5;  // the story's last floor gets bodies from deeper ones
  floor.TryBuildCharacterDeadBody();
  // Both slots of the catacombs that were left over now get a body, and not just the first that
  // fits.
  EXPECT_EQ(countOf("2"), 1);
  EXPECT_EQ(countOf("4"), 1);
}
