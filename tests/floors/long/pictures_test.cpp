/*
 * Takes screenshots of rooms, secrets, containers and ground surfaces for people to look at; few
 * things are checked. Each test narrows what the generator may choose or searches a finished
 * floor, then passes a viewpoint and a file name to `photograph`. That function moves the hero
 * there, lets the game run and saves one frame. A later picture with the same name replaces the
 * earlier one.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/floors/inspect.h"

using engine::Int2;

namespace {

// Resets the settings first, so that stored ones don't change the picture. The hero is made
// immortal because game time passes while it stands there, perhaps among traps or monsters.
void photograph(FloorVisit& visit, engine::Vec2 from, const std::string& name) {
  std::filesystem::create_directories("pictures/rooms");
  SettingsManager::StaticResetAllSettings();
  GameManager::localHero()->Immortal = true;
  GameManager::localHero()->object().position(from);
  // The waiting time needs no images, so drawing is off until the one frame that is saved.
  visit.game.draws = false;
  visit.game.run(6);  // until the camera has arrived and the floor's title is gone
  visit.game.draws = true;
  visit.game.frame();
  visit.game.screenshot("pictures/rooms/" + name + ".png");
}

// Finds a floor with this room, and hides the monsters.
const Generation::Room& findRoom(std::optional<FloorVisit>& visit, const std::string& name) {
  // Leaves this room as the only choice in the list. Not every floor has space for it, hence the
  // search through seeds 1 to 29.
  const auto onlyThis = [&](Generation& floor) {
    floor.AllManualRooms = {{.ManualRoom = engine::resources::find<PalaceRoom>("Rooms/" + name)}};
    floor.randomTile.clear();
  };
  for (std::uint64_t seed = 1; seed < 30; ++seed) {
    // Destroys the previous floor before building the next. The returned room belongs to the floor
    // in `visit`, so it must not be used after `visit` is filled again or gone.
    visit.emplace(FloorVisit::Wish{.seed = seed, .adjust = onlyThis, .pictures = true});
    for (const auto& monster : engine::findAll<Mob>()) monster->object().setActive(false);
    for (const auto& room : visit->generator().rooms)
      if (room->manualRoom) return *room;
  }
  throw std::runtime_error("no floor has " + name);
}

}  // namespace

TEST(PicturesOfRooms, showEachSecretBeforeAndAfter) {
  for (const std::string name : {"Secret_Hoard", "Secret_Guarded", "Secret_Shrine", "Secret_Double",
                                 "Secret_Idol", "Catacombs_Stores"}) {
    std::optional<FloorVisit> visit;
    const Generation::RoomSecret& secret = findSecret(visit, name, true);
    for (Int2 wall : secret.secretTilesCorridor)
      for (Int2 step : {Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        const Int2 before = wall + step;
        // The hero needs a floor cell next to the hidden wall. Once the secret is shown,
        // `isSecret` has to be false, or the next wall would replace the "_hidden" picture with
        // one of the open room.
        if (!secret.isSecret || !visit->floor().TileEquals(before.x, before.y, c::TileTypes::floor))
          continue;
        photograph(*visit, before, name + "_hidden");
        // `findSecret` returns the first secret of the floor, so index 0 is the one in `secret`.
        visit->generator().ShowSecretRoom(0, false);
      }
    photograph(*visit, secret.Center() - engine::Vec2{0.5f, 1.5f}, name + "_found");
  }
}

TEST(PicturesOfRooms, showAFurnishedFloor) {
  FloorVisit visit({.seed = 5, .depth = 3, .pictures = true});
  // Raised before use, so the pictures start at room_1. In each, the hero stands one row above the
  // room's lowest, in the middle column, rounded down.
  int number = 0;
  for (const auto& room : visit.generator().rooms)
    photograph(visit, engine::Int2{int(room->centerX()), room->y1 + 1},
               "room_" + std::to_string(++number));
}

TEST(PicturesOfRooms, showTrapsAndWhatTheyGuard) {
  for (const std::string name :
       {"Catacombs_Furnace", "Catacombs_Ward", "Catacombs_Gauntlet", "Catacombs_Chapel"}) {
    std::optional<FloorVisit> visit;
    // Only the middle is kept, as a copy, so no reference into the floor remains.
    const engine::Vec2 middle = findRoom(visit, name).Center();
    photograph(*visit, middle - engine::Vec2{0.5f, 0.5f}, name);
  }
}

// In each picture, the heroes start in the room, so it has no monsters.
TEST(PicturesOfRooms, showTheRoomsOfEachLand) {
  const struct {
    const char* place;
    std::vector<std::string> rooms;
  } lands[] = {{"catacombs", {"LastPost", "Memorial", "Vigil", "Closets"}},
               {"prison", {"Intake", "WayIn", "LastMeal"}},
               {"crypt", {"Wake", "OpenGrave"}},
               {"ruins", {"Road", "LastNight"}},
               {"tomb",
                {"Breach", "Masons", "Procession", "Sundial", "Gauntlet", "Servants", "Granary",
                 "Embalmers", "FalseDoor", "ThreeWays", "Ferry", "Pitfall"}},
               {"waterDung",
                {"Terrace", "Well", "Statues", "Pond", "Maze", "Thorns", "Cure", "Brambles", "Ring",
                 "Hives", "Steps"}},
               {"dirtDung", {"Shift", "Geode", "PowderStore", "Canteen", "Shaft", "Smelter"}}};
  for (const auto& [place, rooms] : lands)
    for (const std::string& name : rooms) {
      // The rooms of two lands are stored under other names. Comparing with a `std::string`
      // compares the text, where two plain pointers would compare addresses.
      const std::string land = place == std::string("waterDung")  ? "Garden"
                               : place == std::string("dirtDung") ? "Grotto"
                                                                  : place;
      // "crypt" and "Wake" become "Crypt_Wake". The cast is needed because `toupper` returns an
      // int, which can't be joined to a string.
      const std::string path = char(std::toupper(land[0])) + land.substr(1) + "_" + name;
      const auto onlyThis = [&](Generation& floor) {
        floor.priorityRooms_Enter = {
            {.ManualRoom = engine::resources::find<PalaceRoom>("Rooms/" + path)}};
        floor.get<GenerationManager>()->caveGenerationChance = 0;
        floor.randomTile.clear();
      };
      FloorVisit visit({.seed = 4, .location = place, .adjust = onlyThis, .pictures = true});
      // The wanted room is expected to be the first one. If it isn't hand-made, the test stops
      // here and names it, and the remaining rooms get no picture.
      const Generation::Room& room = *visit.generator().rooms.at(0);
      ASSERT_TRUE(room.manualRoom) << path;
      photograph(visit, room.Center() - engine::Vec2{0.5f, 0.5f}, path);
    }
}

TEST(PicturesOfRooms, showContainersWholeDamagedAndBroken) {
  std::optional<FloorVisit> visit;
  const Generation::Room& room = findRoom(visit, "Catacombs_Ward");
  // Hides the room's own furnishing, so that the containers stand on bare ground.
  room.manualRoom->object().setActive(false);
  std::vector<engine::Ref<Container>> shown;
  for (const std::string name :
       {"Barrel", "BarrelAlt", "Box", "Box2", "Jug", "CryptBowl", "GroundBag", "Coffin",
        "SkeletonTombs", "Chest0", "Chest1", "Chest2", "Chest3", "Chest6_Cursed"}) {
    const int i = int(shown.size());
    // Seven to a row, two cells between the rows: number 0 stands at x1 + 1, y1 + 5, number 7
    // below it at y1 + 3. The viewpoint is under the middle column, one cell below the lower row.
    const engine::Vec2 place = Int2{room.x1 + 1 + i % 7, room.y1 + 5 - i / 7 * 2};
    shown.push_back(
        engine::spawn(engine::resources::find<engine::SceneObject>("Objects/" + name), {place})
            ->get<Container>());
  }
  const Int2 viewpoint{room.x1 + 4, room.y1 + 2};
  photograph(*visit, viewpoint, "containers_whole");
  // Single hits down to the last point show the worst damage without breaking anything. Every hit
  // must take something off, or the loop wouldn't end.
  for (const auto& container : shown)
    while (container->hp > 1) container->SetDamage(1, true, false, {});
  photograph(*visit, viewpoint, "containers_damaged");
  // Time has passed for the picture, so a container may be gone by now; the reference is tested
  // before the final hit.
  for (const auto& container : shown)
    if (container) container->SetDamage(1, true, false, {});
  photograph(*visit, viewpoint, "containers_broken");
}

TEST(PicturesOfRooms, showEachSurface) {
  for (const std::string name : {"Shallows", "Bones", "Moss"}) {
    FloorVisit visit({.seed = 3, .depth = 2, .pictures = true});
    const auto tile = engine::resources::find<engine::Tile>("Tiles/catacombs" + name);
    // Counts the cells less than 3 away that have the tile in the same layer as the middle. It
    // gives 0 if the middle lacks the tile, so the best viewpoint is always on the surface itself,
    // if there is any.
    const auto covered = [&](Int2 middle) {
      int cells = 0;
      for (const auto& layer : engine::findAll<engine::Tilemap>())
        for (Int2 cell : visit.generator().availableTiles)
          cells += layer->get(middle) == tile && layer->get(cell) == tile &&
                   distance(engine::Vec2(cell), engine::Vec2(middle)) < 3;
      return cells;
    };
    const Int2 most = std::ranges::max(visit.generator().availableTiles, {}, covered);
    // The middle counts, too, so at least three more cells nearby must be covered.
    EXPECT_GT(covered(most), 3) << name;
    photograph(visit, most, "surface_" + name);
  }
}
