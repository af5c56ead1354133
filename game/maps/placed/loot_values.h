#pragma once

#include <tuple>

#include "game/dungeon/objects/guaranteed_loot.h"

// Returns the four values of guaranteed loot, whose names depend on the holder. To copy them,
// assign one result to another.
template <class Holder>
auto lootOf(Holder& holder) {
  // Containers or, below, monsters, and their settings in the editor.
  if constexpr (requires { holder.useGuaranteedLootOverride; })
    return std::tie(holder.useGuaranteedLootOverride, holder.guaranteedLootPickMode,
                    holder.guaranteedLootFixedCount, holder.guaranteedLootEntries);
  else if constexpr (requires { holder.useGuaranteedDeathLootOverride; })  // monsters
    return std::tie(holder.useGuaranteedDeathLootOverride, holder.guaranteedDeathLootPickMode,
                    holder.guaranteedDeathLootFixedCount, holder.guaranteedDeathLootEntries);
  else if constexpr (requires { holder.containerGuaranteedLootEnabled; })  // snapshots, spawn lists
    return std::tie(holder.containerGuaranteedLootEnabled, holder.containerGuaranteedLootPickMode,
                    holder.containerGuaranteedLootFixedCount,
                    holder.containerGuaranteedLootEntries);
  else
    return std::tie(
        holder.creatureGuaranteedDeathLootEnabled, holder.creatureGuaranteedDeathLootPickMode,
        holder.creatureGuaranteedDeathLootFixedCount, holder.creatureGuaranteedDeathLootEntries);
}

bool hasSameLoot(const auto& one, const auto& other) {
  const auto& [isOn, mode, count, entries] = lootOf(one);
  const auto& [otherIsOn, otherMode, otherCount, otherEntries] = lootOf(other);
  return isOn == otherIsOn && mode == otherMode && count == otherCount &&
         QD_ContainerGuaranteedLootUtility::EntriesEqual(entries, otherEntries);
}
