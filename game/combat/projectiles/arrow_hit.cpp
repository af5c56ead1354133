// ArrowController: hits and their results.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/item_effect.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/monsters/mob.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/custom_network.h"
#include "game/skills/level.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(ArrowController_SpawnOnCollision, spawnObjectOnEnterWall, SpawnedObject, rotationMod,
          done)
COMPONENT(ActivateOnAttack, IUO_parent, stopArrows)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

Ref<Controller> shooterOf(const ArrowController& arrow) { return as<Controller>(arrow.source); }

// Hits by projectiles without a shooter are calculated by the victim's owner, but only the game
// that owns the projectile notices them, so it sends the damage.
void hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  terms.source ? victim.SetDamage(damage, terms) : harm::hurt(victim, damage, terms);
}

void playHit(const ArrowController& arrow, const Ref<engine::Sound>& usual,
             const std::vector<Ref<engine::Sound>>& others) {
  if (!others.empty() && engine::cosmeticRandom().shareChance(0.5f))
    show::sound(arrow.object().position(), others);
  else
    show::soundInView(arrow.object().position(), {usual});
}

void shakeCameraOf(const Ref<Controller>& shooter, float strength) {
  Ref<PlayerController> player = as<PlayerController>(shooter);
  if (player && CameraController::Instance)
    CameraController::Instance->Shake(player->playerID(), 0.1f, strength);
}

void showExplosion(const ArrowController& arrow) {
  Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance();
  if (!shared) return;
  bool cold = arrow.damageStruct.GetDamageType(c::DamageTypes::Ice) > 0;
  show::effect(cold ? shared->particles_explosion_ice : shared->particles_explosion,
               arrow.object().position(), 1, arrow.object().angle());
}

// Returns the share of the damage for creatures around the victim.
float splashShare(const ArrowController& arrow, const Creature& other) {
  if (arrow.explDamagePercent > 0) return arrow.explDamagePercent * 0.01f;
  auto mob = dynamic_cast<const Mob*>(&other);
  return arrow.useDoubleDamage && mob && mob->mobClass == arrow.doubleDamage ? 0.75f : 0.5f;
}

// Returns the enemy with this collider, or null if something protects it from the projectile.
Ref<Creature> exposedEnemy(const ArrowController& arrow, const Ref<engine::Collider>& coll,
                           const Ref<SceneObject>& spared) {
  Ref<Creature> other = coll ? coll->get<Creature>() : nullptr;
  if (!other || other->faction == arrow.parent || spared == &other->object() || !other->ctrl ||
      other->ctrl->ObstacleToTarget(arrow.object().position(), true))
    return {};
  return other;
}

// If the projectile explodes, hurts all enemies around it. Otherwise, returns the nearest enemy to
// which it can jump.
template <class Hurt>
Ref<Creature> hurtAround(const ArrowController& arrow, const Ref<SceneObject>& spared, Hurt hurt) {
  Ref<Creature> nearest;
  float range = 99;  // squared
  Vec3 here = arrow.object().position();
  for (const Ref<engine::Collider>& coll :
       engine::physics::inCircle(here, arrow.explRadius, engine::LayerMask::all())) {
    Ref<Creature> other = exposedEnemy(arrow, coll, spared);
    if (!other) continue;
    if (arrow.explOnDestr) {
      hurt(*other);
      continue;
    }
    float away = (other->object().position() - here).squaredLength();
    if (arrow.findNeighbours && away < range) range = away, nearest = other;
  }
  return nearest;
}

Vec2 directionTo(const ArrowController& arrow, const Creature& other) {
  return (other.object().position() - arrow.object().position()).unit();
}

bool continuesAfterHit(const ArrowController& a) {
  return a.explOnDestr || a.findNeighbours || a.returnToFather;
}

}  // namespace

// --- After the hit ---

