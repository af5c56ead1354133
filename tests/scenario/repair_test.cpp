/*
 * Checks how scenario records are mended after loading. A JSON text is first parsed into a
 * scenario; the same or another text, wrapped as a whole file, then goes to the repair functions,
 * which may take the event tree or action flows from it again. The log outlives a single load, so
 * tests that compare warnings empty it first.
 */
#include "game/scenario/model/records.h"
#include "tests/scenario/reading.h"

namespace {

using Types = QD_ConditionData::ConditionTypes;

// The functions that reread the file look for the scenario under payload, so they must be given
// this outer shape.
std::string fileOf(const std::string& scenario) {
  return R"({"manifest": {}, "payload": {"scenario": )" + scenario + "}}";
}

QD_ScenarioData loaded(const std::string& text) {
  auto scenario = readRecord<QD_ScenarioData>(text);
  scenario.RepairAfterLoading(fileOf(text));
  return scenario;
}

}  // namespace

TEST(ScenarioRepair, loadingMendsFoldersIdsAndConditions) {
  const QD_ScenarioData scenario = loaded(R"({
    "eventTree": [null, {"children": [{"children": [{}]}, {"triggerId": "t", "children": [{}]}]}],
    "triggers": [null, {"id": "t", "conditions": [null, {"variableId": "x"}, {}], "actionFlowRoots": [
      {"id": "a", "kind": 3, "loopWhileConditions": [{"type": 2, "creatureParam": 6, "compareValue": "?"}], "loopBody": [
        {"kind": 2, "switchCases": [{"children": [{"kind": 1, "ifConditions": [{"variableId": "x"}]}]}]}]},
      {"id": "a", "leafAction": {"showCustomButtonsEntries": [{"showConditions": [{"variableId": "x"}]}]}}]}]})");
  // Neither child states isFolder. The first has a child but no trigger id and becomes a folder;
  // the second also has a child, but its trigger id keeps it from becoming one.
  EXPECT_TRUE(scenario.eventTree[1]->children[0]->isFolder);
  EXPECT_FALSE(scenario.eventTree[1]->children[1]->isFolder);

  const QD_TriggerData& trigger = *scenario.triggers[1];
  const QD_ActionNode &loop = *trigger.actionFlowRoots[0], &menu = *trigger.actionFlowRoots[1];
  EXPECT_NE(menu.id, "a");
  EXPECT_EQ(trigger.conditions[1]->type, Types::VariableCompare);
  EXPECT_EQ(trigger.conditions[2]->type, Types::AlwaysTrue);
  EXPECT_EQ(loop.loopBody[0]->switchCases[0]->children[0]->ifConditions[0]->type,
            Types::VariableCompare);
  const QD_ConditionData& shown = *menu.leafAction->showCustomButtonsEntries[0]->showConditions[0];
  // The repair leaves a button's condition as stored. Its type is worked out from the filled
  // variableId when asked for, whereas the trigger and flow conditions above have their type
  // rewritten.
  EXPECT_EQ(shown.type, Types::AlwaysTrue);
  EXPECT_EQ(shown.GetEffectiveConditionType(), Types::VariableCompare);
  EXPECT_EQ(loop.loopWhileConditions[0]->compareValue, "Human");
}

TEST(ScenarioRepair, aCompareValueMustFitWhatIsCompared) {
  using enum QD_CreatureConditionParams;
  const std::tuple<QD_CreatureConditionParams, const char*, const char*> cases[] = {
      {Type, "0", ""},
      {HealthPercent, " +1.5e1 ", " +1.5e1 "},
      {HealthPercent, "Human", "0"},
      {ManaValue, "1,5", "0"},
      {ManaValue, "", "0"},
      {Faction, "demons", "demons"},
      {Faction, "1.5", "1.5"},
      {Faction, "undead", "Human"},
      {MobClass, " UNDEAD", " UNDEAD"},
      {MobClass, "1.5", "animal"},
      {MobPriority, "3", "3"},
      {MobPriority, "", "normal"},
      {HasEffect, "?", "?"}};
  // Health and mana keep a text that reads as a number, blanks and exponent included, and
  // otherwise fall back to 0; the comma in 1,5 already spoils it. A faction may be 1.5, but a mob
  // class of 1.5 becomes animal.
  for (const auto& [param, before, after] : cases) {
    QD_ConditionData condition{
        .type = Types::CreaturePropertiesCompare, .compareValue = before, .creatureParam = param};
    condition.RepairCreaturePropertiesCompareStaleCompareValue();
    EXPECT_EQ(condition.compareValue, after) << engine::enumName(param) << " " << before;
  }
}

