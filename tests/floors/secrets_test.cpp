/*
 * Tests what a secret hides, what reveals it, and what else changes when a wall breaks. The
 * fixture picks a floor with the named secret, breaks its walls from the floor side, lets two
 * frames pass and then checks tiles, path finding and shadow. The other tests set up their own
 * floors for the marks in the grotto, for dark corners and for a wall with a torch. Changes to a
 * floor need frames to pass before the checks read it.
 */
#include <gtest/gtest.h>

#include "engine/physics/query.h"
#include "engine/render/light.h"
#include "game/dungeon/furnishing/floor_lights.h"
#include "game/dungeon/furnishing/hidden_object.h"
#include "game/dungeon/furnishing/lost_keys.h"
#include "game/dungeon/objects/breakable.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "tests/floors/inspect.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::Vec2;
using Secret = Generation::RoomSecret;

class SecretRooms : public testing::Test {
 protected:
  std::optional<FloorVisit> visit;
  // Belongs to the floor in visit. find() replaces both, so do not keep this pointer across calls.
  Secret* room = nullptr;

  void find(const std::string& name) { room = &findSecret(visit, name); }
  Generation& floor() const { return visit->generator(); }
  // Relies on the order of the array: the zone comes second, after the room around it. at() throws
  // if there is none.
  Secret& zone() const { return *floor().secretRoomsArray.at(1); }

  // Breaks the secret's walls that border on floor, one by one, until it is found.
  void breakInto(const Secret& secret) {
    // Goes from the last corridor cell to the first and asks isSecret again each time, as one
    // broken wall may be enough to reveal the secret. Cells without a breakable wall, or with no
    // floor beside them, are passed over.
    for (auto cell = secret.secretTilesCorridor.rbegin(); cell != secret.secretTilesCorridor.rend();
         ++cell) {
      const auto wall = floor().GetDestroyableWallsCache(*cell);
      if (secret.isSecret && wall &&
          visit->floor().HasLineNeighbour(cell->x, cell->y, TileTypes::floor))
        wall->get<DestroyableWall>()->SetDamage(100, Vec2(*cell), true);
    }
    settle();
  }
  void settle() {
    for (int i = 0; i < 2; ++i) visit->game.frame();
  }

  // The secret must be walkable, known to path finding, and lit.
  void expectOpen(const Secret& secret) const {
    EXPECT_FALSE(secret.isSecret);
    EXPECT_TRUE(secret.contentRoot->isActiveInHierarchy());
    for (const auto* cells : {&secret.secretTiles, &secret.secretTilesCorridor})
      for (Int2 cell : *cells) {
        EXPECT_TRUE(floor().tilemap_Floor->has(cell) && !floor().tilemap_Walls->has(cell))
            << cell.x << ", " << cell.y;
        EXPECT_FALSE(floor().GetDestroyableWallsCache(cell));
        EXPECT_FALSE(isInShadow(cell)) << cell.x << ", " << cell.y;
      }
    EXPECT_TRUE(
        engine::PathGrid::Instance->connected(floor().charPos, secret.secretTilesCorridor[0]));
  }
  // Uses the even-odd rule: a ray to the right flips inside at each edge it crosses. For the point
  // 1, 1 in a square from 0, 0 to 2, 2 only the edge at x = 2 counts, so it is in shadow. Level
  // edges fail the first condition, which also keeps the division from meeting zero. The flips run
  // on over all shapes, so one shape within another cuts a hole.
  bool isInShadow(Vec2 point) const {
    bool inside = false;
    for (const auto& caster : engine::findAll<engine::ShadowCaster>())
      for (const auto& shape : caster->shapes())
        for (std::size_t i = 0; i < shape.size() && caster->object().name.starts_with("child ");
             ++i) {
          const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
          if ((a.y > point.y) != (b.y > point.y) &&
              point.x < a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x))
            inside = !inside;
        }
    return inside;
  }
};

TEST_F(SecretRooms, showNothingUntilTheirWallIsBroken) {
  find("Secret_Guarded");
  EXPECT_EQ(faults(*visit), "");
  for (const auto& light : engine::findAll<engine::Light>())
    EXPECT_FALSE(room->contains(cellOf(light->object())));
  const Int2 inside{room->x1 + 3, room->y1 + 1};
  EXPECT_TRUE(isInShadow(inside));
  EXPECT_FALSE(engine::PathGrid::Instance->isWalkable(inside));
  floor().chanceOfEnemy = 1;
  // The added monster hangs under the hidden content. The count is taken after this, so the rise
  // checked below comes from opening the room.
  engine::spawn(floor().randomMob, {Vec2(inside)}, room->contentRoot);
  const int monsters = GameManager::Instance->mobsCount;

  breakInto(*room);
  expectOpen(*room);
  EXPECT_TRUE(engine::PathGrid::Instance->connected(floor().charPos, inside));
  EXPECT_EQ(GameManager::Instance->mobsCount, monsters + 4);  // the guard and the placeholder
}

TEST_F(SecretRooms, keepTheirZoneBehindASecondWall) {
  find("Secret_Double");
  breakInto(*room);
  expectOpen(*room);
  EXPECT_TRUE(zone().isSecret);
  EXPECT_FALSE(zone().contentRoot->isActiveInHierarchy());
  EXPECT_TRUE(isInShadow(zone().secretTiles[0]));
  breakInto(zone());
  expectOpen(zone());
}

