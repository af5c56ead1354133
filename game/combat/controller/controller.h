#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/damage.h"
#include "game/combat/forward.h"
#include "game/combat/kinds.h"
#include "game/monsters/forward.h"
#include "game/skills/forward.h"

// The skill chosen in each branch of each class.
ENUM(WarriorSkillsSpeed, spd1_Gumanoid = 0, spd2_Undead = 1, spd3_Blood = 2)
ENUM(WarriorSkillsStrength, str1_Blood = 0, str2_ShieldBum = 1, str3_ShieldThrow = 2)
ENUM(WarriorSkillsSpecial, spec1_block = 0, spec2_getPain = 1, spec3_hollowBlock = 2)
ENUM(ArcherSkillsSpeed, speedArchMain = 0, speedArchNoStunAttack = 1, MultiArchAttack = 2)
ENUM(ArcherSkillsStrength, strengthArchMain = 0, stealthArchAttack = 1, througArchAttack = 2)
ENUM(ArcherSkillsSpecial, stealth = 0, roll = 1, explosion = 2)
ENUM(WizardSkillsSpeed, speedWizFireball = 0, speedWizLightball = 1, speedWizLightblade = 2)
ENUM(WizardSkillsStrength, strengthWizMagicShield = 0, strengthWizControl = 1,
     strengthWizDeadExplosion = 2)
ENUM(WizardSkillsSpecial, blackFire = 0, heal = 1, inferno = 2)
ENUM(HunterSkillsSpeed, huntAtckSpd = 0, huntAtckBlood = 1, huntAtckRange = 2)
ENUM(HunterSkillsStrength, huntArchMain = 0, huntArchMulti = 1, huntArchStun = 2)
ENUM(HunterSkillsSpecial, huntSpecStep = 0, huntSpecThrow = 1, huntSpecSign = 2)
ENUM(BerserkerSkillsSpeed, bersAtckStun = 0, bersAtckDefence = 1, bersAtckBloodMP = 2)
ENUM(BerserkerSkillsStrength, bersStrRotate = 0, bersStrRandom = 1, bersStrRangeOnce = 2)
ENUM(BerserkerSkillsSpecial, bersSpecAngry = 0, bersSpecMad = 1, bersSpecBloodHP = 2)
ENUM(NecromSkillSpeed, necrSpdDarkSphere = 0, necrSpdHealth = 1, necrSpdSoul = 2)
ENUM(NecromSkillStrength, necrStrSkeletonSpawner = 0, necrStrBlood = 1, necrStrRessurection = 2)
ENUM(NecromSkillSpecial, necrSpecSkeleton = 0, necrSkeletonArcher = 1, necrSkeletonZombie = 2)

// Moves a creature and carries out its attacks. Derived classes decide what it does.
class Controller : public engine::Component {
 public:
  static bool netArrowSpawn;  // projectiles are also created in other players' games
  static constexpr engine::LayerMask WallsLayerMask{256};

  // Body
  engine::Ref<engine::Body> rigid;
  engine::Ref<engine::Animator> anim;
  engine::Ref<engine::SceneObject> myTransform;
  engine::Ref<Creature> _creature;
  bool controlled = false;  // decided by this game, not by another player's
  bool hyperArmor = false;  // hits do not interrupt the attack
  bool stealth = false;
  bool debugController = false;

  // Movement
  float staing = 1;     // factor on speed and turning; 0 holds the creature in place
  float speed_mod = 1;  // attacks are locked while it is not 1
  float speedMod_arrowStucks = 1;
  float speedModBySkill = 1;
  float speed_modFloor = 1;
  float speed_mod_isFacingTarget = 1;
  float speed_modSlowly = 1;
  // Bits of the surfaces that do not slow the creature down.
  FloorSurfaceTypes ignoreSurface = FloorSurfaceTypes::Ground;
  float speed_move = 8;
  float runSpeed = 1;
  bool run = false;
  bool canMove = true;  // cleared during pushes and some animations
  bool _lockAttacks = false;
  bool damageOnColliderEnter = false;  // pushes and hurts enemies that it touches
  engine::RoutineHandle PushCoroutineTemp;
  float stepTime = 0.45f;  // seconds between step sounds
  float stepTimeParticles = 0.3f;
  float stepNext = 0;  // game time
  float stepNextParticles = 0;
  bool roll = false;  // not read

