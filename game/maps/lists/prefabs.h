#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"

// The templates that the editor can place freely. Maps hold positions in this list: append only.
class PrefabsDatabase : public engine::Asset {
 public:
  std::vector<engine::Ref<engine::SceneObject>> _objectsArray;

  static engine::Ref<PrefabsDatabase> Instance();
  static void CheckInstance();
  static void Use(engine::Ref<PrefabsDatabase> database);  // in place of the packaged one
  const std::vector<engine::Ref<engine::SceneObject>>& GetPrefabs() const { return _objectsArray; }
};

// Whether its template is larger or smaller, as files see it.
bool isResized(const engine::SceneObject& placed);

// One of them, placed on a map: hundredths of a unit and whole degrees.
struct ObjectData {
  int x = 0;
  int y = 0;
  int rot = 0;
  int ID = 0;  // its place in the database

  static ObjectData FromWorld(float worldX, float worldY, float angle, int templateIndex);
  engine::Vec2 position() const { return {float(x) * 0.01f, float(y) * 0.01f}; }
  float rotation() const { return float(rot); }
  engine::Ref<engine::SceneObject> model() const;  // none: the database lacks it
};

struct PrefabsData {
  std::vector<ObjectData> objects;

  // False: it is a copy of none of the templates.
  bool Add(const engine::SceneObject& copy);
  // Creates them all; without a parent, in the scene itself.
  std::vector<engine::Ref<engine::SceneObject>> LoadObjects(
      const engine::Ref<PrefabsDatabase>& database,
      const engine::Ref<engine::SceneObject>& parent = {}) const;
};

// On a placed copy: which template it is, whatever its author calls it.
class PlacedPrefab : public engine::Component {
 public:
  int ID = -1;
};

// On the editor's container of placed templates.
class EditorPrefabsLoadManager : public engine::Component {
 public:
  static constexpr const char* CloneNameSuffix = " (Clone)";

  static std::string PrefabLookupName(const std::string& instanceName);
  PrefabsData GetPrefabsData();  // but for those whose size was changed
};
