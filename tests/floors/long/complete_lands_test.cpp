/*
 * Builds the same number of floors for every land, lets each function in `columns` count on each
 * floor, and compares the sums with a least percentage. A counter returns how many cases it saw
 * and how many were good: one case per floor for things a floor should have, or one per lock,
 * secret, light or cage. The counters share one visit and run in the order of the table. The
 * result is one table of all lands, printed if any entry falls short.
 */
#include <gtest/gtest.h>

#include "engine/storage/json.h"
#include "game/dungeon/furnishing/hidden_object.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/dead_body.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/places.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "tests/floors/inspect.h"

using engine::Int2;
using engine::Vec2;

// Checks what every land must offer, however its floors are built.
namespace {

constexpr int floorsOfEachLand = 100;

// Cases seen and how many of them were good, so `good` never exceeds `all`. Both stay 0 where a
// floor has nothing to count.
struct Count {
  int good = 0, all = 0;

  void add(bool isGood) {
    good += isGood;
    ++all;
  }
};

// --- Counting on one floor ---

Vec2 placeOf(const engine::SceneObject& object) { return object.position(); }

template <class Component>
Count has(FloorVisit&) {
  return {.good = !engine::findAll<Component>().empty(), .all = 1};
}

// Not counting hand-made rooms, which have altars of their own.
Count altars(FloorVisit& visit) {
  // The slash ties each name to the start of a path part. "/Altar" therefore doesn't match
  // "/BloodAltar", which needs its own entry.
  const auto isAltar = [&](const auto& thing) {
    return !placing::isInHandMadeRoom(visit.generator(), cellOf(thing->object())) &&
           std::ranges::any_of(
               std::array{"/Altar", "/Cauldron", "/Well", "/BloodAltar"},
               [&](const char* name) { return thing->path.find(name) != std::string::npos; });
  };
  return {.good = std::ranges::any_of(engine::findAll<SavingObject>(), isAltar), .all = 1};
}

// The distance is a template argument so that each variant is a plain function that fits into
// `columns`. It is measured straight, through walls, and a monster exactly `cells` away is still
// far enough.
template <int cells>
Count quietArrival(FloorVisit& visit) {
  const auto isNear = [&](const auto& monster) {
    return distance(placeOf(*monster), visit.generator().charPos) < cells;
  };
  return {.good = std::ranges::none_of(GameManager::Instance->mobsGo, isNear), .all = 1};
}

// Counts locked doors, and those whose key is on the same floor.
Count keys(FloorVisit&) {
  // Lying items by name. Inactive ones count as well, because the content of a secret is inactive
  // until the secret is found, and a key may lie there.
  std::map<std::string, int> lying;
  for (const auto& drop : engine::findAll<ItemDrop>(engine::SceneObject::Inactive::Include))
    if (drop->item) ++lying[drop->item->Name];
  // Looking up an absent key gives 0, so that lock counts as bad. Keys aren't used up: two doors
  // with the same key are both good if it lies there once.
  Count locks;
  for (const auto& door : engine::findAll<UO_Door>())
    if (door->needKey) locks.add(lying[door->keyID] > 0);
  return locks;
}

// Counts secrets, and those with a wall that the compass marks.
Count marks(FloorVisit& visit) {
  const auto all = engine::findAll<HiddenObjectAltSprite>();
  Count secrets;
  for (const auto& secret : visit.generator().secretRoomsArray) {
    if (secret->pseudoSecret) continue;
    // Cells are 1 apart, so a mark in the middle of a neighbouring cell is too far away to count.
    secrets.add(std::ranges::any_of(all, [&](const auto& mark) {
      return std::ranges::any_of(secret->secretTilesCorridor, [&](Int2 cell) {
        return distance(placeOf(mark->object()), cell) < 1;
      });
    }));
  }
  return secrets;
}

// Tests the corners of a square half a cell wide around the point, each rounded to its cell. At x
// = 3.2 both sides round to 3; at 3.3 the right side is 3.55, so cell 4 must be floor, too.
bool isClearOfWalls(const FloorVisit& visit, Vec2 point) {
  constexpr float reach = 0.25f;
  for (float x : {-reach, reach})
    for (float y : {-reach, reach})
      if (!visit.floor().TileEquals(engine::toIntNearest(point.x + x),
                                    engine::toIntNearest(point.y + y), c::TileTypes::floor))
        return false;
  return true;
}

// Opens each cage and takes the last monster in the list as its animal, so using a cage must
// append the animal at once.
Count cages(FloorVisit& visit) {
  Count animals;
  for (const auto& cage : engine::findAll<UO_SpawnObject>()) {
    cage->OnUseRPC();
    const auto animal = GameManager::Instance->mobsGo.back();
    animals.add(isClearOfWalls(visit, animal->position()));
  }
  return animals;
}

Count lights(FloorVisit& visit) {
  const auto containers = engine::findAll<Container>();
  Count clear;
  for (const auto* light : visit.generator().object().children())
    if (light->templateName() == visit.generator().cornerLight->templateName())
      clear.add(std::ranges::none_of(containers, [&](const auto& container) {
        return distance(placeOf(container->object()), placeOf(*light)) < 0.45f;
      }));
  return clear;
}

// Stairs are drawn below their position, where nothing may cover them.
Count stairs(FloorVisit& visit) {
  // Looks at a box below the stairs. A container one cell down is in the way; one cell to the
  // side, two cells down or level with the stairs is not.
  const Vec2 middle = placeOf(*visit.generator().stairsOnThisFloor);
  const auto isOnThem = [&](const auto& container) {
    const Vec2 off = placeOf(container->object()) - middle;
    return std::abs(off.x) < 0.85f && off.y < 0 && off.y > -1.5f;
  };
  return {.good = std::ranges::none_of(engine::findAll<Container>(), isOnThem), .all = 1};
}

// Whether the stairs can be reached without touching traps that always hurt.
Count ways(FloorVisit& visit) {
  std::set<Int2> hurting;
  for (const auto& trap : engine::findAll<SavingObject>())
    if (trap->path == "Traps/TrapFire" || trap->path == "Traps/TrapThorns")
      hurting.insert(cellOf(trap->object()));
  // Cells to avoid are entered into the result but not passed, so stairs that stand on such a cell
  // still count as reached. Locked doors are in the way here as well.
  const auto reached = reachOfHero(visit, false, Keys::None, hurting);
  return {.good = reached.contains(cellOf(*visit.generator().stairsOnThisFloor)), .all = 1};
}

// The cages must stay last: opening them adds monsters, which would spoil the columns about a
// quiet arrival.
constexpr struct {
  const char* name;
  Count (*count)(FloorVisit&);
  int least;  // percent, in every land
} columns[] = {{"bodies", has<SavingObject_CharacterDeadBody>, 100},
               {"gates", has<UO_Move_to_Location>, 65},
               {"altars", altars, 70},
               {"quiet 4", quietArrival<4>, 100},
               {"quiet 7", quietArrival<7>, 65},
               {"keys", keys, 60},
               {"marks", marks, 95},
               {"lights", lights, 100},
               {"stairs", stairs, 100},
               {"ways", ways, 97},
               {"cages", cages, 95}};

// Leaves a dead hero on the first floor of each land.
void leaveGear(Generation& floor) {
  // The land comes from the generator, so the record fits the floor being built. The key is the
  // same each time, so every visit replaces the record of the one before.
  const DeadCharacterData fallen{.location = floor.get<GenerationManager>()->mapType,
                                 .floor = 1,
                                 .equipment = {R"({"path":"hood"})"}};
  FileBasedPrefs::SetString("DeadCharacterData_0", engine::json::save(fallen));
}

}  // namespace

