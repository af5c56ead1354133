/*
 * Places one object for each saveable template that has a path and is no creature, then loads and
 * saves them twice. No record may claim a value of its own.
 */
#include "engine/assets/resources.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/saveable.h"
#include "tests/maps/editor_scene.h"

// Placed objects must only differ from their templates in what the author has changed.
TEST_F(EditorScene, takesNoTemplateForAChangedOne) {
  for (const auto& saving : engine::resources::all<SavingObject>()) {
    if (saving->path.empty() || saving->get<Creature>()) continue;
    DungObject& record = map->savingObjects.emplace_back();
    const int place = int(map->savingObjects.size());
    record.path = saving->path;
    // Spreads the objects in rows of 20. The 21st has place 21 and gets x = 1 * 333 + 17 = 350 and
    // y = 1 * 333 + 9 = 342.
    record.posInt = {place % 20 * 333 + 17, place / 20 * 333 + 9};
    record.rotZ = place % 360;
    record.szInt = {100, 100};
  }
  // The second round loads what the first one saved.
  for (int round = 1; round <= 2; ++round) {
    afterRound();
    for (const DungObject& record : map->savingObjects)
      EXPECT_FALSE(record.containerHpConfigured || record.trapDamageConfigured ||
                   record.trapAnimationSpeedConfigured || record.trapRotationSpeedConfigured ||
                   record.objectSpriteColorConfigured || record.objectLightColorConfigured)
          << record.path << " in round " << round;
  }
  EXPECT_TRUE(saved() == afterRound());
}
