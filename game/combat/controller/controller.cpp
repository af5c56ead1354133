/*
 * Ties a creature's controller to its body, its animator and the network session. created and
 * enabled collect these parts and settle the controlled flag, which says whether this machine acts
 * for the creature. If a session is running and the creature is not yet known to be ours,
 * WaitNet_WhenEnabled waits for its network entity, decides the flag and then enters a monster in
 * GameManager's lists. The rest handles contacts during a dash and the line of sight that attacks
 * ask for before they strike.
 */
#include "game/combat/controller/controller.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"

// Fields and methods share one list, so a member renamed in the class has to be renamed here too.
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
          Necr_SpawnPet, Necr_StrAttack_RUNES, BersMoveToTargetAttack, DisableBersTrail,
          BersRotateAttackLoop, Necr_AttackSpd_Health, WizSpecial)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// One value for all controllers: each created() overwrites it with the present state of the
// connection.
bool Controller::netArrowSpawn = false;

Controller::Controller() = default;

Controller::~Controller() = default;

// --- Lifecycle ---

namespace {

// Looks among the object's own children first, then below its first child; null if the trail is in
// neither place.
Ref<SceneObject> findTrail(SceneObject& object) {
  if (Ref<SceneObject> trail = object.child("AttackTrail")) return trail;
  return object.childCount() > 0 ? object.child(0)->child("AttackTrail") : nullptr;
}

// True only if the network entity exists, is shared and is decided by this machine. A creature
// whose entity is still missing counts as not ours.
bool isSharedByUs(Creature& creature) {
  Ref<CreatureNetController> entity = creature.NetEntityCreature();
  return entity && engine::net::isShared(entity->object()) &&
         engine::net::decides(entity->object());
}

}  // namespace

void Controller::created() {
  // Comes before the prefs are loaded, since that depends on the flag: without a connection every
  // creature is controlled here.
  if (!IsConnected()) controlled = true;
  _creature = get<Creature>();
  if (controlled && is<Character>(_creature)) LoadPrefs();
  attackTrail = findTrail(object());
  if (attackTrail) {
    // The trail may have come from below the first child. Position and angle are set after the
    // move because they are relative to the new parent.
    attackTrail->setParent(&object());
    attackTrail->localPosition({});
    attackTrail->localAngle(-90);
  }
  netArrowSpawn = IsConnected();
}

void Controller::enabled() {
  rigid = get<engine::Body>();
  // Looked up again although created() did so too, because the lines below need it each time the
  // component is enabled.
  _creature = get<Creature>();
  myTransform = &object();
  if (EnsureAnim()) {
    anim->set("speed", animSpeed);
    if (_creature) anim->set("speedAttack", _creature->AttackSpeed());
  }
  // Without a session, or with an entity that is already ours, control is settled at once.
  // Otherwise the routine has to find out, unless the flag is set already.
  if (!engine::net::connected() || (_creature && isSharedByUs(*_creature)))
    controlled = true;
  else if (!controlled)
    start(WaitNet_WhenEnabled());
  if (controlled && is<Character>(_creature)) LoadPrefs();
}

static void joinRun(AIController& ai) {
  GameManager& run = *GameManager::Instance;
  // A monster may be enabled more than once; without this check it would be listed and counted
  // again.
  if (std::find(run.mobsAI.begin(), run.mobsAI.end(), &ai) != run.mobsAI.end()) return;
  run.mobsAI.push_back(&ai);
  Ref<Mob> mob = as<Mob>(ai._creature);
  // Only monsters in mobsGo raise mobsCount. Those with uncheckInGM, and creatures that are not a
  // Mob, go to mobsGoAlt uncounted.
  if (mob && !mob->uncheckInGM) {
    run.mobsGo.push_back(&ai.object());
    ++run.mobsCount;
  } else {
    run.mobsGoAlt.push_back(&ai.object());
  }
}

engine::Routine Controller::WaitNet_WhenEnabled() {
  if (IsConnected()) {
    // Reads _creature without a check, so a connected controller needs its creature before this
    // routine starts.
    auto isAttached = [this] {
      Ref<CreatureNetController> entity = _creature->NetEntityCreature();
      return entity && engine::net::isShared(entity->object());
    };
    while (!isAttached()) {
      // Gives up when the run has gone or lost its connection, as the entity might never come;
      // controlled then stays as it was and the monster does not join.
      if (!GameManager::Instance || !GameManager::Instance->_isConnected) co_return;
      co_await engine::nextPhysicsStep();
    }
    controlled = isSharedByUs(*_creature);
  } else {
    controlled = true;
  }
  // Must follow the decision above: only the machine that controls a monster enters it in the run.
  // joinRun relies on the check of Instance here.
  auto ai = dynamic_cast<AIController*>(this);
  if (ai && ai->autoAddToGM && controlled && GameManager::Instance) joinRun(*ai);
}

void Controller::destroyed() {
  UpdateSpawnedMobsList();
  // Spawned mobs and pets go with their owner, each list from its last entry to its first.
  for (auto* list : {&SpawnedMobs, &Pets})
    for (auto one = list->rbegin(); one != list->rend(); ++one) destroy(*one);
}

