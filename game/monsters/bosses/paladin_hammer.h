#pragma once

#include "engine/core/component.h"
#include "game/foundation/constants.h"

// His hammer on its way out and back.
class PaladinHummer : public engine::Component {
 public:
  static constexpr float HummerRotationDegPerSec = 2700;

  engine::Ref<engine::SceneObject> hummer;  // what spins
  engine::Ref<engine::SceneObject> parent;  // to whom it returns
  c::Factions targetFaction = c::Factions::Human;
  float timeToActive = 0;  // seconds on its way out
  bool follow = false;     // the hero, not the place where he was
  engine::Ref<engine::Body> rigid;
  engine::Vec3 targetPos;
  engine::Ref<engine::SceneObject> targetTransform;
  float time = 0;  // seconds of flight

  void enabled() override;
  void frame() override;
  void triggerEntered(engine::Collider& other) override;

 private:
  bool isOfFriend() const;
  engine::Routine TimedDamage();
  void SendDamage(engine::Collider& struck, float percent);
};
