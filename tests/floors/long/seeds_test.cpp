/*
 * Plays through many generated floors and looks for faults that show up only on some seeds. Two
 * tests hand each floor to faults(), which must return an empty string: one varies size and depth,
 * the other the place. The third counts what 400 floors hold and, on the last of them, compares
 * the totals with the generator's own lists. The counts are keyed by name, so a thing must be
 * counted under the same name by which it is looked up.
 */
#include <gtest/gtest.h>

#include "game/monsters/saveable.h"
#include "tests/amount.h"
#include "tests/floors/inspect.h"

// Checks up to 2,000 floors of all sizes and depths.
TEST(ManyFloors, canAllBePlayed) {
  constexpr c::MapSizes sizes[] = {c::MapSizes::verySmall, c::MapSizes::small, c::MapSizes::middle,
                                   c::MapSizes::large, c::MapSizes::giant};
  constexpr int depths[] = {1, 2, 5, 12, 30, 60};
  std::map<int, int> restarts;
  for (int seed = 1; seed <= amount(400, 2000); ++seed) {
    // 5 and 6 have no common factor, so 30 seeds in a row pair each size with each depth. Seed 7,
    // for example, gives the middle size at depth 2.
    const c::MapSizes size = sizes[seed % 5];
    const int depth = depths[seed % 6];
    const FloorVisit visit({.seed = std::uint64_t(seed), .size = size, .depth = depth});
    ASSERT_EQ(faults(visit), "") << engine::enumName(size) << ", seed " << seed << ", depth "
                                 << depth;
    ++restarts[visit.restarts()];
  }
  for (const auto& [times, floors] : restarts)
    std::printf("%d floors after %d restarts\n", floors, times);
}

// The other places made of rooms have their own rooms, furniture and traps.
TEST(ManyFloors, canAllBePlayedInEveryPlace) {
  for (const char* place : {"prison", "crypt", "tomb", "ruins"})
    for (int seed = 1; seed <= 100; ++seed) {
      const FloorVisit visit(
          {.seed = std::uint64_t(seed), .depth = 1 + seed % 12, .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
    }
}

// The game places nothing from an empty list, without any error. This test finds such lists.
TEST(ManyFloors, holdSomeOfEverything) {
  constexpr int floors = 400;
  std::map<std::string, int> counts;
  int secrets = 0;
  for (int seed = 1; seed <= floors; ++seed) {
    const FloorVisit visit({.seed = std::uint64_t(seed), .depth = 1 + seed % 12});
    const Generation& floor = visit.generator();
    // Drops the folder from the path, so Objects/Box2 is counted as Box2, to match the template
    // names looked up below. A path without a slash stays whole, since npos + 1 is 0.
    for (const auto& thing : engine::findAll<SavingObject>())
      if (!thing->get<Mob>()) ++counts[thing->path.substr(thing->path.find('/') + 1)];
    for (const auto& layer : engine::findAll<engine::Tilemap>())
      for (engine::Int2 cell : floor.availableTiles)
        if (const auto tile = layer->get(cell)) ++counts[tile->name];
    for (const auto& room : floor.rooms) {
      // Each comparison adds 0 or 1, and a room with a price of 1200 counts as both.
      counts["rich rooms"] += room->price >= 400;
      counts["richest rooms"] += room->price >= 1200;
    }
    for (const auto* thing : floor.object().child("Decortations Root")->children())
      ++counts[thing->templateName()];
    for (const auto& room : floor.rooms)
      if (room->manualRoom) ++counts[room->manualRoom->object().templateName()];
    for (const auto& secret : floor.secretRoomsArray) {
      ++counts[secret->pseudoSecret ? "hidden zones" : secret->manualRoom->object().templateName()];
      secrets += !secret->pseudoSecret;
    }
    // Usable things are counted again under their full path, the key that the check of doors and
    // altars uses.
    for (const auto& use : engine::findAll<IUO>())
      if (const auto saved = use->object().getInParents<SavingObject>()) ++counts[saved->path];
    counts["dead-end chests"] += int(floor._instancedObjects.size());
    counts["monsters"] += GameManager::Instance->mobsCount;
    // The lists belong to the generator of this visit, so they are checked inside the loop, once
    // the last floor is counted.
    if (seed < floors) continue;

    for (const auto* list :
         {&floor.destrObjects1, &floor.destrObjects2, &floor.destrObjectsOnWall_1,
          &floor.destrObjectsOnWall_2, &floor.destrObjects3, &floor.destrObjectsOnWall_3,
          &floor.destrCorners, &floor.decorations, &floor.decorOnWalls, &floor.trapsObjects1,
          &floor.trapsObjects2, &floor.trapsOnWalls, &floor.trapsOnWalls_x3}) {
      EXPECT_GE(list->size(), 3u);
      for (const auto& model : *list) {
        // For groups, only their members are counted.
        if (!model->get<SavingObject>() && model->getInChildren<SavingObject>()) continue;
        EXPECT_GT(counts[model->templateName()], 0) << model->name;
      }
    }
    for (const auto* list : {&floor.doors, &floor.UsableObjectsOnWalls, &floor.Altars})
      for (const auto& model : *list)
        if (model->get<IUO>()) {
          EXPECT_GT(counts[model->get<SavingObject>()->path], 5) << model->name;
        }
    for (const RandomGenTile& surface : floor.randomTile)
      EXPECT_GT(counts[surface.tile->name], 10 * floors) << surface.tile->name;
    for (const auto* list : {&floor.AllManualRooms, &floor.SecretRooms})
      for (const auto& entry : *list)
        if (!entry.ManualRoom->useCondition)
          EXPECT_GT(counts[entry.ManualRoom->object().templateName()], 10)
              << entry.ManualRoom->object().name;
  }
  // 0.55 * 400 is 220, so 190 to 250 real secret rooms pass; hidden zones are left out of this
  // sum.
  EXPECT_NEAR(secrets, 0.55 * floors, 30);
  EXPECT_GT(counts["rich rooms"], floors);
  EXPECT_GT(counts["dead-end chests"], floors / 4);
  for (const auto& [name, count] : counts)
    std::printf("%6.2f %s\n", double(count) / floors, name.c_str());
}