  // Facing. Angles in degrees.
  float speed_rotate = 10;
  bool canRotate = true;
  float requiredRotateAngle = 0;
  float attackRotateRange = 2;         // in which it looks for targets
  engine::Ref<Creature> playerTarget;  // the hero's locked target
  engine::Ref<engine::SceneObject> target;
  engine::Vec3 direction;                            // to the last target, length 1
  float minRange = 0;                                // squared distance of the nearest target
  std::vector<engine::Ref<engine::Collider>> colls;  // found by the last search

  // Animation
  float animSpeed = 1;
  float animSpeedSlowly = 1;          // additional factor, from effects
  bool anim_directionalMove = false;  // its animator uses "Move_H" and "Move_F"
  bool anim_rotatable = false;
  int anim_randomAttackIndexes = 0;  // highest index
  int randPrev = 0;
  engine::RoutineHandle tempRandomAttack;
  float _prevAnimRotationZ = 0;
  bool _hasPrevAnimRotation = false;

  // Sight and hits
  engine::LayerMask targets;
  engine::LayerMask obstaclesLayer;  // blocks movement and sight
  engine::LayerMask destrObstaclesLayer{1u << 25};
  engine::LayerMask movementObstaclesLayer{1u << 21};

  // The current attack
  float nextAttack = 0;  // game time
  float attackDamageMod = 1;
  float attackStunningMod = 1;
  float attackSpeedMod = 1;
  float attackDistanceMod = 1;
  float rangeMod = 1;
  float stealthDamageMod = 1;
  float slowlyChance = 0;  // 0 to 1
  float defenceDebuffChance = 0;
  bool stunAttack = false;
  int multiArch = 1;                                      // per shot
  int arrowThroughs = 1;                                  // creatures that one projectile can hit
  float damagePerTickCounter = 0;                         // percent
  std::map<const SkillState*, float> enteredSkillStates;  // with the value that each has set
  bool blockWasPressed = false;
  float nextNoManaDelay = 0;  // game time
  engine::Ref<engine::SceneObject> attackTrail;

  // Debuffs caused by its hits
  engine::Ref<Debuff> AttackDebuff;
  engine::Ref<Debuff> SlowlyDebuff;
  engine::Ref<Debuff> BloodDebuff;

  // Projectiles and explosions
  engine::Ref<engine::SceneObject> arrowGo;
  engine::Ref<engine::SceneObject> arrowGoKnive;
  engine::Ref<engine::SceneObject> arrowGoSlowly;  // not read
  float arrowSpawnPosOffset = 0.5f;
  float explRadius = 1.5f;
  engine::Ref<engine::SceneObject> ExplClouds;
  engine::Ref<engine::SceneObject> RollClouds;  // not read
  engine::Ref<engine::SceneObject> rollParticles;

  // Companions
  std::vector<engine::Ref<engine::SceneObject>> SpawnedMobs;  // may contain dead ones
  std::vector<engine::Ref<engine::SceneObject>> Pets;

  // Warrior
  WarriorSkillsSpeed warriorSkill_Speed = {};
  WarriorSkillsStrength warriorSkill_Strength = {};
  WarriorSkillsSpecial warriorSkill_Special = {};
  engine::Ref<Buff> shield_Mirror;
  engine::Ref<Buff> shield_DamageMod;  // not read
  engine::Ref<Buff> shield_UndeadStun;
  engine::Ref<Buff> shield_PushOnDamage;
  engine::Ref<ArrowController> shieldThrowTemp;  // set until the thrown shield is back
  float warSpAtck1 = 1, warSpAtck2 = 1, warSpAtck3 = 1;
  float warStrAtck1 = 1, warStrAtck2 = 1, warStrAtck3 = 1;
  float warSpec3 = 1;  // not used: the creature's own warSpec3 counts

