// Plays each event, condition and action of the editor once, on a small map of its own.
#include <set>

#include "engine/storage/json.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/smelting.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/side.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/menus.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/result/death_screen.h"
#include "tests/maps/fixtures.h"
#include "tests/maps/toll_house.h"

namespace {

using Action = QD_ActionData;
using Condition = QD_ConditionData;
using Event = QD_EventData;
using Actions = Action::ActionTypes;
using Conditions = Condition::ConditionTypes;
using Events = Event::EventTypes;
using Objectives = QD_ScenarioObjectiveTracker;
using enum QD_VariableScopes;
using std::make_shared;

// One object of each kind, far enough from the hero.
const char* const furniture = R"(
  "objects": [
    {"x": 900, "y": 200, "sx": 100, "sy": 100, "path": "Objects/Barrel", "scenarioObjectId": "barrel"},
    {"x": 1000, "y": 200, "sx": 100, "sy": 100, "path": "Objects/WellIdol", "scenarioObjectId": "idol"},
    {"x": 200, "y": 1000, "sx": 100, "sy": 100, "path": "Usables/Gong", "scenarioObjectId": "gong"},
    {"x": 500, "y": 1000, "sx": 100, "sy": 100, "path": "Usables/Door_Wood", "scenarioObjectId": "door"},
    {"x": 800, "y": 1000, "sx": 100, "sy": 100, "path": "Usables/Furnace", "scenarioObjectId": "furnace"},
    {"x": 600, "y": 500, "sx": 100, "sy": 100, "path": "Objects/ScenarioZone",
     "scenarioSpawnZone": true, "scenarioSpawnZoneId": "yard", "scenarioSpawnZoneTriggerEnabled": true},
    {"x": 600, "y": 600, "sx": 1500, "sy": 1500, "path": "Objects/ScenarioZone",
     "scenarioSpawnZone": true, "scenarioSpawnZoneId": "everywhere"}],
  "creatures": [
    {"x": 1000, "y": 800, "sx": 100, "sy": 100, "path": "Mobs/Rat",
     "scenarioCreatureGroupKey": "rats", "scenarioMapCreatureId": "rat"}])";

// Writes a named JSON list without braces around it, so that several can be joined with commas
// into one scenario. Two triggers A and B give "triggers": [A,B], and an empty list gives
// "triggers": [].
template <class Record>
std::string listOf(const char* name, const QD_List<Record>& records) {
  std::string text;
  for (const auto& record : records)
    text += (text.empty() ? "" : ",") + engine::json::saveMap(*record);
  return "\"" + std::string(name) + "\": [" + text + "]";
}

std::shared_ptr<QD_ActionNode> leaf(const Action& action) {
  return make_shared<QD_ActionNode>(QD_ActionNode{.leafAction = make_shared<Action>(action)});
}

// The amount is text, as in the stored map. The tests read the sum back with valueOf(), so the
// variable has to be one of those that open() declares.
Action add(const char* variable, const char* amount) {
  return {.type = Actions::VariableOperation,
          .variableId = variable,
          .variableOperation = QD_VariableOperationTypes::Add,
          .value = amount};
}

// Plays one scenario after another in the same game. open() builds a map from the given triggers,
// loads it and refreshes runtime and hero, so both must be used after open() and not be kept from
// an earlier map. Most checks count steps in global variables.
class ScenarioParts : public testing::Test {
 protected:
  // The fixed seed makes random choices the same in each run of the tests.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<QD_ScenarioRuntime> runtime;
  engine::Ref<Character> hero;

