/*
 * Checks that a map's records survive the way into the editor's scene and back. A test fills the
 * fixture's map, loads it or sends it through whole rounds, and then compares the resulting text
 * or counts what stands beneath the editor's parents. Records that may not be loaded and copies of
 * free templates are covered as well.
 */
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/maps/file/map_io.h"
#include "game/maps/lists/prefabs.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/mob.h"
#include "tests/maps/editor_scene.h"

using engine::createObject;
using engine::Ref;
using engine::SceneObject;

namespace {

// One text for the whole map, so a single comparison covers whatever BuildPayload writes.
std::string textOf(const QuarrydeepMap& map) {
  return engine::json::saveMap(QDMapFileSerialization::BuildPayload(map));
}

}  // namespace

// All settings that a map can contain must survive saving and loading.
TEST_F(EditorScene, keepsWhatIsPlacedForTwentyRounds) {
  DungObject barrel;
  barrel.path = "Objects/Barrel";
  // Positions are whole hundredths of a cell: 1239 and -50 stand for 12.39 and -0.5. Uneven and
  // negative numbers would show a loss by rounding.
  barrel.posInt = {1239, -50};
  barrel.rotZ = 90;
  barrel.szInt = {115, 87};
  barrel.scenarioObjectId = "barrel";
  barrel.scenarioDisplayLabel = "Old barrel";
  barrel.containerGuaranteedLootEnabled = true;
  barrel.containerGuaranteedLootPickMode = 2;
  barrel.containerGuaranteedLootFixedCount = 1;
  barrel.containerGuaranteedLootEntries = {{"bread", 7, 3, -1}, {"club", 1, 1, 4}};
  barrel.containerHpConfigured = true;
  barrel.containerHp = 61;
  barrel.objectSpriteColorConfigured = true;
  barrel.SetObjectSpriteColor({1, 0.5f, 0.25f, 1});

  DungObject spikes = barrel;
  // The empty record wipes what was copied from the barrel, so size, label and flags have to be
  // set anew.
  spikes = {};
  spikes.path = "Traps/TrapSpikes";
  spikes.szInt = {100, 100};
  spikes.scenarioDisplayLabel = "Spikes";
  spikes.trapDamageConfigured = spikes.trapAnimationSpeedConfigured = true;
  spikes.trapDamage = 12.5f;
  spikes.trapDamageType = 7;
  spikes.trapAnimationSpeed = 0.6f;

  DungObject lamp = spikes;
  lamp = {};
  lamp.path = "Objects/Brazier";
  lamp.szInt = {100, 100};
  lamp.scenarioDisplayLabel = "Lamp";
  // Tint and light colour have separate flags and values; the barrel has the first, the lamp the
  // second.
  lamp.objectLightColorConfigured = true;
  lamp.SetObjectLightColor({0.2f, 0.4f, 1, 0.8f});

  DungObject door;
  door.path = "Usables/DoorIron_Locked";
  door.szInt = {100, 100};
  door.scenarioObjectId = "door";
  door.scenarioDisplayLabel = "Door";
  map->savingObjects = {barrel, spikes, lamp, door};
  for (const char* id : {"a", "b", "c", "d"}) {
    DungObject& ladder = map->savingObjects.emplace_back();
    ladder.path = "Usables/Teleport_Ladder_Down";
    ladder.szInt = {100, 100};
    ladder.scenarioObjectId = ladder.scenarioDisplayLabel = id;
  }
  // One link in both directions, and a chain.
  map->connectionsData.connections = {
      {"a", "b", true}, {"c", "a", false}, {"d", "c", false}, {"door", "keyGold", true}};

  DungObject& food = map->savingObjects.emplace_back();
  food.drop = true;
  food.path = food.dropItem.path = "Items/Food/bread";
  food.szInt = {100, 100};
  food.scenarioDisplayLabel = "Provisions";
  food.scenarioObjectId = "food";
  food.dropItem.count = 4;
  food.dropItem.uniqueID = 123456;

  DungMob rat;
  rat.path = "Mobs/Rat";
  rat.szInt = {120, 120};
  // Type 3 draws a level between the two variables, here 5 to 9. The range itself must be saved,
  // not a level drawn from it.
  rat.levelingType = 3;
  rat.leveling_var_1 = 5;
  rat.leveling_var_2 = 9;
  rat.mobUpgrade = 4;
  rat.mobPriority = 2;
  rat.autoSize = false;
  rat.SetColor({1, 0.5f, 0.29f, 1});
  rat.faction = 3;
  rat.scenarioCreatureGroupKey = "rats";
  rat.scenarioMapCreatureId = "rat-1";
  rat.creatureGuaranteedLootEnabled = true;
  rat.creatureGuaranteedLootPickMode = 1;
  rat.creatureGuaranteedLootEntries = {{"cheese", 1, 2, -1}};
  map->savingMobs = {rat};

  // The three lists belong together by index: the second start is at (7, 8) and turned by 90.
  map->SpawnPosition = {{1.23f, 4.56f}, {7, 8}, {9, 1}};
  map->SpawnRotation = {0, 90, 359};
  map->SpawnRandom = {true, true, true};

  const std::string placed = textOf(*map);
  // The reference text is from before the first round, so a small drift that grows over the rounds
  // cannot hide.
  for (int round = 1; round <= 20; ++round) ASSERT_EQ(afterRound(), placed) << "round " << round;
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

// The chest only gets its owner when the map is played. In the editor, the map would count as
// changed.
TEST_F(EditorScene, givesNoChestToATrader) {
  map->savingObjects.emplace_back().path = "Objects/TraderChest";
  map->savingMobs.emplace_back().path = "People/_Trader";
  afterRound();
  EXPECT_EQ(editor->CreaturesParent->childCount(), 1);
  EXPECT_TRUE(map->connectionsData.connections.empty());
}

// A map's text could name any of the game's files.
TEST_F(EditorScene, createsOnlyWhatMapsMayHold) {
  // The scene's top-level objects are counted too, since something created outside the editor's
  // parents would be missed by the child counts below.
  const std::size_t before = engine::scenes::active()->roots().size();
  for (const char* path : {"Run/Controller", "Heroes/CharacterWarrior", "scenes/menu", "", "../x",
                           "ui/camp/fortress", "Items/Food/bread", "DB/TilesDatabase"}) {
    // The same path is tried as an object and as a creature, as both lists come from the map's
    // text.
    map->savingObjects.emplace_back().path = path;
    map->savingMobs.emplace_back().path = path;
  }
  for (const char* path : {"Objects/Barrel", "Run/Controller", ""}) {
    DungObject& drop = map->savingObjects.emplace_back();
    drop.drop = true;
    drop.path = path;
  }
  load();
  EXPECT_EQ(editor->ObjectsParent->childCount() + editor->CreaturesParent->childCount(), 0);
  EXPECT_EQ(editor->ItemsParent->childCount(), 1);
  EXPECT_EQ(engine::scenes::active()->roots().size(), before);
}

// A copy of a free template is among the objects.
TEST_F(EditorScene, savesCopiesOfFreeTemplates) {
  const auto database = engine::makeAsset<PrefabsDatabase>();
  database->_objectsArray = {engine::createTemplate("Statue"), engine::createTemplate("Well")};
  database->_objectsArray[1]->add<RandomRotationOnStart>();  // is only used when placing
  PrefabsDatabase::Use(database);
  // The copy's name leads back to the template Well, whose ID is its index in the array, 1.
  createObject("Well (Clone)", editor->ObjectsParent)->position({3, 4});
  // No template has this name, so it is left out of the saved prefabs.
  createObject("a zone's border", editor->ObjectsParent);
  const std::string first = saved();
  ASSERT_EQ(map->prefabsData.objects.size(), 1u);
  EXPECT_EQ(map->prefabsData.objects[0].ID, 1);
  EXPECT_EQ(afterRound(), first);
  // The database is shared beyond this test, so it is taken back at the end.
  PrefabsDatabase::Use({});
}
