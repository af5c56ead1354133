#pragma once

#include <string>

#include "engine/core/component.h"

// An id under which links and scenarios find their object again after a load.
class UniqueObjOnScene : public engine::Component {
 public:
  std::string persistedScenarioId;  // empty: none yet

  const std::string& uniqueID() const { return persistedScenarioId; }
  std::string GetID() const { return persistedScenarioId; }
  bool TryGetPersistedId(std::string& id) const;
  void GenerateID();
  void SetID(const std::string& uniqueID) { persistedScenarioId = uniqueID; }
  void destroyed() override;

  // On the host, else above it, else below it.
  static engine::Ref<UniqueObjOnScene> ResolveForUsableHost(engine::Ref<engine::SceneObject> host);
  // Nothing for an empty id.
  static void EnsureOnRootWithPersistedId(engine::Ref<engine::SceneObject> root,
                                          const std::string& persistedId);
  // The placed object that this is a part of. False for a creature.
  static bool TryGetEditorPlacedSavingRoot(engine::Ref<engine::SceneObject> object,
                                           engine::Ref<engine::SceneObject>& root);

 private:
  virtual std::string nameOfKind() const { return ""; }
};

// A thing for whose destruction a scenario can also wait by a name that its template gives it.
class QD_ScenarioObjectiveObject : public UniqueObjOnScene {
 public:
  std::string objectiveId = "main_objective";

 private:
  std::string nameOfKind() const override { return objectiveId; }
};
