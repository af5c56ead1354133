#include "game/scenario/model/zone_variables.h"

#include <gtest/gtest.h>

namespace {

using Zones = QD_ScenarioCustomZoneVariableUtility;
using Ids = Zones::Ids;
using enum QD_VariableScopes;
using enum QD_CompareValueSources;

}  // namespace

TEST(ZoneVariables, listsKeepAStaleChoiceAndAreNeverEmpty) {
  const QD_ScenarioVariable zone{.valueType = QD_ScenarioVariable::ValueTypes::CustomZone}, other;
  const auto ids = [](QD_VariableScopes scope) {
    return scope == Global ? Ids{"", "gate", "gold", "lost"} : Ids{};
  };
  const auto variable = [&](QD_VariableScopes, const std::string& id) {
    return id == "gate" ? &zone : id == "gold" ? &other : nullptr;
  };
  const auto options = [&](QD_VariableScopes scope, const char* selected) {
    return Zones::BuildCustomZoneVariableDropdownOptions(ids, variable, scope, selected);
  };
  EXPECT_EQ(options(Global, "gate"), Ids{"gate"});
  EXPECT_EQ(options(Global, "old"), (Ids{"old", "gate"}));
  EXPECT_EQ(options(Local, "old"), Ids{"old"});
  EXPECT_EQ(options(Local, ""), Ids{"No Custom Zone variables"});
  EXPECT_EQ(Zones::NormalizeSpawnZonePickerIds({"", "a", "No zones", "a"}), (Ids{"a", "a"}));
  EXPECT_FALSE(Zones::HasRealSpawnZones({"", "No zones"}));
}

TEST(ZoneVariables, aZoneIsNamedOutrightOrByAVariable) {
  const auto value = [](const QD_TriggerData*, QD_VariableScopes, const std::string& id) {
    return id == "place" ? QD_ScenarioValue(std::string(" hall ")) : QD_ScenarioValue();
  };
  const auto zone = [&](QD_CompareValueSources source, const char* variable) {
    return Zones::ResolveCustomZoneId(nullptr, source, " gate ", Global, variable, value);
  };
  EXPECT_EQ(zone(Constant, "place"), "gate");
  EXPECT_EQ(zone(Variable, "place"), "hall");
  EXPECT_EQ(zone(Variable, "nothing"), "");
  EXPECT_EQ(zone(Variable, ""), "");
}
