#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/grid.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// A place in a hand-made room that a monster of the location takes.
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
  std::string next;  // scene of the location whose monsters it takes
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

// Some things for one place. One stays, of those that the depth allows.
class RandomChest : public engine::Component {
 public:
  int defValue = 0;  // added to the depth
  std::vector<GenerationObject> objects;
  bool autoInitOnAwake = false;  // else the generator calls it
  bool objectInChilds = false;   // each entry stands for the child at its position
  bool resetRotation = false;

  void created() override;
  void Initialize();

 private:
  bool isResolved_ = false;
};

struct ObjFloorReqHolder {
  engine::Ref<engine::SceneObject> obj;
  int minFloor = 0;
  int normalFloor = -1;  // from here on the other chance holds; -1: never
  int chance = 100;      // percent
  int chanceAboveNormal = 100;

  int GetEffectiveChance(int depth) const;
  bool FailsFloorOrChanceCheck(int depth, int chanceMod, bool ignoreChance) const;
};

// The last that depth and luck allow, else the first that depth allows, else none.
engine::Ref<engine::SceneObject> bestOf(const std::vector<ObjFloorReqHolder>& entries,
                                        bool ignoreChance = false);

// Shows the best of its objects that depth and luck allow. Perks add to the luck.
class ObjectFloorRequired : public engine::Component {
 public:
  std::vector<ObjFloorReqHolder> objects;
  bool ignoreChance = false;
  bool destroyBadChildren = false;  // else the others are only hidden

  void started() override;
};

// Stays with a chance, or gives way to another object.
class ObjectWithChance : public engine::Component {
 public:
  bool onlyIfOtherEffects = false;  // without that option it always stays
  float chance = 0.5f;
  engine::Ref<engine::SceneObject> ElseObject;

  void created() override;
};

// Goes unless certain cells around it are walls.
class RequiredWalls : public engine::Component {
 public:
  engine::Int2 gridSize{3, 3};
  bool considerRotation = true;
  engine::Int2 centerOffset;
  std::vector<bool> checkGridArray;  // x + y * width
  bool showDebugInfo = false;

  void started() override;
  Grid<bool> GetGrid() const;
  void SetGrid(const Grid<bool>& grid);  // only one of its own size
  bool GetGridCell(int x, int y) const;
  void SetGridCell(int x, int y, bool value);
  engine::Int2 GetRotatedPosition(engine::Int2 center, int gridX, int gridY) const;

 private:
  bool contains(int x, int y) const;
  std::size_t cellCount() const;
};

// Keeps one of its children, by weight.
class RandomChild : public engine::Component {
 public:
  std::vector<WeightedRandom_Object> objects;

  void created() override;
};

// Shows any one of its children.
class RandomChildNoParams : public engine::Component {
 public:
  void started() override;
};

// A place in a hand-made scene that a piece of the location's ground takes.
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