  void SetUp() override { engine::log::forget(); }
  // Covers the whole test: an error logged while any of its rows was played makes it fail, even if
  // the row's own checks passed.
  void TearDown() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Counts 60 frames to the second and drops a fraction of a frame: 0.5 gives 30 frames and 0.05
  // gives 3.
  void play(float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) game.frame();
  }
  // Declares the variables the tests share: the counters "steps" and "heard", "unit" for a
  // creature and "thing" for an object, which begins as "second". They are declared anew with each
  // map, so the counters start at 0 for each row.
  void open(const QD_List<QD_TriggerData>& triggers) {
    using Types = QD_ScenarioVariable::ValueTypes;
    QD_List<QD_ScenarioVariable> variables;
    for (const auto& [id, type, value] :
         {std::tuple("steps", Types::Int, "0"), std::tuple("heard", Types::Int, "0"),
          std::tuple("unit", Types::Creature, ""), std::tuple("thing", Types::Object, "second")})
      variables.push_back(make_shared<QD_ScenarioVariable>(
          QD_ScenarioVariable{.id = id, .valueType = type, .defaultValue = value}));
    if (const auto old = GameManager::localHero()) engine::destroy(&old->object());
    FileBasedPrefs::SetString(
        keys::customMapDATA,
        roomMap("", listOf("variables", variables) + ", " + listOf("triggers", triggers),
                furniture));
    engine::scenes::load("CUSTOM_MAP");
    // Half a second lets triggers that fire at the start of the map finish their first steps.
    // Tests rely on this when they look right after open().
    play(0.5f);
    runtime = CustomMapManager::Current()->scenarioRuntime;
    hero = GameManager::localHero();
    ASSERT_TRUE(hero && runtime->IsScenarioInitialized());
  }
  static std::shared_ptr<QD_TriggerData> trigger(const Event& event,
                                                 const QD_List<QD_ActionNode>& flow) {
    return make_shared<QD_TriggerData>(QD_TriggerData{.eventData = event, .actionFlowRoots = flow});
  }

  // Reads global variables only. The text form lets numbers and objects be compared in the same
  // way, for example "5" or "first".
  std::string valueOf(const char* variable) {
    QD_ScenarioValue value;
    runtime->TryGetVariableValue(nullptr, Global, variable, value);
    return QD_ScenarioRuntime::FormatDebugValue(value);
  }
  // Gives null for an id that isn't on the map, which some rows use to see that an object is gone.
  engine::Ref<engine::SceneObject> object(const char* id) {
    engine::Ref<UniqueObjOnScene> found;
    return runtime->TryGetUniqueObjectForScenario(id, found) ? &found->object() : nullptr;
  }
  // Also finds parts on inactive children. The object itself must exist, as its id is not checked
  // here.
  template <class Part>
  engine::Ref<Part> part(const char* id) {
    return object(id)->getInChildren<Part>(engine::SceneObject::Inactive::Include);
  }
  void breakApart(const char* id) { part<Container>(id)->SetDamage(1e9f, true, false, {}); }
  // Looks the rat up each time instead of keeping it, because open() brings a new one and a dead
  // one may be gone.
  static engine::Ref<Mob> rat() {
    return engine::as<Mob>(QD_ScenarioRuntime::FindCreatureById("rat"));
  }
};

// Collects the names of an enum's members, with a prefix if they belong to a larger kind.
// Comparing this set with the names of the played rows makes a test fail as soon as a member has
// no row.
template <class Kind>
void addMembers(std::set<std::string>& names, const std::string& before = "") {
  for (const auto& member : engine::enumTable<Kind>().members) names.insert(before + member.name);
}

}  // namespace