void ArrowController::relaunch(Vec2 direction, int targets, int neighbours) {
  Init(damageStruct * 0.8f, {.parent = parent,
                             .direction = direction,
                             .maxTargets = targets,
                             .maxNeighbours = neighbours,
                             .strAttack = strAttack,
                             .source = source,
                             .stunMod = stunMod,
                             .criticalChance = criticalChance,
                             .criticalMod = criticalMod,
                             .explRadius = explRadius});
}

void ArrowController::finish(const Ref<SceneObject>& entered) {
  DistanceLimitSpawnObject(entered, false);
  DestroyDelay(0);
}

void ArrowController::stick(float seconds) {
  if (const auto trail = object().getInChildren<engine::Trail>()) trail->emitting = false;
  rigid->simulated(false);
  if (Ref<engine::Collider> coll = get<engine::Collider>()) destroy(Ref<engine::Component>(coll));
  DestroyDelay(seconds);
}

// Fast projectiles are often deep inside an obstacle when the hit is noticed.
void ArrowController::returnToSurface() {
  const Vec2 way = rigid->velocity() * (2 * engine::time::step());
  const Vec2 before = Vec2(object().position()) - way;
  if (auto wall = engine::physics::ray(before, way, way.length(), obstacles))
    object().position(wall.point);
}

void ArrowController::showSparks() {
  if (SettingsManager::vid_otherEffects())
    show::effect(wallParticles, object().position(), 1, object().angle());
}

// --- Collisions ---

// Returns the destroyable wall whose cell an arrow at this place touches.
static Ref<DestroyableWall> looseWallAt(Vec2 place) {
  constexpr int breakables = 25;
  for (const auto& near :
       engine::physics::inCircle(place, 1, engine::LayerMask::of({breakables}))) {
    const Vec2 apart = place - Vec2(near->object().position());
    if (near->get<DestroyableWall>() && std::max(std::abs(apart.x), std::abs(apart.y)) < 0.65f)
      return near->get<DestroyableWall>();
  }
  return {};
}

static void hitLooseWall(ArrowController& arrow, DestroyableWall& wall) {
  if (arrow.object().parent() == &wall.object()) return;  // already stuck in it
  Ref<Controller> shooter = shooterOf(arrow);
  if (shooter) wall.strike(shooter->object(), arrow.strAttack ? 1.5f : 1, false);
  arrow.object().setParent(&wall.object());
  arrow.RemoveVisualEffects();
}

void ArrowController::triggerEntered(engine::Collider& other) {
  const bool isObstacle = obstacles.has(other.object().layer);
  if (!inited) {
    if (isObstacle) showSparks();
    return;
  }
  if (!rigid || !rigid->simulated()) return;  // stuck in something else in the same step
  Ref<Controller> shooter = shooterOf(*this);
  if (Ref<DestroyableWall> wall = other.get<DestroyableWall>()) {
    hitLooseWall(*this, *wall);
  } else if (isObstacle) {
    // The collision is with the tile, which may contain a destroyable wall.
    if (Ref<DestroyableWall> loose = looseWallAt(object().position())) hitLooseWall(*this, *loose);
    Ref<QD_NotMovementZone> zone = other.get<QD_NotMovementZone>();
    if (zone && zone->StopsAndDestroysProjectiles()) getsStuck = false;
    returnToSurface();
    EnterWallRPC();
  } else if (Ref<BodyPartGetDamage> part = other.get<BodyPartGetDamage>()) {
    Ref<Creature> boss;
    part->SetDamageFromArrow(damageStruct, source, boss);
    getsStuck = false;
    if (boss) EnterCreatureRPC(boss, &other.object());
  } else if (Ref<Creature> creature = other.get<Creature>()) {
    EnterCreatureRPC(creature, &other.object());
  } else if (Ref<Container> container = other.get<Container>();
             container && !ignoreContainers && shooter) {
    meetContainer(*container, *shooter);
  } else if (Ref<ActivateOnAttack> lever = other.get<ActivateOnAttack>(); lever && shooter) {
    lever->SetDamage(shooter->_creature);
    if (lever->stopArrows) EnterWallRPC();
  } else if (Ref<OnTriggerArrowDamageType> zone = other.get<OnTriggerArrowDamageType>()) {
    zone->Activate(*this);
  }
}

