#pragma once

#include <string>

// For components that show a name chosen by the author in the editor's lists.
class IScenarioMapObjectDisplayId {
 public:
  virtual ~IScenarioMapObjectDisplayId() = default;
  virtual bool TryGetUserConfiguredDisplayId(std::string& displayId) const = 0;
};
