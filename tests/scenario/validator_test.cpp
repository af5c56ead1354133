/*
 * Builds small scenario maps from JSON, runs the scenario validator on them, and compares the
 * complete issue text, so wording, severity, order and number of issues are all pinned. Most tests
 * are tables of faults: a JSON fragment is spliced into one trigger, the map is validated for
 * play, the expected place is cut from each line, and the rest must match exactly. The remaining
 * tests build their maps directly to cover ids shared between triggers, spawn pools, nesting
 * depth, cycles and the limit on issues. Validation also changes the map it is given, and several
 * tests look at the map afterwards, so the order of calls matters there.
 */
#include "game/scenario/check/validator.h"

#include "engine/scene/game.h"
#include "game/maps/model/map_model.h"
#include "tests/german.h"
#include "tests/scenario/reading.h"

namespace {

using Validator = QD_ScenarioValidator;
using Use = QD_CustomMenuCostUse;

// Flattens a report into one line per issue, in report order: a severity letter, a space, the
// message. The letter and space take exactly two characters, which atPlace relies on when it cuts
// a line apart.
std::string listed(const Validator::ValidationReport& report) {
  std::string text;
  // The error flag is tested before the lost flag, so an issue with both set would show as E. W
  // stands for an issue with neither.
  for (const auto& issue : report.issues)
    text += (issue.isError ? "E " : issue.isLost ? "L " : "W ") + issue.message + "\n";
  // The check sits here so that each test comparing issue text also passes its messages through
  // expectGerman, without having to ask for it.
  expectGerman(text);
  return text;
}

// Takes the map by non-const reference because validation may edit it: after a call, unfilled
// prices or a cyclic loop body can be gone. A second call on the same map therefore starts from
// the edited state.
std::string issuesOf(QuarrydeepMap& map) { return listed(Validator::Validate(&map, Use::Play)); }

// A map with a zone, a chest, a group of wolves, and a variable of each type.
QuarrydeepMap mapWith(const std::string& triggers, const std::string& more = "") {
  // `triggers` is the inside of the JSON array, so it may hold several objects separated by
  // commas, or null. `more` is pasted in front of the "triggers" member and must end with its own
  // comma when it is not empty, or the JSON breaks.
  QuarrydeepMap map;
  // Each variable id hints at its type, which lets a test pick a wrong type by name. "int" gives
  // no valueType and relies on the default. Names used elsewhere as missing, such as "gold",
  // "rats", "hut" and "box", must not be added here.
  map.scenarioData = readRecord<QD_ScenarioData>(R"({
    "creatureGroupDefinitions": [{"groupKey": "wolves"}],
    "variables": [{"id": "int"}, {"id": "float", "valueType": 1}, {"id": "bool", "valueType": 2},
      {"id": "text", "valueType": 3}, {"id": "who", "valueType": 4}, {"id": "where", "valueType": 5},
      {"id": "what", "valueType": 6}],)" + more + R"("triggers": [)" +
                                                 triggers + "]}");
  // The positions matter: the duplicate object test expects "chest" at index 1 and adds its twin
  // at index 2. Inserting an object before the chest would change that message.
  map.savingObjects.resize(2);
  map.savingObjects[0].scenarioSpawnZone = true;
  map.savingObjects[0].scenarioSpawnZoneId = "gate";
  map.savingObjects[1].scenarioObjectId = "chest";
  return map;
}

// One table row. `json` holds bare members or array elements that fit between the `before` and
// `after` of expectFaults, and `issues` is the expected text once the place is removed. An empty
// `issues` means the input must be accepted without any issue.
struct Fault {
  std::string json, issues;
};

// Must agree with the id "t" and title "T" that expectFaults writes into its trigger, since this
// text is compared literally with the start of each message.
const std::string trigger = "Trigger #0 [T] (id: t)";

// Checks that all issues are at this place, and removes it from the text.
std::string atPlace(std::string issues, const std::string& place) {
  // With the place "Trigger #0 [T] (id: t)", the line "E Trigger #0 [T] (id: t): Repeat interval
  // must be >= 0." becomes "E: Repeat interval must be >= 0." The separator after the place stays,
  // which is why some expected texts start with "E:" and others with "E ".
  std::string text;
  // `issues` is a by-value copy that is eaten from the front, one line per round. Text after the
  // last newline would be dropped, but listed ends each issue with one.
  for (std::size_t end; (end = issues.find('\n')) != issues.npos; issues.erase(0, end + 1)) {
    const std::string line = issues.substr(0, end);
    text += line.substr(0, 1);
    // compare returns zero on a match, so the true branch is the mismatch. The whole line is then
    // kept behind ELSEWHERE, which matches no expected text and makes the failure show where the
    // issue really was.
    text +=
        line.compare(2, place.size(), place) ? " ELSEWHERE " + line : line.substr(2 + place.size());
    text += '\n';
  }
  return text;
}

// `before` and `after` are the JSON around each fragment and have to balance each other's
// brackets. `place` is what each resulting issue must start with, so an extra issue from another
// part of the map fails the row too.
void expectFaults(const std::vector<Fault>& faults, const std::string& before,
                  const std::string& after, const std::string& place) {
  for (const auto& [json, issues] : faults) {
    // A new map for each row keeps edits made by validation, and faults of earlier rows, out of
    // the next one.
    QuarrydeepMap map = mapWith(R"({"id": "t", "title": "T", )" + before + json + after + "}");
    EXPECT_EQ(atPlace(issuesOf(map), place), issues) << json;
  }
}

// The action is the only one of its trigger. `name` is its name in messages.
void expectActionFaults(const std::string& name, const std::vector<Fault>& faults) {
  // The suffix closes the leaf action, its node and the root array. The action thus becomes the
  // first root, outside any If, Switch or Loop, which is what makes Break and Continue faulty in
  // their rows.
  expectFaults(faults, R"("actionFlowRoots": [{"leafAction": {)", "}}]",
               trigger + ": Дерево действий → шаг 1: " + name);
}

// Uses the game's own monsters and objects.
class FaultySpawns : public testing::Test {
  // Needed by the tests that name prefabs such as Rat or Barrel, because unknown templates and
  // missing components are issues of their own. As a fixture member it is built before each test
  // body and destroyed after it.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
};

}  // namespace

