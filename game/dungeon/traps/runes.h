#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// Charges when somebody steps on it, then blasts its area, perhaps summons monsters, and is gone.
class TrapRune : public TrapObject {
 public:
  // Blast
  float activateDuration = 1;  // seconds that it charges
  float radius = 1;            // 0: no blast
  float damage = 0;            // other than 0: grows with the depth, each time it is switched on
  c::DamageTypes _damageType = c::DamageTypes::Phys_slash;
  engine::LayerMask targets;
  std::vector<engine::Ref<Debuff>> effects;
  bool RandomEffect = false;  // one of them, not all

  // Summons
  std::vector<engine::Ref<engine::SceneObject>> creaturesArray;
  int minCount = 0;
  int maxCount = 0;  // never reached, unless it is the least
  float summonRange = 2;
  engine::LayerMask summonObstacles;
  c::Factions summonFaction = c::Factions::Monster;

  // Looks and sounds
  engine::Ref<engine::Sprite> SR;  // none: its own
  engine::Ref<engine::SceneObject> DestroyParticles;
  engine::Ref<engine::SceneObject> DestroyObjectTrace;  // stays on the floor
  engine::Ref<engine::SceneObject> summonParticles;
  engine::Ref<engine::Sound> ActivateSound;
  engine::Ref<engine::Sound> DestroySound;

  bool activated = false;

  void enabled() override;
  void triggerEntered(engine::Collider& other) override;
  engine::Routine Activate();

 private:
  engine::Routine charge();
  void blast(const engine::Ref<Creature>& victim);
  void showBlast();
  engine::Routine summonAll();
  engine::Routine showSummons(std::vector<engine::Ref<Mob>> known);
  void summon(engine::Vec2 spot);
};

// Throws those on it to another rune of its kind, and both are gone. The last one only hurts.
class TrapTeleport : public TrapObject {
 public:
  float activateSpeed = 0;  // how fast it pales; it goes off at a red of 0.7
  float radius = 1;
  float damage = 15;  // grows with the depth
  engine::LayerMask targets;
  engine::Ref<engine::SceneObject> DestroyParticles;
  engine::Ref<engine::SceneObject> UseParticles;
  engine::Ref<engine::Sound> ActivateSound;
  engine::Ref<engine::Sound> DestroySound;

  // State
  engine::Ref<engine::Sprite> SR;
  bool activated = false;
  std::vector<engine::Ref<TrapTeleport>> TT;  // the others of the floor

  void started() override;
  void triggerEntered(engine::Collider& other) override;
  engine::Routine Activate();

 private:
  engine::RoutineHandle charge_;
  bool isSpent_ = false;  // friends may still have to see it go off

  void send(Creature& creature, engine::Vec2 to);
};