// Each row makes its event happen once. The trigger for it adds 1, and a second one that waits for
// a different text adds 10. So a sum of 1 means heard once by the right trigger, 2 would mean
// heard twice, and 11 that the text was ignored.
TEST_F(ScenarioParts, eachEventIsHeard) {
  const struct {
    Event event;
    std::function<void()> happens;
  } rows[] = {
      {{Events::OnMapStart}, [] {}},
      {{Events::OnTimerElapsed, "bell"},
       [&] {
         // ExecuteAction() gives a routine that the runtime has to start. The timer runs for 0.1
         // seconds, well within the 0.3 that are played afterwards.
         runtime->start(runtime->ExecuteAction(
             nullptr,
             make_shared<Action>(
                 Action{.type = Actions::StartTimer, .stringParam = "bell", .floatParam = 0.1f}),
             {}, nullptr));
       }},
      {{Events::OnUnitDied, "RAT"}, [] { QD_ScenarioRuntime::kill(rat()); }},
      {{Events::OnObjectDestroyed, "main_objective"}, [&] { breakApart("idol"); }},
      {{Events::OnCreatureGroupCleared, "rats"}, [] { QD_ScenarioRuntime::kill(rat()); }},
      {{Events::OnVariableChanged, "heard"},
       [&] { runtime->ExecuteVariableOperation(nullptr, make_shared<Action>(add("heard", "1"))); }},
      {{Events::OnEnterZone, "yard"},
       [&] {
         // Moves the hero into the zone "yard", which the map stores as 600, 500 and the scene
         // places at (6, 5).
         hero->object().position({6, 5});
       }},
      {{Events::OnCustomEvent, "horn"}, [&] { runtime->EmitCustomEvent("horn"); }},
      {{Events::OnObjectInteracted, "gong"}, [&] { part<UsableObject>("gong")->OnUse(); }},
      {{Events::OnCustomMenuChoice, "answer"},
       [&] { runtime->EmitCustomMenuChoice("answer", {}); }},
      {{Events::OnPlayerRespawned}, [&] { runtime->ReportPlayerRespawned(hero, {}); }},
  };
  std::set<std::string> known, played;
  addMembers<Events>(known);
  for (const auto& [event, happens] : rows) {
    const std::string name = engine::enumName(event.type);
    played.insert(name);
    Event other = event;
    other.stringParam = "another";
    QD_List<QD_TriggerData> triggers = {trigger(event, {leaf(add("steps", "1"))})};
    // An event without a text has nothing to tell apart, so a second trigger would hear it as well
    // and spoil the sum.
    if (!event.stringParam.empty()) triggers.push_back(trigger(other, {leaf(add("steps", "10"))}));
    open(triggers);
    // The start of the map is left out, because its trigger has already counted while open() was
    // running.
    if (event.type != Events::OnMapStart) EXPECT_EQ(valueOf("steps"), "0") << name;
    happens();
    play(0.3f);
    EXPECT_EQ(valueOf("steps"), "1") << name;
  }
  EXPECT_EQ(played, known) << "a new event needs its row";
}

