#include "game/combat/projectiles/arrow_controller.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/props.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/mob.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/custom_network.h"
#include "game/skills/level.h"

COMPONENT(ArrowController, obstacles, speedMod, addPushOnHit, getsStuck, explOnDestr,
          findTargetTrigger, explParticles, wallParticles, findNeighbours, debuff,
          randomDebuffArray, debuffChance, explRadius, useDoubleDamage, doubleDamage, followTarget,
          followUseNormalize, followingForce, followMaxAngle, followRangeDestroy, useDistanceLimit,
          maxFlightDistance, flightSpeedCurve, template_onDistanceLimitStop, distanceLimitStopTime,
          distLimit_spawnOnEnterObject, distLimit_spawnOnEnter_overlayPlayer, distLimit_spawnSound,
          startPosition, currentDistanceSqr, maxFlightDistanceSqr, flightProgress, flightTime,
          parent, returnToFather, dmg, damageStruct, ignoreDefencePersent, maxTargets,
          maxTargetsMod, maxNeighbours, ignoreContainers, containersDamage, spawnObjectOnExplosion,
          spawnExplosionTrace, spawnObjectsCount, spawnObjectsRange, explDamagePercent, stunMod,
          criticalChance, criticalMod, dir, strAttack, effects, canGetElementalMod,
          damageVisuals_localOffset, damageVisuals_angle, StartSound, StartSoundAlt, HitSound,
          HitSoundAlt, HitWallSound, HitWallSoundAlt, HitContainterSound, HitContainterSoundAlt,
          source, par, inited, once, missChance, skillLvl)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float flightSpeed = 12;    // cells per second
constexpr float catchRange = 0.45f;  // squared

void face(ArrowController& arrow, Vec2 direction) { arrow.object().angle(direction.angle()); }

// Plays the usual sound or, half of the time, one of the others.
void playStart(const ArrowController& arrow, const Ref<engine::Sound>& usual,
               const std::vector<Ref<engine::Sound>>& others) {
  Vec2 at = arrow.object().position();
  if (!others.empty() && (!usual || engine::cosmeticRandom().shareChance(0.5f)))
    show::sound(at, others);
  else
    show::sound(at, usual);
}

Ref<SceneObject> placeOf(const Ref<engine::Object>& source) {
  if (auto object = as<SceneObject>(source)) return object;
  Ref<engine::Component> component = as<engine::Component>(source);
  return component ? &component->object() : nullptr;
}

bool isAttached(const ArrowController& arrow) {
  return arrow.NetEntity && engine::net::isShared(arrow.NetEntity->object());
}

}  // namespace

void ArrowController::created() {
  NetEntity = get<ArrowNetController>();
  if (!NetEntity && object().parent()) NetEntity = object().parent()->get<ArrowNetController>();
  rigid = get<engine::Body>();
}

// --- Launch ---

void ArrowController::Init(float amount, const ArrowLaunch& launch) {
  dmg = amount;
  DamageStruct piercing;
  piercing.SetDamageType(c::DamageTypes::Phys_pierc, amount);
  ArrowLaunch home = launch;
  if (returnToFather) home.direction = {};  // so that it aims at the thrower
  Init(piercing, home);
}

void ArrowController::Init(const DamageStruct& damage, const ArrowLaunch& launch) {
  if (launch.source) source = launch.source;
  Vec2 direction = launch.direction;
  if (returnToFather && (direction == Vec2{} || (launch.maxNeighbours == 0 && findNeighbours))) {
    par = placeOf(source);
    if (par) direction = Vec2((par->position() - object().position()).unit()) * 1.5f;
  }
  InitRPC(direction, launch.parent);
  damageStruct = damage;
  dir = direction;
  stunMod = launch.stunMod;
  maxTargets = launch.maxTargets + maxTargetsMod;
  maxNeighbours = launch.maxNeighbours;
  criticalChance = launch.criticalChance;
  criticalMod = launch.criticalMod;
  explRadius = launch.explRadius;
  strAttack = launch.strAttack;
  effects.insert(effects.end(), launch.effects.begin(), launch.effects.end());
  if (Ref<RangeTrigger> range = object().getInChildren<RangeTrigger>()) range->faction = parent;
  if (canGetElementalMod)
    for (auto type : {c::DamageTypes::Fire, c::DamageTypes::Electricity, c::DamageTypes::Ice})
      if (damage.GetDamageType(type) > 0) AddDamageElemental(type, true);
  inited = true;
}

void ArrowController::InitRPC(Vec2 direction, c::Factions side) {
  playStart(*this, StartSound, StartSoundAlt);
  if (useDistanceLimit) beginLimitedFlight();
  rigid->velocity(direction * (flightSpeed * speedMod));
  face(*this, direction);
  parent = side;
}

void ArrowController::beginLimitedFlight() {
  startPosition = object().position();
  currentDistanceSqr = flightTime = flightProgress = 0;
  if (maxFlightDistanceSqr == 0) maxFlightDistanceSqr = maxFlightDistance * maxFlightDistance;
}

void ArrowController::MultiplySpeed(float factor) { rigid->velocity(rigid->velocity() * factor); }

