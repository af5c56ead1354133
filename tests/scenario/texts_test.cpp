/*
 * Checks the texts that show a scenario to its author, and two tasks that depend on names: finding
 * an action by its label and renaming a variable. Several tests load a scenario from JSON into a
 * map and build a context from the map and, where needed, a trigger; through it the formatter
 * looks up variables and pools. The rename test changes the map itself and counts names in the
 * saved JSON, so its steps build on each other.
 */
#include "game/scenario/model/texts.h"

#include "game/maps/model/map_model.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/rename.h"
#include "game/scenario/model/spawn_list.h"
#include "tests/german.h"
#include "tests/scenario/reading.h"

namespace {

using Texts = QD_ScenarioLogicFormatting;
using Catalog = QD_ScenarioActionCatalog;
using Events = QD_EventData::EventTypes;

// Describes a trigger's conditions and actions, one per line.
std::string sentences(const QuarrydeepMap& map, const QD_TriggerData& trigger) {
  // The trigger belongs to the context because its local variables can be found only there. Its
  // conditions are written first, then the flow's nodes; for a node, the If conditions precede the
  // action.
  const auto context = QD_ScenarioLogicFormatContext::ForMapAndTrigger(&map, &trigger);
  std::string text;
  for (const auto& condition : trigger.conditions)
    text += Texts::ConditionSummaryPlain(condition, &context) + "\n";
  forEachFlowNode(trigger.actionFlowRoots, [&](QD_ActionNode& node) {
    for (const auto& condition : node.ifConditions)
      text += Texts::ConditionSummaryPlain(condition, &context) + "\n";
    if (node.leafAction)
      text += Texts::withoutTags(Texts::ActionSummary(node.leafAction, &context)) + "\n";
  });
  return text;
}

QuarrydeepMap mapOf(const std::string& scenario) {
  QuarrydeepMap map;
  map.scenarioData = readRecord<QD_ScenarioData>(scenario);
  return map;
}

}  // namespace

