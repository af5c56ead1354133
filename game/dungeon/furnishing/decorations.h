#pragma once

#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/kinds.h"

// A template with its weight in a random choice.
struct WeightedRandom_Object {
  engine::Ref<engine::SceneObject> item;
  int value = 50;
  bool weightOfChilds = false;  // stands for all children of `item`, with equal weights

  // Returns nothing if all weights are 0.
  static std::optional<WeightedRandom_Object> GetRandomItem(
      const std::vector<WeightedRandom_Object>& list);
};

// Replaces itself by one of its choices when it is created.
class RandomObject : public engine::Component {
 public:
  std::vector<WeightedRandom_Object> objects;
  bool saveHierarchy = false;
  bool disableCurseEffect = true;

  void created() override;
};

// A surface that appears in patches.
struct RandomGenTile {
  float chance = 0.1f;  // threshold of the noise
  float noise = 0;
  float customSpeed = 1;  // speed factor of creatures on it
  FloorSurfaceTypes surfaceType = FloorSurfaceTypes::Ground;
  engine::Ref<engine::Tile> tile;
  engine::Ref<engine::Tile> tile_minimap;
  bool showHeadOnly = false;
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles;
  float stepsAfterExitTime = 0;
  std::vector<engine::Ref<engine::SceneObject>> customStepsParticles_AfterExit;
  std::vector<engine::Ref<engine::Sound>> customStepSFX;
  bool overrideFloorTile = false;
};