// Creatures right behind a barricade can shoot over it.
void ArrowController::meetContainer(Container& container, const Controller& shooter) {
  if (container.ignoreFaction != c::Factions::_NoFaction &&
      container.ignoreFaction == shooter._creature->faction)
    return;
  float range = (container.object().position() - shooter.object().position()).squaredLength();
  if ((container.canBarricadeArch && range <= 1) ||
      (container.canAntiBarricadeArch && range >= 1)) {
    if (container.canBarricadeArch && container.activateOnBarricadeArch)
      container.activateOnBarricadeArch->Activate(*this);
    return;
  }
  if (container.getDamageOnlyIfClose && range > 1) {
    damageStruct = damageStruct * 0;
    containersDamage = 0;
  }
  EnterContainerRPC(&container.object());
}

bool ArrowController::MissTarget() {
  if (!engine::random().percentChance(float(missChance))) return false;
  Vec2 here = object().position();
  show::dodge(here);
  if (SFXController::Instance) show::sound(here, SFXController::Instance->creaturesSFX.dodgeSound);
  ++maxTargets;
  return true;
}

void ArrowController::EnterWallRPC() {
  playHit(*this, HitWallSound, HitWallSoundAlt);
  RemoveVisualEffects();
  showSparks();
  CheckSkillExplosion();
  if (!continuesAfterHit(*this)) return getsStuck ? stick(6) : finish({});
  --maxTargets;
  --maxNeighbours;
  Ref<Creature> next =
      hurtAround(*this, {}, [this](Creature& other) { harm::hurt(other, damageStruct); });
  const bool leaps = next && maxTargets > 0;
  if (!leaps && !returnToFather) return finish({});
  relaunch(leaps ? directionTo(*this, *next) * 3 : Vec2{}, next ? maxTargets : 0,
           next ? maxNeighbours : 0);
}

void ArrowController::EnterContainerRPC(Ref<SceneObject> coll) {
  playHit(*this, HitContainterSound, HitContainterSoundAlt);
  RemoveVisualEffects();
  --maxTargets;
  --maxNeighbours;
  CheckSkillExplosion();
  Ref<Creature> next;
  if (continuesAfterHit(*this))
    next = hurtAround(*this, coll, [this](Creature& other) { harm::hurt(other, damageStruct); });
  if (Ref<Container> container = coll->get<Container>(); container && containersDamage > 0)
    container->SetDamage(
        float(containersDamage) * (strAttack ? 2 : 1), is<AIController>(source),
        Creature::WeaponEffects_Contains(effects, WeaponEffects::destroyContainers) > 0,
        NetEntity ? &NetEntity->object() : &object());
  if (isGone()) return;  // shared projectiles end when they destroy something

  if (continuesAfterHit(*this)) {
    if (next && maxNeighbours > 0)
      return relaunch(directionTo(*this, *next) * 1.5f, maxTargets, maxNeighbours);
    if (!returnToFather) return finish({});
    return relaunch({}, next ? maxTargets : 0, next ? maxNeighbours : 0);
  }
  if (!getsStuck || !coll) return finish({});
  if (!Controller::IsConnected()) object().setParent(coll);
  stick(10);
}

// --- Creatures ---

