// The scenario must get all events of the map, with their details.
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/zone.h"
#include "tests/scenario/played.h"

namespace {

// Tests add their triggers with when() before begin() starts the scenario. What the triggers did
// is then read with said(), and the values they got with heard() or valueOf().
class ScenarioEvents : public PlayedScenario {
 protected:
  // Reads a variable of the newest trigger.
  std::string heard(const char* variable) {
    // A trigger whose values are read this way must be the last one added.
    return valueOf(variable, scenario.triggers.back().get());
  }
};

}  // namespace

TEST_F(ScenarioEvents, deathsAndEmptyGroups) {
  when(Events::OnCreatureGroupCleared, " wave ", {say("cleared ")});
  when(Events::OnUnitDied, "", {say("died ")});
  begin();
  // The key is written as " wave", " wave " and "wave " in this test. Spaces at its ends must not
  // matter, or the three would name different groups.
  const auto wave = runtime.GetOrCreateCreatureGroupState(" wave");
  const auto kill = [&](Controller& victim, engine::Ref<Controller> killer) {
    victim._creature->SetDamage(100000, {.critical = 0, .notPlayerDamage = true, .source = killer});
  };
  const auto killer = enter<AIController, Mob>({.at = {9, 9}});
  killer->_creature->creatureID = "wolf";
  // The same group is filled and emptied twice. With clearedEmitted set back before the kills,
  // both rounds must end with "cleared ".
  for (int round = 0; round < 2; ++round) {
    const auto a = enter<AIController, Mob>({}), b = enter<AIController, Mob>({.at = {3, 0}});
    a->_creature->creatureID = "rat";
    Runtime::RegisterCreatureGroupMember(wave, a);
    Runtime::RegisterCreatureGroupMember(wave, b);
    wave->clearedEmitted = false;
    // Empties the log, so that the next said() lists only what follows from the kill.
    said();
    kill(*a, killer);
    EXPECT_EQ(heard("event_deadCreature") + heard("event_killerCreature"), "ratwolf");
    EXPECT_EQ(runtime.GetCreatureCount(QD_CreatureCountScopes::Group, "", "wave ",
                                       QD_CreatureCountFactionFilters::Any),
              1);
    // One of two members is still alive, so the death is reported but the group does not count as
    // cleared.
    steps(2);
    EXPECT_EQ(said(), "died ");
    // Switching the runtime off and on must neither lose the group nor double its reports: the
    // next death still gives one "died " and then one "cleared ".
    runtime.setEnabled(false);
    runtime.setEnabled(true);
    // Without a killer the event's variable still exists, and reads as "null".
    kill(*b, nullptr);
    EXPECT_EQ(heard("event_killerCreature"), "null");
    steps(3);
    EXPECT_EQ(said(), "died cleared ");
  }
}

TEST_F(ScenarioEvents, aDefeatKillsAllWhoPlayHere) {
  GameManager& run = engine::createObject("run")->add<GameManager>();
  for (const float x : {0.f, 3.f}) {
    const auto hero = enter<PlayerController, Character>({.at = {x, 0}});
    hero->_creature->Immortal = true;  // as while rolling, or after being revived
    run.playerList.push_back(engine::as<Character>(hero->_creature));
  }
  when(Events::OnUnitDied, "", {say("died ")});
  begin();
  said();
  // Both heroes must die although they are immortal, with one event for each. No step of the game
  // runs before the events are read.
  runtime.HandleDefeat();
  EXPECT_EQ(said(), "died died ");
}