// Each is also tested as the condition of a menu's button.
TEST_F(ScenarioParts, eachConditionHoldsOnceItIsSo) {
  using Compare = QD_CompareTypes;
  using Fields = QD_CreatureConditionParams;
  using States = QD_ObjectStateCompareKind;
  // One builder serves all fields of a creature, so it also sets what just some of them read: the
  // kind Pet for Type and the variable "unit" for SameCreature. The others compare with the given
  // value.
  const auto ofRat = [](Fields field, const char* value, Compare compare = Compare::Equal) {
    return Condition{.type = Conditions::CreaturePropertiesCompare,
                     .compareType = compare,
                     .compareValue = value,
                     .creatureSource = QD_CreatureSelectionSource::MapCreature,
                     .creatureMapCreatureId = "rat",
                     .creatureParam = field,
                     .creatureKind = QD_CreatureConditionKinds::Pet,
                     .creatureRightVariableScope = Global,
                     .creatureRightVariableId = "unit"};
  };
  // Expects the state to be false. The condition therefore fails while the object is intact and
  // holds once the row has broken it or switched it off.
  const auto gone = [](const char* id, States state) {
    return Condition{.type = Conditions::ObjectStateCompare,
                     .objectStateCompareObjectId = id,
                     .objectStateCompareKind = state,
                     .objectStateCompareExpectTrue = false};
  };
  // Reaches the barrel through the variable "mine" instead of an id. The empty id makes sure that
  // the variable is what finds it.
  Condition ofVariable = gone("", States::Exists);
  ofVariable.objectStateCompareSource = QD_ObjectSelectionSource::Variable;
  ofVariable.objectStateCompareVariableId = "mine";
  // Leaves the comparison at its defaults. What the test requires is the change: the condition
  // must fail while the rat lives and hold when no enemy is left. The filter keeps the hero out of
  // the count.
  const auto nobody = [](QD_CreatureCountScopes scope) {
    return Condition{.type = Conditions::CreatureCountCompare,
                     .creatureCountScope = scope,
                     .creatureCountZoneId = "everywhere",
                     .creatureCountGroupKey = "rats",
                     .creatureCountFactionFilter = QD_CreatureCountFactionFilters::Enemies};
  };
  const auto killRat = [] { QD_ScenarioRuntime::kill(rat()); };
  const struct {
    Condition condition;
    std::function<void()> happens;
  } rows[] = {
      {{.type = Conditions::AlwaysTrue}, [] {}},
      {{.type = Conditions::VariableCompare, .variableId = "heard", .compareValue = "5"},
       [&] { runtime->SetVariableValue(nullptr, Global, "heard", 5); }},
      {ofRat(Fields::SameCreature, ""),
       [&] { runtime->SetVariableValue(nullptr, Global, "unit", engine::Ref<Creature>(rat())); }},
      {ofRat(Fields::Type, ""),
       [&] {
         runtime->ApplySetAsFollowerBehavior(rat()->get<AIController>(), QD_SpawnBehaviorData());
       }},
      {ofRat(Fields::HealthValue, "2", Compare::Less), [] { rat()->HP = 1; }},
      {ofRat(Fields::HealthPercent, "50", Compare::Less), [] { rat()->HP = 1; }},
      {ofRat(Fields::ManaValue, "2", Compare::Less), [] { rat()->ST = 1; }},
      {ofRat(Fields::ManaPercent, "50", Compare::Less), [] { rat()->ST = 1; }},
      {ofRat(Fields::Faction, "Human"), [] { takeSide(*rat(), c::Factions::Human); }},
      {ofRat(Fields::SpecialProperty, ""), [] { rat()->isShadow = true; }},
      {ofRat(Fields::HasEffect, "Control"),
       [] {
         const auto spell = engine::makeAsset<Debuff>();
         spell->debuffType = DebuffTypes::Control;
         spell->time(3);
         rat()->AddEffect(spell);
       }},
      {ofRat(Fields::MobClass, "undead"), [] { rat()->mobClass = MobClassess::undead; }},
      {ofRat(Fields::MobPriority, "elite"), [] { rat()->mobPriority = MobPriority::elite; }},
      {nobody(QD_CreatureCountScopes::WholeMap), killRat},
      {nobody(QD_CreatureCountScopes::Zone), killRat},
      {nobody(QD_CreatureCountScopes::Group), killRat},
      {{.type = Conditions::ElapsedTimeCompare,
        .floatParam = 2,
        .compareType = Compare::GreaterOrEqual},
       [&] { play(2); }},
      {{.type = Conditions::TriggerCompleted, .stringParam = "signal"},
       [&] { runtime->EmitCustomEvent("signal"); }},
      {gone("barrel", States::Exists), [&] { breakApart("barrel"); }},
      {ofVariable, [&] { breakApart("barrel"); }},
      {gone("barrel", States::Active), [&] { object("barrel")->setActive(false); }},
      {gone("gong", States::UsableObjectEnabled),
       [&] { part<UsableObject>("gong")->SetScenarioInteractionEnabled(false); }},
      {gone("furnace", States::HasContainer), [&] { breakApart("furnace"); }},
      {gone("barrel", States::ContainerAlive), [&] { breakApart("barrel"); }},
  };
  // Three types cover many cases each, so their names include the case, for example
  // "ObjectStateCompare Exists". Without that, one row would seem to cover the whole type.
  const auto nameOf = [](const Condition& condition) {
    const std::string name = engine::enumName(condition.type);
    switch (condition.type) {
      case Conditions::CreaturePropertiesCompare:
        return name + " " + engine::enumName(condition.creatureParam);
      case Conditions::CreatureCountCompare:
        return name + " " + engine::enumName(condition.creatureCountScope);
      case Conditions::ObjectStateCompare:
        return name + " " + engine::enumName(condition.objectStateCompareKind);
      default:
        return name;
    }
  };
  // The bare names of those three types are taken out of the known ones and replaced by one name
  // per case, matching what nameOf() gives.
  std::set<std::string> known, played;
  addMembers<Conditions>(known);
  for (const Conditions type : {Conditions::CreaturePropertiesCompare,
                                Conditions::CreatureCountCompare, Conditions::ObjectStateCompare})
    known.erase(engine::enumName(type));
  addMembers<Fields>(known, "CreaturePropertiesCompare ");
  addMembers<QD_CreatureCountScopes>(known, "CreatureCountCompare ");
  addMembers<States>(known, "ObjectStateCompare ");
  for (const auto& [condition, happens] : rows) {
    const std::string name = nameOf(condition);
    played.insert(name);
    const auto asked = trigger({Events::OnCustomEvent, "ask"}, {leaf(add("steps", "1"))});
    asked->conditions = {make_shared<Condition>(condition)};
    // Does nothing itself. The row for TriggerCompleted needs a trigger with a known id that can
    // run to its end.
    const auto signal = trigger({Events::OnCustomEvent, "signal"}, {});
    signal->id = "signal";
    // Asks the same condition at the start of the map. Where it already holds, this adds a step
    // before the test asks, so AlwaysTrue ends at 2. In the other rows it must add nothing, and
    // they end at 1.
    const auto atOnce = trigger({Events::OnMapStart}, asked->actionFlowRoots);
    atOnce->conditions = asked->conditions;
    // Local variables belong to one trigger, so both triggers that ask need their own "mine".
    asked->localVariables = atOnce->localVariables = {make_shared<QD_ScenarioVariable>(
        QD_ScenarioVariable{.id = "mine",
                            .valueType = QD_ScenarioVariable::ValueTypes::Object,
                            .defaultValue = "barrel"})};
    open({asked, signal, atOnce});
    // Takes a new snapshot of the trigger's variables at each call, so that the second check sees
    // what has changed since the first.
    const auto isButtonShown = [&] {
      QD_ScenarioCustomMenuVariableSnapshot menu;
      menu.CopyFrom(runtime, runtime->FindTriggerById(asked->id));
      return runtime->AreAllConditionsMetForMenu(menu, asked->conditions);
    };
    const bool isAlwaysSo = condition.type == Conditions::AlwaysTrue;
    if (!isAlwaysSo) {
      // The condition must fail first, or holding later would prove nothing. For the row about
      // elapsed time this works because open() plays just 0.5 seconds of the 2 it asks for, and
      // the row then plays 2 more.
      runtime->EmitCustomEvent("ask");
      EXPECT_EQ(valueOf("steps"), "0") << name;
      EXPECT_FALSE(isButtonShown()) << name;
    }
    happens();
    play(0.05f);
    runtime->EmitCustomEvent("ask");
    EXPECT_EQ(valueOf("steps"), isAlwaysSo ? "2" : "1") << name;
    EXPECT_TRUE(isButtonShown()) << name;
  }
  EXPECT_EQ(played, known) << "a new condition needs its row";
}

