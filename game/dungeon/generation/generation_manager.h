#pragma once

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"

class DungeonSaving;

// Decides whether a floor is restored, received or generated, and by which generator.
class GenerationManager : public engine::Component {
 public:
  static engine::Ref<GenerationManager> Instance;

  engine::Ref<DungeonSaving> _dungeonSaving;
  bool useCustomCP = false;  // heroes start at customCharacterPosition
  bool useCustomCP_camera = true;
  engine::Vec2 customCharacterPosition;
  c::MapTypes mapType = c::MapTypes::CATACOMBS;  // chooses the generator
  c::MapSizes width{};
  c::MapSizes height{};
  bool autoIncreaseSizeWithDeep = true;
  int offset = 0;
  bool DoubleResolution = false;  // not read
  float caveGenerationChance = 0.7f;
  int roomsCount = 5;
  int failsMax = 30;  // failed attempts to place a room, per floor
  int roomsOffset = 1;
  int maxMobsDefault = 32;
  int maxMobsAtRoom = 6;                          // not read
  bool useSeed = false;                           // not read
  int customSeed = 0;                             // not read
  bool drawGizmos = false;                        // not read
  engine::Ref<engine::SceneObject> backGroundGO;  // not read
  engine::Vec2 minPosition;
  engine::Vec2 maxPosition;
  engine::LayerMask ObstaclesMask;           // not read
  engine::Colour cameraAmbient{0, 0, 0, 0};  // all 0: the cameras keep their own
  engine::Vec2 floorStartPoint;              // not read

  // Caches
  engine::Ref<Generation> GEN;

  void created() override;
  bool WasGenerated() const { return wasGenerated; }
  bool isRestored() const { return isRestored_; }  // whether it came from a save
  void WasGenerated(bool value) { wasGenerated = value; }
  void GenerateFunction();
  void LoadSavedDungeon();
  void CustomPosition();
  void SetStairsForced();
  static bool HasExistingLocalPlayer(int playerID);

 private:
  static bool _genFailsSanitizedThisSession;

  bool TakeBackHeroes();  // returns false if there were none
  bool ShouldRestore(const engine::Ref<GameManager>& run) const;
  void StartGenerator();
  void StartFixedLayout();
  void UpdateShadowSoon();

  // Caches
  bool wasGenerated = false;
  bool isRestored_ = false;
};

// Changes the light of the floor, but only in a certain season.
class MOD_GenerationManager : public GenerationManager {
 public:
  static constexpr int createdOrder = 3;  // before the floor is generated

  void created() override;
};