TEST_F(ScenarioEvents, zonesObjectsAndReturns) {
  const auto object = engine::createObject("statue");
  // No id is set here, yet the trigger below waits for "main_objective", so this is what the
  // object must report by default.
  object->add<QD_ScenarioObjectiveObject>();
  const auto place = engine::createObject("place");
  place->layer = 17;
  place->add<engine::BoxCollider>().size({2, 2});
  QD_ScenarioZone& zone = place->add<QD_ScenarioZone>();
  zone.SetZoneId("gate");
  zone.SetTriggerColliderEnabled(true);
  // The order of the triggers counts. Further down, triggers[2] is taken for the menu choice and
  // triggers[3] for the respawn, and heard() needs the zone's trigger to be the last.
  when(Events::OnObjectDestroyed, "main_objective", {say("destroyed ")});
  when(Events::OnObjectInteracted, "lever", {say("used ")});
  when(Events::OnCustomMenuChoice, "shop", {say("chosen ")});
  when(Events::OnPlayerRespawned, "", {say("back ")});
  when(Events::OnEnterZone, "gate", {say("entered ")});
  begin();
  said();
  const auto walker = enter<AIController, Mob>({.at = {0, 0}});
  walker->_creature->creatureID = "hero";
  // Three steps pass after the walker appears in the zone, but they may give only one event.
  steps(3);
  EXPECT_EQ(said(), "entered ");
  EXPECT_EQ(heard("event_enteredCreature") + heard("event_enteredZoneId"), "herogate");

  runtime.ReportObjectInteracted("lever");
  // An empty id must not set off the trigger for "lever", so "used " comes once for the two
  // reports.
  runtime.ReportObjectInteracted("");
  EXPECT_EQ(said(), "used ");
  engine::destroy(object);
  // The destruction is looked for only after a step of the game, unlike the reports above, which
  // are heard at once.
  steps(1);
  EXPECT_EQ(said(), "destroyed ");

  runtime.ReportPlayerRespawned(&engine::createObject("hero")->add<Character>(),
                                {.DeathCount = 2, .RespawnLocation = "MapStart"});
  // The lines must be counted before said() empties the log. The report sets only two members, so
  // the others show their defaults, such as -1 remaining respawns and infinite ones.
  EXPECT_EQ(countLines("On Player Respawned | event_deathCount=2 event_respawnCount=0 "
                       "event_defeatAfterDeaths=0 event_remainingRespawns=-1 "
                       "event_hasInfiniteRespawns=true event_respawnLocation=MapStart"),
            1);
  EXPECT_EQ(valueOf("event_deathCount", scenario.triggers[3].get()), "2");
  EXPECT_EQ(said(), "back ");
  runtime.EmitCustomMenuChoice("shop", {.ButtonId = "buy", .ButtonIndex = 1});
  EXPECT_EQ(valueOf("event_buttonId", scenario.triggers[2].get()), "buy");
  EXPECT_EQ(said(), "chosen ");
}

TEST_F(ScenarioEvents, objectsAreFoundByTheirIds) {
  using enum QD_ObjectStateCompareKind;
  // Both objects claim the id "door". The first one gets it, and the clash is logged once.
  const auto first = engine::createObject("first"), second = engine::createObject("second");
  first->add<UniqueObjOnScene>().SetID("door");
  second->add<UniqueObjOnScene>().SetID("door");
  begin();
  EXPECT_EQ(countLines("Duplicate UniqueObjOnScene uniqueID on map: 'door'"), 1);
  engine::Ref<UniqueObjOnScene> found;
  EXPECT_TRUE(runtime.TryGetUniqueObjectForScenario("door", found));
  EXPECT_EQ(&found->object(), first.get());
  // An inactive object still exists, it is just not active.
  first->setActive(false);
  EXPECT_TRUE(runtime.EvaluateObjectStateCompareActual("door", Exists));
  EXPECT_FALSE(runtime.EvaluateObjectStateCompareActual("door", Active));
  // The second object does not inherit the id when the first is gone. It is found only after it
  // has been registered under that id below.
  engine::destroy(first);
  steps(1);
  EXPECT_FALSE(runtime.EvaluateObjectStateCompareActual("door", Exists));
  runtime.RegisterSpawnedScenarioObject(second, "door");
  EXPECT_TRUE(runtime.EvaluateObjectStateCompareActual("door", Active));
}
