#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"

class BossAI;

// A part of a boss's body with its own health. When it breaks, the boss staggers.
class BodyPartGetDamage : public engine::Component {
 public:
  engine::Ref<BossAI> parentAI;
  std::string getMaxDamageTrigger = "getDamageOnPart";  // of the boss's animator
  int minAttacks = 4;                                   // minimum number of hits to break it
  int _curAttacks = 0;
  float partHP = 30;
  float _curHP = 0;
  float hpReg = 3;                  // per second
  float damageToParentPercent = 1;  // factor; 0: the boss is not hurt
  engine::Ref<engine::SceneObject> particlesOnDamage;
  engine::Ref<engine::SceneObject> particlesOnStun;
  engine::Ref<engine::Sound> sfx_getCriticalDamage;
  engine::Ref<engine::Collider> coll;
  float nextDamageTimer = 0;  // game time

  void created() override;
  void physicsStep() override;
  // If another player's game controls the boss, it gets the damage multiplied by `wear`.
  void SetDamage(const DamageStruct& damage, engine::Ref<engine::Object> source, float wear = 1);
  // Returns whether the part is hit by the projectile, and sets the creature that it belongs to.
  bool SetDamageFromArrow(const DamageStruct& damage, engine::Ref<engine::Object> source,
                          engine::Ref<Creature>& parentCreature);
  void wearDown(float damage, const engine::Ref<engine::Object>& source);
};
