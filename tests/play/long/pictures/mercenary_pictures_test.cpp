/*
 * Photographs mercenaries in the middle of their special attacks, then a scene of spells, each at
 * a fixed moment after loading.
 */
#include "engine/scene/scene.h"
#include "game/monsters/ai/ai_controller.h"
#include "tests/play/long/pictures/pictures.h"

TEST_F(Pictures, ofMercenariesAndSpells) {
  engine::scenes::load("sandbox_mercenaries");
  game.run(2);
  for (const auto& mercenary : engine::findAll<AIController>()) {
    // Each attack is started only on mercenaries that have the matching effect.
    if (mercenary->darkFlame) mercenary->WizSpecial(true);
    if (mercenary->BersMoveToTargetTrail) mercenary->BersRotateAttackLoop(true);
  }
  game.run(0.7);
  take("mercenaries");
  engine::scenes::load("sandbox_spells");
  game.run(1.25);
  take("spells");
}