TEST(ScenarioTexts, aScenarioReadsAsSentences) {
  // Enum values are given as numbers, so a changed numbering in the model would alter the
  // sentences. Several inputs are irregular: the variable lost is declared nowhere, the group key
  // has blanks around it, one angle is negative, the font size is 0 and the objective slot is 7.
  // Members left out take their defaults, down to the condition that is just an empty object.
  const QuarrydeepMap map = mapOf(R"({
    "variables": [{"id": "wave"}, {"id": "gold"}],
    "creatureSpawnPools": [{"poolId": "rats", "entries": [{"prefabPath": "Mobs/Rat", "count": 3}]}],
    "triggers": [{
      "localVariables": [{"id": "boss", "valueType": 4}],
      "conditions": [
        {"variableId": "wave", "compareType": 3, "compareValue": "2"},
        {"type": 1, "variableId": "lost", "compareValueSource": 1, "rightVariableId": "gold"},
        {"type": 2, "creatureVariableId": "boss", "creatureParam": 3, "compareType": 4, "compareValue": "50"},
        {"type": 2, "creatureSource": 0, "creatureKind": 2},
        {"type": 3, "creatureCountGroupKey": " rats ", "creatureCountFactionFilter": 1},
        {"type": 4, "compareType": 2, "floatParam": 30},
        {"type": 5, "stringParam": "opening"},
        {"type": 6, "objectStateCompareObjectId": "0123456789abcdef", "objectStateCompareExpectTrue": false},
        {}],
      "actionFlowRoots": [
        {"leafAction": {"type": 0, "floatParam": 1.5}},
        {"leafAction": {"type": 1, "stringParam": "next", "intParam": 10}},
        {"leafAction": {"type": 2, "spawnListSource": "CreaturePool", "spawnCreaturePoolId": "rats",
          "floatParam": 25, "spawnCreatureGroupKey": "rats", "spawnBehaviors": [{}]}},
        {"leafAction": {"type": 2, "spawnTarget": 3, "spawnCustomZoneId": "gate", "spawnRotationMode": 0,
          "spawnRotationFixedAngle": -90, "spawnEntryMode": 2,
          "spawnCreatureEntries": [{"prefabPath": "Mobs/Wolf", "weight": 5}]}},
        {"leafAction": {"type": 3, "variableId": "wave", "variableOperation": 1, "value": "1"}},
        {"leafAction": {"type": 3, "variableId": "wave", "valueSource": 2, "variableOperationQueryType": 1}},
        {"leafAction": {"type": 3, "variableId": "wave", "valueSource": 2, "variableOpCreatureCountFactionFilter": 3}},
        {"leafAction": {"type": 4}},
        {"leafAction": {"type": 6, "stringParam": "alarm"}},
        {"leafAction": {"type": 7, "stringParam": "Wave {{ wave }}", "showMessageFontSize": 0}},
        {"leafAction": {"type": 8, "stringParam": "Run", "floatParam": 2}},
        {"leafAction": {"type": 9, "editCreatureVariableId": "boss", "editCreatureValue": 50, "editCreatureValueMode": 1}},
        {"leafAction": {"type": 10}},
        {"leafAction": {"type": 11, "spawnObjectEntries": [{"prefabPath": "Objects/Chest"}]}},
        {"leafAction": {"type": 12, "editObjectUniqueId": "door", "editObjectBoolParam": false}},
        {"leafAction": {"type": 13, "scenarioObjectiveSlot": 7, "scenarioObjectiveText": "Survive"}},
        {"leafAction": {"type": 14, "showCustomButtonsPanelId": "shop", "showCustomButtonsEntries": [{}]}},
        {"leafAction": {"type": 17}}]}]})");
  // The undeclared variable lost brings the mark [!]. The long object id is cut to eight
  // characters and an ellipsis. An angle of -90 is shown as 270, slot 7 as 3 and font size 0 as
  // 55. A prefab path is reduced to its last part, so Mobs/Rat becomes Rat, and the pool's name is
  // followed by its entries. The weight w5 appears where the entry is chosen by weight, but not
  // for the rats.
  EXPECT_EQ(sentences(map, *map.scenarioData.triggers[0]),
            "Если [Global] wave GreaterOrEqual 2\n"
            "[!] Если [Global] lost Equal [Global] gold\n"
            "[Local] boss HealthPercent Less 50\n"
            "PlayerCharacter type Equal Ally\n"
            "Creature Count: Enemies in Group rats == 0\n"
            "Elapsed time > 30s since map start\n"
            "Trigger completed: opening\n"
            "Object 01234567… Exists is False\n"
            "Всегда истина\n"
            "1.5s\n"
            "Timer 'next' (10s)\n"
            "pool:rats Rat×3 (target PlayerSpawnPoint) (spread 10) rot ToMapCenter (delay 0s) "
            "[group rats] (behaviors 1)\n"
            "[Случайная по весу] Wolf×1 w5 (target InCustomZone zone=gate) rot 270° (delay 0s)\n"
            "Variable: wave += 1\n"
            "Variable: wave = Random Range [0 .. 10]\n"
            "Variable: wave = Creature Count: Player on Whole Map\n"
            "Victory\n"
            "Emit 'alarm'\n"
            "'Wave {{wave}}' ColorFade E6E6E6 size 55 (no auto-hide)\n"
            "'Run' (2s)\n"
            "[Local] boss RestoreHP 50%\n"
            "Perk progress: full upgrade\n"
            "Chest×1 (target PlayerSpawnPoint) (spread 0) (delay 0s)\n"
            "Object door SetActive False\n"
            "Scenario Objective: Set Slot 3 'Survive' Completed=False\n"
            "Menu shop ->  (1 buttons)\n"
            "Continue nearest loop\n");
  expectGerman(sentences(map, *map.scenarioData.triggers[0]));
}