// Collects inputs that look close to a fault but must pass, the counterpart to the fault tables
// below. A check that becomes too strict shows up here.
TEST(ScenarioValidator, aScenarioWithoutFaultsHasNoIssues) {
  EXPECT_EQ(listed(Validator::Validate(nullptr, Use::Play)), "E Map is null.\n");
  // The padded " TRUE " and " wolves " must be trimmed, and the former read as a Bool whatever its
  // case. A repeatCount of 0 is fine because repeatForever is set. Break and Continue sit in an
  // else branch, yet count as inside the loop around it.
  QuarrydeepMap map = mapWith(R"({"conditions": [
      {"type": 1, "variableId": "bool", "compareValue": " TRUE "}, {"type": 3, "creatureCountGroupKey": " wolves "},
      {"type": 4, "floatParam": 3}, {"type": 6, "objectStateCompareObjectId": "chest"}],
    "executionMode": 2, "repeatForever": true, "repeatCount": 0,
    "actionFlowRoots": [{}, {"kind": 3, "loopBody": [{"kind": 1, "elseChildren": [
      {"leafAction": {"type": 16}}, {"leafAction": {"type": 17}}]}]}]})");
  EXPECT_EQ(issuesOf(map), "");
  // The root written as {} names no action. By this point it must hold a Wait with floatParam 1
  // instead of a null leaf.
  const auto& leaf = map.scenarioData.triggers[0]->actionFlowRoots[0]->leafAction;
  ASSERT_TRUE(leaf);
  EXPECT_EQ(leaf->type, QD_ActionData::ActionTypes::Wait);
  EXPECT_EQ(leaf->floatParam, 1);

  // Replaces the triggers with a single null entry, which has to be reported by index instead of
  // being dereferenced.
  map.scenarioData.triggers = {nullptr};
  EXPECT_EQ(issuesOf(map), "E Trigger #0 is null.\n");
  // The null trigger is still there, so an empty result shows that a disabled scenario is not
  // checked for it.
  map.scenarioData.enabled = false;
  EXPECT_EQ(issuesOf(map), "");
}

// Covers faults that appear only when several triggers or objects are compared. The expected text
// also fixes the order: shared callbacks and object ids first, then each trigger's own faults, and
// repeated timers last.
TEST(ScenarioValidator, idsAreUniqueAndNamed) {
  // The timer id " t" is reported as 't', so ids are trimmed before being compared. intParam is
  // given because a StartTimer without it would add a duration error.
  const std::string timer = R"({"leafAction": {"type": 1, "stringParam": " t", "intParam": 1}})",
                    menu = R"("eventData": {"type": 9, "stringParam": "shop"})";
  // Four triggers share the callback 'shop'. Later ones are reported against the first, giving a
  // with b and a with c, but not b with c. The fourth is disabled and does not count. Among the
  // local variables, the two {} entries both get the default id 'var' and so collide.
  QuarrydeepMap map = mapWith(
      R"({"id": "a", "title": "", )" + menu + R"(, "localVariables": [null, {"id": ""}, {}, {}]},
       {"id": "a", "title": "B", )" +
      menu + R"(, "actionFlowRoots": [)" + timer + R"(, {"kind": 1, "elseChildren": [)" + timer +
      R"(]}]}, {"id": "", "title": "C", )" + menu + R"(}, {"id": "d", "enabled": false, )" + menu +
      "}");
  // Growing to three keeps the zone and the first chest where they were and puts the second chest
  // at index 2, as the message expects.
  map.savingObjects.resize(3);
  map.savingObjects[2].scenarioObjectId = "chest";
  // An empty title or id is replaced by a marker in messages, so triggers that share an id or lack
  // one can still be told apart by index and title.
  const std::string a = "Trigger #0 [<untitled>] (id: a)", b = "Trigger #1 [B] (id: a)",
                    c = "Trigger #2 [C] (id: <no-id>)";
  EXPECT_EQ(
      issuesOf(map),
      "E Duplicate OnCustomMenuChoice callback id 'shop': " + a + " and " + b + ".\n" +
          "E Duplicate OnCustomMenuChoice callback id 'shop': " + a + " and " + c + ".\n" +
          "E Duplicate scenarioObjectId 'chest' on 2 map objects (savingObjects indices: 1, 2).\n" +
          "W " + a + " Local variable #0 is null.\n" +  //
          "E " + a + " Local variable #1 has empty id.\n" + "E " + a +
          " Local has duplicate variable id 'var'.\n" + "E " + b + ": duplicate id 'a'.\n" +  //
          "E " + c + ": id is empty.\n" + "W Duplicate StartTimer id 't' used in: " + b +
          " @ flow[0]; " + b + " @ flow[1]/else[0].\n");
}

