#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/update_loop.h"

// Grows along its object's x axis up to a wall, and hurts everything on it. It starts again
// whenever its object is enabled.
class BeamController : public engine::Component {
 public:
  float _maxDistance = 30;
  float _curDistance = 0;
  float _addDistanceSpeed = 0.2f;                    // cells per physics step
  engine::Ref<engine::SceneObject> parentTransform;  // walls are found from here; empty: behind it
  engine::Ref<engine::Line> _beamRenderer;
  engine::Ref<engine::SceneObject> _beamEnd;
  engine::LayerMask obstacleLayers;
  engine::LayerMask targetLayers;
  c::Factions parentFaction = c::Factions::Human;  // not hurt by it
  std::vector<engine::Ref<engine::SceneObject>> particlesOnBeamEnd;
  c::DamageTypes damageType = c::DamageTypes::Magic;
  float _damage = 0;  // per tick; 0: the beam stops after one step
  engine::Ref<Controller> _damageSource;
  float nextTick = 0;            // game time of the next effects at the end
  float textureLengthScale = 1;  // cells per picture
  float textureScrollSpeed = 0;  // pictures per second

  void enabled() override;
  void disabled() override;
  void SetDamage(float newDamage, engine::Ref<Controller> damageSource);

 private:
  engine::Routine FixedUpdateCoroutine();
  engine::Vec2 findEnd() const;
  void showUpTo(engine::Vec2 end);
  void hurtUpTo(engine::Vec2 end);
};

// Makes one point of a line follow an object, for legs and chains.
class ModifyLineRenderer : public engine::Component, public ICustomUpdate {
 public:
  NESTED_ENUM(Space, World = 0, Self = 1)

  engine::Ref<engine::Line> _lineRenderer;  // empty: on its own object
  int _pointIndex = 1;
  engine::Ref<engine::SceneObject> _followTarget;
  bool _active = false;
  bool _inverse = false;
  float _modifier = 1;  // factor on the target's position
  Space _space = Space::Self;
  bool isLeg = true;  // players can turn off legs
  bool addToManagerOnSceneLoad = false;
  engine::Ref<engine::SceneObject> _defaultTarget;  // empty: the first target

  void created() override;
  void enabled() override;
  void started() override;
  void disabled() override;
  void Register() override;
  void LateUpdateFunction() override;
  void CacheLineRenderer();
  void SetTarget(engine::Ref<engine::SceneObject> newTarget) { _followTarget = newTarget; }
  void ResetTarget();
  // Hits what is on the first section of the line, but only while it follows the default target.
  void RaycastDamage(float damage, engine::LayerMask targets, c::Factions parentFaction,
                     engine::Ref<engine::Object> source);

 private:
  void sceneLoaded(engine::Ref<engine::Scene>) { Register(); }
};
