#pragma once

#include <string>
#include <vector>

// Something that a scenario can tell an object of its map to do.
struct QD_ScenarioObjectCommandDescriptor {
  std::string commandId, displayName, category;
};

struct QD_ScenarioCommandArgs {};

class IScenarioObjectCommandProvider {
 public:
  virtual ~IScenarioObjectCommandProvider() = default;
  virtual void AppendScenarioCommands(std::vector<QD_ScenarioObjectCommandDescriptor>& list) = 0;
  // False: the command is none of its own.
  virtual bool TryExecuteScenarioCommand(const std::string& commandId,
                                         const QD_ScenarioCommandArgs& args) = 0;
};