TEST(ScenarioValidator, everyFaultOfATriggerHasItsText) {
  // Rows for timers come as a set: no id, an id that no action starts, and "t " started by an
  // action on 't', which must pass because of trimming. An empty zone id is just W since it
  // matches any zone, whereas an empty group key is L since it matches nothing. Faults in one row
  // are reported together, as with the repeat interval and count.
  expectFaults(
      {{R"("executionMode": 2, "repeatIntervalSeconds": -1, "repeatForever": false, "repeatCount": 0)",
        "E: Repeat interval must be >= 0.\nE: Repeat count must be >= 1 when not infinite.\n"},
       {R"("executionMode": -1)", "W: unknown execution mode -1.\n"},
       {R"("eventData": {"type": 1})", "L: OnTimerElapsed has empty timer id.\n"},
       {R"("eventData": {"type": 1, "stringParam": "t"})",
        "L: OnTimerElapsed timer 't' is started by no action.\n"},
       {R"("eventData": {"type": 1, "stringParam": "t "}, "actionFlowRoots": [{"leafAction":
            {"type": 1, "stringParam": "t", "intParam": 1}}])",
        ""},
       {R"("eventData": {"type": 3, "stringParam": "box"})",
        "L: OnObjectDestroyed object id 'box' was not found among map objects (savingObjects "
        "scenarioObjectId).\n"},
       {R"("eventData": {"type": 4, "stringParam": "rats"})",
        "L: OnCreatureGroupCleared Group key 'rats' is not produced by map-placed creatures or "
        "SpawnCreature actions.\n"},
       {R"("eventData": {"type": 5, "stringParam": "gold"})",
        "L: OnVariableChanged references missing variable 'gold'.\n"},
       {R"("eventData": {"type": 7, "stringParam": "dawn"})",
        "L: OnCustomEvent event 'dawn' is emitted by no action.\n"},
       {R"("eventData": {"type": 4, "stringParam": " "})",
        "L: OnCreatureGroupCleared has empty groupKey and will never match.\n"},
       {R"("eventData": {"type": 6})",
        "W: OnEnterZone has empty zone id (will fire for any zone).\n"},
       {R"("eventData": {"type": 6, "stringParam": "hut"})",
        "L: OnEnterZone zone 'hut' was not found.\n"},
       {R"("eventData": {"type": 7})", "L: OnCustomEvent has empty custom event id.\n"},
       {R"("eventData": {"type": 8})", "L: OnObjectInteracted has empty object id.\n"},
       {R"("eventData": {"type": 8, "stringParam": "box"})",
        "L: OnObjectInteracted object id 'box' was not found among map objects (savingObjects "
        "scenarioObjectId).\n"},
       {R"("eventData": {"type": 9})", "L: OnCustomMenuChoice has empty callback event id.\n"},
       {R"("eventData": {"type": 99})", "W: unknown event type 99.\n"},
       {R"("conditions": [null])", "W: condition #0 is null.\n"}},
      "", "", trigger);
}

TEST(ScenarioValidator, everyFaultOfAConditionHasItsText) {
  // The readable place counts conditions from 1, while the null condition message in the trigger
  // table counts from 0. Both numberings are expected and should not be unified by accident.
  const std::string spot = "условие срабатывания события #1";
  // Several rows lean on defaults: type 2 alone looks for 'event_enteredCreature', which the map
  // does not define. With creatureSource 0 the left variable is not looked up, so the missing
  // right one is the sole fault. In the row of nines, four bad values give four warnings, so one
  // does not hide the next. " t " is trimmed and then recognised as the trigger's own id.
  expectFaults(
      {{R"("type": 2, "creatureVariableId": "")",
        "E CreaturePropertiesCompare has empty creature variable id.\n"},
       {R"("type": 2)", "E references missing creature variable 'event_enteredCreature'.\n"},
       {R"("type": 2, "creatureVariableScope": 0, "creatureVariableId": "int", "creatureParam": 0)",
        "E must use variable of type Creature.\nE SameCreature has empty right variable id.\n"},
       {R"("type": 2, "creatureSource": 0, "creatureParam": 0, "creatureRightVariableId": "x")",
        "E SameCreature references missing right variable 'x'.\n"},
       {R"("type": 3, "creatureCountScope": 9, "creatureCountFactionFilter": 9, "compareType": 9, "intParam": -1)",
        "W CreatureCountCompare has unknown scope value.\n"
        "W CreatureCountCompare has unknown faction filter value.\n"
        "W CreatureCountCompare has unknown compare value.\n"
        "W CreatureCountCompare has negative count.\n"},
       {R"("type": 3, "creatureCountScope": 1)",
        "L CreatureCountCompare Zone has empty zone id.\n"},
       {R"("type": 3, "creatureCountScope": 1, "creatureCountZoneId": " hut ")",
        "L CreatureCountCompare Zone id 'hut' was not found.\n"},
       {R"("type": 3, "creatureCountGroupKey": "rats")",
        "L CreatureCountCompare Group key 'rats' is not produced by map-placed creatures or "
        "SpawnCreature actions.\n"},
       {R"("type": 4)", "E ElapsedTimeCompare target seconds must be > 0.\n"},
       {R"("type": 5)", "E TriggerCompleted has empty trigger id.\n"},
       {R"("type": 5, "stringParam": " t ")",
        "W TriggerCompleted references this trigger's own id; the condition stays false until the "
        "trigger completes at least once.\n"},
       {R"("type": 5, "stringParam": "x")",
        "E TriggerCompleted references missing trigger id 'x'.\n"},
       {R"("type": 6, "objectStateCompareSource": 1)",
        "L ObjectStateCompare uses Variable source but no Object variable selected.\n"},
       {R"("type": 6, "objectStateCompareSource": 1, "objectStateCompareVariableScope": 0, "objectStateCompareVariableId": "int")",
        "E ObjectStateCompare variable 'int' must be Object type.\n"}},
      R"("conditions": [{)", "}]", trigger + ": " + spot);

  // Variable comparisons word their place differently, with " | Место: " instead of a colon, so
  // they need a second call with another `place`.
  const std::string compare = " | Условие «Variable Compare»: ";
  // The Bool row gives two errors because the comparison kind and the constant are judged
  // separately: compareType 2 is not an equality test, and the constant left at its default "0"
  // does not parse as a Bool. Int against Float is refused here although both are numeric.
  expectFaults(
      {{R"("type": 1)",
        "E" + compare +
            "не выбрана переменная слева. В редакторе сценария откройте это событие → «Условия» "
            "→ откройте условие и выберите переменную слева.\n"},
       {R"("variableId": "gold")",
        "E" + compare + "левая переменная [Global] «gold» не найдена в сценарии.\n"},
       {R"("variableId": "bool", "compareType": 2)",
        "E" + compare + "для типа Bool допустимы только сравнения Equal / NotEqual.\n" + "E" +
            compare + "константа «0» не подходит для типа Bool.\n"},
       {R"("variableId": "int", "compareValueSource": 1, "rightVariableId": "float")",
        "E" + compare + "несовместимые типы Int и Float.\n"},
       {R"("variableId": "int", "compareValueSource": 1, "rightVariableScope": 1, "rightVariableId": "x")",
        "E" + compare + "правая переменная [Local] «x» не найдена в сценарии.\n"}},
      R"("conditions": [{)", "}]", trigger + " | Место: " + spot);
}

