#include "game/combat/lightning_combat_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(LightningCombatController)

void LightningCombatController::CreateBolt(engine::Vec2 start, engine::Vec2 end, float scaleMod) {
  UNBUILT();
}

void LightningCombatController::CreateBolt(int count, engine::Vec2 start, engine::Vec2 end,
                                           float scaleMod, engine::Colour color) {
  UNBUILT();
}
