#pragma once

#include "engine/core/component.h"
#include "game/foundation/constants.h"

// The Paladin's thrown hammer, which returns to him.
class PaladinHummer : public engine::Component {
 public:
  static constexpr float HummerRotationDegPerSec = 2700;

  engine::Ref<engine::SceneObject> hummer;  // the part that spins
  engine::Ref<engine::SceneObject> parent;  // the paladin
  c::Factions targetFaction = c::Factions::Human;
  float timeToActive = 0;  // seconds before it returns
  bool follow = false;     // follows the hero instead of flying to where he was
  engine::Ref<engine::Body> rigid;
  engine::Vec3 targetPos;
  engine::Ref<engine::SceneObject> targetTransform;
  float time = 0;  // seconds since it was thrown

  void enabled() override;
  void frame() override;
  void triggerEntered(engine::Collider& other) override;

 private:
  bool isOfFriend() const;
  engine::Routine TimedDamage();
  void SendDamage(engine::Collider& struck, float percent);
};