TEST(ScenarioValidator, everyFaultOfABlockHasItsPlace) {
  // Kept in the expected texts rather than passed as the place, because a fault inside a leaf
  // action, like the Wait in the second row, uses a plain colon instead. The common place for this
  // table is therefore just the trigger.
  const std::string root = " | Место: Дерево действий → шаг 1: ";
  // Steps are counted from 1 in the readable path and from 0 in the ref: the third If condition is
  // "#3" but ifCondition#2. A lone condition gets no number. Null If conditions are skipped
  // without an issue, while null nodes and cases are reported. A faulty parent does not stop the
  // descent: the loop with count -1 is labelled ×0 and its body is still checked, and so are the
  // cases of an unsupported Switch.
  expectFaults(
      {{"null", "W" + root + "<пустой узел> | Пустой узел в дереве действий. [ref: flow[0]]\n"},
       {R"({"kind": 3, "loopCount": -1, "loopBody": [{"leafAction": {"type": 0, "floatParam": -1}}]})",
        "E" + root + "Loop ×0 | Loop ×N: отрицательное число повторений. [ref: flow[0]]\n" +
            "E: Дерево действий → шаг 1: Loop ×0 → тело цикла → шаг 1: Wait Wait has negative "
            "duration.\n"},
       {R"({"kind": 3, "loopMode": 1})",
        "W" + root +
            "Loop While (never) | Loop While: нет условий — тело цикла никогда не "
            "выполнится. [ref: flow[0]]\n"},
       {R"({"kind": 1, "ifConditions": [null, {"type": 3}, {"type": 1}]})",
        "E" + root +
            "If → условие If #3 | Условие «Variable Compare»: не выбрана переменная слева. В "
            "редакторе "
            "сценария откройте это событие → «Дерево действий» → дважды щёлкните узел «If» → "
            "задайте "
            "переменную в окне условия. [ref: flow[0]/ifCondition#2]\n"},
       {R"({"kind": 3, "loopMode": 1, "loopWhileConditions": [{}],
            "loopBody": [{"kind": 1, "ifConditions": [{"type": 1}]}]})",
        "E" + root +
            "Loop While (Всегда истина) → тело цикла → шаг 1: If → условие If | Условие «Variable "
            "Compare»: не выбрана переменная слева. В редакторе сценария откройте это событие → "
            "«Дерево действий» → дважды щёлкните узел «If» → задайте переменную в окне "
            "условия. [ref: flow[0]/body[0]/ifCondition#0]\n"},
       {R"({"kind": 2, "switchCases": [null, {"matchConstant": "1", "children": [null]}]})",
        "W" + root +
            "Switch [Global] ? | Switch: не выбрана переменная (в рантайме всегда сработает "
            "default). [ref: flow[0]]\n" +
            "W" + root +
            "Switch [Global] ? → case «<empty>» | Пустой блок case. [ref: flow[0]/case[0]]\n" +
            "W" + root +
            "Switch [Global] ? → case «1» → шаг 1: <пустой узел> | Пустой узел в дереве "
            "действий. [ref: flow[0]/case[1][0]]\n"},
       {R"({"kind": 2, "switchVariableId": "float", "switchCases": [{}, {"matchConstant": "x"}]})",
        "E" + root +
            "Switch [Global] float | Switch: Float не поддерживается в Switch. Используйте If "
            "для числовых условий или Int для дискретных стадий. [ref: flow[0]]\n" +
            "E" + root +
            "Switch [Global] float → case «<empty>» | Case не задан (<empty>) — укажите "
            "значение для типа Float. [ref: flow[0]/case[0]]\n" +
            "E" + root +
            "Switch [Global] float → case «x» | Значение case «x» не подходит для типа "
            "Float. [ref: flow[0]/case[1]]\n"}},
      R"("actionFlowRoots": [)", "]", trigger);
}

