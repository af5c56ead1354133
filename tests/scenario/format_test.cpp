/*
 * Checks the JSON form of scenarios in both directions: how gaps in a text are filled, how a
 * default record is written, and that nothing is lost on the way there and back. The first two
 * tests share the arena text, so a change to it must suit both. The texts expected from the writer
 * are spelled out in full, so they also fix the order of the members, and a new member of a record
 * has to be added there.
 */
#include "game/maps/file/json.h"
#include "game/maps/file/map_io.h"
#include "game/scenario/model/records.h"
#include "tests/scenario/reading.h"

namespace json = engine::json;

namespace {

// As if written by hand: most members are missing, and some are null or unknown.
const char* const arena = R"({
  "variables": [{"id": "wave"}, {"id": "boss", "valueType": 4, "defaultValue": ""}],
  "creatureGroupDefinitions": null,
  "creatureSpawnPools": [{"poolId": "rats", "entries": [
    {"prefabPath": "Mobs/Rat", "count": 3, "creatureGuaranteedDeathLootPickMode": 2,
     "creatureGuaranteedDeathLootEntries": [{"itemName": "Key"}], "creatureCustomColor": {"g": 0.5}}]}],
  "triggers": [null, {
    "id": "t1", "title": "Волна", "executionMode": 2, "fromTheFuture": [1, {}],
    "eventData": {"type": 4, "stringParam": "rats"},
    "conditions": [{"type": 3, "compareType": 5, "creatureCountFactionFilter": 1}],
    "actionFlowRootsEngineBlob": "ignored",
    "actionFlowRoots": [
      {"kind": 2, "switchVariableId": "wave",
       "switchCases": [{"matchConstant": "1", "children": [{"leafAction": {
         "type": 2, "spawnTarget": 3, "spawnListSource": "creaturepool",
         "spawnBehaviors": [{"type": 3, "parameter": 7}]}}]}],
       "switchDefaultChildren": [{"leafAction": {"type": 14, "showCustomButtonsEntries": [
         {"colorPreset": 3, "costs": [{"resourceVariableId": "gold"}]}]}}]},
      {"leafAction": {"type": 77}}]}],
  "mapSettings": {"rulesSettings": {"onPlayerDeath": "respawn"}},
  "MapSettings": {"rulesSettings": {"defeatAfterDeaths": 3}},
  "eventTree": [{"triggerId": "t1"}]
})";

}  // namespace