void ArrowController::EnterCreatureRPC(Ref<Creature> cr, Ref<SceneObject>) {
  if (cr->faction == parent || cr->Immortal || MissTarget()) return;
  RemoveVisualEffects();
  playHit(*this, HitSound, HitSoundAlt);
  cr->stunningMod = stunMod;
  strike(*cr);
  if (addPushOnHit > 0) harm::push(*cr, object().position(), addPushOnHit);
  if (!cr->lastHitNegatedForEffects) addEffects(cr);

  --maxTargets;
  --maxNeighbours;
  if (explDamagePercent > 0) {  // explodes at every further hit
    explRadius = 1.3f;
    explOnDestr = true;
    showExplosion(*this);
    explDamagePercent = 0;
  }
  if (continuesAfterHit(*this))
    continueAfter(*cr);
  else if (maxTargets <= 0)
    endFlightIn(*cr);
  if (maxTargets >= 1) damageStruct = damageStruct * 0.8f;
}

void ArrowController::strike(Creature& victim) {
  float bonus = 0;
  if (effectsContainer) bonus = CheckSkillTargetStats(&victim, effectsContainer->damageInjectors);
  Ref<Controller> shooter = shooterOf(*this);
  Ref<Character> hero = shooter ? as<Character>(shooter->_creature) : nullptr;
  int perk = 0;
  bool tearsOut = false;  // a critical hit pulls all arrows out of the body
  if (hero && hero->HasPassiveParam(PerkEffectTypes::stats_arrowStuckCount_critChance, perk)) {
    criticalChance += float(perk * victim.GetArrowsStuckCount());
    victim.OnGetCritEvent.add(&victim, &Creature::DestroyArrowsWithVisualEffect);
    tearsOut = true;
  }
  if (hero && hero->HasPassiveParam(PerkEffectTypes::stats_arrowStuckCount_damageMod, perk))
    damageStruct = damageStruct * (float(perk) * 0.01f * float(victim.GetArrowsStuckCount()) + 1);
  auto mob = dynamic_cast<Mob*>(&victim);
  if (useDoubleDamage && mob && mob->mobClass == doubleDamage) damageStruct = damageStruct * 1.5f;

  hurt(victim, damageStruct,
       {.critical = criticalChance * criticalMod + bonus,
        .source = source,
        .strAttack = strAttack,
        .arrowSource = this,
        .effects = effects,
        .customPopupPosition = object().position()});
  if (tearsOut) victim.OnGetCritEvent.remove(&victim, &Creature::DestroyArrowsWithVisualEffect);
}

void ArrowController::afflict(Creature& victim) {
  const Ref<Controller> shooter = shooterOf(*this);
  const Creature& judge = harm::decidingCreature(victim, shooter ? shooter->_creature : nullptr);
  if (debuff && harm::rollChance(judge, debuffChance)) TryApplyDebuff(&victim, debuff);
  if (!randomDebuffArray.empty() && harm::rollChance(judge, debuffChance))
    TryApplyDebuff(&victim, engine::random().pick(randomDebuffArray));
}

void ArrowController::addEffects(const Ref<Creature>& victim) {
  afflict(*victim);
  if (effectsContainer) CheckSkillAfterDamage(victim, effectsContainer->damageInjectors);
}

// Continues after a hit: explodes, jumps to a neighbour, flies on or returns.
void ArrowController::continueAfter(Creature& victim) {
  Ref<SceneObject> body = &victim.object();
  auto end = [&] { returnToFather ? relaunch({}, 0, 0) : finish(body); };
  if (findNeighbours && maxNeighbours <= 0) return end();
  if (explOnDestr) shakeCameraOf(shooterOf(*this), 0.1f);
  Ref<Creature> next = hurtAround(*this, body, [this](Creature& other) {
    hurt(other, damageStruct * splashShare(*this, other), {.source = source, .arrowSource = this});
  });
  if (next && maxNeighbours >= 1)
    relaunch(directionTo(*this, *next), maxTargets, maxNeighbours);
  else if (maxTargets < 1 || findNeighbours)
    end();
}

void ArrowController::endFlightIn(Creature& victim) {
  Ref<BossAI> boss = as<BossAI>(victim.ctrl);
  if (!getsStuck || !victim.object().isActiveInHierarchy() || !victim.alive ||
      (boss && boss->NotGetArrows))
    return finish(&victim.object());
  if (NetEntity) NetEntity->stickIn(victim);
  victim.AddArrowStuck(&object(), 10, shooterOf(*this));
}

