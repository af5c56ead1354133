#pragma once

#include <string>

#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"

struct QD_ScenarioObjectCommandDiscovery {
  static bool TryFindHostByScenarioObjectId(const std::string& objectId,
                                            engine::Ref<engine::SceneObject>& host);
  static bool TryGetDisplayNameForCommand(const engine::Ref<engine::SceneObject>& host,
                                          const std::string& commandId, std::string& displayName) {
    return UNBUILT(false);
  }
};

// What people read in place of an id: the name of what has it, or else a short form of the id.
struct QD_ScenarioMapObjectDropdown {
  static std::string FormatScenarioObjectIdForDisplay(const std::string& scenarioObjectUniqueId);
};
struct QD_ScenarioMapCreatureDropdown {
  static std::string FormatScenarioMapCreatureIdForDisplay(const std::string& mapCreatureId);
};
