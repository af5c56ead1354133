#include "game/combat/controller/controller.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/wind_up.h"
#include "tests/monsters/den.h"

using engine::AnimatorState;
using engine::Ref;
using engine::SceneObject;

namespace {

std::vector<Ref<SceneObject>> allBosses() {
  std::vector<Ref<SceneObject>> all;
  for (const Ref<BossAI>& boss : engine::resources::all<BossAI>())
    if (const auto body = boss->get<Mob>(); body && !body->creatureID.empty())
      all.push_back(&boss->object());
  return all;
}

bool hurts(const engine::ClipEvent& event) {
  return event.time > 0 && !event.operation.starts_with("Play") &&
         !event.operation.starts_with("Spawn") && !event.operation.starts_with("Shake") &&
         !event.operation.starts_with("Get") && !event.operation.ends_with("Heal");
}

// One lives in a wall.
bool rests(const engine::Animator& animator) {
  return animator.state() == "Idle" || animator.state() == "Hidden";
}

}  // namespace

// All that its own graph adds: whatever strikes is announced first, and each movement ends.
TEST_F(Den, bossesAnnounceTheirMovesAndAreFreeAfterThem) {
  const auto bosses = allBosses();
  ASSERT_FALSE(bosses.empty());
  for (const Ref<SceneObject>& model : bosses) {
    const Ref<engine::AnimatorGraph> graph = model->get<engine::Animator>()->graph;
    for (const AnimatorState& state : graph->layers.at(0).states) {
      if (state.on.empty()) continue;
      SCOPED_TRACE(model->name + ", " + state.on);
      const auto boss = engine::spawn(model, {engine::Vec2{10, 10}});
      const auto ai = boss->get<BossAI>();
      ai->setEnabled(false);
      engine::Animator& animator = *boss->get<engine::Animator>();
      pass(2);  // some rise first
      const bool isSwitch = std::ranges::any_of(graph->parameters, [&](const auto& p) {
        return p.name == state.on && p.kind == engine::AnimatorParameter::Kind::Bool;
      });
      isSwitch ? animator.set(state.on, true) : animator.trigger(state.on);
      bool entered = false, held = false;
      float warned = 0, lasted = 0;
      for (; lasted < 10 && !(entered && rests(animator)); lasted += 0.02f) {
        game.frame();
        if (animator.state() == state.name) entered = true;
        if (isSwitch && entered && animator.stateTime() > 0.9f) animator.set(state.on, false);
        held |= ai->staing == 0;
        if (boss->get<WindUp>()->isWindingUp()) warned += 0.02f;
      }
      EXPECT_TRUE(entered);
      EXPECT_LT(lasted, 10) << "seconds";
      EXPECT_TRUE(held);
      EXPECT_EQ(ai->staing, 1);
      EXPECT_TRUE(ai->canMove);
      if (std::ranges::any_of(state.events, hurts)) EXPECT_GE(warned, 0.3f);
      destroy(boss);
      game.frame();
    }
  }
}