// Each call gives the action's name as it appears in messages, since that name is part of the
// place being matched and removed.
TEST(ScenarioValidator, everyFaultOfAnActionHasItsText) {
  expectActionFaults("Wait",
                     {{R"("type": 0, "floatParam": -1)", "E Wait has negative duration.\n"}});
  expectActionFaults("Start Timer", {{R"("type": 1)",
                                      "E StartTimer has empty timer id.\n"
                                      "E StartTimer duration must be > 0.\n"}});
  // An action built by expectActionFaults has no enclosing block, so this is the rejected
  // counterpart of the Break accepted inside an else branch above.
  expectActionFaults("Break Current Block",
                     {{R"("type": 16)",
                       "E Break must be inside If, Switch, or Loop. Use Stop Execution to stop the "
                       "whole trigger run.\n"}});
  expectActionFaults("Continue", {{R"("type": 17)", "E Continue must be inside a Loop.\n"}});
  // Of the three brace groups, {{int}} names a variable of the map, {{ gold }} is trimmed and
  // reported as missing, and {{a{b}} is not taken for a token because of its inner brace, so it
  // yields nothing.
  expectActionFaults("Show Message",
                     {{R"("type": 7, "stringParam": "{{int}} {{ gold }} {{a{b}}")",
                       "L ShowMessage references missing variable token '{{gold}}'.\n"}});
  expectActionFaults("Show Notification",
                     {{R"("type": 8)", "W ShowNotification has empty text.\n"}});
  expectActionFaults(
      "Add Perk Progress",
      {{R"("type": 10, "addPerkProgressFullUpgrade": false, "addPerkProgressValue": "1.5")",
        "E AddPerkProgress constant value must be integer.\n"},
       {R"("type": 10, "addPerkProgressFullUpgrade": false, "addPerkProgressValueSource": 1, "addPerkProgressVariableId": "text")",
        "E AddPerkProgress variable must be Int/Float.\n"}});
  // Slot 9 passes with operation 3, so the range is not checked for that operation. With the
  // default operation, slot 3 is the first value beyond 0..2. The message adds the 1-based
  // numbering shown to users.
  expectActionFaults(
      "Scenario Objective Operation",
      {{R"("type": 13, "scenarioObjectiveOperation": 3, "scenarioObjectiveSlot": 9)",
        "W ScenarioObjectiveOperation has effect only during an active custom map "
        "(CustomMapManager.Current).\n"},
       {R"("type": 13, "scenarioObjectiveSlot": 3, "scenarioObjectiveText": "{{gold}}")",
        "W ScenarioObjectiveOperation has effect only during an active custom map "
        "(CustomMapManager.Current).\n"
        "W Scenario objective slot must be in range 0..2 (UI: Slot 1..3), got 3.\n"
        "L Scenario objective text references missing global variable token '{{gold}}' (HUD v1 "
        "expands globals only).\n"}});
}

TEST(ScenarioValidator, everyFaultOfAVariableOperationHasItsText) {
  // Zero is judged by value and not by spelling, so "0.0" is refused for Divide. A query into a
  // text variable is merely a warning, yet its own settings are still checked, which adds the
  // empty group key. The two ends of a random range are judged independently, one as a constant
  // and one as a variable.
  expectActionFaults(
      "Variable Operation",
      {{R"("type": 3, "variableId": "x")", "E references missing variable 'x'.\n"},
       {R"("type": 3, "variableId": "bool", "variableOperation": 1)",
        "E operation 'Add' requires Int/Float target variable.\n"},
       {R"("type": 3, "variableId": "int", "value": "2.5")",
        "E has invalid value '2.5' for Int.\n"},
       {R"("type": 3, "variableId": "float", "variableOperation": 4, "value": "0.0")",
        "E cannot use zero for operation 'Divide'.\n"},
       {R"("type": 3, "variableId": "text", "valueSource": 1, "rightVariableId": "int")",
        "E Set operation uses incompatible types: String and Int.\n"},
       {R"("type": 3, "variableId": "int", "valueSource": 1, "rightVariableId": "text", "variableOperation": 2)",
        "E operation 'Subtract' requires numeric variables.\n"},
       {R"("type": 3, "variableId": "text", "valueSource": 2, "variableOpCreatureCountScope": 2)",
        "W VariableOperation Query requires Int/Float target variable (skipped at runtime).\n"
        "L VariableOperation Creature Count Group has empty groupKey.\n"},
       {R"("type": 3, "variableId": "int", "valueSource": 2, "variableOperationQueryType": 1,
           "variableOpRandomRangeMinConstant": "x", "variableOpRandomRangeMaxSource": 1,
           "variableOpRandomRangeMaxVariableId": "bool")",
        "E Random Range min has invalid constant 'x'.\n"
        "E Random Range max variable must be Int or Float.\n"}});
}

TEST(ScenarioValidator, everyFaultOfAnEditHasItsText) {
  // The third row shows that an unsupported source ends the Edit Properties check before the
  // snapshot is looked at. The fourth uses "who", a valid Creature variable, to get past the
  // source check and reach the empty snapshot.
  expectActionFaults(
      "Edit Creature",
      {{R"("type": 9)",
        "E EditCreature requires a Creature variable, got 'event_enteredCreature'.\n"},
       {R"("type": 9, "editCreatureSource": 2, "editCreatureOperation": 6, "editCreatureZoneId": "hut")",
        "E EditCreature MapCreature has empty creature id.\n"
        "L EditCreature zone 'hut' not found among map zones.\n"},
       {R"("type": 9, "editCreatureSource": 0, "editCreatureOperation": 8)",
        "W EditCreature Edit Properties supports Map Creature or Variable source only.\n"},
       {R"("type": 9, "editCreatureVariableScope": 0, "editCreatureVariableId": "who", "editCreatureOperation": 8)",
        "W EditCreature Edit Properties has empty snapshot (configure via Open creature "
        "properties).\n"}});
  // An empty object id ends the check, so the first row does not also mention its empty command.
  // An unknown id such as 'box' does not, so that row reports the snapshot as well. "chest" exists
  // in the map and lets the second row reach the command check.
  expectActionFaults(
      "Edit Object",
      {{R"("type": 12, "editObjectOperation": 3)", "L EditObject has empty object id.\n"},
       {R"("type": 12, "editObjectUniqueId": "chest", "editObjectOperation": 3)",
        "L EditObject RunObjectCommand has empty command id.\n"},
       {R"("type": 12, "editObjectUniqueId": "box", "editObjectOperation": 4)",
        "L EditObject object id 'box' was not found among map objects (savingObjects "
        "scenarioObjectId).\n"
        "W EditObject Edit Properties has empty snapshot (configure via Open object "
        "properties).\n"},
       {R"("type": 12, "editObjectSource": 1, "editObjectVariableScope": 0, "editObjectVariableId": "int",
           "editObjectSetActiveMode": 2, "editObjectBoolVariableId": "int")",
        "E EditObject variable 'int' must be Object type.\n"
        "E EditObject SetActive variable 'int' must be Bool.\n"}});
}