TEST(ScenarioTexts, choicesForAuthorsAreTranslated) {
  // Goes through the enum's table, so a condition type added there is checked without a change
  // here.
  for (const auto& [name, type] : engine::enumTable<QD_ConditionData::ConditionTypes>().members)
    expectGerman(Texts::ConditionTypeDisplayName(QD_ConditionData::ConditionTypes(type)));
  for (const std::string& block : Texts::ActionFlowCompositeChoiceDropdownLabels())
    expectGerman(block);
  for (const std::string& mode :
       QD_ScenarioSpawnCreatureDataUtility::GetSpawnEntryModeDropdownLabels())
    expectGerman(mode);
}

TEST(ScenarioTexts, missingPartsAreRed) {
  const QuarrydeepMap map =
      mapOf(R"({"variables": [{"id": "gold"}, {"id": "gold", "valueType": 3}]})");
  // No trigger is given, so a local gold cannot be found and turns red, although a global one
  // exists.
  const auto context = QD_ScenarioLogicFormatContext::ForMapAndTrigger(&map, nullptr);
  using enum QD_VariableScopes;
  EXPECT_EQ(context.FormatScopedVariable(Global, "gold"), "[Global] <color=yellow>gold</color>");
  EXPECT_EQ(context.FormatScopedVariable(Local, "gold"), "[Local] <color=red>gold</color>");
  EXPECT_EQ(context.FormatScopedVariable(Local, ""), "[Local] <color=red>?</color>");
  // Without a context nothing can be looked up, and the result has no colour tags.
  EXPECT_EQ(Texts::FormatScopedVariable(nullptr, Local, ""), "[Local] ?");
  EXPECT_EQ(context.HighlightVariableTokens("{{ gold }} {{x}}"),
            "<color=yellow>{{gold}}</color> <color=red>{{x}}</color>");
  // The constant is judged against the variable: boss does not fit and turns red, while 7 stays
  // without a tag.
  EXPECT_EQ(context.FormatSwitchCaseMatchConstant("boss", Global, "gold"),
            "<color=red>boss</color>");
  EXPECT_EQ(context.FormatSwitchCaseMatchConstant("7", Global, "gold"), "7");
}

TEST(ScenarioTexts, eventsTellWhatTheyAreAbout) {
  const std::tuple<Events, const char*, int, float, const char*> cases[] = {
      {Events::OnMapStart, "x", 0, 0.00005f, "On Map Start"},
      {Events::OnMapStart, "", 2, 1.5f, "On Map Start — int=2, float=1.5"},
      {Events::OnCreatureGroupCleared, " ", 3, 0, "On Creature Group Cleared — int=3"},
      {Events::OnEnterZone, "gate", 3, 0, "On Enter Zone — Zone ID: 'gate'"},
      {Events(99), "", 0, 0, "99"}};
  // Parameters that mean nothing to the event type are left out: the text x for a map start, the 3
  // for entering a zone. Blank texts and numbers close to zero, such as 0.00005, are omitted too.
  // A value outside the enum is shown as its number.
  for (const auto& [type, text, whole, number, summary] : cases)
    EXPECT_EQ(Texts::FormatEmittedEventSummary(type, text, whole, number), summary);
}