TEST(EveryLand, isComplete) {
  std::string table = fmt::format("{:12}", "");
  for (const auto& column : columns) table += fmt::format("{:>11}", column.name);
  bool isComplete = true;
  for (const WorldPlace& place : WorldPlace::all()) {
    std::array<Count, std::size(columns)> row;
    for (int seed = 1; seed <= floorsOfEachLand; ++seed) {
      // Depths run from 2 to 11, ten floors of each. Frames then pass until `wasUpdateShadow` is
      // set, before anything is counted.
      FloorVisit visit({.seed = std::uint64_t(seed),
                        .depth = 2 + seed % 10,
                        .location = place.name(),
                        .adjust = leaveGear});
      while (!visit.generator().wasUpdateShadow) visit.game.frame();
      for (std::size_t i = 0; i < row.size(); ++i) {
        const auto [good, all] = columns[i].count(visit);
        row[i].good += good;
        row[i].all += all;
      }
    }
    table += fmt::format("\n{:12}", place.name());
    for (std::size_t i = 0; i < row.size(); ++i) {
      const auto [good, all] = row[i];
      // Multiplying avoids the rounding of a division: with 65 percent of 100 floors, 64 fail and
      // 65 pass. Without any cases, 0 >= 0 passes, and the table shows a dash.
      const bool isEnough = good * 100 >= columns[i].least * all;
      isComplete = isComplete && isEnough;
      table +=
          fmt::format("{:>11}", all ? fmt::format("{}{}/{}", isEnough ? "" : "!", good, all) : "-");
    }
  }
  // Checked once at the end, so that one bad land doesn't hide the numbers of the others; "!"
  // marks the entries that fell short.
  EXPECT_TRUE(isComplete) << table;
}
