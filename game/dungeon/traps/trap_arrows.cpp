#include "game/dungeon/traps/trap_arrows.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/circle_of_spheres.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/props.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/monsters/bosses/boss_parts.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"

COMPONENT(ArrowForTrap, damage, damageType, trapDamage, usePercentDamage, destroyArrows,
          ignoreTowerMod, speed, exploration, DestroyParticles, initSound, destroySound,
          canDamageContainer, stopOnCollideContainer, stopOnCollideCreature, rotate, destroyOnHit,
          destroyOnHitCreature, removeRotator, customRotationOnStop, destroyDelay, obstacles,
          ParentCircleOfSpheresController, ParentController, direction, debuffOnHit, faction,
          _target)
COMPONENT(TrapArrow, Arrow, timeOffset, timeOffsetAlt, arrowPositions, timeNext, arrowsPool,
          poolIndex, customDamage, damageType, arrowController, enablePooling, customTarget,
          useAltOffset, Arch)
COMPONENT(VolleyWarning, seconds, sound)

using engine::Collider;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

constexpr float nearby = 24, farther = 36;  // squared distances at which its breaking can be heard
constexpr int pooledForEachMuzzle = 6;

double ageOfScene(const SceneObject& object) {
  const auto scene = object.scene();
  return scene ? engine::time::now() - scene->loadedAt() : 0;
}

}  // namespace

// --- The projectile ---

void ArrowForTrap::created() { rigid = get<engine::Body>(); }

void ArrowForTrap::started() {
  if (engine::net::isClient() && !engine::net::decides(object()))
    for (const auto& launcher : engine::findAll<TrapArrow>()) launcher->follow(object().position());
}

void ArrowForTrap::enabled() {
  hasShownBreaking_ = false;
  if (ageOfScene(object()) > 3 && GameManager::Instance && GameManager::Instance->IsInitialized())
    show::sound(object().position(), initSound);
}

// The host removes shared projectiles. Guests only learn from this that one has broken.
void ArrowForTrap::destroyed() {
  const auto session = DungeonNetworkManager::Instance;
  if (!hasShownBreaking_ && engine::net::isClient() && GameManager::Instance && session &&
      session->DungIsActive())
    show::effect(DestroyParticles, object().position(), 1, object().angle());
}

void ArrowForTrap::InitDontRotate(Vec2 flightDirection) {
  rotate = false;
  direction = flightDirection;
}

void ArrowForTrap::InitDontRotate(Ref<SceneObject> target) {
  rotate = false;
  if (target) _target = target;
  direction = target ? target->position() - object().position() : engine::Vec3(object().forward());
}

void ArrowForTrap::setThrower(Controller& thrower, float strength) {
  damage = strength;
  ParentController = &thrower;
  faction = thrower._creature->faction;  // may have changed since
}

void ArrowForTrap::physicsStep() {
  if (rigid) fly();
  if (destroyArrows && nowSeconds() >= restsUntil_) catchProjectile();
}

void ArrowForTrap::fly() {
  const float step = engine::time::step();
  if (!_target)
    return rigid->velocity((rotate ? object().forward() : Vec2(direction)) * speed * step);
  const Vec2 way = _target->position() - object().position();
  if (way.squaredLength() < 1) {
    _target = {};
    return;
  }
  // Homing projectiles fly with their upper side ahead.
  const Vec2 heading = lerp(Vec2::fromAngle(object().angle() + 90), way.unit(), step * 10);
  direction = heading;
  object().angle(heading.angle() - 90);
  rigid->velocity(heading * (speed * 0.7f * step));
}

void ArrowForTrap::catchProjectile() {
  const auto projectiles = engine::LayerMask::of({15, 18});
  for (const auto& other : engine::physics::inCircle(object().position(), 0.3f, projectiles)) {
    const auto arrow = other->get<ArrowController>();
    if (!arrow || arrow->parent == faction) continue;
    engine::destroy(Ref(&arrow->object()));
    if (!ParentCircleOfSpheresController && object().parent())
      ParentCircleOfSpheresController = object().parent()->get<CircleOfSpheresController>();
    // A sphere of another player stays here, but stops no more projectiles than in its own game.
    if (!returnToCircle()) restsUntil_ = nowSeconds() + 5;
    return;
  }
}

void ArrowForTrap::triggerEntered(Collider& other) {
  if (other.isTrigger() || !isActiveAndEnabled()) return;
  if (const auto creature = other.get<Creature>()) {
    if (creature->NetConfirm() || ParentCircleOfSpheresController) return meet(*creature, other);
    if (endsIn(*creature)) {
      if (exploration) splash(other);
      return destroyOnHitCreature ? vanish() : stickIn(*creature);
    }
  }
  if (const auto part = other.get<BodyPartGetDamage>()) return meet(*part, other);
  const auto container = other.get<Container>();
  if (!container || !canDamageContainer) return meetObstacle(other);
  traps::hit(*container, 0.2f);
  if (!stopOnCollideContainer) return;
  showBreaking(nearby);
  remove();
}

