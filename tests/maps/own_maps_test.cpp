#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/maps/browser.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/check/validator.h"

namespace {

template <class E>
std::vector<std::string> missingFrom(const std::set<E>& used) {
  std::vector<std::string> names;
  for (const auto& member : engine::enumTable<E>().members)
    if (!used.contains(E(member.value))) names.push_back(member.name);
  return names;
}

struct Uses {
  std::set<QD_EventData::EventTypes> events;
  std::set<QD_ConditionData::ConditionTypes> conditions;
  std::set<QD_ActionData::ActionTypes> actions;
  std::set<QD_ActionNodeKind> blocks;
  std::set<std::string> texts;  // shown to players

  void add(const QD_List<QD_ConditionData>& list) {
    for (const auto& condition : list) conditions.insert(condition->GetEffectiveConditionType());
  }
  void add(const QD_TriggerData& trigger) {
    events.insert(trigger.eventData.type);
    add(trigger.conditions);
    forEachFlowNode(trigger.actionFlowRoots, [&](QD_ActionNode& node) {
      blocks.insert(node.kind);
      add(node.ifConditions);
      add(node.loopWhileConditions);
      if (node.leafAction) add(*node.leafAction);
    });
  }
  void add(const QD_ActionData& action) {
    using enum QD_ActionData::ActionTypes;
    actions.insert(action.type);
    if (action.type == ShowMessage || action.type == ShowNotification)
      texts.insert(action.stringParam);
    texts.insert({action.scenarioObjectiveText, action.showCustomButtonsTitleRaw,
                  action.showCustomButtonsDescriptionRaw});
    for (const auto& button : action.showCustomButtonsEntries) {
      texts.insert({button->textRaw, button->disabledReasonRaw});
      for (const auto& cost : button->costs) texts.insert(cost->labelRaw);
    }
  }
};

void enter(const std::string& map) {
  FileBasedPrefs::SetString(keys::customMapDATA,
                            engine::resources::find<engine::TextAsset>(map)->text);
  engine::scenes::load("CUSTOM_MAP");
  engine::Game::current()->run(0.5);
}

}  // namespace

// Map authors use them as examples.
TEST(OwnMaps, thoseOfTheGameAreSoundAndUseAllThatScenariosCanDo) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  const auto browser = engine::resources::find<engine::SceneObject>("ui/maps/browser");
  Uses uses;
  for (const auto& text : browser->get<QD_InGameBrowser>()->_builtinMaps) {
    SCOPED_TRACE(engine::resources::pathOf(*text));
    enter(engine::resources::pathOf(*text));
    ASSERT_TRUE(CustomMapManager::Current());
    QuarrydeepMap& map = *CustomMapManager::Current()->CurrentMap;
    for (const auto& issue :
         QD_ScenarioValidator::Validate(&map, QD_CustomMenuCostUse::Play).issues)
      ADD_FAILURE() << issue.message;
    uses.texts = {CustomMapManager::Current()->title};
    for (const auto& trigger : map.scenarioData.triggers) uses.add(*trigger);
    for (const std::string& text : uses.texts)
      if (!text.empty() && !text.starts_with("{{"))
        EXPECT_TRUE(
            engine::texts::isKnown("OwnMaps/" + CustomMapManager::Current()->mapId + "/" + text))
            << text << " is not translated";
  }
  const std::vector<std::string> none;
  EXPECT_EQ(missingFrom(uses.events), none);
  EXPECT_EQ(missingFrom(uses.conditions), none);
  EXPECT_EQ(missingFrom(uses.actions), none);
  EXPECT_EQ(missingFrom(uses.blocks), none);
}

TEST(OwnMaps, aPlankThatAppearsOpensAWayOverDeepWater) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  enter("Maps/DrownedChapel");
  const auto leadsOver = [] { return engine::PathGrid::Instance->connected({25, 12}, {25, 24}); };
  EXPECT_FALSE(leadsOver());
  for (const auto& plank : engine::findAll<ObjectBridge>(engine::SceneObject::Inactive::Include))
    plank->object().setActive(true);
  game.run(0.5);
  EXPECT_TRUE(leadsOver());
}

TEST(OwnMaps, aLeverCanBePulledAgainWithoutLeavingIt) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  enter("Maps/AstronomersHouse");
  GameManager::localHero()->object().position({39.5f, 14.8f});
  game.run(0.5);
  const auto flame = engine::findByName("Frozen flame 1");
  for (const bool isFrozen : {false, true, false}) {
    for (const bool down : {true, false}) {
      engine::input::fake::key("E", down);
      game.run(0.2);
    }
    EXPECT_EQ(flame->isActive(), isFrozen);
  }
}
