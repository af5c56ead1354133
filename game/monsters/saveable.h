#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"
#include "game/foundation/forward.h"

// Marks objects that saves and maps may contain, and stores the path of their template.
class SavingObject : public engine::Component {
 public:
  bool active = true;  // false: not saved
  std::string path;    // resource path of the template
  bool useFullPath = false;

  std::string GetClearPath() const;
  // Returns the template, or null if saves and maps may not contain it. Modified files could
  // otherwise create managers or menus.
  static engine::Ref<engine::SceneObject> LoadPrefabFromStoredPath(const std::string& storedPath);
};

class SavingCreature : public SavingObject {
 public:
  NESTED_ENUM(LvlTypes, Auto = 0, Fixed = 1, RandomRange = 2)

  std::string customName;             // shown in the map editor; empty: the object's name
  LvlTypes lvlType = LvlTypes::Auto;  // not read
  int customLvl_min = 0;              // not read
  int customLvl_max = 0;              // not read
  float customLvl_modifier = 1;       // not read
};

// Where a kind of monster appears.
struct LocationData {
  Locations location = Locations::catacombs;
  int minFloor = 0;
  int maxFloor = 0;  // 99: unlimited
};

using LocationSpriteDictionary = SerializedDictionary<Locations, engine::Ref<engine::Picture>>;
using LocationBackgroundTileDictionary = LocationSpriteDictionary;
