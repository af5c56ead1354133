/*
 * Checks that a run which is saved, ended and resumed comes back as it was. SavedRun starts a run
 * from a seed, and expectSameAfterResume compares it across a resume. The tests bring the run into
 * a special state first, such as an opened secret, a dark closet or a dead second hero, and then
 * compare. Changes to the room assets go into prepare, which must be set before begin generates
 * the floor.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/stairs.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/monsters/saveable.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"

using resumed::run, resumed::generator, resumed::errors, resumed::equip,
    resumed::expectSameAfterResume;

namespace {

// Starts on a floor with a secret room that has a hidden zone of its own.
void beginWithTwoSecrets(std::optional<SavedRun>& saved) {
  // Tries seeds 1 to 19 and keeps the first run whose floor has a secret room with a hidden zone.
  // Each emplace destroys the run before it.
  for (std::uint64_t seed = 1; seed < 20; ++seed) {
    saved.emplace(seed).prepare = [] {
      for (const auto& room : engine::resources::all<PalaceRoom>()) {
        room->useCondition = room->secretRoom && !room->hiddenZone;  // usually not on first floors
        room->hiddenZoneChance = 1;
      }
    };
    saved->begin("floor_catacombs");
    for (const auto& secret : generator().secretRoomsArray)
      if (secret->hasHiddenZone) return;
  }
  throw std::runtime_error("no floor has a secret room");
}

// The result is dereferenced at once, so the floor must have a Secret_Double of the wanted kind:
// the zone if isZone is true, else the room itself.
GenerationRoomSecret& secretOfDouble(bool isZone) {
  return **std::ranges::find_if(generator().secretRoomsArray, [&](const auto& secret) {
    return secret->pseudoSecret == isZone &&
           secret->manualRoom->object().templateName() == "Secret_Double";
  });
}

void breakInto(const GenerationRoomSecret& secret) {
  // Walks over a copy, so that DestroyTile may change the list. Only breakable tiles next to open
  // floor are dug, and digging stops once the secret is revealed.
  for (const auto& [x, y] : std::vector(secret.secretTilesCorridor))
    if (secret.isSecret && generator().floor->TileEquals(x, y, c::TileTypes::destr) &&
        generator().floor->HasLineNeighbour(x, y, c::TileTypes::floor))
      generator().DestroyTile(x, y);
}

int chestsOfZone() {
  return int(std::ranges::count_if(engine::findAll<SavingObject>(), [](const auto& saving) {
    return saving->path == "Objects/ChestArts";
  }));
}

}  // namespace

TEST(Resume, bringsBackPlayedFloorsAtEveryMoment) {
  // Odd seeds pass 1 and even seeds 2 as the second argument.
  for (std::uint64_t seed = 1; seed <= 6; ++seed)
    resumed::expectSameAtMoments(seed, seed % 2 ? 1 : 2, 4, 300);
}

TEST(Resume, keepsSecretsClosedAndDugWaysOpen) {
  std::optional<SavedRun> saved;
  beginWithTwoSecrets(saved);
  // Chests that lie outside the closed zone. The number must stay until the zone is opened, and
  // then grow by one.
  const int elsewhere = chestsOfZone();
  // The room comes first, then the zone behind it. So the run is resumed with both closed, with
  // only the room open, and after the loop with both open.
  for (const bool isZone : {false, true}) {
    expectSameAfterResume(*saved);
    EXPECT_EQ(chestsOfZone(), elsewhere);
    // Fetched after the resume in each pass, because a reference from before it would belong to
    // the earlier floor.
    GenerationRoomSecret& secret = secretOfDouble(isZone);
    const std::size_t boxes = engine::findAll<Container>().size();
    breakInto(secret);
    ASSERT_FALSE(secret.isSecret);
    // The room reveals four containers and the zone one more.
    EXPECT_EQ(engine::findAll<Container>().size(), boxes + (isZone ? 1 : 4));
    saved->game->run(0.1);
  }
  expectSameAfterResume(*saved);
  EXPECT_EQ(chestsOfZone(), elsewhere + 1);
}

TEST(Resume, keepsClosetsDarkUntilTheyAreOpened) {
  std::optional<SavedRun> saved;
  const auto dark = [] { return engine::findByTag("HiddenObject").size(); };
  for (std::uint64_t seed = 1; seed < 20; ++seed) {
    saved.emplace(seed).prepare = [] {
      // The condition is lifted for the closets and put on all other rooms, which favours a floor
      // with closets.
      for (const auto& room : engine::resources::all<PalaceRoom>())
        room->useCondition = room->object().templateName() != "Catacombs_Closets";
    };
    saved->begin("floor_catacombs");
    if (dark() > 0) break;
  }
  // Resumes with three, two and one closets dark. Each pass opens a single door, so the count
  // falls by one.
  for (std::size_t closed = 3; closed > 0; --closed) {
    saved->game->run(0.5);
    expectSameAfterResume(*saved);
    ASSERT_EQ(dark(), closed);
    saved->game->run(0.1);
    for (const auto& door : engine::findAll<UO_Door>())
      if (door->contForSecretTiles && !door->opened) {
        door->ScenarioSetOpened(true);
        break;
      }
  }
}

// A lair cannot be saved.
TEST(Resume, leadsFromTheSlimeToTheFloorBeforeHim) {
  SavedRun saved(3);
  saved.prepare = [] { FileBasedPrefs::SetInt(keys::Endless, 0); };
  saved.begin("floor_catacombs", 5);
  equip(run().Player_Mine());
  // The first pass walks into the lair. The second ends the run there, resumes, and must find
  // itself on level 5 again, with the way to the lair still open.
  for (const bool isResumed : {false, true}) {
    if (isResumed) {
      saved.end();
      ASSERT_TRUE(saved.resume());
    }
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(run().curDungLvl, 5);
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    saved.game->run(0.1);
    ASSERT_EQ(engine::scenes::active()->name(), "floor_catacombsBoss");
    // The helmet from equip must survive both the stairs and the resume.
    EXPECT_EQ(run().Player_Mine()->Head->Name, "barbute");
  }
  EXPECT_EQ(errors(), 0);
}

TEST(Resume, leavesAFallenSecondHeroAGhost) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3, 2);
  equip(run().Player_Mine(1));
  saved.game->run(0.5);
  run().Player_Mine(1)->Death();
  saved.game->run(1);
  // The second hero is already dead when the run is saved, so resuming must not revive him or give
  // him health.
  expectSameAfterResume(saved);
  saved.game->run(0.5);
  EXPECT_TRUE(run().Player_Mine(0)->alive);
  EXPECT_FALSE(run().Player_Mine(1)->alive);
  EXPECT_EQ(run().Player_Mine(1)->HP_cur(), 0);
}