TEST(ScenarioValidator, everyFaultOfAMenuHasItsText) {
  // The price with just an amount is removed before prices are checked, so the one using "text" is
  // reported as cost[0] although it is written second. The null button gets its own warning and
  // does not prevent the one saying that every button has showConditions. The enable condition
  // refers to this trigger's id "t" and is valid, leaving the missing reason as the issue.
  expectActionFaults(
      "Show Custom Buttons",
      {{R"("type": 14)",
        "E ShowCustomButtons has empty panelId.\nE ShowCustomButtons has empty callbackEventId.\n"
        "E ShowCustomButtons has no buttons.\n"},
       {R"("type": 14, "showCustomButtonsPanelId": "p", "showCustomButtonsCallbackEventId": "x",
           "showCustomButtonsEntries": [{"buttonId": "b", "textRaw": "B", "showConditions": [{}]},
             {"buttonId": "b", "showConditions": [{}], "enableConditions": [{"type": 5, "stringParam": "t"}],
              "costs": [{"amount": 2}, {"resourceVariableId": "text"}]}, null])",
        "E ShowCustomButtons callback 'x' has no enabled OnCustomMenuChoice listener.\n"
        "E button[1] duplicate buttonId 'b'.\n"
        "W button[1] has empty text.\n"
        "E button[1] cost[0] variable must be Int/Float, got String.\n"
        "W button[1] has enableConditions but disabledReasonRaw is empty.\n"
        "W button[2] is null.\n"
        "W ShowCustomButtons: every button has showConditions — menu may open with no "
        "buttons.\n"}});
}

// A price without a resource variable is dropped when validating for play but must survive
// validation while editing, or it would vanish before the user picks the variable.
TEST(ScenarioValidator, theEditorKeepsAPriceThatIsBeingFilledIn) {
  QuarrydeepMap map = mapWith(
      R"({"actionFlowRoots": [{"leafAction": {"type": 14, "showCustomButtonsEntries": [{"costs": [{"amount": 2}]}]}}]})");
  // A reference into the map and not a copy, so the sizes below show what validation did to the
  // map itself.
  const auto& costs = map.scenarioData.triggers[0]
                          ->actionFlowRoots[0]
                          ->leafAction->showCustomButtonsEntries[0]
                          ->costs;
  // Editing has to run first: once the Play run has removed the price, there is nothing left to
  // show that Editing keeps it.
  Validator::Validate(&map, Use::Editing);
  EXPECT_EQ(costs.size(), 1u);
  Validator::Validate(&map, Use::Play);
  EXPECT_EQ(costs.size(), 0u);
}

TEST(ScenarioValidator, depthAndCyclesAreReportedOnce) {
  // The expected text names the trigger but no step, so it is the same whatever the depth.
  const std::string tooDeep =
      "E: вложенность If/Switch/Loop слишком большая (максимум 8 уровней). Упрости дерево "
      "действий.\n";
  // 8 is the deepest nesting allowed and 9 the first refused. 120 shows that going much deeper
  // still gives one message, not one per level.
  for (int depth : {8, 9, 120}) {
    std::string flow = R"({"leafAction": {"type": 0, "floatParam": -1}})";
    // Wraps the flow from the inside out, so the faulty Wait ends up in the innermost loop with
    // exactly `depth` loops around it.
    for (int i = 0; i < depth; ++i) flow = R"({"kind": 3, "loopBody": [)" + flow + "]}";
    QuarrydeepMap map = mapWith(R"({"id": "t", "title": "T", "actionFlowRoots": [)" + flow + "]}");
    const std::string issues = atPlace(issuesOf(map), trigger);
    // Exact equality for 9 and 120 also proves that the Wait's own fault is not added to the depth
    // error. At depth 8 that fault must appear, which shows the validator reaches the bottom
    // level. Just its ending is compared, because the path before it names each loop.
    if (depth > 8)
      EXPECT_EQ(issues, tooDeep) << depth;
    else
      EXPECT_TRUE(issues.ends_with("Wait has negative duration.\n")) << issues;
  }

  QuarrydeepMap map = mapWith(R"({"actionFlowRoots": [{"kind": 3}]})");
  auto& roots = map.scenarioData.triggers[0]->actionFlowRoots;
  // The loop becomes its own child twice over, so a plain recursive walk would never end and would
  // also branch at each level. Validation must cut both entries from the body, without raising an
  // issue.
  roots[0]->loopBody = {roots[0], roots[0]};
  EXPECT_EQ(issuesOf(map), "");
  EXPECT_TRUE(roots[0]->loopBody.empty());
}

