/*
 * Finds a trigger by exact id, skipping null entries; if several triggers share the id, the first
 * one in the list wins.
 */
#pragma once

#include <algorithm>
#include <string_view>

#include "game/scenario/model/records.h"

inline std::shared_ptr<QD_TriggerData> findTrigger(const QD_ScenarioData& scenario,
                                                   std::string_view id) {  // or null
  const auto found = std::ranges::find_if(
      scenario.triggers, [&](const auto& trigger) { return trigger && trigger->id == id; });
  return found == scenario.triggers.end() ? nullptr : *found;
}