  // Archer
  ArcherSkillsSpeed archerSkill_Speed = {};
  ArcherSkillsStrength archerSkill_Strength = {};
  ArcherSkillsSpecial archerSkill_Special = {};
  float archSpAtck1 = 1, archSpAtck2 = 1, archSpAtck3 = 1;
  float archStrAtck1 = 1, archStrAtck2 = 1, archStrAtck3 = 1;
  float archSpec1 = 1, archSpec2 = 1, archSpec3 = 1;

  // Wizard
  WizardSkillsSpeed wizardSkill_Speed = {};
  WizardSkillsStrength wizardSkill_Strength = {};
  WizardSkillsSpecial wizardSkill_Special = {};
  engine::Ref<engine::SceneObject> fireball;
  engine::Ref<engine::SceneObject> lightball;
  engine::Ref<engine::SceneObject> lightsword;
  engine::Ref<engine::SceneObject> darkFlame;  // part of the scene
  engine::Ref<engine::SceneObject> healParticles;
  engine::Ref<engine::SceneObject> fireExpl;
  engine::Ref<engine::SceneObject> wizShield;  // part of the scene
  engine::Ref<engine::SceneObject> controlParticles;
  engine::Ref<AIController> controlledMob;
  engine::Ref<engine::Picture> ctrl_icon;
  engine::Ref<Buff> ctrl_effect;
  bool wizPoison = true;  // the next use turns blood into poison, not poison into blood
  engine::RoutineHandle _wizFireCoroutine;
  float wizSpAtck1 = 1, wizSpAtck2 = 1, wizSpAtck3 = 1;
  float wizStrAtck1 = 1, wizStrAtck2 = 1, wizStrAtck3 = 1;
  float wizSpec1 = 1, wizSpec2 = 1;

  // Hunter
  HunterSkillsSpeed hunterSkill_Speed = {};
  HunterSkillsStrength hunterSkill_Strength = {};
  HunterSkillsSpecial hunterSkill_Special = {};
  engine::Ref<Debuff> hunterSignDebuff;
  float huntSpAtck1 = 1, huntSpAtck2 = 1, huntSpAtck3 = 1;
  float huntStrAtck1 = 1, huntStrAtck2 = 1, huntStrAtck3 = 1;
  float huntSpec1 = 1, huntSpec2 = 1, huntSpec3 = 1;

  // Berserker
  BerserkerSkillsSpeed bersSkill_Speed = {};
  BerserkerSkillsStrength bersSkill_Strength = {};
  BerserkerSkillsSpecial bersSkill_Special = {};
  engine::Ref<Buff> BersRage;       // not read
  engine::Ref<Buff> BersCombatMad;  // not read
  engine::Ref<Buff> BersVampHP;     // not read
  engine::Ref<engine::SceneObject> BersMoveToTargetTrail;
  engine::RoutineHandle rotateAttackCor;
  engine::RoutineHandle bersMoveToTargetCoroutine;
  float bersSpAtck1 = 1, bersSpAtck2 = 1, bersSpAtck3 = 1;
  float bersStrAtck1 = 1, bersStrAtck2 = 1, bersStrAtck3 = 1;
  float bersSpec1 = 1, bersSpec2 = 1, bersSpec3 = 1;

