/*
 * Loads a map and gives tests the means to play it: run frames, use objects, read scenario
 * variables, and find or defeat the living enemies. `SetUp` fetches the runtime and the hero once
 * the map has run for a moment, and the helpers rely on both. A test usually acts, calls `play` to
 * let the game respond, and then checks.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/scenario/runtime/runtime.h"

// The sample map with waves of monsters and a shop.
class TollHouse : public testing::Test {
 protected:
  using Runtime = QD_ScenarioRuntime;
  using Actions = QD_ActionData::ActionTypes;
  using Action = std::shared_ptr<QD_ActionData>;

  // Declared first, so it is destroyed last, after the references below. The fixed seed makes runs
  // repeatable.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<Runtime> runtime;
  engine::Ref<Character> hero;

  void SetUp() override {
    // The log is emptied before loading, so `TearDown` counts errors from loading as well as from
    // the test, but none from earlier tests.
    engine::log::forget();
    engine::scenes::load("sandbox_waves");
    play(0.5f);
    runtime = CustomMapManager::Current()->scenarioRuntime;
    hero = GameManager::Instance->Player_Mine();
    hero->Immortal = true;
    runtime->_debugLogsEnabled = true;
  }
  void TearDown() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Counts 60 frames to a second and drops fractions: 0.5 gives 30 frames, and less than 1/60
  // gives none.
  void play(float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) game.frame();
  }
  // An unknown variable is not reported: the result is then the text of a default value.
  std::string valueOf(const std::string& variable) {
    QD_ScenarioValue value;
    runtime->TryGetVariableValue(nullptr, QD_VariableScopes::Global, variable, value);
    return Runtime::FormatDebugValue(value);
  }
  engine::Ref<engine::SceneObject> object(const std::string& id) {
    engine::Ref<UniqueObjOnScene> found;
    return runtime->TryGetUniqueObjectForScenario(id, found) ? &found->object() : nullptr;
  }
  // `id` must belong to an object with a usable part, because neither lookup is checked.
  void use(const std::string& id) { object(id)->getInChildren<UsableObject>()->OnUse(); }

  // Human creatures are left out, so hired guards do not count. The list is a copy, which lets
  // `defeatWave` kill its members while the game changes its own list.
  static std::vector<engine::Ref<AIController>> wave() {
    std::vector<engine::Ref<AIController>> living;
    for (const auto& ai : GameManager::Instance->mobsAI)
      if (Runtime::IsControllerAlive(ai) && ai->_creature->faction != c::Factions::Human)
        living.push_back(ai);
    return living;
  }
  static void defeat(const engine::Ref<AIController>& ai) {
    ai->_creature->SetDamage(100'000, {.critical = 0,
                                       .notPlayerDamage = true,
                                       .ignoreShield = true,
                                       .ignoreDefencePersent = 100});
  }
  static void defeatWave() {
    for (const auto& ai : wave()) defeat(ai);
  }
  static Action make(QD_ActionData action) {
    return std::make_shared<QD_ActionData>(std::move(action));
  }
};