void ArrowController::SetMaxFlightDistance(float distance) {
  maxFlightDistance = distance;
  SetMaxFlightDistanceSqr(distance * distance);
}

void ArrowController::SetMaxFlightDistanceSqr(float distance) {
  maxFlightDistanceSqr = distance;
  if (useDistanceLimit && inited)
    flightProgress = engine::inverseLerp(0, maxFlightDistanceSqr, currentDistanceSqr);
}

void ArrowController::EnableDistanceLimit(bool enable) {
  useDistanceLimit = enable;
  if (enable && !inited) beginLimitedFlight();
}

Ref<engine::Object> ArrowController::GetSource() const { return source; }

void ArrowController::SetSource(Ref<engine::Object> newSource) { source = newSource; }

void ArrowController::AddMaxTargets(int value) { maxTargets += value; }

void ArrowController::SetMissChance(int chance) { missChance = chance; }

void ArrowController::SetContainersDamage(int newValue) { containersDamage = newValue; }

void ArrowController::SetExplRadius(float radius) { explRadius = radius; }

void ArrowController::InjectSkill(const SkillLvl& block, int level) {
  effectsContainer = std::make_shared<SkillLvl>(block);
  skillLvl = level;
}

// --- Flight ---

// In other players' games, copies move slowly until their position is known.
void ArrowController::frame() {
  if (rigid && NetEntity && Controller::IsConnected() && !isAttached(*this))
    rigid->velocity({1 / 3.f, 0});
}

void ArrowController::physicsStep() {
  if (!rigid || !rigid->simulated() || rigid->kind() == engine::Body::Kind::Static) return;
  if (useDistanceLimit && !advanceLimitedFlight()) return;
  if (followTarget && !follow()) return;
  if (findTargetTrigger) turnOnce();
  if (returnToFather && par) flyHome();
}

bool ArrowController::advanceLimitedFlight() {
  const bool byDistance = maxFlightDistanceSqr > 0;
  if (byDistance) {
    currentDistanceSqr = (Vec2(object().position()) - startPosition).squaredLength();
    flightProgress = engine::inverseLerp(0, maxFlightDistanceSqr, currentDistanceSqr);
  } else if (distanceLimitStopTime > 0) {
    flightTime += engine::time::step();
    flightProgress = engine::inverseLerp(0, distanceLimitStopTime, flightTime);
  }
  rigid->velocity(rigid->velocity().unit() *
                  (flightSpeedCurve.at(flightProgress) * speedMod * flightSpeed));
  bool ends = byDistance ? currentDistanceSqr >= maxFlightDistanceSqr
                         : distanceLimitStopTime > 0 && flightTime >= distanceLimitStopTime;
  if (!ends) return true;
  DistanceLimitSpawnObject({}, true);
  if (explOnDestr) {
    show::sound(object().position(), HitSound);
    show::shake(0.3f, 0.15f);
  }
  DestroyDelay(0);
  return false;
}

bool ArrowController::follow() {
  if (!followTarget->isActiveInHierarchy()) {
    rigid->velocity(object().forward() * (flightSpeed * speedMod));
    followTarget = nullptr;
    return true;
  }
  Vec3 way = followTarget->position() - object().position();
  const Vec2 offset = way;
  float off = offset == Vec2{} ? 0 : engine::turnBetween(object().angle(), offset.angle());
  if (std::abs(off) > followMaxAngle) return true;
  rigid->velocity(rigid->velocity() +
                  (followUseNormalize ? offset.unit() : offset) * followingForce);
  face(*this, rigid->velocity());
  if (followRangeDestroy <= 0 || way.length() > followRangeDestroy) return true;
  if (Ref<engine::Collider> body = followTarget->get<engine::Collider>())
    triggerEntered(*body);
  else
    DestroyDelay(0);
  return false;
}

void ArrowController::turnOnce() {
  const std::vector<Ref<Creature>>& seen = findTargetTrigger->targetsList;
  Ref<Creature> first = seen.empty() ? nullptr : seen.front();
  if (once) {
    if (!first) DestroyDelay(0);
    return;
  }
  if (!first || !first->ctrl || first->ctrl == as<Controller>(source)) return;
  once = true;
  speedMod = std::clamp(speedMod * 1.3f, -100.f, 100.f);
  dir = first->ctrl->object().position() - object().position();
  rigid->velocity(dir * (flightSpeed * speedMod));
  face(*this, dir);
}

void ArrowController::flyHome() {
  Vec3 way = par->position() - object().position();
  if (way.squaredLength() >= catchRange) {
    rigid->velocity(Vec2(way.unit()) * flightSpeed);
    return;
  }
  if (Ref<Controller> thrower = par->get<Controller>()) thrower->ShieldThrowGet();
  if (isGone()) return;
  DestroyDelay(30);
  object().setActive(false);
  if (Controller::IsConnected() && NetEntity) NetEntity->ChangeEnableState(false);
}

// --- End ---

