#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"
#include "game/skills/forward.h"

class ArrowNetController;
class IUO;

// Describes the launch of a projectile.
struct ArrowLaunch {
  c::Factions parent = c::Factions::Human;  // the faction that it does not hit
  engine::Vec2 direction;                   // longer means faster
  int maxTargets = 1;
  int maxNeighbours = 1;
  bool strAttack = false;
  engine::Ref<engine::Object> source;  // usually the shooter's Controller
  float stunMod = 1;
  float criticalChance = 1;
  float criticalMod = 1;
  float explRadius = 0;
  std::vector<engine::Ref<ItemEffectWeapon>> effects;  // of the shooter's weapon
};

// A projectile in flight: arrow, spell, thrown knife or shield.
class ArrowController : public engine::Component {
 public:
  // Flight
  float speedMod = 1;  // factor on 12 cells per second
  engine::Vec2 dir;
  bool returnToFather = false;           // flies back to its thrower
  engine::Ref<engine::SceneObject> par;  // the thrower
  engine::Ref<engine::Body> rigid;
  engine::Ref<ArrowNetController> NetEntity;

  // Limited flight
  bool useDistanceLimit = false;
  float maxFlightDistance = 10;
  engine::Curve flightSpeedCurve{{{0, 1, 0, 0}, {1, 0.5f, 0, 0}}};  // factor on speed, by progress
  // Seconds. Limits the flight if no distance does, and is the lifetime of what it leaves.
  float distanceLimitStopTime = 14;
  engine::Ref<engine::SceneObject> template_onDistanceLimitStop;  // left where the flight ends
  bool distLimit_spawnOnEnterObject = false;                      // also after a hit
  bool distLimit_spawnOnEnter_overlayPlayer = false;              // drawn over a hero
  std::vector<engine::Ref<engine::Sound>> distLimit_spawnSound;
  engine::Vec2 startPosition;
  float currentDistanceSqr = 0;
  float maxFlightDistanceSqr = 0;  // 0: from maxFlightDistance at the launch
  float flightProgress = 0;        // 0 to 1
  float flightTime = 0;

  // Homing
  engine::Ref<engine::SceneObject> followTarget;
  bool followUseNormalize = true;  // false: stronger from further away
  float followingForce = 0.1f;
  float followMaxAngle = 180;                   // degrees from its direction
  float followRangeDestroy = 0;                 // distance that counts as a hit; 0: none
  engine::Ref<RangeTrigger> findTargetTrigger;  // the first target in there makes it turn, once
  bool once = false;                            // whether it has turned

  // Targets
  engine::LayerMask obstacles;
  c::Factions parent = c::Factions::Human;
  engine::Ref<engine::Object> source;
  int maxTargets = 1;  // remaining hits
  int maxTargetsMod = 0;
  bool findNeighbours = false;  // after a hit, jumps to the nearest other enemy
  int maxNeighbours = 1;        // remaining jumps
  bool ignoreContainers = false;
  int containersDamage = 1;
  int missChance = 0;  // percent
  bool getsStuck = true;

  // Damage
  float dmg = 0;  // for launches with a plain number
  DamageStruct damageStruct;
  float ignoreDefencePersent = 0;  // not read
  bool strAttack = false;
  float stunMod = 1;
  float criticalChance = 1;
  float criticalMod = 1;
  float addPushOnHit = 0;
  bool useDoubleDamage = false;
  MobClassess doubleDamage = MobClassess::animal;  // affected by useDoubleDamage
  std::vector<engine::Ref<ItemEffectWeapon>> effects;
  engine::Ref<Debuff> debuff;
  std::vector<engine::Ref<Debuff>> randomDebuffArray;
  float debuffChance = 0;                            // percent, for `debuff` and one of the array
  std::shared_ptr<const SkillLvl> effectsContainer;  // of the skill that shot it; may be null
  int skillLvl = 0;

  // Explosion
  bool explOnDestr = false;
  float explRadius = 0;
  float explDamagePercent = 0;  // of the damage; 0: fixed factors
  engine::Ref<engine::SceneObject> spawnObjectOnExplosion;
  int spawnObjectsCount = 0;
  float spawnObjectsRange = 0;
  bool spawnExplosionTrace = false;

  // Visuals and sounds
  engine::Ref<engine::SceneObject> explParticles;
  engine::Ref<engine::SceneObject> wallParticles;
  bool canGetElementalMod = false;  // can have visuals of fire, ice and lightning
  engine::Vec2 damageVisuals_localOffset;
  float damageVisuals_angle = 45;
  std::vector<engine::Ref<engine::SceneObject>> particles_temp;  // for its elements
  engine::Ref<engine::Sound> StartSound;
  std::vector<engine::Ref<engine::Sound>> StartSoundAlt;
  engine::Ref<engine::Sound> HitSound;
  std::vector<engine::Ref<engine::Sound>> HitSoundAlt;
  engine::Ref<engine::Sound> HitWallSound;
  std::vector<engine::Ref<engine::Sound>> HitWallSoundAlt;
  engine::Ref<engine::Sound> HitContainterSound;
  std::vector<engine::Ref<engine::Sound>> HitContainterSoundAlt;

