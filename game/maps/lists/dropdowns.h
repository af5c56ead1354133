#pragma once

#include <string>
#include <vector>

#include "engine/core/types/enums.h"
#include "engine/scene/scene_object.h"
#include "game/maps/lists/object_commands.h"

ENUM(QD_MapObjectDropdownMode, InteractableOnly = 0, AllUniqueOnScene = 1)

// Commands that scenarios can give to a map's objects.
struct QD_ScenarioObjectCommandDiscovery {
  using Host = engine::Ref<engine::SceneObject>;

  static bool TryFindHostByScenarioObjectId(const std::string& objectId, Host& host);
  // Returns the commands of the object and everything below it.
  static std::vector<QD_ScenarioObjectCommandDescriptor> CollectCommands(const Host& host);
  static bool TryGetDisplayNameForCommand(const Host& host, const std::string& commandId,
                                          std::string& displayName);
  // Returns false if the command is unknown there.
  static bool TryExecuteCommand(const Host& host, const std::string& commandId);
};

// Ids for the editor's lists, with the matching texts. The stored choice is always included, even
// if its object no longer exists.
struct QD_ScenarioMapChoices {
  std::vector<std::string> ids;
  std::vector<std::string> displayLines;
};

// Objects with an id, or only those that players can use.
struct QD_ScenarioMapObjectDropdown {
  using Host = engine::Ref<engine::SceneObject>;

  static QD_ScenarioMapChoices Build(QD_MapObjectDropdownMode mode,
                                     const std::string& preservedSelectionId);
  static std::string FormatObjectDropdownLabel(const Host& host, const std::string& uniqueId);
  static std::string FormatScenarioObjectIdForDisplay(const std::string& scenarioObjectUniqueId);
};

// Creatures. Those without an id get one.
struct QD_ScenarioMapCreatureDropdown {
  static QD_ScenarioMapChoices Build(const std::string& preservedSelectionId);
  static std::string FormatScenarioMapCreatureIdForDisplay(const std::string& mapCreatureId);
};
