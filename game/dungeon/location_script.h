#pragma once

#include "engine/core/component.h"

// Base of the scripts of single places.
class LocationManager : public engine::Component {
 public:
  NESTED_ENUM(SecretChestTypes, NONE = 0, Manual = 1, InDeadEnd = 2, NearPlayer = 3)

  engine::Ref<engine::SceneObject> secretChest;  // of the kind NearPlayer: its template
  engine::Ref<engine::Sound> sfx_secretChestSpawn;
  SecretChestTypes secretChestType = SecretChestTypes::NONE;
  bool autoFindGates = true;

  virtual void OnPlayerInstanced(engine::Ref<engine::SceneObject> hero) {}
};
