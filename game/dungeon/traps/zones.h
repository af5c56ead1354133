#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"

// Gives an element to projectiles that fly through it: fire above a brazier.
class OnTriggerArrowDamageType : public engine::Component {
 public:
  c::DamageTypes damageType = c::DamageTypes::Fire;
  engine::Ref<engine::SceneObject> onActivate_go;  // shown then
  bool moveOnActivate_toArrowPosition = true;
  std::vector<engine::Ref<engine::Sound>> onActivate_sfx;

  void Activate(ArrowController& arrow);
};

// A puddle that poisons whoever stands in it.
class PoisonTrigger : public engine::Component {
 public:
  void triggerStayed(engine::Collider& other) override;
};
