#include "game/combat/hit/lightning_combat_controller.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/lightning.h"
#include "engine/scene/scene_object.h"

COMPONENT(LightningCombatController)

void LightningCombatController::CreateBolt(engine::Vec2 start, engine::Vec2 end, float scaleMod) {
  CreateBolt(3, start, end, scaleMod, {0.2f, 0.4f, 1, 1});
}

// The bolts flicker one after another, for about a third of a second in total.
void LightningCombatController::CreateBolt(int count, engine::Vec2 start, engine::Vec2 end,
                                           float scaleMod, engine::Colour color) {
  const auto drawer = get<engine::Lightning>();
  if (!drawer) return;
  engine::Random& random = engine::cosmeticRandom();
  const float base = std::max(0.3f / static_cast<float>(std::max(count, 1)), 1 / 30.f);
  float delay = 0;
  for (int i = 0; i < count; ++i) {
    drawer->strike({.start = start,
                    .end = end,
                    .lifetime = i == count - 2 ? base : base * random.range(0.8f, 1.2f),
                    .delay = delay,
                    .width = 0.07f * scaleMod,
                    .glow = 0.2f * scaleMod,
                    .colour = color});
    delay += base * random.range(0.4f, 1.2f);
  }
}