TEST(ScenarioFormat, aScenarioWrittenByHandIsRead) {
  auto scenario = readRecord<QD_ScenarioData>(arena);
  EXPECT_TRUE(scenario.enabled);
  // The text gives neither a type nor a value for "wave", so it starts as "0". For "boss" the type
  // is given by its number, 4.
  EXPECT_EQ(scenario.variables.at(0)->defaultValue, "0");
  EXPECT_EQ(scenario.variables.at(1)->valueType, QD_ScenarioVariable::ValueTypes::Creature);
  EXPECT_EQ(scenario.eventTree.at(0)->title, "Folder");
  // The settings appear under two spellings in the text, "mapSettings" and "MapSettings". Both
  // fill the same record, and the second must not reset what the first has set. The name "respawn"
  // is matched without regard to its case.
  EXPECT_EQ(scenario.MapSettings().rulesSettings.onPlayerDeath, QD_MapPlayerDeathMode::Respawn);
  EXPECT_EQ(scenario.MapSettings().rulesSettings.defeatAfterDeaths, 3);

  const QD_SpawnCreatureEntryData& rat = *scenario.creatureSpawnPools.at(0)->entries.at(0);
  EXPECT_EQ(rat.count, 3);
  // The text does not mention a faction, and -1 is the default.
  EXPECT_EQ(rat.creatureFaction, -1);
  // Only the green part is given. The others keep their default of 1 instead of falling to 0.
  EXPECT_EQ(rat.creatureCustomColor, (engine::Colour{1, 0.5f, 1, 1}));
  EXPECT_EQ(rat.creatureGuaranteedDeathLootPickMode, GuaranteedLootPickMode::FixedRandomCount);
  EXPECT_EQ(rat.creatureGuaranteedDeathLootEntries.at(0).itemName, "Key");

  // A null in a list keeps its place, so the real trigger is found at index 1.
  EXPECT_FALSE(scenario.triggers.at(0));
  const QD_TriggerData& trigger = *scenario.triggers.at(1);
  EXPECT_EQ(trigger.executionMode, QD_TriggerExecutionModes::Repeat);
  EXPECT_EQ(trigger.eventData.type, QD_EventData::EventTypes::OnCreatureGroupCleared);
  const QD_ConditionData& condition = *trigger.conditions.at(0);
  EXPECT_EQ(condition.type, QD_ConditionData::ConditionTypes::CreatureCountCompare);
  // Enums may be given as numbers, here 5 for LessOrEqual. The scope below is missing from the
  // text and becomes Group.
  EXPECT_EQ(condition.compareType, QD_CompareTypes::LessOrEqual);
  EXPECT_EQ(condition.creatureCountScope, QD_CreatureCountScopes::Group);
  // A record without an id gets a new one of 32 characters while it is read.
  EXPECT_EQ(condition.id.size(), 32u);

  const QD_ActionNode& choice = *trigger.actionFlowRoots.at(0);
  EXPECT_EQ(choice.kind, QD_ActionNodeKind::Switch);
  const QD_ActionData& spawn = *choice.switchCases.at(0)->children.at(0)->leafAction;
  EXPECT_EQ(spawn.type, QD_ActionData::ActionTypes::SpawnCreature);
  EXPECT_EQ(spawn.spawnTarget, QD_SpawnCreatureTargetTypes::InCustomZone);
  // The text says "creaturepool", so names of enums are found whatever their case. The rotation
  // mode is not given, and falls back to ToMapCenter.
  EXPECT_EQ(spawn.spawnListSource, QD_SpawnCreatureListSource::CreaturePool);
  EXPECT_EQ(spawn.spawnRotationMode, QD_SpawnCreatureRotationModes::ToMapCenter);
  EXPECT_EQ(spawn.spawnBehaviors.at(0)->parameter, QD_SpawnBehaviorParameters::Faction);
  const auto& button =
      *choice.switchDefaultChildren.at(0)->leafAction->showCustomButtonsEntries.at(0);
  EXPECT_EQ(button.colorPreset, QD_CustomMenuButtonColorPreset::Danger);
  // The cost names only its resource, and the amount defaults to 1.
  EXPECT_EQ(button.costs.at(0)->amount, 1);
  // A type without a known meaning keeps its number, so that it can be written back unchanged.
  EXPECT_EQ(int(trigger.actionFlowRoots.at(1)->leafAction->type), 77);
}

TEST(ScenarioFormat, aScenarioGoesThroughJsonAndComesBackEqual) {
  // The arena is read just once, since another reading would make up other ids for the records
  // that have none, and the texts would differ.
  const auto scenario = readRecord<QD_ScenarioData>(arena);
  // This text is the measure for both layouts below. What was written in a layout is read again
  // and then written in the default one, so the comparison is about content and not about spacing.
  const std::string text = json::saveMap(scenario);
  for (auto layout : {QuarrydeepMapSerialization::SharedDeepGraphSettings,
                      QDMapFileSerialization::QdmFileSettings})
    EXPECT_EQ(json::saveMap(readRecord<QD_ScenarioData>(json::saveMap(scenario, layout))), text);
  for (const char* kept :
       {"Волна", R"("type":77)", R"("spawnListSource":"CreaturePool")", R"("defeatAfterDeaths":3)"})
    EXPECT_NE(text.find(kept), text.npos) << kept;

  // A value that only a later version knows must be kept, too.
  const std::string later =
      json::saveMap(readRecord<QD_ActionData>(R"({"id": "a", "spawnListSource": 7})"));
  // Compares the second writing with the first, not with the short input, because the writer adds
  // the members that the input left out.
  EXPECT_EQ(json::saveMap(readRecord<QD_ActionData>(later)), later);
}

