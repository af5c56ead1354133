#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"

// Templates that the editor can place freely. Maps store indices, so only add to the end.
class PrefabsDatabase : public engine::Asset {
 public:
  std::vector<engine::Ref<engine::SceneObject>> _objectsArray;

  static engine::Ref<PrefabsDatabase> Instance();
  static void CheckInstance();
  static void Use(engine::Ref<PrefabsDatabase> database);  // replaces the default one
  const std::vector<engine::Ref<engine::SceneObject>>& GetPrefabs() const { return _objectsArray; }
};

// Whether the size differs from the template, with the precision of files.
bool isResized(const engine::SceneObject& placed);

// A placed template, in hundredths of a unit and whole degrees.
struct ObjectData {
  int x = 0;
  int y = 0;
  int rot = 0;
  int ID = 0;  // index in the database

  static ObjectData FromWorld(float worldX, float worldY, float angle, int templateIndex);
  engine::Vec2 position() const { return {float(x) * 0.01f, float(y) * 0.01f}; }
  float rotation() const { return float(rot); }
  engine::Ref<engine::SceneObject> model() const;  // empty if it is not in the database
};

struct PrefabsData {
  std::vector<ObjectData> objects;

  // Returns false if the object is not a copy of a template.
  bool Add(const engine::SceneObject& copy);
  // Creates all objects, below `parent` if there is one.
  std::vector<engine::Ref<engine::SceneObject>> LoadObjects(
      const engine::Ref<PrefabsDatabase>& database,
      const engine::Ref<engine::SceneObject>& parent = {}) const;
};

// Marks a placed copy with its template, because its author may rename it.
class PlacedPrefab : public engine::Component {
 public:
  int ID = -1;
};

// Belongs to the editor's container of placed templates.
class EditorPrefabsLoadManager : public engine::Component {
 public:
  static constexpr const char* CloneNameSuffix = " (Clone)";

  static std::string PrefabLookupName(const std::string& instanceName);
  PrefabsData GetPrefabsData();  // without those whose size was changed
};