TEST(ScenarioRepair, theRicherTreeWins) {
  const std::string folder = R"({"isFolder": true})", known = R"({"triggerId": "t"})",
                    lost = R"({"triggerId": "gone"})";
  const std::tuple<std::string, std::string, bool> cases[] = {
      {folder, folder + "," + folder, true},
      {folder + "," + folder, folder + "," + known, false},
      {known + "," + known, lost, true},
      {known, "", false},
      {folder, R"({"children": [{"triggerId": "t"}]})", true},
      {folder, folder + "," + lost, false}};
  for (const auto& [held, offered, wins] : cases) {
    auto scenario =
        readRecord<QD_ScenarioData>(R"({"triggers": [{"id": "t"}], "eventTree": [)" + held + "]}");
    // The copy holds the same node pointers, so the comparison below sees whether nodes were
    // replaced, not whether their contents differ.
    const auto before = scenario.eventTree;
    QD_ScenarioData::TryPreferEventTreeFromJsonRoot(fileOf(R"({"eventTree": [)" + offered + "]}"),
                                                    scenario);
    EXPECT_EQ(scenario.eventTree != before, wins) << held << " against " << offered;
  }
}

TEST(ScenarioRepair, onlyALargerFlowOfASoundFileIsTaken) {
  auto scenario = readRecord<QD_ScenarioData>(R"({"triggers": [
    {"id": "a", "actionFlowRoots": [{"id": "mine"}]}, {"id": "b", "actionFlowRoots": [{"id": "mine"}]}]})");
  const std::string file = fileOf(R"({"triggers": [{"id": "b", "actionFlowRoots": [{"id": "raw"}]},
    {"id": "a", "actionFlowRoots": [{"id": "raw", "kind": 3, "loopBody": [{}]}]}]})");
  takeWarnings();
  // Without its last brace the file is no longer valid JSON: one warning, and no flow is taken.
  QD_ScenarioData::TryPreferActionFlowRootsFromJsonRoot(file.substr(0, file.size() - 1), scenario);
  EXPECT_EQ(takeWarnings().size(), 1u);
  EXPECT_EQ(scenario.triggers[0]->actionFlowRoots[0]->id, "mine");
  QD_ScenarioData::TryPreferActionFlowRootsFromJsonRoot(file, scenario);
  // Triggers are matched by id, not by position, since the file lists b first. For a, the file
  // offers two nodes against one; for b it is one against one, which is not enough.
  EXPECT_EQ(scenario.triggers[0]->actionFlowRoots[0]->id, "raw");
  EXPECT_EQ(scenario.triggers[1]->actionFlowRoots[0]->id, "mine");
}

TEST(ScenarioRepair, triggersThatShareAnIdKeepTheirOwnActions) {
  const QD_ScenarioData scenario = loaded(R"({"triggers": [
    {"id": "t", "actionFlowRoots": [{"id": "first"}]}, {"id": "t", "actionFlowRoots": [{}, {}]}]})");
  // A lookup by id alone could offer the second trigger's two nodes to the first, which holds just
  // one.
  EXPECT_EQ(scenario.triggers[0]->actionFlowRoots[0]->id, "first");
}

TEST(ScenarioRepair, aFlowThatIsTooDeepIsKeptWithAWarning) {
  std::string nested = "{}";
  for (int depth = 0; depth < 250; ++depth) nested = R"({"kind": 3, "loopBody": [)" + nested + "]}";
  takeWarnings();
  loaded(R"({"triggers": [{"id": "t", "title": "", "actionFlowRoots": [)" + nested + "]}]}");
  EXPECT_EQ(takeWarnings(),
            std::vector<std::string>{
                "[QD_TriggerData] Trigger '<no-title>' (id=t) has action-flow nesting depth 250 "
                "which exceeds the configured limit 8. The trigger may not be editable/executable "
                "as intended until simplified."});
}