TEST(ScenarioFormat, theWriterKeepsNamesOrderAndDefaults) {
  // The settings write their enums as names, such as "Default" or "MapStart". Floats keep a
  // decimal point even when they are whole, as 1.0 does.
  EXPECT_EQ(
      json::saveMap(QD_ScenarioData()),
      R"({"enabled":true,"variables":[],"creatureGroupDefinitions":[],"creatureSpawnPools":[],)"
      R"("triggers":[],"mapSettings":{"startSettings":{"startCharacterMode":"Default",)"
      R"("fixedClass":"WARRIOR","allowedClasses":["WARRIOR","ARCHER","WIZARD","HUNTER",)"
      R"("BERSERKER","NECROM"]},"environmentSettings":{"ambientLightColorR":0.5,)"
      R"("ambientLightColorG":0.5,"ambientLightColorB":0.5,"ambientLightColorA":1.0,)"
      R"("applyToEditorPreview":true},"rulesSettings":{"onPlayerDeath":"Defeat",)"
      R"("respawnLocation":"MapStart","respawnCustomZoneId":"","defeatAfterDeaths":0,)"
      R"("inventoryOnDeath":"Lose","artifactsOnDeath":"Lose","leaveRecoverableCorpse":true,)"
      R"("replacePreviousCorpse":true,"equippedItemsOnDeath":"MoveToCorpse"},"debugSettings":{)"
      R"("showDebugConsoleButtonInTestMode":true,"enableEventTrace":false,)"
      R"("showVariablesPanelInTestMode":false,"showCustomZonesInTestMode":false}},)"
      R"("eventTree":[]})");

  // The ids are set by hand, which makes the whole text predictable.
  QD_TriggerData trigger{.id = "t"};
  trigger.actionFlowRoots = {
      std::make_shared<QD_ActionNode>(QD_ActionNode{.id = "n", .kind = QD_ActionNodeKind::Loop})};
  // Unlike the settings above, a trigger writes its enums as numbers, such as 3 for the loop. The
  // node has no action, and so the text has no "leafAction" at all, while empty lists are written
  // as [].
  EXPECT_EQ(json::saveMap(trigger),
            R"({"id":"t","title":"New Trigger","enabled":true,"executionMode":1,)"
            R"("repeatIntervalSeconds":1.0,"repeatForever":true,"repeatCount":1,)"
            R"("treeLabelColor":{"r":1.0,"g":1.0,"b":1.0,"a":1.0},)"
            R"("eventData":{"type":0,"stringParam":"","intParam":0,"floatParam":0.0},)"
            R"("localVariables":[],"conditions":[],"actionFlowRoots":[{"id":"n","kind":3,)"
            R"("ifConditions":[],"thenChildren":[],"elseChildren":[],"switchVariableScope":0,)"
            R"("switchVariableId":"","switchCases":[],"switchDefaultChildren":[],"loopMode":0,)"
            R"("loopCount":1,"loopWhileConditions":[],"loopBody":[]}]})");
}

TEST(ScenarioFormat, aShortTextCannotFillTheMemory) {
  std::string nodes = "{}", error;
  // Adds 10,000 nodes with an action each to the first empty one. About 180 KB of text thus ask
  // for more than 20,000 records, each far larger in memory than the few characters that demand
  // it.
  for (int i = 0; i < 10'000; ++i) nodes += R"(,{"leafAction":{}})";
  QD_TriggerData trigger;
  // The reader must give up and say why, instead of building the whole list.
  EXPECT_FALSE(json::loadMap(trigger, R"({"actionFlowRoots":[)" + nodes + "]}", &error));
  EXPECT_NE(error.find("too many records"), error.npos) << error;
}