TEST_F(SecretRooms, openTheRightOneFromTheSide) {
  find("Secret_Double");
  floor().DestroyTile(zone().x2 + 1, zone().y2);  // the rock behind the zone
  settle();
  // This also breaks the zone's own wall, which reveals the room around it.
  expectOpen(zone());
  expectOpen(*room);

  // The first room is open by now, so the second half needs a floor where it is still untouched.
  find("Secret_Double");
  floor().DestroyTile(room->x1 - 1, room->y1);
  settle();
  expectOpen(*room);
  EXPECT_TRUE(zone().isSecret);
}

TEST_F(SecretRooms, mayBeACornerOfAnOrdinaryRoom) {
  find("Catacombs_Stores");
  EXPECT_EQ(faults(*visit), "");
  breakInto(*room);
  expectOpen(*room);
}

// In the grotto, other rock looks the same and can also be dug away.
TEST(SecretOfTheGrotto, isTheOnlyRockThatTheCompassMarks) {
  std::set<Int2> marked, loose;
  // Tries seeds until a floor has a secret with a cell next to floor. marked is cleared for each
  // floor, whereas loose is still empty whenever the loop goes on, so in the end both describe the
  // same floor.
  for (std::uint64_t seed = 1; loose.empty(); ++seed) {
    const FloorVisit visit({.seed = seed, .location = "dirtDung"});
    marked.clear();
    for (const auto& mark : engine::findAll<HiddenObjectAltSprite>())
      marked.insert(cellOf(mark->object()));
    for (const auto& secret : visit.generator().secretRoomsArray)
      for (const auto* cells : {&secret->secretTiles, &secret->secretTilesCorridor})
        for (Int2 cell : *cells)
          if (visit.floor().HasLineNeighbour(cell.x, cell.y, TileTypes::floor)) loose.insert(cell);
  }
  EXPECT_EQ(marked, loose);
}

TEST(DarkCorner, isSeenOnceWhatStandsBeforeItBreaksOrOpens) {
  const struct {
    const char *place, *room;
    std::size_t corners;
  } cases[] = {{"tomb", "Rooms/Tomb_FalseDoor", 1}, {"catacombs", "Rooms/Catacombs_Closets", 3}};
  for (const auto& [place, name, corners] : cases) {
    const auto beginsThere = [name = name](Generation& floor) {
      floor.priorityRooms_Enter = {{.ManualRoom = engine::resources::find<PalaceRoom>(name)}};
      floor.get<GenerationManager>()->caveGenerationChance = 0;
      floor.SecretRooms.clear();  // which also have covered walls
    };
    FloorVisit visit({.location = place, .adjust = beginsThere});
    const auto candles = engine::resources::find<engine::SceneObject>("Objects/Candles");
    // Candles under each cover give lamps() something to find once the cover is gone.
    for (const auto& cover : engine::findByTag("HiddenObject"))
      engine::spawn(candles, {cover->position()});
    visit.game.run(0.2);
    const auto covers = engine::findByTag("HiddenObject");
    ASSERT_EQ(covers.size(), corners) << name;
    const auto lamps = [&] {
      return std::ranges::count_if(engine::findAll<engine::Light>(), [&](const auto& light) {
        return std::ranges::any_of(covers, [&](const auto& cover) {
          return cover->template get<engine::BoxCollider>()->contains(light->object().position());
        });
      });
    };
    EXPECT_EQ(lamps(), 0) << name;
    const auto containers = engine::findAll<Container>();
    // Doors are opened and other containers broken, so both ways of uncovering a corner are tried.
    for (const auto& container : containers) {
      if (!container->checkNearestHiddenZone) continue;
      if (const auto door = container->get<UO_Door>())
        door->ScenarioSetOpened(true);
      else
        container->SetDamage(99, true, false, {});
    }
    visit.game.run(0.5);
    EXPECT_TRUE(engine::findByTag("HiddenObject").empty()) << name;
    EXPECT_GT(lamps(), 0) << name;
  }
}

TEST(BrokenWall, takesItsTorchAlongAndLeavesFloor) {
  FloorVisit visit({.seed = 2});
  Generation& floor = visit.generator();
  while (!floor.wasUpdateShadow) visit.game.frame();
  const auto lights = lightsOf(visit.floor());
  // torch points into lights, so that list must live to the end of the test. The seed has to be
  // one whose floor has a torch.
  const auto torch = std::ranges::find(lights, FloorLight::Kind::Torch, &FloorLight::kind);
  const auto burning = [&] {
    return std::ranges::count_if(engine::findAll<engine::Light>(), [&](const auto& light) {
      return Vec2(light->object().position()) == torch->position;
    });
  };
  ASSERT_EQ(burning(), 1);
  const auto [x, y] = torch->cell;
  // A container with an item breaks together with the wall, and drops the item.
  const auto box = engine::spawn(engine::resources::find<engine::SceneObject>("Objects/Box2"),
                                 {torch->position});
  LostKey::hideIn(*box, "keyGold");
  // Registers the box at the wall's cell, so that DestroyTile() finds it there and breaks it as
  // well.
  floor.TryAddObjectToPosCache(torch->cell, box);
  floor.DestroyTile(x, y);
  visit.game.frame();
  EXPECT_EQ(burning(), 0);
  EXPECT_FALSE(box);
  EXPECT_TRUE(std::ranges::any_of(engine::findAll<ItemDrop>(), [](const auto& drop) {
    return drop->item && drop->item->Name == "keyGold";
  }));
  EXPECT_TRUE(engine::PathGrid::Instance->isWalkable({x, y}));
  // The new gap must be closed off by walls or floor, with no empty tile at its sides.
  EXPECT_FALSE(visit.floor().HasLineNeighbour(x, y, TileTypes::empty));
  EXPECT_EQ(floor.shadowsContainer2->childCount(), 0);
}