// Tests each action on a running map, and at its start, where changes to creatures must last, too.
TEST_F(ScenarioParts, eachActionIsDone) {
  using OfCreature = QD_EditCreatureOperations;
  using OfObject = QD_EditObjectOperation;
  using OfObjective = QD_ScenarioObjectiveOperationType;
  // Describes an action and how to recognise its effect. isDone must be false before the action
  // has run and true afterwards, so it has to look at something the action changes, not at
  // something that holds anyway.
  struct Row {
    Action action;
    std::function<bool()> isDone;
    float seconds = 0.2f;
    // An action to run before the tested one. RestoreHP, for instance, can lift the rat above 100
    // only after ModifyMaxHP has raised its limit.
    std::optional<Action> first = {};
  };
  const auto ofRat = [](OfCreature operation, float value = 0) {
    Action action{.type = Actions::EditCreature,
                  .editCreatureSource = QD_CreatureSelectionSource::MapCreature,
                  .editCreatureMapCreatureId = "rat",
                  .editCreatureOperation = operation,
                  .editCreatureValue = value,
                  .editCreatureZoneId = "yard"};
    action.editCreaturePropertiesSnapshot.creaturePropertiesConfigured = true;
    action.editCreaturePropertiesSnapshot.creatureFaction = int(c::Factions::Human);
    return action;
  };
  // The false switches things off in the rows for SetActive and SetUsableObjectEnabled. The
  // command and the 77 health matter to one operation each and are filled in for all.
  const auto ofObject = [](const char* id, OfObject operation) {
    Action action{.type = Actions::EditObject,
                  .editObjectUniqueId = id,
                  .editObjectOperation = operation,
                  .editObjectBoolParam = false,
                  .editObjectCommandId = "door.open"};
    action.editObjectPropertiesSnapshot.containerHpConfigured = true;
    action.editObjectPropertiesSnapshot.containerHp = 77;
    return action;
  };
  // Visible is false in each of these actions, yet the row for SetObjective expects its line on
  // the screen. Just SetVisible is meant to obey that field.
  const auto objective = [](OfObjective operation) {
    return Action{.type = Actions::ScenarioObjectiveOperation,
                  .scenarioObjectiveOperation = operation,
                  .scenarioObjectiveText = "Find the well",
                  .scenarioObjectiveCompleted = operation == OfObjective::SetCompleted,
                  .scenarioObjectiveVisible = false};
  };
  const Action aim = objective(OfObjective::SetObjective);
  const auto hasSteps = [&](const char* steps) { return valueOf("steps") == steps; };
  // The slot is also inactive before an objective was set. Asking for 1111 as well makes sure that
  // the flow has run to its end, and keeps this false until then.
  const auto isAimGone = [&] { return hasSteps("1111") && !Objectives::IsSlotActiveForDisplay(0); };
  const auto isRatDead = [] { return !rat() || !rat()->alive; };
  const auto guest = make_shared<QD_SpawnCreatureEntryData>();
  guest->prefabPath = "Mobs/GoblinThief";
  QD_List<QD_SpawnObjectEntryData> crates;
  for (const char* id : {"first", "second"}) {
    // Each box would store itself in the global "thing" when it is spawned. With the second one
    // dropped below, the variable must change from its default "second" to "first".
    crates.push_back(make_shared<QD_SpawnObjectEntryData>());
    crates.back()->prefabPath = "Objects/Box";
    crates.back()->scenarioSpawnObjectId = id;
    crates.back()->savedObjectVariableScope = Global;
    crates.back()->savedObjectVariableId = "thing";
  }
  crates.pop_back();  // the variable still refers to the other one

  // The row for Wait plays on inside its check. After 0.2 seconds the sum must still be 11,
  // because the flow waits before adding 100, and one second later it must be 1111. Started with
  // the map, the flow has waited 0.7 seconds by the first look, still less than its 1.
  const Row rows[] = {
      {{.type = Actions::Wait, .floatParam = 1},
       [&] { return hasSteps("11") && (play(1), hasSteps("1111")); }},
      {{.type = Actions::StartTimer, .stringParam = "bell", .floatParam = 0.1f},
       [&] { return valueOf("heard") == "1"; }},
      {{.type = Actions::SpawnCreature,
        .spawnTarget = QD_SpawnCreatureTargetTypes::InCustomZone,
        .spawnCustomZoneId = "yard",
        .spawnCreatureGroupKey = "guests",
        .spawnCreatureEntries = {guest}},
       [&] { return runtime->GetAliveMembersCount("guests") == 1; }},
      {add("heard", "5"), [&] { return valueOf("heard") == "5"; }},
      {{.type = Actions::Victory}, [] { return DeathScreenNew::isOpen(); }, 8},
      {{.type = Actions::Defeat}, [] { return DeathScreenNew::isOpen(); }, 4},
      {{.type = Actions::EmitCustomEvent, .stringParam = "horn"},
       [&] { return valueOf("heard") == "1"; }},
      {{.type = Actions::ShowMessage, .stringParam = "Beware!", .floatParam = 2},
       [] {
         // Checks the words too, because a different message on the screen would also count as
         // displayed.
         return FloorMessages::IsMessageDisplayed() &&
                FloorMessages::Instance->rich_messageText->text().find("Beware!") !=
                    std::string::npos;
       }},
      {{.type = Actions::ShowNotification, .stringParam = "A noise", .floatParam = 2},
       [] {
         return std::ranges::any_of(engine::findAll<NotificationPopup>(), [](const auto& popup) {
           return popup->text_message->text() == "A noise";
         });
       }},
      {ofRat(OfCreature::RestoreHP, 200), [] { return rat()->HP > 100; }, 0.2f,
       ofRat(OfCreature::ModifyMaxHP, 100)},
      {ofRat(OfCreature::RestoreMP, 200), [] { return rat()->ST > 100; }, 0.2f,
       ofRat(OfCreature::ModifyMaxMP, 100)},
      {ofRat(OfCreature::ModifyMaxHP, 100), [] { return rat()->HP_max() > 100; }},
      {ofRat(OfCreature::ModifyMaxMP, 100), [] { return rat()->ST_max() > 100; }},
      {ofRat(OfCreature::ModifyDamage, 100), [] { return rat()->attackDamage > 100; }},
      {ofRat(OfCreature::SetPhysicalSize, 2), [] { return rat()->object().localScale().x == 2; }},
      {ofRat(OfCreature::TeleportToZone),
       [] {  // it runs away at once, but this is its new home
         // The home must be exactly the middle of the zone, while the rat itself may have run up
         // to 4 away from it.
         const engine::Vec2 yard{6, 5}, home = rat()->get<AIController>()->startPosition;
         return home == yard && (engine::Vec2(rat()->object().position()) - yard).length() < 4;
       }},
      {ofRat(OfCreature::KillInstantly), isRatDead},
      {ofRat(OfCreature::EditProperties), [] { return rat()->faction == c::Factions::Human; }},
      {{.type = Actions::AddPerkProgress,
        .addPerkProgressFullUpgrade = false,
        .addPerkProgressValue = "1"},
       [&] { return hero->ClearCounterProgress() == 1; }},
      {{.type = Actions::SpawnObject, .spawnObjectEntries = crates},
       [&] { return valueOf("thing") == "first" && object("first"); }},
      {ofObject("barrel", OfObject::SetActive), [&] { return !object("barrel")->isActive(); }},
      {ofObject("furnace", OfObject::DestroyObject),
       [&] { return !object("furnace") && !engine::findFirst<UO_ItemSmelting>(); }},
      {ofObject("gong", OfObject::SetUsableObjectEnabled),
       [&] { return !part<UsableObject>("gong")->scenarioInteractionEnabled; }},
      {ofObject("door", OfObject::RunObjectCommand),
       [&] { return part<UO_Door>("door")->IsOpened(); }},
      {ofObject("barrel", OfObject::EditProperties),
       [&] { return part<Container>("barrel")->hp == 77; }},
      {aim,
       [] {
         const auto line = engine::findByName("questLine1");
         return line && line->child("text")->get<engine::Label>()->text() == "Find the well";
       }},
      {objective(OfObjective::SetCompleted), [] { return Objectives::GetSlotCompleted(0); }, 0.2f,
       aim},
      {objective(OfObjective::ClearObjective), isAimGone, 0.2f, aim},
      {objective(OfObjective::ClearAllObjectives), isAimGone, 0.2f, aim},
      {objective(OfObjective::SetVisible), isAimGone, 0.2f, aim},
      {{.type = Actions::ShowCustomButtons,
        .showCustomButtonsPanelId = "question",
        .showCustomButtonsCallbackEventId = "answer",
        .showCustomButtonsEntries = {make_shared<QD_CustomMenuButtonData>(
            QD_CustomMenuButtonData{.buttonId = "yes", .textRaw = "Yes"})}},
       [] { return QD_ScenarioCustomMenuController::Instance->IsOpen(); }},
      {{.type = Actions::StopExecution}, [&] { return hasSteps("11"); }},
      {{.type = Actions::Break}, [&] { return hasSteps("1011"); }},
      {{.type = Actions::Continue}, [&] { return hasSteps("1021"); }},
  };
  const auto nameOf = [](const Action& action) {
    const std::string name = engine::enumName(action.type);
    switch (action.type) {
      case Actions::EditCreature:
        return name + " " + engine::enumName(action.editCreatureOperation);
      case Actions::EditObject:
        return name + " " + engine::enumName(action.editObjectOperation);
      case Actions::ScenarioObjectiveOperation:
        return name + " " + engine::enumName(action.scenarioObjectiveOperation);
      default:
        return name;
    }
  };
  std::set<std::string> known, played;
  addMembers<Actions>(known);
  for (const Actions type :
       {Actions::EditCreature, Actions::EditObject, Actions::ScenarioObjectiveOperation})
    known.erase(engine::enumName(type));
  addMembers<OfCreature>(known, "EditCreature ");
  addMembers<OfObject>(known, "EditObject ");
  addMembers<OfObjective>(known, "ScenarioObjectiveOperation ");

  // Plays each row twice, on a running map and as part of its start. The second catches changes to
  // creatures that the rest of the start would overwrite.
  for (const auto& [action, isDone, seconds, first] : rows)
    for (const bool atStart : {false, true}) {
      const std::string name = nameOf(action) + (atStart ? " at the start" : "");
      played.insert(nameOf(action));
      // Each step adds its own digit, so the sum tells which ones ran. Undisturbed it is 1 + 10 +
      // 100 + 1000 = 1111. StopExecution leaves 11, and Break skips the 100 but not what follows
      // the loop, which gives 1011. Continue gets two rounds, so that going on with the next one
      // shows: 1 + 10 + 10 + 1000 = 1021.
      const auto loop = make_shared<QD_ActionNode>(QD_ActionNode{
          .kind = QD_ActionNodeKind::Loop,
          .loopCount = action.type == Actions::Continue ? 2 : 1,
          .loopBody = {leaf(add("steps", "10")), leaf(action), leaf(add("steps", "100"))}});
      QD_List<QD_ActionNode> flow = {leaf(add("steps", "1")), loop, leaf(add("steps", "1000"))};
      // Goes before the first step and adds nothing to the sum, so the expected numbers stay the
      // same.
      if (first) flow.insert(flow.begin(), leaf(*first));
      const Event go = atStart ? Event{Events::OnMapStart} : Event{Events::OnCustomEvent, "go"};
      // The extra triggers listen for what some actions cause: the timer "bell" and the event
      // "horn" raise "heard" to 1. The one for "answer" does nothing and just gives the menu a
      // trigger that listens to it.
      open({trigger(go, flow), trigger({Events::OnTimerElapsed, "bell"}, {leaf(add("heard", "1"))}),
            trigger({Events::OnCustomEvent, "horn"}, {leaf(add("heard", "1"))}),
            trigger({Events::OnCustomMenuChoice, "answer"}, {})});
      if (!atStart) {
        // Not possible at the start of the map, where the action may already have had its effect
        // during open().
        EXPECT_FALSE(isDone()) << name;
        runtime->EmitCustomEvent("go");
      }
      play(seconds);
      EXPECT_TRUE(isDone()) << name;
    }
  EXPECT_EQ(played, known) << "a new action needs its row";
}

