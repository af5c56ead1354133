#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"

class BossAI;

// A part of a boss's body with health of its own; when it breaks, the boss staggers.
class BodyPartGetDamage : public engine::Component {
 public:
  engine::Ref<BossAI> parentAI;
  std::string getMaxDamageTrigger = "getDamageOnPart";  // of the boss's animator, when it breaks
  int minAttacks = 4;                                   // hits before it can break
  int _curAttacks = 0;
  float partHP = 30;
  float _curHP = 0;
  float hpReg = 3;                  // a second
  float damageToParentPercent = 1;  // factor; 0: the boss feels nothing
  engine::Ref<engine::SceneObject> particlesOnDamage;
  engine::Ref<engine::SceneObject> particlesOnStun;
  engine::Ref<engine::Sound> sfx_getCriticalDamage;
  engine::Ref<engine::Collider> coll;
  float nextDamageTimer = 0;  // game time

  void created() override;
  void physicsStep() override;
  // Wear: how much of it another player hears, when the boss is his.
  void SetDamage(const DamageStruct& damage, engine::Ref<engine::Object> source, float wear = 1);
  // Whether the part takes the projectile; and whose body it belongs to.
  bool SetDamageFromArrow(const DamageStruct& damage, engine::Ref<engine::Object> source,
                          engine::Ref<Creature>& parentCreature);
  void wearDown(float damage, const engine::Ref<engine::Object>& source);
};
