#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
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

// Some things for one place, of which one stays.
class RandomChest : public engine::Component {
 public:
  void Initialize();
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
