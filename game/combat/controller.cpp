/*
 * Registers Controller as a component and defines its lifecycle hooks, skill level accessors,
 * skill prefs and sight tests. ChangeControlled and GetAttackTrail work directly on one member
 * each, and three hooks have empty bodies. The remaining functions go through the UNBUILT macro
 * and, where they return something, pass on what it yields.
 */
#include "game/combat/controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// The list names fields as well as methods, such as AttackEvent and HunterAttack. A member renamed
// in the class has to be renamed here too.
COMPONENT(Controller, rigid, staing, nextAttack, speed_mod, speedMod_arrowStucks, speedModBySkill,
          speed_modFloor, speed_mod_isFacingTarget, speed_modSlowly, ignoreSurface, speed_move,
          speed_rotate, attackRotateRange, animSpeed, requiredRotateAngle, anim, _creature,
          playerTarget, hyperArmor, warriorSkill_Speed, warriorSkill_Strength, warriorSkill_Special,
          shield_Mirror, shield_DamageMod, shield_UndeadStun, shield_PushOnDamage, BloodDebuff,
          archerSkill_Speed, archerSkill_Strength, archerSkill_Special, arrowGo, arrowGoKnive,
          arrowGoSlowly, rollParticles, multiArch, arrowSpawnPosOffset, wizardSkill_Speed,
          wizardSkill_Strength, wizardSkill_Special, wizPoison, fireball, lightball, lightsword,
          darkFlame, healParticles, fireExpl, wizShield, controlParticles, controlledMob, ctrl_icon,
          ctrl_effect, hunterSkill_Speed, hunterSkill_Strength, hunterSkill_Special,
          hunterSignDebuff, bersSkill_Speed, bersSkill_Strength, bersSkill_Special, BersRage,
          BersCombatMad, BersVampHP, NecroSPD, NecroSTR, NecroSPEC, necroArrows, necroFire,
          necroSoul, necroRune_Spawner, necroRune_Blood, necroRune_Ressurection, mp_seal, Skeletons,
          SkeletonArchers, Zombies, SpawnedMobs, Pets, stealth, obstaclesLayer, destrObstaclesLayer,
          movementObstaclesLayer, ExplClouds, RollClouds, explRadius, AttackDebuff, SlowlyDebuff,
          attackDamageMod, attackStunningMod, rangeMod, attackDistanceMod, slowlyChance,
          defenceDebuffChance, stealthDamageMod, arrowThroughs, attackSpeedMod, canRotate, roll,
          stepNext, stepNextParticles, myTransform, minRange, target, direction, shieldThrowTemp,
          controlled, attackTrail, warSpAtck1, warSpAtck2, warSpAtck3, warStrAtck1, warStrAtck2,
          warStrAtck3, warSpec3, archSpAtck1, archSpAtck2, archSpAtck3, archStrAtck1, archStrAtck2,
          archStrAtck3, archSpec1, archSpec2, archSpec3, wizSpAtck1, wizSpAtck2, wizSpAtck3,
          wizStrAtck1, wizStrAtck2, wizStrAtck3, wizSpec1, wizSpec2, huntSpAtck1, huntSpAtck2,
          huntSpAtck3, huntStrAtck1, huntStrAtck2, huntStrAtck3, huntSpec1, huntSpec2, huntSpec3,
          bersSpAtck1, bersSpAtck2, bersSpAtck3, bersStrAtck1, bersStrAtck2, bersStrAtck3,
          bersSpec1, bersSpec2, bersSpec3, necrSpAtck1, necrSpAtck2, necrSpAtck3, necrStrAtck1,
          necrStrAtck2, necrStrAtck3, necrSpec1, necrSpec2, necrSpec3, debugController, stunAttack,
          blockWasPressed, targets, BersMoveToTargetTrail, nextNoManaDelay, necrBreathActive,
          specTimePress, specTimeDestroyed, specPressed, NecrCurrentRune, runSpeed, run,
          stepTimeParticles, stepTime, canMove, _prevAnimRotationZ, _hasPrevAnimRotation,
          anim_directionalMove, anim_rotatable, anim_randomAttackIndexes, _lockAttacks,
          damageOnColliderEnter, damagePerTickCounter, randPrev, ArchEvent, ArchToAnyDirectionEvent,
          PlayBowSFX, HunterAttack, HunterSign, ThrowKnives, AttackEvent, ExplosionEvent,
          BackRollEvent, FrontRollEvent, ChangeAlpha, AlphaOff, AnimHyperArmorState, WizEvent,
          Necr_SpawnPet, Necr_StrAttack_RUNES, BersMoveToTargetAttack, DisableBersTrail)

bool Controller::netArrowSpawn = false;

// Defaulted here and not in the class, so code that only includes the header does not generate the
// construction of all these members itself.
Controller::Controller() = default;

// Out of line for the same reason: the members are destroyed by code generated here.
Controller::~Controller() = default;

void Controller::created() { UNBUILT(); }

void Controller::enabled() { UNBUILT(); }

void Controller::destroyed() { UNBUILT(); }

void Controller::contactBegan(engine::Collider& other) { UNBUILT(); }

bool Controller::IsConnected() { return UNBUILT(); }

engine::Vec2 Controller::Direction() const { return UNBUILT(); }

engine::Ref<engine::Animator> Controller::EnsureAnim() { return UNBUILT(); }

// Only stores the flag: no prefs are loaded and no routine is started by the change.
void Controller::ChangeControlled(bool value) { controlled = value; }

// Returns the member as it stands, so the result is null as long as no trail has been set.
engine::Ref<engine::SceneObject> Controller::GetAttackTrail() const { return attackTrail; }

// Empty on purpose of the call, not an error: a plain Controller has nothing to do in a tick.
void Controller::FixedUpdateTick() {}

void Controller::OnDamage() {}

void Controller::ResetOnGetDamage() {}

engine::Routine Controller::WaitNet_WhenEnabled() {
  UNBUILT();
  // Needed for the function to be a coroutine; the Routine it returns ends without waiting for
  // anything.
  co_return;
}

// Getter and setter share a name and differ by their parameter: without an argument the level is
// read, with an int it is set. The Str and Spec pairs follow the same pattern.
int Controller::curSkillLvl_Spd() const { return UNBUILT(); }

void Controller::curSkillLvl_Spd(int value) { UNBUILT(); }

int Controller::curSkillLvl_Str() const { return UNBUILT(); }

void Controller::curSkillLvl_Str(int value) { UNBUILT(); }

int Controller::curSkillLvl_Spec() const { return UNBUILT(); }

void Controller::curSkillLvl_Spec(int value) { UNBUILT(); }

void Controller::LoadPrefs() { UNBUILT(); }

std::string Controller::GetSkillPrefsForRPC() { return UNBUILT(); }

void Controller::LoadSkillPrefs_RPC(const std::string& text) { UNBUILT(); }

bool Controller::ObstacleToTarget(engine::Vec3 target, bool checkDestroyable,
                                  bool checkMovementObstacles) {
  return UNBUILT();
}

bool Controller::HasGhostIgnorePlayer() { return UNBUILT(); }