TEST_F(FaultySpawns, everyFaultOfACreatureSpawnHasItsText) {
  const std::string rat = R"({"prefabPath": "Mobs/Rat"})";
  // Supplies one valid creature row so that the faults come from `more` alone. `more` must not be
  // empty, since a comma is written before it.
  const auto withRat = [&](const std::string& more) {
    return R"("type": 2, "spawnCreatureEntries": [)" + rat + "], " + more;
  };
  const auto given = [&](const std::string& behavior) {
    return withRat(R"("spawnBehaviors": [)" + behavior + "]");
  };
  // Starts with a space because atPlace leaves the one after the action's name. The index is 0
  // because each row using this text gives a single behavior.
  const std::string modify = " behavior #0 ModifyParameter ";
  // spawnListSource is given by name here and as 1 in the pool tests. A count outside 1..99 makes
  // a creature row unusable, so a list with no other usable row also gets the error about valid
  // paths. Behavior checks stop at an empty zone id but go on after an unknown one, so
  // arriveDistance -1 is reported just for 'hut'. Colors pass as "1,0,0" or as "ff0000" without a
  // hash, while "1,0" has too few parts. A faction may be given by name.
  expectActionFaults(
      "Spawn Creatures",
      {{R"("type": 2)", "E SpawnCreature has no creatures in the list.\n"},
       {R"("type": 2, "spawnListSource": "CreaturePool", "spawnCreaturePoolId": " x ")",
        "E SpawnCreature references missing creature pool 'x'.\n"},
       {R"("type": 2, "spawnCreatureEntries": [null, {}, {"prefabPath": "Nobody", "count": 100}, {"prefabPath": "Rat", "count": 0}])",
        "W SpawnCreature row #0 is null.\nE SpawnCreature row #1 has empty prefab path.\n"
        "E SpawnCreature row #2 count must be in range [1..99].\n"
        "W SpawnCreature row #2 names no known template: 'Nobody'.\n"
        "E SpawnCreature row #3 count must be in range [1..99].\n"
        "E SpawnCreature has no valid Resources prefab paths.\n"},
       {R"("type": 2, "spawnEntryMode": 2, "spawnCreatureEntries": [{"prefabPath": "Barrel", "count": 3, "weight": 0,
           "savedCreatureVariableId": "v", "creatureGuaranteedDeathLootEnabled": true, "creatureGuaranteedDeathLootEntries": [{}]}])",
        "W SpawnCreature row #0 has death loot configured but prefab has no Mob component.\n"
        "W SpawnCreature row #0 has a saved map creature ID/variable but count > 1; only one "
        "runtime "
        "instance can own that ID.\n"
        "W SpawnCreature row #0 has scenario identity / variable binding but prefab has no "
        "Creature "
        "component.\n"
        "W SpawnCreature mode 'RandomWeightedOne' needs at least two valid rows (prefabPath, count "
        "> "
        "0, Resources prefab) for random choice.\n"
        "E SpawnCreature RandomWeightedOne: no valid row with weight > 0 — random pick will fail "
        "at "
        "runtime.\n"},
       {withRat(R"("floatParam": 10.5, "spawnDelaySeconds": -1, "spawnCreatureGroupKey": " ")"),
        "E SpawnCreature spread must be in range [0..10].\nE SpawnCreature spawn delay must be >= "
        "0.\n"
        "E SpawnCreature group key must not be whitespace.\n"},
       {withRat(R"("spawnTarget": 3, "spawnCustomZoneId": "hut", "spawnRotationMode": 3,
           "spawnRotationLookAtTarget": 3, "spawnRotationLookAtCustomZoneSource": 1,
           "spawnRotationLookAtCustomZoneVariableId": "int")"),
        "L zone 'hut' not found among map zones.\n"
        "E SpawnCreature look-at zone variable 'int' must be Custom Zone type.\n"},
       {withRat(R"("spawnRotationMode": 0, "spawnRotationFixedAngle": 400)"),
        "W SpawnCreature fixed rotation should be in range [0..360].\n"},
       {given(R"(null, {"arriveDistance": -1}, {"type": 2, "characterTargetPlayerIndex": -1})"),
        "W SpawnCreature behavior #0 is null.\nL behavior #1 MoveToZone has empty zone id.\n"
        "W behavior #2 SetAsFollower index is negative; runtime will fallback to 0.\n"},
       {given(R"({"zoneId": "hut", "arriveDistance": -1})"),
        "L behavior #0 zone 'hut' not found among map zones.\n"
        "E behavior #0 arrive distance must be >= 0.\n"},
       {given(R"({"type": 3, "parameter": 6, "parameterConstantValue": "1,0,0"})"), ""},
       {given(R"({"type": 3, "parameter": 6, "parameterConstantValue": "ff0000"})"), ""},
       {given(
            R"({"type": 3, "parameter": 6, "parameterConstantValue": "1,0", "parameterOperation": 5})"),
        "W" + modify + "Color supports only Set operation; runtime will ignore 'Modulo'.\n" + "E" +
            modify + "Color color constant '1,0' must be #RRGGBB/#RRGGBBAA or R,G,B[,A].\n" + "W" +
            modify +
            "Color uses Modulo which is not supported for spawn parameter modification — will be "
            "ignored at runtime.\n"},
       {given(R"({"type": 3, "parameter": 7, "parameterConstantValue": "monster"})"), ""},
       {given(R"({"type": 3, "parameter": 7, "parameterConstantValue": "7"})"),
        "W" + modify +
            "Faction faction index '7' is outside enum range; runtime may fallback to "
            "_NoFaction.\n"},
       {given(R"({"type": 3, "parameterOperation": 4, "parameterConstantValue": "0"})"),
        "E" + modify + "Level divide by zero (constant value).\n"},
       {given(
            R"({"type": 3, "parameter": 1, "parameterValueSource": 1, "parameterVariableId": "text"})"),
        "E" + modify + "HP right variable 'text' must be Int or Float, got String.\n"}});
}