void ArrowController::DistanceLimitSpawnObject(Ref<engine::Object> enterObject, bool spawnAnyway) {
  if (!template_onDistanceLimitStop || !useDistanceLimit || !engine::net::decides(object()) ||
      !(spawnAnyway || distLimit_spawnOnEnterObject))
    return;
  const auto left = CustomNetwork::Instantiate(template_onDistanceLimitStop, object().position(),
                                               object().angle());
  if (!left) return;
  if (distanceLimitStopTime > 0) {
    if (Ref<Container> container = left->get<Container>())
      container->DestroyWithDelay(distanceLimitStopTime);
    else
      engine::destroy(left, distanceLimitStopTime);
  }
  Ref<SceneObject> entered = placeOf(enterObject);
  Ref<engine::Sprite> sprite = left->get<engine::Sprite>();
  if (distLimit_spawnOnEnter_overlayPlayer && sprite && entered && entered->get<Character>())
    sprite->sortingLayer = engine::SortingLayer::Character;
  show::sound(object().position(), distLimit_spawnSound);
}

void ArrowController::DestroyDelay(float delay) {
  if (Ref<AutoRotateObject> spin = object().getInChildren<AutoRotateObject>())
    spin->setEnabled(false);
  if (delay <= 0 && explOnDestr) ExplosionSpawnObject();
  if (delay > 0.2f && isAttached(*this)) later("detach", 0.15, [this] { DetachNetTransform(); });
  if (delay > 0)
    engine::destroy(Ref(&object()), delay);
  else
    engine::destroy(Ref(&object()));
}

void ArrowController::DetachNetTransform() {
  if (isAttached(*this)) NetEntity->stopSendingPlace();
}

void ArrowController::destroyed() {
  if (!returnToFather) show::effect(explParticles, object().position(), 1, object().angle());
  // The owner leaves the mark at the explosion; other players' games leave it here.
  if (spawnExplosionTrace && !engine::net::decides(object()))
    blow::leaveScorchMark(object().position());
}

// --- Looks ---

static Ref<engine::Picture> arrowsOf(const Creature& shooter) {
  if (const auto* mob = dynamic_cast<const Mob*>(&shooter)) return mob->customArrowSprite;
  const auto* hero = dynamic_cast<const Character*>(&shooter);
  if (!hero) return {};
  const Ref<engine::Picture> quiver = hero->Shield ? hero->Shield->AltProjectileSprite() : nullptr;
  return quiver ? quiver : hero->ArrowSpriteDefault();
}

void ArrowController::takePictureOf(const Creature& shooter) {
  const Ref<engine::Sprite> sprite = object().getInChildren<engine::Sprite>();
  if (const Ref<engine::Picture> own = arrowsOf(shooter); sprite && own) sprite->picture = own;
}

void ArrowController::blackenForShadow(const Creature& shooter) {
  const Ref<engine::Sprite> sprite = object().getInChildren<engine::Sprite>();
  if (sprite && shooter.isShadow) sprite->colour = {0, 0, 0, 1};
}

void ArrowController::addPowerTrail() {
  if (NetEntity) NetEntity->showPowerTrail();
  const Ref<SceneObject> trail =
      show::pooled(&AssetsContainerManager::pool_fx_arrows_powerShootTrail, *this,
                   object().position(), 2, object().angle());
  if (!trail) return;
  trail->setParent(&object());
  trail->localPosition(Vec2{0.3f, 0});
}

// --- Elements ---

void ArrowController::AddDamageElemental(c::DamageTypes damageType, bool spreadDamage) {
  if (!canGetElementalMod) return;
  if (Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance()) {
    if (damageType == c::DamageTypes::Electricity)
      AddDamageVisualEffect(shared->loop_weaponParticles_electro);
    if (damageType == c::DamageTypes::Ice) AddDamageVisualEffect(shared->loop_weaponParticles_ice);
    if (damageType == c::DamageTypes::Fire)
      AddDamageVisualEffect(shared->loop_weaponParticles_fire);
  }
  if (spreadDamage) damageStruct.SpreadDamagePart(damageType, 0.5f);
}

void ArrowController::AddDamageVisualEffect(Ref<SceneObject> particles) {
  if (!canGetElementalMod || !particles) return;
  Ref<SceneObject> visual = engine::spawn(particles, &object());
  if (!visual) return;
  particles_temp.push_back(visual);
  visual->localPosition(damageVisuals_localOffset);
  visual->localAngle(damageVisuals_angle);
}

void ArrowController::RemoveVisualEffects() {
  if (particles_temp.empty()) return;
  using Assets = AssetsContainerManager;
  const struct {
    c::DamageTypes type;
    InstancePool Assets::*flash;
  } elements[] = {{c::DamageTypes::Fire, &Assets::pool_eff_dmg_fire},
                  {c::DamageTypes::Electricity, &Assets::pool_eff_dmg_electricity},
                  {c::DamageTypes::Ice, &Assets::pool_eff_dmg_ice}};
  for (auto [type, flash] : elements)
    if (damageStruct.GetDamageType(type) > 0) show::pooled(flash, *this, object().position(), 0.5f);
  for (const Ref<SceneObject>& visual : particles_temp)
    if (visual) visual->setActive(false);
}