// During a dash, enemies that it touches are pushed and hurt.
void Controller::contactBegan(engine::Collider& other) {
  if (!damageOnColliderEnter) return;
  Ref<Creature> victim = other.get<Creature>();
  if (victim && victim->faction != _creature->faction) {
    auto player = dynamic_cast<PlayerController*>(this);
    // A perk push of 0 or less falls back to 0.5. A ring of 20 percent then makes it 0.5 * 1.2 =
    // 0.6.
    float push = player && player->dash_perkPush() > 0 ? player->dash_perkPush() : 0.5f;
    if (Ref<Character> hero = as<Character>(_creature))
      push *= 1 + hero->ring_pushAttackPercentMod * 0.01f;
    // Any controller's dash pushes, but the damage comes from HurtInRoll and so needs a player.
    if (victim->ctrl) victim->ctrl->PushMeFromPoint(object().position(), push);
    if (player) player->HurtInRoll(*victim);
  } else if (Ref<Container> container = other.get<Container>();
             container && !container->hide && container->canBeDestroyedByTrap) {
    // Only visible containers that traps can break are damaged, by 1.
    blow::damageContainer(*_creature, *container, 1);
  }
  const std::string& tag = other.object().tag;
  // Checked for every contact, so a boss that was just pushed also triggers the reset. EnsureAnim
  // comes last and is asked only for these tags.
  if ((tag == "Wall" || tag == "Boss") && EnsureAnim()) anim->trigger("Reset");
}

// --- Body ---

bool Controller::IsConnected() {
  // The run's own flag wins while a GameManager exists; the engine's session is asked only without
  // one.
  return GameManager::Instance ? GameManager::Instance->_isConnected : engine::net::connected();
}

// This is the velocity itself, not a unit vector: its length is the speed, and it is zero without
// a body.
Vec2 Controller::Direction() const { return rigid ? rigid->velocity() : Vec2{}; }

Ref<engine::Animator> Controller::EnsureAnim() {
  // Found once and then kept; while there is no animator, each call looks again.
  if (!anim) anim = get<engine::Animator>();
  return anim;
}

// Only stores the flag; prefs and the run's lists are not touched.
void Controller::ChangeControlled(bool value) { controlled = value; }

Ref<SceneObject> Controller::GetAttackTrail() const { return attackTrail; }

void Controller::FixedUpdateTick() {}

void Controller::OnDamage() {}

void Controller::ResetOnGetDamage() {}

// --- Sight ---

static void drawSight(Vec2 from, Vec2 to, bool blocked) {
  const Ref<SceneObject> holder = engine::createObject("sight");
  if (!holder) return;
  engine::Line& line = holder->add<engine::Line>();
  line.points = {from, to};
  line.widthStart = line.widthEnd = 0.03f;
  // The flag is turned into colour parts: red if blocked, green if free.
  line.colourStart = line.colourEnd = {float(blocked), float(!blocked), 0, 1};
  line.sortingLayer = engine::SortingLayer::Character;
  // Two steps are enough to see the line, and repeated tests do not pile up objects.
  engine::destroy(holder, 2 * engine::time::step());
}

bool Controller::ObstacleToTarget(engine::Vec3 target, bool checkDestroyable,
                                  bool checkMovementObstacles) {
  // Null for a player, who therefore always counts as having a body.
  auto ai = dynamic_cast<AIController*>(this);
  bool bodiless = ai && ai->HasBehavior(BEHAVIORS::NO_BODY);
  // A copy, so the layers added below hold for this test only.
  engine::LayerMask mask = obstaclesLayer;
  // Monsters without a body see past destroyable obstacles even when the caller asks for them to
  // be checked.
  if (checkDestroyable && !bodiless) mask.bits |= destrObstaclesLayer.bits;
  if (checkMovementObstacles) mask.bits |= movementObstaclesLayer.bits;
  // A bodiless monster whose layers leave out the walls gets them back if a hero has ghostIgnore
  // or its own ranged attack needs a clear line.
  if (bodiless && !(mask.bits & WallsLayerMask.bits) &&
      (HasGhostIgnorePlayer() || ai->NeedsWallsForRangedLos()))
    mask.bits |= WallsLayerMask.bits;

  const Vec2 from = object().position();
  // Must be read after the mask is complete, or walls added just above would be missed.
  const bool seesWalls = mask.bits & WallsLayerMask.bits;
  const bool blocked = engine::physics::isBlocked(from, target, mask,
                                                  seesWalls ? WallsLayerMask : engine::LayerMask{});
  if (debugController) drawSight(from, target, blocked);
  return blocked;
}

bool Controller::HasGhostIgnorePlayer() {
  if (!GameManager::Instance) return false;
  const std::vector<Ref<Character>>& heroes = GameManager::Instance->playerList;
  // One hero with the flag is enough; empty entries in the list are skipped.
  return std::any_of(heroes.begin(), heroes.end(),
                     [](const Ref<Character>& hero) { return hero && hero->ghostIgnore; });
}