bool ArrowForTrap::endsIn(const Creature& victim) const {
  return stopOnCollideCreature && !victim.Immortal && victim.faction != faction &&
         (destroyOnHitCreature || (!removeRotator && damage > 0));
}

void ArrowForTrap::meet(Creature& victim, const Collider& struck) {
  if (victim.Immortal || victim.faction == faction) return;
  const Ref<Creature> survivor = &victim;  // empty if the hit removes the victim
  if (damage > 0) {
    float amount = damage + (usePercentDamage ? 0.04f * victim.HP_max() : 0);
    if (ignoreTowerMod) {
      amount = std::min(amount, 0.35f * victim.HP_max());
    } else {
      const float tower = traps::towerFactor(victim);
      if (tower == 0) return;
      amount *= tower * traps::depthFactor();
    }
    trapDamage = {damageType, amount};
    if (ParentCircleOfSpheresController)
      harm::hurt(victim, trapDamage, {.notPlayerDamage = true, .source = source()});
    else
      strike(victim);
  }
  if (debuffOnHit && survivor) victim.AddEffect(debuffOnHit);
  if (exploration) splash(struck);
  if (!stopOnCollideCreature || returnToCircle()) return;
  const bool sticks = !removeRotator && damage > 0;
  if (!destroyOnHitCreature && !sticks) return;
  showBreaking(nearby);
  if (destroyOnHitCreature || !survivor) return remove();
  stickIn(victim);
}

// Each hero's own game calculates the hit, even if another player's boss threw the projectile.
void ArrowForTrap::strike(Creature& victim) {
  Hit hit = beginHit(victim, trapDamage, {.notPlayerDamage = true, .source = source()});
  hit.isDecidedByVictim = true;
  deal(victim, hit);
}

void ArrowForTrap::meet(BodyPartGetDamage& part, const Collider& struck) {
  if (damage > 0) {
    trapDamage = {damageType, damage};
    part.SetDamage(trapDamage, source());
  }
  if (exploration) splash(struck);
  if (stopOnCollideCreature) returnToCircle();
}

void ArrowForTrap::meetObstacle(const Collider& other) {
  if (other.get<ArrowForTrap>() && !destroyOnHitCreature) return;
  if (!obstacles.has(other.object().layer)) return;
  // A projectile of another game's boss follows that game's position, so it has no velocity here.
  const bool follows = !rotate && direction == engine::Vec3{};
  if (!rigid || (!follows && rigid->velocity().squaredLength() < 0.01f)) return;
  showBreaking(farther);
  if (destroyOnHit) return remove();
  if (const auto spinner = object().getInChildren<AutoRotateObject>(); spinner && removeRotator) {
    damage = 0;
    engine::destroy(Ref<engine::Component>(spinner));
  }
  if (const auto first = object().child(0); first && customRotationOnStop != engine::Vec3{})
    first->localAngle(customRotationOnStop.z);
  stick();
}

// Called in all games, no matter who was hit: each calculates the damage for its own creatures.
void ArrowForTrap::splash(const Collider& struck) {
  for (const auto& other :
       engine::physics::inCircle(object().position(), 1, engine::LayerMask::all())) {
    if (!other || other == &struck) continue;
    if (const auto creature = other->get<Creature>()) traps::hit(*creature, damage / 2, source());
  }
}

// If another game owns it, it must stop following that game's position.
void ArrowForTrap::stickIn(Creature& victim) {
  showBreaking(nearby);
  if (!engine::net::decides(object())) get<ArrowNetController>()->stopSendingPlace();
  object().setParent(&victim.object());
  stick();
}

// Also removes the collider. Otherwise, creatures that touch the victim would be hit as well, and
// the victim a second time.
void ArrowForTrap::stick() {
  engine::destroy(Ref<engine::Component>(get<Collider>()));
  engine::destroy(Ref<engine::Component>(rigid));
  if (destroyDelay > 0) engine::destroy(Ref(&object()), destroyDelay);
}

bool ArrowForTrap::returnToCircle() {
  if (!ParentCircleOfSpheresController) return false;
  ParentCircleOfSpheresController->ResetTimer(this);
  showBreaking(nearby);
  object().setActive(false);
  return true;
}

Ref<engine::Object> ArrowForTrap::source() {
  if (ParentController) return ParentController;
  if (ParentCircleOfSpheresController) return ParentCircleOfSpheresController;
  return this;
}

void ArrowForTrap::showBreaking(float heardWithin) {
  if (std::exchange(hasShownBreaking_, true)) return;
  const engine::Vec3 at = object().position();
  show::effect(DestroyParticles, at, 2);
  if (destroySound && SFXController::Instance && ageOfScene(object()) > 2)
    SFXController::Instance->PlaySFX(destroySound, at.x, at.y, 0, 1, heardWithin);
}

// Offline, the launcher uses it again.
void ArrowForTrap::remove() { GameManager::isOnline() ? vanish() : object().setActive(false); }

