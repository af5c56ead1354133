#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/grid.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// A placeholder in a hand-made room for a monster of the location.
class RandomMob : public engine::Component {
 public:
  c::MapTypes location = c::MapTypes::CATACOMBS;
  float chance = 1;
  std::vector<engine::Ref<engine::SceneObject>> catacombsMobs;
  std::vector<engine::Ref<engine::SceneObject>> cryptMobs;
  std::vector<engine::Ref<engine::SceneObject>> prisonMobs;
  std::vector<engine::Ref<engine::SceneObject>> tombMobs;
  std::vector<engine::Ref<engine::SceneObject>> waterDungMobs;
  std::vector<engine::Ref<engine::SceneObject>> ruinsMobs;
  std::vector<engine::Ref<engine::SceneObject>> grottoMobs;
  bool disableWalking = false;
  bool disableMeleeCombat = false;
  float speedMovement_mod = 1;
  float speedAttack_mod = 1;
  float range_mod = 1;
  int lvl_mod = 0;
  bool autoFindPlayer = false;
  std::string next;  // scene of the location that the monster is from
  engine::Ref<AIController> ai;

  void started() override;
  void Init();
  void Replace();
};

// Where the generator may put a monster.
class MobFloorPoint : public engine::Component {
 public:
  float chance = 1;
};

struct GenerationObject {
  int minDeep = 0;
  engine::Ref<engine::SceneObject> obj;
};

// Several things for one place. Only one is kept, and each may require a certain depth.
class RandomChest : public engine::Component {
 public:
  int defValue = 0;  // added to the depth
  std::vector<GenerationObject> objects;
  bool autoInitOnAwake = false;  // false: the generator initialises it
  bool objectInChilds = false;   // each entry stands for the child with the same index
  bool resetRotation = false;

  void created() override;
  void Initialize();

 private:
  bool isResolved_ = false;
};

struct ObjFloorReqHolder {
  engine::Ref<engine::SceneObject> obj;
  int minFloor = 0;
  int normalFloor = -1;  // from here on, chanceAboveNormal counts; -1: never
  int chance = 100;      // percent
  int chanceAboveNormal = 100;

  int GetEffectiveChance(int depth) const;
  bool FailsFloorOrChanceCheck(int depth, int chanceMod, bool ignoreChance) const;
};

// Returns the last object that depth and chance allow, else the first that the depth allows.
engine::Ref<engine::SceneObject> bestOf(const std::vector<ObjFloorReqHolder>& entries,
                                        bool ignoreChance = false);

// Shows the best of its objects that depth and chance allow. Perks increase the chance.
class ObjectFloorRequired : public engine::Component {
 public:
  std::vector<ObjFloorReqHolder> objects;
  bool ignoreChance = false;
  bool destroyBadChildren = false;  // false: the others are only hidden

  void started() override;
};

// Keeps its object with a chance. Otherwise, `ElseObject` replaces it.
class ObjectWithChance : public engine::Component {
 public:
  bool onlyIfOtherEffects = false;  // always keeps it if the option for more effects is off
  float chance = 0.5f;
  engine::Ref<engine::SceneObject> ElseObject;

  void created() override;
};

// Removes its object unless certain cells around it are walls.
class RequiredWalls : public engine::Component {
 public:
  engine::Int2 gridSize{3, 3};
  bool considerRotation = true;
  engine::Int2 centerOffset;
  std::vector<bool> checkGridArray;  // index: x + y * width
  bool showDebugInfo = false;

  void started() override;
  Grid<bool> GetGrid() const;
  void SetGrid(const Grid<bool>& grid);  // ignored if its size differs
  bool GetGridCell(int x, int y) const;
  void SetGridCell(int x, int y, bool value);
  engine::Int2 GetRotatedPosition(engine::Int2 center, int gridX, int gridY) const;

 private:
  bool contains(int x, int y) const;
  std::size_t cellCount() const;
};

// Keeps one of its children, chosen by weight.
class RandomChild : public engine::Component {
 public:
  std::vector<WeightedRandom_Object> objects;

  void created() override;
};

// Shows one random child.
class RandomChildNoParams : public engine::Component {
 public:
  void started() override;
};

// A placeholder in a hand-made scene for a piece of the location's ground.
class RandomTile : public engine::Component {
 public:
  NESTED_ENUM(TileTypes, bg = 0, wall = 1, floor = 2)

  c::MapTypes location = c::MapTypes::CATACOMBS;
  TileTypes tileType = TileTypes::bg;
  engine::Ref<engine::SceneObject> catacombsBg;
  engine::Ref<engine::SceneObject> catacombsWall;
  engine::Ref<engine::SceneObject> catacombsFloor;
  engine::Ref<engine::SceneObject> cryptBg;
  engine::Ref<engine::SceneObject> cryptWall;
  engine::Ref<engine::SceneObject> cryptFloor;
  engine::Ref<engine::SceneObject> prisonBg;
  engine::Ref<engine::SceneObject> prisonWall;
  engine::Ref<engine::SceneObject> prisonFloor;
  engine::Ref<engine::SceneObject> tombBg;
  engine::Ref<engine::SceneObject> tombWall;
  engine::Ref<engine::SceneObject> tombFloor;
  engine::Ref<engine::SceneObject> waterDungBg;
  engine::Ref<engine::SceneObject> waterDungWall;
  engine::Ref<engine::SceneObject> waterDungFloor;
  engine::Ref<engine::SceneObject> ruinsBg;
  engine::Ref<engine::SceneObject> ruinsWall;
  engine::Ref<engine::SceneObject> ruinsFloor;
  engine::Ref<engine::SceneObject> grottoWall;
  engine::Ref<engine::SceneObject> grottoFloor;
  std::string next;  // scene of the location; empty: the current one
  int fails = 0;     // attempts to find the location

  void Init();
  void Replace();
};