  // Necromancer
  NecromSkillSpeed NecroSPD = {};
  NecromSkillStrength NecroSTR = {};
  NecromSkillSpecial NecroSPEC = {};
  std::vector<engine::Ref<engine::SceneObject>> necroArrows;
  engine::Ref<engine::SceneObject> necroFire;  // part of the scene
  engine::Ref<engine::SceneObject> necroSoul;
  engine::Ref<engine::SceneObject> necroRune_Spawner;
  engine::Ref<engine::SceneObject> necroRune_Blood;
  engine::Ref<engine::SceneObject> necroRune_Ressurection;
  engine::Ref<engine::SceneObject> NecrCurrentRune;         // placed in the scene
  engine::Ref<Debuff> mp_seal;                              // lasts while there is a rune
  std::vector<engine::Ref<engine::SceneObject>> Skeletons;  // by level; the last is unique
  std::vector<engine::Ref<engine::SceneObject>> SkeletonArchers;
  std::vector<engine::Ref<engine::SceneObject>> Zombies;
  engine::RoutineHandle _necroHealCoroutine;
  bool necrBreathActive = false;
  float specTimePress = 0;  // not read
  bool specTimeDestroyed = false;
  bool specPressed = false;
  float necrSpAtck1 = 1, necrSpAtck2 = 1, necrSpAtck3 = 1;
  float necrStrAtck1 = 1, necrStrAtck2 = 1, necrStrAtck3 = 1;
  float necrSpec1 = 1, necrSpec2 = 1, necrSpec3 = 1;

  Controller();
  ~Controller() override;
  void created() override;
  void enabled() override;
  void destroyed() override;
  void contactBegan(engine::Collider& other) override;

  // Body
  static bool IsConnected();       // whether this is an online game
  engine::Vec2 Direction() const;  // current velocity
  engine::Ref<engine::Animator> EnsureAnim();
  void ChangeControlled(bool value);
  engine::Ref<engine::SceneObject> GetAttackTrail() const;
  void FixedUpdateTick();
  virtual void OnDamage();  // called after a hit on the creature
  virtual void ResetOnGetDamage();
  engine::Routine WaitNet_WhenEnabled();

  // Levels of the skills that a hero has chosen in each branch
  int curSkillLvl_Spd() const;
  void curSkillLvl_Spd(int value);
  int curSkillLvl_Str() const;
  void curSkillLvl_Str(int value);
  int curSkillLvl_Spec() const;
  void curSkillLvl_Spec(int value);
  void LoadPrefs();
  std::string GetSkillPrefsForRPC();
  void LoadSkillPrefs_RPC(const std::string& text);

  // Sight
  bool ObstacleToTarget(engine::Vec3 target, bool checkDestroyable = false,
                        bool checkMovementObstacles = false);  // whether something is in between
  static bool HasGhostIgnorePlayer();

  // Movement
  void Move(engine::Vec3 direction);  // moves it for one physics step
  void MovementEffects();
  void UpdateSpeedModifier(float value);
  bool IsLockAttacks() const;
  void Staing(float mod);  // 0 holds the creature in place, 1 releases it
  void SetPhysicsLocked(bool locked);
  void ResetVelocity();
  void MoveFromNet(engine::Vec2 velocity);

  // Facing
  void Rotate(engine::Vec2 direction);
  void RotateTo(engine::Vec3 position);
  void RotateToForced(engine::Vec3 position);
  void RotateActivate(float speedMod);
  void RotateToTarget(bool rotate);
  void SetTarget(engine::Vec2 offset);
  void UpdTarget(engine::Vec2 offset = {});

  // Pushes
  void PushMe(float str);  // pushes it backwards
  void PushMeRPC(float str);
  engine::Routine PushCoroutine(float str);
  void PushMeFromPoint(engine::Vec2 point, float str);
  void PushMeFromPointRPC(engine::Vec2 point, float str);
  engine::Routine PushPointCoroutine(engine::Vec2 point, float str);

  // Attacks
  void Attack(int index);  // for monsters; index: see attack_numbers.h; also shown to other players
  void AttackRPC(int index);
  void ChangeRandomAnimation(int randomIndexMax);
  engine::Routine RandomAnimationCoroutine(int index);
  void NoMana();
  void Block(bool press);
  void BlockWasPressed(bool value);
  void AnimHyperArmorState(int state);

