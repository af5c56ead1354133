#include "game/monsters/bosses/beam.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(BeamController, _maxDistance, _curDistance, _addDistanceSpeed, parentTransform,
          _beamRenderer, _beamEnd, obstacleLayers, targetLayers, parentFaction, particlesOnBeamEnd,
          damageType, _damage, _damageSource, nextTick, textureLengthScale, textureScrollSpeed)
COMPONENT(ModifyLineRenderer, _lineRenderer, _pointIndex, _followTarget, _active, _inverse,
          _modifier, _space, isLeg, addToManagerOnSceneLoad, _defaultTarget)

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

std::vector<engine::physics::Hit> allBetween(Vec2 from, Vec2 to, engine::LayerMask layers) {
  if (from == to) return {};
  return engine::physics::rayAll(from, (to - from).unit(), distance(from, to), layers);
}

void scratchContainer(const engine::physics::Hit& hit) {
  if (const auto container = hit.collider->get<Container>())
    container->SetDamage(1, false, false, {});
}

}  // namespace

// --- Beams ---

void BeamController::enabled() {
  _curDistance = 0;
  _beamRenderer->points.clear();
  start(FixedUpdateCoroutine());
}

void BeamController::disabled() { stopAllRoutines(); }

void BeamController::SetDamage(float newDamage, Ref<Controller> damageSource) {
  _damage = newDamage;
  _damageSource = damageSource;
}

engine::Routine BeamController::FixedUpdateCoroutine() {
  constexpr float interval = 0.15f;
  float nextDamage = nowSeconds() + interval;
  while (true) {
    co_await engine::nextPhysicsStep();
    if (_curDistance < _maxDistance) _curDistance += _addDistanceSpeed;
    const Vec2 end = findEnd();
    showUpTo(end);
    if (_damage <= 0) co_return;
    if (nowSeconds() <= nextDamage) continue;
    nextDamage = nowSeconds() + interval;
    hurtUpTo(end);
  }
}

Vec2 BeamController::findEnd() const {
  const Vec2 origin = object().position(), way = object().forward();
  if (engine::physics::atPoint(origin, obstacleLayers)) return origin;
  const Vec2 from = parentTransform ? Vec2(parentTransform->position()) : origin - way * 0.3f;
  const auto wall = engine::physics::ray(from, way, _curDistance, obstacleLayers);
  return wall ? wall.point : origin + way * _curDistance;
}

void BeamController::showUpTo(Vec2 end) {
  _beamRenderer->points = {object().position(), end};
  _beamRenderer->textureLength = textureLengthScale;
  _beamRenderer->textureOffset -= engine::time::delta() * textureScrollSpeed;
  if (_beamEnd) _beamEnd->position(end);
  if (nowSeconds() <= nextTick) return;
  if (SettingsManager::vid_otherEffects())
    for (const Ref<engine::SceneObject>& effect : particlesOnBeamEnd) show::effect(effect, end, 3);
  nextTick = nowSeconds() + 0.3f;
}

void BeamController::hurtUpTo(Vec2 end) {
  const Vec2 origin = object().position();
  // The caster may have changed sides.
  const c::Factions own = _damageSource ? _damageSource->_creature->faction : parentFaction;
  for (const auto& hit :
       allBetween(origin, origin + object().forward() * distance(origin, end), targetLayers)) {
    if (!hit) continue;
    const auto creature = hit.collider->get<Creature>();
    if (creature && creature->faction != own && !(_damageSource && creature->ctrl == _damageSource))
      creature->SetDamage(DamageStruct(damageType, _damage), {.source = _damageSource});
    else
      scratchContainer(hit);
  }
}

// --- Lines that follow ---

void ModifyLineRenderer::created() {
  if (!_defaultTarget) _defaultTarget = _followTarget;
  CacheLineRenderer();
}

void ModifyLineRenderer::enabled() {
  if (addToManagerOnSceneLoad) engine::scenes::onLoaded.add(this, &ModifyLineRenderer::sceneLoaded);
}

void ModifyLineRenderer::started() {
  if (!_lineRenderer) return;
  Register();
  LateUpdateFunction();
}

void ModifyLineRenderer::disabled() {
  engine::scenes::onLoaded.remove(this, &ModifyLineRenderer::sceneLoaded);
}

void ModifyLineRenderer::Register() {
  if (const auto loop = CustomUpdateManager::Instance)
    loop->Register(this, *this, CustomUpdateManager::UpdateTypes::Late, 10);
}

void ModifyLineRenderer::CacheLineRenderer() {
  if (!_lineRenderer) _lineRenderer = get<engine::Line>();
}

void ModifyLineRenderer::ResetTarget() {
  if (_defaultTarget) _followTarget = _defaultTarget;
}

void ModifyLineRenderer::LateUpdateFunction() {
  CacheLineRenderer();
  if (!_lineRenderer) return;
  if (isLeg && SettingsManager::Instance && !SettingsManager::vid_showLegs())
    return _lineRenderer->setEnabled(false);
  if (!_active || !_followTarget) return;
  _lineRenderer->setEnabled(true);
  const Vec2 place =
      _space == Space::Self ? _followTarget->localPosition() : _followTarget->position();
  _lineRenderer->points.at(std::size_t(_pointIndex)) = place * (_inverse ? -_modifier : _modifier);
}

void ModifyLineRenderer::RaycastDamage(float damage, engine::LayerMask targets,
                                       c::Factions parentFaction, Ref<engine::Object> source) {
  if (!_lineRenderer || _lineRenderer->points.size() < 2 || !_active ||
      _followTarget != _defaultTarget)
    return;
  for (const auto& hit : allBetween(_lineRenderer->points[0], _lineRenderer->points[1], targets)) {
    if (!hit) continue;
    const auto creature = hit.collider->get<Creature>();
    if (!creature)
      scratchContainer(hit);
    else if (creature->faction != parentFaction)
      creature->SetDamage(damage, {.notPlayerDamage = true, .source = source});
  }
}
