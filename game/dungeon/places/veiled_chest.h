#pragma once

#include "engine/core/component.h"
#include "engine/core/types/values.h"

// Marks the place of a generated floor's secret chest until it appears. All players see it, and
// saves keep it, which would not be so for an inactive chest.
class VeiledChest : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> chest;   // template
  engine::Ref<engine::SceneObject> effect;  // template, shown when the chest appears
  engine::LocalText hint;                   // for heroes who come close

  void created() override;
  void triggerEntered(engine::Collider& other) override;
  // Returns the chest. If another player's game decides, it returns this object instead.
  engine::Ref<engine::SceneObject> unveil();
};