void ArrowController::TryApplyDebuff(Ref<Creature> cr, Ref<Debuff> targetDebuff) {
  if (targetDebuff) cr->AddEffect(targetDebuff);
}

// --- Explosions ---

void ArrowController::Explosion(Ref<Creature> cr) {
  Ref<Controller> shooter = shooterOf(*this);
  if (!shooter) return;
  showExplosion(*this);
  shakeCameraOf(shooter, 0.05f);
  for (const Ref<engine::Collider>& coll :
       engine::physics::inCircle(object().position(), explRadius, shooter->targets))
    if (Ref<Creature> other = exposedEnemy(*this, coll, cr ? &cr->object() : nullptr))
      other->SetDamage(damageStruct * splashShare(*this, *other),
                       {.source = source, .arrowSource = this});
}

void ArrowController::ExplosionSpawnObject() {
  const Vec2 here = object().position();
  engine::Random& random = engine::random();
  // Only the owner creates these objects, which are shared with all players, also later ones.
  const int count =
      spawnObjectOnExplosion && engine::net::decides(object()) ? spawnObjectsCount : 0;
  for (int i = 0; i < count; ++i) {
    Vec2 at;
    int tries = 6;
    do at = here + random.inDisc() * spawnObjectsRange;
    while (engine::physics::line(here, at, obstacles) && --tries > 0);
    const auto left =
        CustomNetwork::Instantiate(spawnObjectOnExplosion, at, spawnObjectOnExplosion->angle());
    if (left) engine::destroy(left, random.range(10.f, 15.f));
    if (tries == 0) break;  // no room: one lands behind the wall, and the rest is skipped
  }
  if (spawnExplosionTrace) blow::leaveScorchMark(here);
}

// --- Projectiles that carry a monster ---

void ArrowController_SpawnOnCollision::triggerEntered(engine::Collider& other) {
  const bool stops =
      (other.object().tag == "Wall" && !other.get<Creature>()) || other.get<Container>();
  if (!done && spawnObjectOnEnterWall && stops && SpawnedObject) {
    Vec2 at = Vec2(object().position()) - object().forward() * 0.5f;
    placePassenger(engine::spawn(SpawnedObject, engine::Place{at, object().angle() + rotationMod}));
    done = true;
  }
  ArrowController::triggerEntered(other);
}

void ArrowController_SpawnOnCollision::placePassenger(const Ref<SceneObject>& passenger) {
  Ref<Mob> mob = passenger ? passenger->get<Mob>() : nullptr;
  if (!mob) return;
  if (mob->cachedBloodParticle) {
    mob->cachedBloodParticle->position(object().position());
    mob->cachedBloodParticle->setActive(true);
  }
  Ref<AIController> thrower = as<AIController>(source);
  if (thrower && thrower->_creature) mob->faction = thrower->_creature->faction;
  Ref<AIController> ai = mob->get<AIController>();
  Ref<GameManager> run = GameManager::Instance;
  if (!ai || !run) return;
  run->AddMob(ai, true);
  Ref<Character> hero = run->Player_Nearest(mob->object().position());
  if (hero) ai->_target = &hero->object();
}

void ActivateOnAttack::SetDamage(Ref<Creature> source) {
  if (!_cachedIUO && IUO_parent) _cachedIUO = object().getInParents<IUO>();
  if (!_cachedIUO) {
    _cachedIUO = object().getInChildren<IUO>();
    IUO_parent = false;
  }
  if (!_cachedIUO || !_cachedIUO->Condition(source) || !_cachedIUO->UO) return;
  const bool isAway = !_cachedIUO->target();
  _cachedIUO->UO->OnUse();
  if (isAway && _cachedIUO && !GameManager::isOnline()) _cachedIUO->target({});
}
