/*
 * Checks the questions that the editor and the runtime ask about a scenario: which ids it uses,
 * what a pool is called, which creatures a list yields, and what an object can do. The plain tests
 * need only records read from JSON. Those of SpawnList start a game without a window first,
 * because their rows name real monsters.
 */
#include "game/scenario/model/queries.h"

#include "engine/scene/game.h"
#include "game/dungeon/usables/doors.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/model/spawn_list.h"
#include "tests/scenario/reading.h"

namespace {

using Ids = std::vector<std::string>;
using Pools = QD_ScenarioCreatureSpawnPoolQueries;
using Spawns = QD_ScenarioSpawnCreatureDataUtility;
using Modes = QD_SpawnCreatureEntryModes;

// Reads the rows as the entries of a pool, so missing members get their usual defaults.
Spawns::Rows rows(const std::string& list) {
  return readRecord<QD_CreatureSpawnPoolData>(R"({"entries": [)" + list + "]}").entries;
}

// Puts the reason for a failure and the log of the selection into one text, as a test expects one
// or the other. It also checks that the log has one line for each entry.
std::string spawned(const Spawns::SpawnCreatureResolveResult& result) {
  std::string text = result.failureReason;
  for (const auto& line : result.selectionLog) text += Spawns::FormatSelectionLogLine(line) + "\n";
  EXPECT_EQ(result.entries.size(), result.selectionLog.size());
  return text;
}

// Uses the game's own monsters.
class SpawnList : public testing::Test {
  // A row is valid only if its prefab exists, so the content must be loaded.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
};

}  // namespace

TEST(ScenarioQueries, idsAreCollectedWhereverTheyAreUsed) {
  QuarrydeepMap map;
  map.scenarioData = readRecord<QD_ScenarioData>(R"({
    "creatureGroupDefinitions": [{"groupKey": " wolves "}],
    "triggers": [
      {"enabled": false, "eventData": {"type": 7, "stringParam": "late"}},
      {"enabled": false, "eventData": {"type": 9, "stringParam": "deaf"}},
      {"eventData": {"type": 9, "stringParam": "shop"}, "conditions": [{"type": 3, "creatureCountGroupKey": "ghosts"}],
       "actionFlowRoots": [{"kind": 3, "loopBody": [
         {"leafAction": {"type": 6, "stringParam": " early"}}, {"leafAction": {"type": 1, "stringParam": " t "}},
         {"leafAction": {"type": 2, "spawnCreatureGroupKey": "rats"}}]}]}]})");
  map.savingMobs.resize(1);
  map.savingMobs[0].scenarioCreatureGroupKey = "bats";
  const QD_ScenarioData& scenario = map.scenarioData;

  // Custom events are collected even from a disabled trigger, here "late", and keep their spaces,
  // as " early" does.
  EXPECT_EQ(QD_ScenarioCustomEventIdQueries::CollectAllReferencedIds(scenario),
            (Ids{" early", "late"}));
  EXPECT_EQ(QD_ScenarioCustomMenuCallbackQueries::CollectCallbackEventIds(scenario), Ids{"shop"});
  // A disabled trigger does not listen, so "deaf" is neither collected nor found.
  EXPECT_FALSE(QD_ScenarioCustomMenuCallbackQueries::HasListenerForCallbackId(scenario, "deaf"));
  EXPECT_TRUE(QD_ScenarioCustomMenuCallbackQueries::HasListenerForCallbackId(scenario, "shop"));
  // Timer ids are trimmed, both the one from the action and the extra one given here.
  EXPECT_EQ(QD_ScenarioTimerIdQueries::CollectStartTimerIds(scenario, " x"), (Ids{"t", "x"}));
  using Groups = QD_ScenarioCreatureGroupQueries;
  // The four keys come from four places: a saved mob, a condition, a spawning action and a
  // definition.
  EXPECT_EQ(Groups::BuildSortedGroupKeyList(map), (Ids{"bats", "ghosts", "rats", "wolves"}));
  // The condition only counts the ghosts, and nothing brings any into the group.
  EXPECT_FALSE(Groups::CollectProducerGroupKeys(map).contains("ghosts"));
}

