#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"

class BodyPartGetDamage;
class CircleOfSpheresController;

// The projectile of a trap or a boss, or a sphere that circles a hero.
class ArrowForTrap : public TrapObject {
 public:
  // Damage
  float damage = 1;  // 0: no damage, and it never sticks in creatures
  c::DamageTypes damageType = c::DamageTypes::Phys_pierc;
  DamageStruct trapDamage;       // of the last hit
  bool usePercentDamage = true;  // adds 4 % of the victim's health
  bool destroyArrows = false;    // for spheres: used up by an enemy's projectile
  bool ignoreTowerMod = false;  // no bonus for tower and depth; at most 35 % of the victim's health
  bool exploration = false;     // also half the damage to all creatures within one cell
  engine::Ref<Debuff> debuffOnHit;
  c::Factions faction = c::Factions::_NoFaction;  // not hurt by it

  // Flight
  float speed = 1;         // cells per second, divided by the length of a physics step
  bool rotate = true;      // flies where it points; false: along `direction`
  engine::Vec3 direction;  // if longer, it flies faster
  engine::Ref<engine::SceneObject> _target;  // flies towards this
  engine::Ref<engine::Body> rigid;           // empty once it sticks

  // End
  engine::LayerMask obstacles;
  bool canDamageContainer = true;
  bool stopOnCollideContainer = true;
  bool stopOnCollideCreature = true;  // false: flies on through creatures
  bool destroyOnHit = true;           // when it hits an obstacle; false: sticks in it
  bool destroyOnHitCreature = false;  // false: sticks in the creature
  bool removeRotator = false;  // stops spinning and hurting in a wall, and flies through creatures
  engine::Vec3 customRotationOnStop;  // degrees, for its first child; 0: unchanged
  float destroyDelay = 10;            // seconds until it is removed after sticking; 0: never
  engine::Ref<engine::SceneObject> DestroyParticles;
  engine::Ref<engine::Sound> initSound;
  engine::Ref<engine::Sound> destroySound;

  // Who gets the credit for hits; if both are empty, they count as the trap's
  engine::Ref<CircleOfSpheresController> ParentCircleOfSpheresController;
  engine::Ref<Controller> ParentController;

  void created() override;
  void started() override;
  void enabled() override;
  void physicsStep() override;
  void triggerEntered(engine::Collider& other) override;
  void destroyed() override;

  void InitDontRotate(engine::Vec2 direction);
  void InitDontRotate(engine::Ref<engine::SceneObject> target);  // empty: straight ahead
  void setThrower(Controller& thrower, float strength);

 private:
  engine::Ref<engine::Object> source();
  void fly();
  void catchProjectile();
  void meet(Creature& victim, const engine::Collider& struck);
  void meet(BodyPartGetDamage& part, const engine::Collider& struck);
  void meetObstacle(const engine::Collider& other);
  void strike(Creature& victim);
  void splash(const engine::Collider& struck);
  void stickIn(Creature& victim);
  void stick();
  bool returnToCircle();  // false: it belongs to no circle
  void showBreaking(float heardWithin);
  void remove();
  void vanish();
  bool endsIn(const Creature& victim) const;

  bool hasShownBreaking_ = false;
  float restsUntil_ = 0;  // game time until which it catches no projectiles
};

// Shoots volleys, at regular intervals or on request.
class TrapArrow : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> Arrow;  // has an ArrowForTrap or an ArrowController
  float timeOffset = 0;                    // seconds between volleys; 0: only on request
  float timeOffsetAlt = 0;                 // if not 0, replaces every second interval
  std::vector<engine::Ref<engine::SceneObject>> arrowPositions;  // only the active ones shoot
  float timeNext = 0;  // at first the delay of the first volley, then the game time of the next
  bool enablePooling = true;

  // For bosses, who aim
  engine::Ref<engine::SceneObject> customTarget;
  bool arrowController = false;  // `Arrow` is a creature's projectile and gets `customDamage`
  float customDamage = 0;
  c::Factions customFaction = c::Factions::Monster;  // the boss's faction
  c::DamageTypes damageType = c::DamageTypes::Phys_pierc;

  // State
  std::vector<engine::Ref<engine::SceneObject>> arrowsPool;
  int poolIndex = 0;
  bool useAltOffset = false;  // for the next interval

  void created() override;
  void physicsStep() override;
  void destroyed() override;
  void Arch();  // shoots one volley now
  // Another player's game has shot from there, so the interval to the next volley starts now.
  void follow(engine::Vec2 shot);

 private:
  engine::Ref<engine::SceneObject> makeSpare() const;
  void shootPooled(const engine::SceneObject& muzzle);
  void shootNew(const engine::SceneObject& muzzle);
  void awaitVolley();

  float heard_ = 0;     // game time of the last volley by another game
  bool rests_ = false;  // was switched off here until the other game shot
};

// Announces the volleys of the launcher on this object by fading in the glowing sprites below it.
class VolleyWarning : public engine::Component {
 public:
  float seconds = 0.6f;  // before the volley
  engine::Ref<engine::Sound> sound;

  void frame() override;

 private:
  bool warns_ = false;
};
