#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "game/maps/lists/object_commands.h"

// What the objects of a map offer to scenarios.
struct QD_ScenarioObjectCommandDiscovery {
  using Host = engine::Ref<engine::SceneObject>;

  static bool TryFindHostByScenarioObjectId(const std::string& objectId, Host& host);
  // Those of the object and of what lies below it; none without a host.
  static std::vector<QD_ScenarioObjectCommandDescriptor> CollectCommands(const Host& host);
  static bool TryGetDisplayNameForCommand(const Host& host, const std::string& commandId,
                                          std::string& displayName);
  // False: nothing there knows the command.
  static bool TryExecuteCommand(const Host& host, const std::string& commandId);
};

// What people read in place of an id: the name of what has it, or else a short form of the id.
struct QD_ScenarioMapObjectDropdown {
  static std::string FormatScenarioObjectIdForDisplay(const std::string& scenarioObjectUniqueId);
};
struct QD_ScenarioMapCreatureDropdown {
  static std::string FormatScenarioMapCreatureIdForDisplay(const std::string& mapCreatureId);
};
