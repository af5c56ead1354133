#pragma once

#include "engine/core/component.h"
#include "engine/core/types/values.h"

// Stands where the secret chest of a generated floor will be. All players see it, and a saved floor
// keeps it; a chest that is merely switched off would be missing in both.
class VeiledChest : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> chest;   // template
  engine::Ref<engine::SceneObject> effect;  // template, as the veil lifts
  engine::LocalText hint;                   // for heroes who come near

  void created() override;
  void triggerEntered(engine::Collider& other) override;
  // The chest; for a player whose word does not count here, what he sees in its place.
  engine::Ref<engine::SceneObject> unveil();
};
