#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/combat/kinds.h"
#include "game/foundation/constants.h"

// Ground on which creatures walk faster or slower: water, webs, snow, ice, ivy, bones.
class TilemapTrigger_CustomMoveSpeed : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sound>> customStepSounds;
  FloorSurfaceTypes surfaceType = FloorSurfaceTypes::Ground;
  float customSpeed = 1;
  bool useCustomSpeed = false;  // off: it does nothing
  std::vector<engine::Ref<engine::Collider>> collsInMe;
  c::Factions ignoreFaction = c::Factions::_NoFaction;

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void destroyed() override;

 private:
  static engine::Ref<TilemapTrigger_CustomMoveSpeed> under(engine::Collider& walker);
  std::vector<engine::Ref<engine::Collider>> inside_;  // of all whom it concerns
};

// Ground that changes how creatures look on it, and the tracks that they leave.
class TilemapTrigger_CustomAppearance : public engine::Component {
 public:
  bool showHeadOnly = false;  // they stand in it up to the neck
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles;
  float stepsAfterExitTime = 0;  // seconds
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles_AfterExit;
  std::vector<engine::Ref<engine::Collider>> collsInMe;  // of heroes and their friends

  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void destroyed() override;
};