  bool inited = false;  // launched in this game; otherwise, it hits nothing

  void created() override;
  void frame() override;
  void physicsStep() override;
  void destroyed() override;
  void triggerEntered(engine::Collider& other) override;

  // Flight
  void Init(float dmg, const ArrowLaunch& launch);  // piercing damage
  void Init(const DamageStruct& damage,
            const ArrowLaunch& launch);  // also shows its elements
  void InitRPC(engine::Vec2 direction, c::Factions parent);
  void MultiplySpeed(float speedMod);
  void DestroyDelay(float delay);  // the only way to end it
  void DetachNetTransform();
  void SetMaxFlightDistance(float distance);
  void SetMaxFlightDistanceSqr(float distance);
  void EnableDistanceLimit(bool enable);
  void DistanceLimitSpawnObject(engine::Ref<engine::Object> enterObject, bool spawnAnyway);

  // Targets and damage
  engine::Ref<engine::Object> GetSource() const;
  void SetSource(engine::Ref<engine::Object> source);
  void AddMaxTargets(int value);
  void SetMissChance(int chance);
  void SetContainersDamage(int newValue);
  void SetExplRadius(float radius);
  void InjectSkill(const SkillLvl& effectsContainer, int skillLvl);
  void AddDamageElemental(c::DamageTypes damageType, bool spreadDamage);
  void AddDamageVisualEffect(engine::Ref<engine::SceneObject> particles);
  void RemoveVisualEffects();

  // Looks
  void takePictureOf(const Creature& shooter);  // the picture of the shooter's own arrows, if any
  void blackenForShadow(const Creature& shooter);  // arrows of shadows are black
  void addPowerTrail();

  // Hits
  bool MissTarget();
  void EnterWallRPC();
  void EnterCreatureRPC(engine::Ref<Creature> cr, engine::Ref<engine::SceneObject> coll);
  void EnterContainerRPC(engine::Ref<engine::SceneObject> coll);
  void Explosion(engine::Ref<Creature> cr);  // the creature that was hit; may be empty
  void ExplosionSpawnObject();
  void TryApplyDebuff(engine::Ref<Creature> cr, engine::Ref<Debuff> targetDebuff);
  void afflict(Creature& victim);  // adds the debuffs that it carries

  // Additions by the skill that shot it
  float CheckSkillTargetStats(
      engine::Ref<Creature> cr,
      const std::vector<SkillDamageInjectContainer>& injectors);  // added to the critical chance
  void CheckSkillAfterDamage(engine::Ref<Creature> cr,
                             const std::vector<SkillDamageInjectContainer>& injectors);
  void CheckSkillExplosion();  // when hitting a wall or container

 private:
  void beginLimitedFlight();
  // Parts of a physics step. They return false if the flight has ended or hit a creature.
  bool advanceLimitedFlight();
  bool follow();
  void turnOnce();
  void flyHome();

  // Hits
  void meetContainer(Container& container, const Controller& shooter);
  void strike(Creature& victim);
  void addEffects(const engine::Ref<Creature>& victim);
  void continueAfter(Creature& victim);
  void endFlightIn(Creature& victim);
  void relaunch(engine::Vec2 direction, int targets, int neighbours);
  void finish(const engine::Ref<engine::SceneObject>& entered);
  void stick(float seconds);
  void returnToSurface();
  void showSparks();
  // `kills` is how often to apply injectors that count kills.
  void applyInjector(const SkillDamageInjectContainer& injector, Creature& victim,
                     Controller& shooter, int kills);
};

// Spawns an object, usually a monster, at the first wall or container that it hits.
class ArrowController_SpawnOnCollision : public ArrowController {
 public:
  bool spawnObjectOnEnterWall = true;
  engine::Ref<engine::SceneObject> SpawnedObject;
  float rotationMod = 0;  // degrees
  bool done = false;

  void triggerEntered(engine::Collider& other) override;

 private:
  void placePassenger(const engine::Ref<engine::SceneObject>& passenger);
};

// Attacks on this object use it, as if by hand.
class ActivateOnAttack : public engine::Component {
 public:
  bool IUO_parent = true;  // search the parents for the usable object first
  bool stopArrows = true;
  engine::Ref<IUO> _cachedIUO;

  void SetDamage(engine::Ref<Creature> source);
};
