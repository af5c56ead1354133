#pragma once

#include <functional>
#include <set>
#include <string>

#include "game/scenario/model/records.h"

class QuarrydeepMap;

// Changes the id of a variable wherever it is used, except in its declaration. Global variables are
// used by all triggers, local ones only by their own. The new id must be free.
struct QD_ScenarioVariableRename {
  static bool Validate(const std::string& oldId, const std::string& newId);
  static void ApplyGlobal(QuarrydeepMap& map, const std::string& oldId, const std::string& newId);
  static void ApplyGlobal(QD_TriggerData& trigger, const std::string& oldId,
                          const std::string& newId);
  static void ApplyLocal(QD_TriggerData& ownerTrigger, const std::string& oldId,
                         const std::string& newId);
};

// Visits every id of a zone in a scenario and the map's rules.
class ZoneUses {
 public:
  using Visit = std::function<void(std::string& id)>;
  ZoneUses(const QuarrydeepMap& map, Visit visit);

  void visit(QuarrydeepMap& map) const;
  void visit(QD_TriggerData& trigger) const;

 private:
  void value(const std::string& variableId, std::string& constant) const;
  void conditions(const QD_List<QD_ConditionData>& list) const;
  void action(QD_ActionData& action) const;

  Visit visit_;
  std::set<std::string> zoneVariables_;  // from all scopes; values compared with them are zones too
};