TEST(ScenarioQueries, poolsHaveTheirOwnIdsAndSummaries) {
  const auto scenario = readRecord<QD_ScenarioData>(R"({"creatureSpawnPools": [
    {"poolId": "pool"}, {"poolId": " pool_2 ", "displayName": "Rats", "entries": [{"prefabPath": "a/Rat"}]}, {}]})");
  // A blank wish falls back to "pool". That is taken, and so is "pool_2" in spite of the spaces
  // around it, which leaves "pool_3".
  EXPECT_EQ(Pools::GenerateUniquePoolId(scenario, " "), "pool_3");
  EXPECT_EQ(Pools::GenerateUniquePoolId(scenario, "wave"), "wave");
  EXPECT_EQ(Pools::BuildPoolSummary(scenario.creatureSpawnPools[0]), "pool — 0 row(s)");
  EXPECT_EQ(Pools::BuildPoolSummary(scenario.creatureSpawnPools[1]), "Rats (pool_2) — 1 row(s)");
  // The preview shows the pool's display name, the last part of the path, and the default count of
  // 1.
  EXPECT_EQ(Pools::BuildActionPoolPreviewSummary(scenario, "pool_2 "), "Rats — 1 row(s): Rat×1");
  // The third pool is an empty record and is not counted.
  EXPECT_EQ(Pools::BuildMapPoolsCountSummary(scenario), "2 pools");
  const auto copy = Pools::ClonePool(scenario.creatureSpawnPools[1]);
  EXPECT_NE(copy->entries[0], scenario.creatureSpawnPools[1]->entries[0]);
}

TEST(ScenarioQueries, halfFilledPricesLastUntilPlay) {
  auto action = readRecord<QD_ActionData>(R"({"showCustomButtonsEntries": [{"costs": [
    {"amount": 5}, {"amount": 0}, null, {"resourceVariableId": "gold", "amount": 0}]}]})");
  using Prices = QD_CustomMenuButtonDataUtility;
  const auto& costs = action.showCustomButtonsEntries[0]->costs;
  // Both calls work on the same action, and costs refers into it. Of four entries two outlast the
  // editing, where a price may be half filled, and in play only the one that names a resource is
  // left.
  Prices::SanitizeShowCustomButtonsAction(action, QD_CustomMenuCostUse::Editing);
  EXPECT_EQ(costs.size(), 2u);
  Prices::SanitizeShowCustomButtonsAction(action, QD_CustomMenuCostUse::Play);
  ASSERT_EQ(costs.size(), 1u);
  EXPECT_EQ(costs[0]->resourceVariableId, "gold");
}

TEST_F(SpawnList, onlyValidRowsSpawn) {
  const std::string rat = R"({"prefabPath": " Mobs/Rat ", "count": 150, "weight": 20000})",
                    idle = R"({"prefabPath": "Rat", "weight": 0})";
  const std::string bad =
      R"(null, {}, {}, {"prefabPath": "Rat", "count": 0}, {"prefabPath": "Nobody"})";
  // The numbers of the rows count the rejected ones too, so the first valid row is 5. The count is
  // cut from 150 to 99 and the weight from 20000 to 9999, and in this mode a weight of 0 is no
  // obstacle.
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(rows(bad + "," + rat + "," + idle), Modes::All)),
            "mode=All row=5 prefabPath='Mobs/Rat' count=99 weight=9999\n"
            "mode=All row=6 prefabPath='Rat' count=1 weight=1\n");
  // When no row is left, the reason tells how many were dropped on each ground.
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(rows(bad), Modes::All)),
            "1 null row(s), 2 row(s) with empty prefabPath, 1 row(s) with count <= 0, "
            "1 row(s) with missing Resources prefab");
  // Here the weight decides, so the same row that spawned above cannot be picked.
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(rows(idle), Modes::RandomWeightedOne)),
            "RandomWeightedOne: no rows with weight > 0");

  const Spawns::Rows weighted =
      rows(idle + R"(, {"prefabPath": "Rat", "weight": 1}, {"prefabPath": "Rat", "weight": 3})");
  int picks[3] = {};
  for (int i = 0; i < 1000; ++i)
    ++picks[Spawns::BuildResolvedSpawnList(weighted, Modes::RandomWeightedOne)
                .selectionLog.at(0)
                .rowIndex];
  EXPECT_EQ(picks[0], 0);
  // The weights are 0, 1 and 3, so the last row should get 3/4 of 1000 picks. The spread is about
  // 14, and 60 is more than four times that, so chance alone hardly ever fails the test.
  EXPECT_NEAR(picks[2], 750, 60);
}

