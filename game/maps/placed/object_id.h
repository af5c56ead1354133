#pragma once

#include <string>

#include "engine/core/component.h"

// An id by which links and scenarios find their object after loading.
class UniqueObjOnScene : public engine::Component {
 public:
  std::string persistedScenarioId;  // empty: not set

  const std::string& uniqueID() const { return persistedScenarioId; }
  std::string GetID() const { return persistedScenarioId; }
  bool TryGetPersistedId(std::string& id) const;
  void GenerateID();
  void SetID(const std::string& uniqueID) { persistedScenarioId = uniqueID; }
  void destroyed() override;

  // Searches the host, then its parents, then its children.
  static engine::Ref<UniqueObjOnScene> ResolveForUsableHost(engine::Ref<engine::SceneObject> host);
  // Does nothing if the id is empty.
  static void EnsureOnRootWithPersistedId(engine::Ref<engine::SceneObject> root,
                                          const std::string& persistedId);
  // Finds the placed object that contains `object`. Returns false for creatures.
  static bool TryGetEditorPlacedSavingRoot(engine::Ref<engine::SceneObject> object,
                                           engine::Ref<engine::SceneObject>& root);

 private:
  virtual std::string nameOfKind() const { return ""; }
};

// A scenario can also wait for this object's destruction by a name set in its template.
class QD_ScenarioObjectiveObject : public UniqueObjOnScene {
 public:
  std::string objectiveId = "main_objective";

 private:
  std::string nameOfKind() const override { return objectiveId; }
};
