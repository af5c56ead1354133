#pragma once

#include <string>
#include <vector>

// A command that a scenario can give to an object.
struct QD_ScenarioObjectCommandDescriptor {
  std::string commandId, displayName, category;
};

struct QD_ScenarioCommandArgs {};

class IScenarioObjectCommandProvider {
 public:
  virtual ~IScenarioObjectCommandProvider() = default;
  virtual void AppendScenarioCommands(std::vector<QD_ScenarioObjectCommandDescriptor>& list) = 0;
  // Returns false if the command is not from this component.
  virtual bool TryExecuteScenarioCommand(const std::string& commandId,
                                         const QD_ScenarioCommandArgs& args) = 0;
};
