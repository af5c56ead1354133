#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/kinds.h"
#include "game/foundation/constants.h"

// Ground that changes the speed of creatures: water, webs, snow, ice, ivy, bones.
class TilemapTrigger_CustomMoveSpeed : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sound>> customStepSounds;
  FloorSurfaceTypes surfaceType = FloorSurfaceTypes::Ground;
  float customSpeed = 1;
  bool useCustomSpeed = false;  // false: no effect
  std::vector<engine::Ref<engine::Collider>> collsInMe;
  c::Factions ignoreFaction = c::Factions::_NoFaction;

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void destroyed() override;

 private:
  static engine::Ref<TilemapTrigger_CustomMoveSpeed> surfaceUnder(engine::Collider& walker);
  std::vector<engine::Ref<engine::Collider>> inside_;  // affected creatures that are on it
};

// Ground that changes how creatures look on it, and the tracks that they leave.
class TilemapTrigger_CustomAppearance : public engine::Component {
 public:
  bool showHeadOnly = false;  // only the heads of creatures are visible
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles;
  float stepsAfterExitTime = 0;  // seconds
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles_AfterExit;
  std::vector<engine::Ref<engine::Collider>> collsInMe;  // of heroes and their friends

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void destroyed() override;
};
