#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// Charges when somebody steps on it, then hurts everyone nearby, may summon monsters, and is gone.
class TrapRune : public TrapObject {
 public:
  // Blast
  float activateDuration = 1;  // seconds of charging
  float radius = 1;            // 0: no blast
  float damage = 0;  // if not 0, the bonus for the depth is added each time it is switched on
  c::DamageTypes _damageType = c::DamageTypes::Phys_slash;
  engine::LayerMask targets;
  std::vector<engine::Ref<Debuff>> effects;
  bool RandomEffect = false;  // only one of them

  // Summons
  std::vector<engine::Ref<engine::SceneObject>> creaturesArray;
  int minCount = 0;
  int maxCount = 0;  // exclusive, unless both are equal
  float summonRange = 2;
  engine::LayerMask summonObstacles;
  c::Factions summonFaction = c::Factions::Monster;

  // Looks and sounds
  engine::Ref<engine::Sprite> SR;  // empty: its own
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

// Teleports creatures to another rune of its kind, and removes both. The last one only hurts.
class TrapTeleport : public TrapObject {
 public:
  float activateSpeed = 0;  // how fast it turns pale; it goes off when red reaches 0.7
  float radius = 1;
  float damage = 15;  // increases with the depth
  engine::LayerMask targets;
  engine::Ref<engine::SceneObject> DestroyParticles;
  engine::Ref<engine::SceneObject> UseParticles;
  engine::Ref<engine::Sound> ActivateSound;
  engine::Ref<engine::Sound> DestroySound;

  // State
  engine::Ref<engine::Sprite> SR;
  bool activated = false;
  std::vector<engine::Ref<TrapTeleport>> TT;  // the floor's other runes of this kind

  void started() override;
  void triggerEntered(engine::Collider& other) override;
  engine::Routine Activate();

 private:
  engine::RoutineHandle charge_;
  bool isSpent_ = false;  // used up, but still there so that other players see it go off

  void send(Creature& creature, engine::Vec2 to);
};
