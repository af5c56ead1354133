#pragma once

#include <functional>
#include <set>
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

// Shows each id by which a scenario and the map's rules name a zone.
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
  std::set<std::string> zoneVariables_;  // of all scopes: what is compared with one is a zone, too
};