TEST_F(FaultySpawns, everyFaultOfAnObjectSpawnHasItsText) {
  // Objects have their own list, so a filled creature list does not count and earns a hint about
  // the action type. A count of 0 is an error here, but unlike with creatures the path still
  // counts as valid, so no second error follows.
  expectActionFaults(
      "Spawn Objects",
      {{R"("type": 11, "spawnCreatureEntries": [{}])",
        "E SpawnObject has no objects in the list. Тип действия — Spawn Objects, но заполнен "
        "список "
        "существ. Смените тип на «Spawn Creature».\n"},
       {R"("type": 11, "spawnObjectEntries": [{"prefabPath": "Mobs/Rat", "count": 0, "containerGuaranteedLootEnabled": true}])",
        "E SpawnObject row #0 count must be in range [1..99].\n"
        "W SpawnObject row #0 has guaranteed loot enabled but no items configured.\n"},
       {R"("type": 11, "spawnObjectEntries": [{"prefabPath": "Nothing"}])",
        "W SpawnObject row #0 names no known template: 'Nothing'.\n"
        "E SpawnObject has no valid Resources prefab paths.\n"}});
}

TEST_F(FaultySpawns, aRepeatedPoolIsAnError_AnEmptyOneOnlyWhereItIsUsed) {
  // " a " is trimmed, so pool #2 repeats pool #1 and the error falls on the later one. An empty
  // pool is just a warning where it is defined. Pool 'b' becomes an error as well because an
  // action spawns from it, and the action's place then names the pool.
  QuarrydeepMap map =
      mapWith(R"({"id": "t", "title": "T", "actionFlowRoots": [{"leafAction": {"type": 2,
                "spawnListSource": 1, "spawnCreaturePoolId": "b"}}]})",
              R"("creatureSpawnPools": [null, {"poolId": " a ", "displayName": "A",
      "entries": [{"prefabPath": "Rat"}]}, {"poolId": "a"}, {"poolId": "b", "displayName": "B"}],)");
  EXPECT_EQ(issuesOf(map),
            "W Creature spawn pool #0 is null.\n"
            "E Creature spawn pool #2: duplicate poolId 'a'.\n"
            "W Creature spawn pool #2 'a': displayName is empty (UI will use poolId).\n"
            "W Creature spawn pool #2 'a': pool has no creature entries.\n"
            "W Creature spawn pool #3 'b': pool has no creature entries.\n"
            "E " +
                trigger +
                ": Дерево действий → шаг 1: Spawn Creatures [pool 'b'] SpawnCreature has no "
                "creatures in the list.\n");
}

TEST_F(FaultySpawns, aPoolIsCheckedAgainWhereItIsUsed) {
  std::string rows;
  // Sixteen rows is the maximum. The null appended after them is the seventeenth, at index 16, so
  // it both exceeds the limit and is reported by its own index. The trailing comma of each row
  // lets the null follow directly.
  for (int i = 0; i < 16; ++i) rows += R"({"prefabPath": "Rat"}, )";
  QuarrydeepMap map =
      mapWith(R"({"id": "t", "title": "T", "actionFlowRoots": [{"leafAction": {"type": 2,
                "spawnListSource": 1, "spawnCreaturePoolId": " p "}}]})",
              R"("creatureSpawnPools": [{"poolId": "p", "displayName": "P", "entries": [)" + rows +
                  "null]}],");
  std::string expected;
  // The same two issues are expected first at the pool's definition and then at the action using
  // it. The action writes the id as " p ", which must be trimmed to find the pool.
  for (const std::string& place :
       {std::string("Map: Creature spawn pool #0 'p'"),
        trigger + ": Дерево действий → шаг 1: Spawn Creatures [pool 'p']"})
    expected += "E " + place + " SpawnCreature has too many creature rows (max 16).\nW " + place +
                " SpawnCreature row #16 is null.\n";
  EXPECT_EQ(issuesOf(map), expected);
}

// Combines very long names with very many faults, since each issue repeats the trigger title and
// the case constant in its path and the two sizes would multiply.
TEST(ScenarioValidator, aHostileMapDoesNotFillTheMemory) {
  const std::string name(100'000, 'x');
  std::string nodes = "null";
  // Together with the first one this makes 20,001 null nodes, about twice as many warnings as a
  // report may hold.
  for (int i = 0; i < 20'000; ++i) nodes += ",null";
  QuarrydeepMap map =
      mapWith(R"({"title": ")" + name + R"(", "actionFlowRoots": [{"kind": 2, "switchCases": [
        {"matchConstant": ")" +
              name + R"(", "children": [)" + nodes + "]}]}]}");
  const auto report = Validator::Validate(&map, Use::Play);
  // 10,000 issues are kept, plus one closing notice that the rest was not checked.
  EXPECT_EQ(report.issues.size(), 10'001u);
  EXPECT_EQ(report.issues.back().message, "Слишком много ошибок: остальное не проверено.");
  // Null nodes are warnings, so the closing notice is the one error. Without it, a report cut
  // short could pass for one without errors.
  EXPECT_EQ(report.ErrorCount(), 1);
  // This leaves under 1,000 bytes per issue on average. Repeating the 100,000 character title in
  // full would take about a billion bytes over 10,000 issues, so long names have to be shortened
  // in messages.
  EXPECT_LT(listed(report).size(), 10'000'000u);
}