TEST_F(ScenarioParts, aNewCreatureHasTheHealthOfItsLevel) {
  open({});
  const auto guest = make_shared<QD_SpawnCreatureEntryData>();
  // This is below the 40 that the condition asks for, so the check passes only if the level has
  // been counted in.
  guest->prefabPath = "Mobs/GoblinThief";  // 16 health at level 0
  guest->scenarioSpawnMapCreatureId = "guest";
  guest->creaturePropertiesConfigured = true;
  guest->creatureLevelingType = 1;
  guest->creatureLevelVar1 = 20;
  const QD_List<QD_ConditionData> isStrong = {
      make_shared<Condition>(Condition{.type = Conditions::CreaturePropertiesCompare,
                                       .compareType = QD_CompareTypes::Greater,
                                       .compareValue = "40",
                                       .creatureSource = QD_CreatureSelectionSource::MapCreature,
                                       .creatureMapCreatureId = "guest",
                                       .creatureParam = QD_CreatureConditionParams::HealthValue})};
  runtime->start(runtime->ExecuteAction(
      nullptr,
      make_shared<Action>(Action{.type = Actions::SpawnCreature, .spawnCreatureEntries = {guest}}),
      {}, nullptr));
  // Asked before a single frame has passed, because a condition right after the spawning must
  // already see the full health. The second check, 6 frames later, makes sure that the creature's
  // own start doesn't set it back.
  EXPECT_TRUE(runtime->AreAllConditionsMetForMenu({}, isStrong));
  play(0.1f);
  EXPECT_TRUE(runtime->AreAllConditionsMetForMenu({}, isStrong));
}
