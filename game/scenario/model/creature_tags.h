#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "game/maps/lists/display_id.h"

// The id by which the scenario finds a creature, placed on the map or spawned.
class QD_ScenarioMapCreatureIdentity : public engine::Component,
                                       public IScenarioMapObjectDisplayId {
 public:
  std::string scenarioMapCreatureId;

  static engine::Ref<QD_ScenarioMapCreatureIdentity> GetOrCreate(
      const engine::Ref<engine::SceneObject>& creatureRoot);
  void EnsureScenarioMapCreatureId();
  void GenerateScenarioMapCreatureId();
  void SetScenarioMapCreatureId(const std::string& id) { scenarioMapCreatureId = id; }
  bool TryGetScenarioMapCreatureId(std::string& id) const;
  // Returns the name shown to authors.
  bool TryGetUserConfiguredDisplayId(std::string& displayId) const override;

  static bool TryFindHostByMapCreatureId(const std::string& mapCreatureId,
                                         engine::Ref<engine::SceneObject>& host,
                                         engine::SceneObject::Inactive includeInactive);
};

// The group of a creature placed on the map.
class QD_ScenarioCreatureGroupMarker : public engine::Component {
 public:
  std::string GroupKey() const;
  void GroupKey(const std::string& key);

  std::string scenarioCreatureGroupKey;
};
