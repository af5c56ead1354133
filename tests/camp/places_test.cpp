// Scripts of places beside a floor, tested in the camp.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/places/lairs.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/flow/fading.h"
#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;

// Builds a lair inside the camp: an altar, an iron door, a hidden chest and a wave of three
// trolls. The tests then call the GameManager's events for chests, tombs and stairs directly and
// look at the door, the chest and the loading delay.
class Lair : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<LocationManager_AltarLair> lair;
  Ref<UO_Altar> altar;
  Ref<UO_Door> door;

  Lair() {
    SettingsManager::StaticResetAllSettings();
    engine::scenes::load("_shop");
    game.run(1.5);
    // The trolls would otherwise be able to end a test by killing him.
    GameManager::localHero()->Immortal = true;
    altar = put("Usables/Altar_Rage", {9, -9})->get<UO_Altar>();
    door = put("Usables/DoorIron_Locked", {11, -4})->getInChildren<UO_Door>();
    enter();
  }
  ~Lair() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Makes a new lair around the same altar and door, which amounts to a later visit. The old lair
  // must be destroyed and a step run before, or both would answer the events.
  void enter(bool hasCurse = true) {
    lair = &engine::createObject("lair")->add<LocationManager_AltarLair>();
    lair->autoFindGates = false;
    if (hasCurse)
      lair->cursedAltar = &engine::createObject("curse")->add<UO_Component_CursedAltar>();
    lair->secretChest = model("Objects/Chest1");
    lair->secretChestType = LocationManager::SecretChestTypes::NearPlayer;
    lair->spawnCreatures = {model("Mobs/Troll")};  // a curse could kill weaker ones
    // Equal limits make the wave exactly three, which the tests rely on when they index the mobs.
    lair->spawnCount_min = lair->spawnCount_max = 3;
    game.run(0.5);
  }
  static Ref<SceneObject> model(const char* path) {
    return engine::resources::find<SceneObject>(path);
  }
  static Ref<SceneObject> put(const char* path, engine::Vec2 at) {
    return engine::spawn(model(path), {at});
  }
};

TEST_F(Lair, locksARobberInUntilItsOneWaveIsDead) {
  const auto chest = lair->secretChest;
  EXPECT_TRUE(door->opened);
  put("Objects/NecroPentagram_Spawner_1", {9, -4});  // a hero's own doesn't lock the door
  altar->UO->OnUse();
  // Two kinds of robbery in a row must still bring only one wave.
  GameManager::Instance->OnEveryChestDestroy();
  GameManager::Instance->OnEveryTombOpened();
  GameManager::Instance->floorWasCleared = true;
  game.run(0.1);
  ASSERT_EQ(lair->spawnedMobs.size(), 1);
  // The dead mob keeps its place in the list, so the count reaches 3 and the living ones are at 1
  // and 2.
  engine::destroy(Ref(&lair->spawnedMobs[0]->object()));  // before the next one appears
  game.run(4);
  EXPECT_TRUE(door->needKey && !door->opened);
  ASSERT_EQ(lair->spawnedMobs.size(), 3);
  // The chest must stay hidden while one of them lives, and it appears with the last death.
  for (const int i : {1, 2}) {
    EXPECT_FALSE(chest->isActive());
    engine::destroy(Ref(&lair->spawnedMobs[std::size_t(i)]->object()));
    game.run(0.1);
  }
  EXPECT_TRUE(chest->isActive());
  EXPECT_TRUE(door->opened);
}

// Without a prayer, a robbery uses up the altar but brings neither wave nor reward, and the door
// stays open.
TEST_F(Lair, givesNothingToOneWhoRobsItFirst) {
  GameManager::Instance->OnEveryChestDestroy();
  GameManager::Instance->OnUseStairs();
  EXPECT_TRUE(altar->used);
  EXPECT_TRUE(door->opened);
  EXPECT_EQ(Fading::Instance->loadDelay, 0);

  engine::destroy(Ref(&lair->object()));
  game.run(0.1);
  enter(false);  // without the curse
  GameManager::Instance->OnEveryChestDestroy();
  EXPECT_TRUE(door->opened);
}

TEST_F(Lair, letsOneWhoOnlyPraysGoInPeace) {
  altar->UO->OnUse();
  // The first use of the stairs waits two seconds for the reward; the second must not give it
  // again.
  GameManager::Instance->OnUseStairs();
  EXPECT_EQ(Fading::Instance->loadDelay, 2);
  GameManager::Instance->OnUseStairs();
  EXPECT_EQ(Fading::Instance->loadDelay, 0);
}

// The prayer is kept by the altar, which stays while the lair is replaced. Each new lair has to
// read it from there.
TEST_F(Lair, cursesARobberWhoPrayedOnAnEarlierVisit) {
  altar->UO->OnUse();
  engine::destroy(Ref(&lair->object()));
  game.run(0.1);
  enter();
  GameManager::Instance->OnUseStairs();
  EXPECT_EQ(Fading::Instance->loadDelay, 0);  // already rewarded on that visit
  engine::destroy(Ref(&lair->object()));
  game.run(0.1);
  enter();
  GameManager::Instance->OnEveryChestDestroy();
  EXPECT_TRUE(door->needKey && !door->opened);
}
