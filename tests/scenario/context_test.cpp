/*
 * Checks that a trigger's local variables follow its event, both as declared in the editor and as
 * values at run time. The first test syncs one trigger under three event types in turn, so each
 * step starts from the list that the last one left.
 */
#include "game/scenario/model/context.h"

#include "tests/scenario/reading.h"

namespace {

using Context = QD_ScenarioEventContext;
using Types = QD_ScenarioVariable::ValueTypes;
using Events = QD_EventData::EventTypes;

std::string localsOf(const QD_TriggerData& trigger) {
  std::string text;
  for (const auto& local : trigger.localVariables)
    text += local->id + ":" + engine::enumName(local->valueType) + "=" + local->defaultValue + " ";
  return text;
}

}  // namespace

TEST(EventContext, localsFollowTheEvent) {
  auto trigger = readRecord<QD_TriggerData>(R"({"eventData": {"type": 2}, "localVariables": [
      {"id": "mine", "defaultValue": "1"}, {"id": "event_buttonIndex", "valueType": 3},
      {"id": "mine", "defaultValue": "2"}, {"id": "event_killerCreature"}]})");
  // Of the two "mine" the later one wins, so its value is 2. The button index does not belong to
  // this event and goes, the killer gets its proper type, and the missing dead creature is
  // appended.
  Context::SyncLocalVariablesForTrigger(trigger);
  EXPECT_EQ(localsOf(trigger),
            "mine:Int=2 event_killerCreature:Creature= event_deadCreature:Creature= ");
  EXPECT_EQ(Context::GetPreferredCreatureVariableIdForTrigger(&trigger), "event_deadCreature");
  EXPECT_TRUE(Context::IsEventContextUiLocked(*trigger.localVariables[1], trigger));
  EXPECT_FALSE(Context::IsEventContextUiLocked(*trigger.localVariables[0], trigger));

  trigger.eventData.type = Events::OnPlayerRespawned;
  Context::SyncLocalVariablesForTrigger(trigger);
  EXPECT_EQ(
      localsOf(trigger),
      "mine:Int=2 event_deathCount:Int=0 event_respawnCount:Int=0 event_defeatAfterDeaths:Int=0 "
      "event_remainingRespawns:Int=0 event_hasInfiniteRespawns:Bool=false "
      "event_respawnLocation:String= ");
  // This event brings no values of its own, so only the author's variable is left.
  trigger.eventData.type = Events::OnMapStart;
  Context::SyncLocalVariablesForTrigger(trigger);
  EXPECT_EQ(localsOf(trigger), "mine:Int=2 ");
}

TEST(EventContext, anEventsValuesReplaceThoseOfTheLastOne) {
  QD_ScenarioValues locals = {{"mine", 1}, {"event_timerId", std::string("t")}};
  Context::ApplyPlayerRespawnContextToLocals(locals,
                                             {.DeathCount = 2, .RespawnLocation = "MapStart"});
  // The timer's id belongs to another event and goes. What stays is "mine" and the six respawn
  // values, seven in all.
  Context::PurgeStaleManagedRuntimeLocals(locals, Events::OnPlayerRespawned);
  EXPECT_EQ(locals.size(), 7u);
  EXPECT_EQ(locals["event_deathCount"], QD_ScenarioValue(2));
  EXPECT_EQ(locals["event_hasInfiniteRespawns"], QD_ScenarioValue(true));

  // 16777217 is 2^24 + 1, the first whole number a float cannot hold, so integers must not pass
  // through one. For Int, the number 2.6 is rounded to 3, but the text "2.5" stays as it is.
  const std::tuple<Types, QD_ScenarioValue, const char*> cases[] = {
      {Types::Float, 2.5f, "2.5"},
      {Types::Float, 1.f / 3, "0.333"},
      {Types::Int, 2.6f, "3"},
      {Types::Int, 16777217, "16777217"},
      {Types::Bool, true, "true"},
      {Types::Float, {}, ""},
      {Types::Bool, std::string("x"), "x"},
      {Types::Int, std::string("2.5"), "2.5"},
      {Types::Int, std::string(" 16777217"), "16777217"}};
  for (const auto& [type, value, text] : cases)
    EXPECT_EQ(Context::FormatValueForContextString(type, value), text);
}
