#pragma once

#include <string>
#include <vector>

#include "engine/core/types/enums.h"
#include "engine/scene/scene_object.h"
#include "game/maps/lists/object_commands.h"

ENUM(QD_MapObjectDropdownMode, InteractableOnly = 0, AllUniqueOnScene = 1)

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

// What the editor's lists offer: ids, and under the same index what people read in their place. The
// stored choice stays among them, whether or not its object still exists.
struct QD_ScenarioMapChoices {
  std::vector<std::string> ids;
  std::vector<std::string> displayLines;
};

// The objects with an id, or of them only those that players use.
struct QD_ScenarioMapObjectDropdown {
  using Host = engine::Ref<engine::SceneObject>;

  static QD_ScenarioMapChoices Build(QD_MapObjectDropdownMode mode,
                                     const std::string& preservedSelectionId);
  static std::string FormatObjectDropdownLabel(const Host& host, const std::string& uniqueId);
  static std::string FormatScenarioObjectIdForDisplay(const std::string& scenarioObjectUniqueId);
};

// The creatures. Each gets an id when it has none.
struct QD_ScenarioMapCreatureDropdown {
  static QD_ScenarioMapChoices Build(const std::string& preservedSelectionId);
  static std::string FormatScenarioMapCreatureIdForDisplay(const std::string& mapCreatureId);
};
