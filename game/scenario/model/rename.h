#pragma once

#include <string>

#include "game/scenario/model/records.h"

class QuarrydeepMap;

// Gives everything that names a variable its new id, but for the declaration itself. A global
// variable is named in all triggers, a local one in its own. Whether the new id is free is the
// caller's business.
struct QD_ScenarioVariableRename {
  static bool Validate(const std::string& oldId, const std::string& newId);
  static void ApplyGlobal(QuarrydeepMap& map, const std::string& oldId, const std::string& newId);
  static void ApplyGlobal(QD_TriggerData& trigger, const std::string& oldId,
                          const std::string& newId);
  static void ApplyLocal(QD_TriggerData& ownerTrigger, const std::string& oldId,
                         const std::string& newId);
};