  // Melee, explosions, rolls and stealth
  void AttackEvent(float mod);  // mod above 1: power attack
  void OverlapAttackEvent(const std::vector<engine::Ref<engine::Collider>>& colls,
                          const DamageStruct& damage, bool powerAttack);
  engine::Routine OverlapAttackEventCoroutine(std::vector<engine::Ref<engine::Collider>> colls,
                                              DamageStruct damage, bool powerAttack);
  void CheckWallSparks();
  void ExplosionEvent(int index);
  void BackRollEvent(float speed);
  void FrontRollEvent(float speed);
  void ChangeAlpha();
  void AlphaOff();
  engine::Routine StealthTimeOut();

  // Arrows and the thrown shield
  struct Shot {
    bool addPush = false;
    bool addPowerShootTrail = false;
    engine::Ref<engine::SceneObject> arrowGoCustom;  // empty: arrowGo
    bool addToCluster = false;
  };
  engine::Ref<ArrowController> SpawnArrow(engine::Vec2 arrowPos, engine::Vec2 direction,
                                          const DamageStruct& damage, const Shot& shot);
  void ArchEvent(float mod);  // mod above 1: strong shot
  void ArchToAnyDirectionEvent();
  void ArchSpecial(bool press);
  void PlayBowSFX();
  bool HasShieldToThrow() const;
  void ShieldThrowReturns();
  void ShieldThrowGet();
  engine::Routine HUNTER_MultiArch(int count);
  engine::Routine MultiArchCoroutine(engine::Vec2 arrowPos, DamageStruct damage);

  // Hunter
  void HunterAttack();
  bool CheckAttackMiss(engine::Ref<Creature> target);
  void HunterSpecial(bool press);
  void HunterSign();
  void ThrowKnives();

  // Berserker
  void BersRotateAttackLoop(bool press);
  engine::Routine BersRotateAttackCoroutine();
  void BersMoveToTargetAttack();
  engine::Routine BersMoveToTargetCoroutine(engine::Ref<engine::SceneObject> target);
  void DisableBersTrail();
  void CheckBerserkerSpecials(float hpMax);
  void BersSpecAddHP(float hpMax);
  void BersSpecFunction(bool press);

  // Necromancer
  void Necr_AttackSpd_Health(bool press);  // the breath
  engine::Routine NecroHealCoroutine(float cooldown);
  void NecrSpecial(bool press);
  void Necr_StrAttack_RUNES();
  void Necr_SpawnPet();
  void Necr_CreateRune();

  // Spells
  void WizEvent(int index);
  void WizSpecial(bool press);
  engine::Routine FireTimedDamage(float cooldown);

  // Companions. GetSpawnedMobs returns summoned creatures, GetPets all others.
  const std::vector<engine::Ref<engine::SceneObject>>& GetSpawnedMobs() const;
  const std::vector<engine::Ref<engine::SceneObject>>& GetPets() const;
  std::vector<engine::Ref<Creature>> GetRealPets() const;  // hired or permanent ones
  // Whether the object's kind is already summoned.
  bool CheckSpawnedPet(engine::Ref<engine::SceneObject> object) const;
  static bool ListContainsMob(const std::vector<engine::Ref<engine::SceneObject>>& list,
                              const Mob& mob);
  void UpdateSpawnedMobsList();                      // removes the dead
  void CheckSpawnedWithSkillMobsCount(int maxMobs);  // removes the weakest if the limit is reached
  void OnSpawnedCreatureDied(engine::Ref<Creature> _cr);
  engine::Vec2 GetPointNearby(bool maxDistance, float forwardOffset);
  void SetSpawnedMobsPositions(bool addToUI, bool ignoreHoldingPosition);
  void Pets_ResetTargets();
  void Pets_OverlapTargets();
  void HealPets();
  void HealPets(float value, bool percentValue);
  void AddEffect_Pets(engine::Ref<IEffect> effect, float customValue = 0);
  void RemoveEffect_Pets(engine::Ref<IEffect> effect, float customValue = 0);
};
