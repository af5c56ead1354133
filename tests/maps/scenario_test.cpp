#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/result/death_screen.h"

namespace {

using Events = QD_EventData::EventTypes;

}  // namespace

TEST(OwnMap, itsScenarioHearsWhatHappensThere) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  const auto frames = [&](int n) {
    for (int i = 0; i < n; ++i) game.frame();
  };
  engine::log::forget();
  engine::scenes::load("sandbox_map");
  frames(30);
  const auto manager = CustomMapManager::Current();
  const auto runtime = manager->scenarioRuntime;
  const auto hero = GameManager::Instance->Player_Mine();
  const auto hasRun = [&](const std::string& trigger) {
    return runtime->IsConditionMet(
        nullptr,
        {.type = QD_ConditionData::ConditionTypes::TriggerCompleted, .stringParam = trigger});
  };
  EXPECT_TRUE(runtime->IsScenarioInitialized());

  // The map's own events. Its vault has guards, who must not count as intruders.
  EXPECT_EQ(runtime->GetCreatureCount(QD_CreatureCountScopes::Zone, "vault", "",
                                      QD_CreatureCountFactionFilters::Any),
            2);
  EXPECT_FALSE(hasRun("trespass"));
  hero->object().position({30, 17});
  frames(5);
  EXPECT_TRUE(hasRun("trespass"));
  EXPECT_FALSE(hasRun("hunt"));
  for (const auto& monster : std::vector(GameManager::Instance->mobsAI))
    if (monster->get<QD_ScenarioCreatureGroupMarker>())
      monster->_creature->SetDamage(10000, {.critical = 0, .notPlayerDamage = true});
  frames(5);
  EXPECT_TRUE(hasRun("hunt"));

  // Other events.
  const auto await = [&](Events event, const std::string& filter) {
    manager->CurrentMap->scenarioData.triggers.push_back(std::make_shared<QD_TriggerData>(
        QD_TriggerData{.id = filter, .eventData = {.type = event, .stringParam = filter}}));
  };
  await(Events::OnEnterZone, "doorstep");
  await(Events::OnObjectInteracted, "table");

  const auto place = engine::createObject("doorstep");
  place->layer = 17;
  place->position(hero->object().position());
  QD_ScenarioZone& zone = place->add<QD_ScenarioZone>();
  zone.SetZoneId("doorstep");
  zone.SetTriggerColliderEnabled(true);
  const auto table =
      engine::spawn(engine::resources::find<engine::SceneObject>("Objects/helpTable"),
                    {hero->object().position()});
  UniqueObjOnScene::EnsureOnRootWithPersistedId(table, "table");
  const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"),
                                 {hero->object().position() + engine::Vec3{4, 0, 0}});
  frames(5);
  table->getInChildren<UsableObject>()->OnUse();
  const auto creature = rat->get<Creature>();
  await(Events::OnUnitDied, creature->creatureID);
  creature->SetDamage(10000, {.critical = 0, .notPlayerDamage = true});
  EXPECT_TRUE(hasRun("doorstep"));
  EXPECT_TRUE(hasRun("table"));
  EXPECT_TRUE(hasRun(creature->creatureID));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST(OwnMap, endsWhenItsScenarioSaysSo) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  const auto frames = [&](int n) {
    for (int i = 0; i < n; ++i) game.frame();
  };
  engine::log::forget();
  engine::scenes::load("sandbox_map");
  frames(30);
  engine::findByName("The idol of the well")->get<Container>()->SetDamage(1000, false, true, {});
  frames(120);
  EXPECT_FALSE(DeathScreenNew::isOpen());
  frames(300);
  EXPECT_TRUE(DeathScreenNew::isOpen());

  engine::scenes::load("sandbox_map");
  frames(30);
  EXPECT_FALSE(DeathScreenNew::isOpen());
  CustomMapManager::Current()->scenarioRuntime->HandleDefeat();
  frames(120);
  EXPECT_TRUE(DeathScreenNew::isOpen());
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
