#pragma once

#include <string>

// A component whose object the editor's lists show by a name that its author chose.
class IScenarioMapObjectDisplayId {
 public:
  virtual ~IScenarioMapObjectDisplayId() = default;
  virtual bool TryGetUserConfiguredDisplayId(std::string& displayId) const = 0;
};