// Hides the projectile here. It is removed later, because it is still flying in the other games.
void ArrowForTrap::vanish() {
  constexpr double underway = 0.5;  // seconds until all games have seen it hit
  showBreaking(nearby);
  for (const auto& part : object().getAllInChildren<engine::Renderer>()) part->setEnabled(false);
  if (const auto collider = get<Collider>()) collider->setEnabled(false);
  if (engine::net::decides(object())) later("end", underway, [this] { traps::remove(object()); });
}

// --- The launcher ---

void TrapArrow::created() {
  timeNext += nowSeconds();
  if (!enablePooling || !Arrow || GameManager::isOnline()) return;
  while (arrowsPool.size() < pooledForEachMuzzle * arrowPositions.size())
    arrowsPool.push_back(makeSpare());
}

void TrapArrow::destroyed() {
  for (const auto& arrow : arrowsPool)
    if (arrow && !arrow->isActive()) engine::destroy(arrow);
}

void TrapArrow::physicsStep() {
  if (engine::net::isClient()) return awaitVolley();
  if (timeOffset <= 0 || nowSeconds() <= timeNext) return;
  if (isInEditor()) return;  // traps stand still there
  Arch();
  timeNext = nowSeconds() + (useAltOffset ? timeOffsetAlt : timeOffset);
  if (timeOffsetAlt != 0) useAltOffset = !useAltOffset;
}

void TrapArrow::follow(Vec2 shot) {
  const bool isOwn = std::ranges::any_of(arrowPositions, [&](const Ref<SceneObject>& muzzle) {
    return muzzle && distance(Vec2(muzzle->position()), shot) < 0.5f;
  });
  const float pause = nowSeconds() - heard_;
  if (timeOffset <= 0 || !isOwn || pause < 0.3f) return;  // counts each volley once
  heard_ = nowSeconds();
  if (!isEnabled()) setEnabled(rests_ = true);
  useAltOffset =
      timeOffsetAlt != 0 && std::abs(pause - timeOffset) < std::abs(pause - timeOffsetAlt);
  timeNext = heard_ + (useAltOffset ? timeOffsetAlt : timeOffset);
}

// A volley that hits somebody at once is never reported, so this goes on without it.
void TrapArrow::awaitVolley() {
  constexpr float late = 0.5f;
  if (timeOffset <= 0 || nowSeconds() <= timeNext + late) return;
  if (rests_) return setEnabled(rests_ = false);
  timeNext += useAltOffset ? timeOffsetAlt : timeOffset;
  if (timeOffsetAlt != 0) useAltOffset = !useAltOffset;
}

void TrapArrow::Arch() {
  const bool online = GameManager::isOnline();
  if (!Arrow || (online && !engine::net::decides(object()))) return;
  if (engine::net::isClient() && !arrowsPool.empty()) return;
  for (const auto& muzzle : arrowPositions) {
    if (!muzzle || !muzzle->isActive()) continue;
    if (arrowsPool.empty() || online)
      shootNew(*muzzle);
    else
      shootPooled(*muzzle);
  }
}

Ref<SceneObject> TrapArrow::makeSpare() const {
  const auto arrow = CustomNetwork::Instantiate(Arrow, object().position());
  if (arrow) arrow->setActive(false);
  return arrow;
}

void TrapArrow::shootPooled(const SceneObject& muzzle) {
  Ref<SceneObject>& arrow = arrowsPool[std::size_t(poolIndex)];
  poolIndex = (poolIndex + 1) % int(arrowsPool.size());
  if (!arrow || !arrow->get<engine::Body>()) arrow = makeSpare();  // the old one is stuck somewhere
  if (!arrow) return;
  arrow->position(muzzle.position());
  arrow->angle(muzzle.angle());
  arrow->setActive(true);
}

void TrapArrow::shootNew(const SceneObject& muzzle) {
  const Vec2 way =
      customTarget ? Vec2((customTarget->position() - object().position()).unit()) : Vec2{};
  const auto made = CustomNetwork::Instantiate(Arrow, muzzle.position(),
                                               customTarget ? way.angle() : muzzle.angle());
  const auto arrow =
      made && arrowController && customTarget ? made->get<ArrowController>() : nullptr;
  if (!arrow) return;
  arrow->Init(DamageStruct(damageType, customDamage),
              {.parent = customFaction, .direction = way * 0.1f});
  arrow->followingForce /= 2;
  arrow->followTarget = customTarget;
}

void VolleyWarning::frame() {
  if (isInEditor()) return;  // or a map would be saved with the colours of a warning
  const auto launcher = get<TrapArrow>();
  const bool isArmed = launcher && launcher->isEnabled() && launcher->timeOffset > 0;
  const float left = isArmed ? launcher->timeNext - nowSeconds() : seconds;
  const bool warned = std::exchange(warns_, left < seconds);
  if (!warns_ && !warned) return;
  if (!warned) show::sound(object().position(), sound);
  for (const auto& sprite : object().getAllInChildren<engine::Sprite>())
    if (sprite->glows) sprite->colour.a = warns_ ? engine::lerp(1.f, 0.25f, left / seconds) : 0;
}