TEST_F(SpawnList, anActionNamesItsRowsOrAPool) {
  const auto scenario = readRecord<QD_ScenarioData>(
      R"({"creatureSpawnPools": [{"poolId": "rats", "entries": [{"prefabPath": "Rat"}]}]})");
  QD_ActionData action;
  // A new action uses its own list, which is empty. The next steps switch it to a pool and then
  // fail first for want of an id and then for an unknown one.
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(action, scenario)), "creature list is empty");
  action.spawnListSource = QD_SpawnCreatureListSource::CreaturePool;
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(action, scenario)), "creature pool id is empty");
  action.spawnCreaturePoolId = "bats";
  EXPECT_EQ(spawned(Spawns::BuildResolvedSpawnList(action, scenario)),
            "creature pool 'bats' not found");
  // The id is trimmed before the search, so the spaces do no harm.
  action.spawnCreaturePoolId = " rats ";
  EXPECT_EQ(Spawns::BuildResolvedSpawnList(action, scenario).entries.size(), 1u);
}

TEST_F(SpawnList, aSpawnedCreatureIsFoundByItsId) {
  using Identity = QD_ScenarioMapCreatureIdentity;
  using Inactive = engine::SceneObject::Inactive;
  const auto rat = engine::createObject(" Old Rat ");
  const auto identity = Identity::GetOrCreate(rat);
  EXPECT_EQ(Identity::GetOrCreate(rat), identity);
  std::string text;
  // The object's name counts as a display id only once the creature has its map id. It is then
  // given without the spaces at its ends.
  EXPECT_FALSE(identity->TryGetUserConfiguredDisplayId(text));
  identity->EnsureScenarioMapCreatureId();
  const std::string id = identity->scenarioMapCreatureId;
  // This is the length of a UUID with its dashes.
  EXPECT_EQ(id.size(), 36u);
  EXPECT_TRUE(identity->TryGetUserConfiguredDisplayId(text));
  EXPECT_EQ(text, "Old Rat");

  rat->setActive(false);
  engine::Ref<engine::SceneObject> found;
  // The creature is inactive now, so the search finds it only when told to include such objects.
  EXPECT_FALSE(Identity::TryFindHostByMapCreatureId(id, found, Inactive::Skip));
  EXPECT_TRUE(Identity::TryFindHostByMapCreatureId(id, found, Inactive::Include));
  EXPECT_EQ(found, rat);
}

TEST_F(SpawnList, anObjectTellsWhatItCanBeToldToDo) {
  using Commands = QD_ScenarioObjectCommandDiscovery;
  const auto gate = engine::createObject("Gate"), door = engine::createObject("Door");
  door->setParent(gate);
  door->add<UO_Door>();
  // The door is a child of the gate and inactive, and its commands must be listed for the gate all
  // the same, sorted by id.
  door->setActive(false);
  Ids ids;
  for (const auto& command : Commands::CollectCommands(gate)) ids.push_back(command.commandId);
  EXPECT_EQ(ids, (Ids{"door.close", "door.open", "door.toggle"}));
  std::string name;
  EXPECT_TRUE(Commands::TryGetDisplayNameForCommand(gate, "door.open", name));
  EXPECT_EQ(name, "Door: Open");
  EXPECT_FALSE(Commands::TryGetDisplayNameForCommand(gate, "door.burn", name));
  // An unknown command and a missing object are refused by returning false.
  EXPECT_FALSE(Commands::TryExecuteCommand(gate, "door.burn"));
  EXPECT_FALSE(Commands::TryExecuteCommand({}, "door.open"));
}
