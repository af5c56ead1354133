#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/constants.h"

class BodyPartGetDamage;
class CircleOfSpheresController;

// The projectile of a trap, whatever bosses throw, and the spheres that circle round a hero.
class ArrowForTrap : public TrapObject {
 public:
  // Damage
  float damage = 1;  // 0: none, and it never sticks in a creature
  c::DamageTypes damageType = c::DamageTypes::Phys_pierc;
  DamageStruct trapDamage;       // of the last hit
  bool usePercentDamage = true;  // adds 4 % of the victim's health
  bool destroyArrows = false;    // a sphere: it is spent on an enemy's projectile
  bool ignoreTowerMod = false;   // and the depth; takes 35 % of the victim's health at most
  bool exploration = false;      // half the damage to all within a cell of the victim
  engine::Ref<Debuff> debuffOnHit;
  c::Factions faction = c::Factions::_NoFaction;  // whom it spares

  // Flight
  float speed = 1;                           // times the length of a physics step: cells a second
  bool rotate = true;                        // flies where it points; false: along direction
  engine::Vec3 direction;                    // a longer one flies faster
  engine::Ref<engine::SceneObject> _target;  // it homes in on this
  engine::Ref<engine::Body> rigid;           // none once it sticks

  // End
  engine::LayerMask obstacles;
  bool canDamageContainer = true;
  bool stopOnCollideContainer = true;
  bool stopOnCollideCreature = true;  // false: it flies on through its victims
  bool destroyOnHit = true;           // at an obstacle; false: it sticks
  bool destroyOnHitCreature = false;  // false: it sticks
  bool removeRotator = false;  // stops spinning and hurting in a wall; passes through creatures
  engine::Vec3 customRotationOnStop;  // degrees, of its first child; zero: unchanged
  float destroyDelay = 10;            // seconds that it sticks; 0: for good
  engine::Ref<engine::SceneObject> DestroyParticles;
  engine::Ref<engine::Sound> initSound;
  engine::Ref<engine::Sound> destroySound;

  // Whose hits they are; without either, a trap's
  engine::Ref<CircleOfSpheresController> ParentCircleOfSpheresController;
  engine::Ref<Controller> ParentController;

  void created() override;
  void started() override;
  void enabled() override;
  void physicsStep() override;
  void triggerEntered(engine::Collider& other) override;
  void destroyed() override;

  void InitDontRotate(engine::Vec2 direction);
  void InitDontRotate(engine::Ref<engine::SceneObject> target);  // none: straight ahead
  void thrownBy(Controller& thrower, float strength);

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
  bool returnToCircle();  // false: it belongs to none
  void showBreaking(float heardWithin);
  void remove();
  void vanish();
  bool endsIn(const Creature& victim) const;

  bool hasShownBreaking_ = false;
  float restsUntil_ = 0;  // game time
};

// Shoots volleys, at intervals or when it is told to.
class TrapArrow : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> Arrow;  // with ArrowForTrap or ArrowController
  float timeOffset = 0;                    // seconds between volleys; 0: never by itself
  float timeOffsetAlt = 0;                 // other than 0: every second interval
  std::vector<engine::Ref<engine::SceneObject>> arrowPositions;  // the active ones shoot
  float timeNext = 0;  // authored: delay of the first volley; then game time of the next
  bool enablePooling = true;

  // Aimed, by a boss
  engine::Ref<engine::SceneObject> customTarget;
  bool arrowController = false;  // Arrow is a creature's projectile, which gets this damage
  float customDamage = 0;
  c::Factions customFaction = c::Factions::Monster;  // the boss's
  c::DamageTypes damageType = c::DamageTypes::Phys_pierc;

  // State
  std::vector<engine::Ref<engine::SceneObject>> arrowsPool;
  int poolIndex = 0;
  bool useAltOffset = false;  // for the next interval

  void created() override;
  void physicsStep() override;
  void destroyed() override;
  void Arch();  // one volley, now
  // Another player's game has shot from there: the next volley is awaited from now on.
  void follow(engine::Vec2 shot);

 private:
  engine::Ref<engine::SceneObject> makeSpare() const;
  void shootPooled(const engine::SceneObject& muzzle);
  void shootNew(const engine::SceneObject& muzzle);
  void awaitVolley();

  float heard_ = 0;     // game time of the last volley that was another game's
  bool rests_ = false;  // it was off there until it shot
};

// Announces the volleys of the launcher on its object: the glowing sprites below it fade in.
class VolleyWarning : public engine::Component {
 public:
  float seconds = 0.6f;  // before the volley
  engine::Ref<engine::Sound> sound;

  void frame() override;

 private:
  bool warns_ = false;
};