TEST(ActionCatalog, labelsLeadBackToTheirTypes) {
  using Types = QD_ActionData::ActionTypes;
  const std::tuple<const char*, std::optional<Types>> cases[] = {
      {"creatures — spawn creatures", Types::SpawnCreature},
      {" Spawn Creatures ", Types::SpawnCreature},
      {"VariableOperation", Types::VariableOperation},
      {"17", Types::Continue},
      {" ", {}},
      {"Dance", {}}};
  // A label may be the category and name in any case, the name alone with blanks around it, the
  // enum member's name or its number.
  for (const auto& [label, expected] : cases) {
    // Starts as a type that no row expects, since a failed search must set Wait and not leave the
    // old value.
    Types type = Types::Break;
    EXPECT_EQ(Catalog::TryResolveActionTypeFromDropdownLabel(label, type), expected.has_value());
    EXPECT_EQ(type, expected.value_or(Types::Wait)) << label;
  }
  // The sum over the categories must match the enum, so an action added without a category is
  // noticed.
  std::size_t listed = 0;
  for (const std::string& category : Catalog::Categories())
    listed += Catalog::GetItemsInCategory(category).size();
  EXPECT_EQ(listed, engine::enumTable<Types>().members.size());
  EXPECT_EQ(Catalog::CreateDefaultAction(Types::StartTimer)->intParam, 3);
}

TEST(VariableRename, reachesEveryReferenceOfItsScope) {
  // All references have the same name. In each pair, the first is global and the second local.
  QuarrydeepMap map = mapOf(R"({
    "creatureSpawnPools": [{"entries": [{"savedCreatureVariableScope": 0, "savedCreatureVariableId": "hp"}]}],
    "triggers": [
      {"eventData": {"type": 5, "stringParam": "hp"},
       "conditions": [{"type": 1, "variableId": "hp", "rightVariableScope": 1, "rightVariableId": "hp"}],
       "actionFlowRoots": [
         {"kind": 2, "switchVariableId": "hp", "switchCases": [{"matchConstant": "hp", "children": [
           {"leafAction": {"type": 3, "variableId": "hp", "rightVariableScope": 1, "rightVariableId": "hp"}}]}]},
         {"leafAction": {"type": 2, "spawnCustomZoneVariableId": "hp",
           "spawnCreatureEntries": [{"savedCreatureVariableId": "hp"}]}},
         {"leafAction": {"type": 12, "editObjectVariableId": "hp", "editObjectBoolVariableId": "hp"}},
         {"leafAction": {"type": 13, "scenarioObjectiveText": "{{hp}}"}},
         {"leafAction": {"type": 14, "showCustomButtonsEntries": [{"textRaw": "{{ hp }}",
           "costs": [{"resourceVariableId": "hp"}], "showConditions": [{"variableId": "hp"}]}]}}]},
      {"actionFlowRoots": [{"leafAction": {"type": 7, "stringParam": "{{hp}}"}}]}]})");
  // Finds the name as a whole JSON string or as a token without inner blanks. The button text {{
  // hp }} is therefore not among the 16 found at first.
  const auto count = [&](const std::string& id) {
    const std::string text = engine::json::saveMap(map.scenarioData);
    int found = 0;
    for (const std::string& form : {"\"" + id + "\"", "{{" + id + "}}"})
      for (std::size_t at = text.find(form); at != text.npos; at = text.find(form, at + 1)) ++found;
    return found;
  };
  QD_ScenarioVariableRename::ApplyGlobal(map, "hp", "");
  // An empty new name changes nothing.
  EXPECT_EQ(count("hp"), 16);
  QD_ScenarioVariableRename::ApplyGlobal(map, "hp", "health");
  // Of the 16, four are local and one is the constant of a case, which leaves 11 global ones. The
  // button's {{ hp }} is renamed as well and loses its blanks, so 12 are found.
  EXPECT_EQ(count("health"), 12);
  EXPECT_EQ(count("hp"), 5);  // four local references and the case's value
  QD_ScenarioVariableRename::ApplyLocal(*map.scenarioData.triggers[1], "hp", "life");
  // A local rename stays within the trigger it is given, and this one has no local reference.
  EXPECT_EQ(count("life"), 0);
  QD_ScenarioVariableRename::ApplyLocal(*map.scenarioData.triggers[0], "hp", "life");
  // These are the right sides of the condition and of the variable operation, the creature
  // variable of the spawn entry and the Bool variable of the object edit.
  EXPECT_EQ(count("life"), 4);
  EXPECT_EQ(count("hp"), 1);
}
