#include "game/maps/placed/death_loot.h"

#include "engine/scene/scene_object.h"
#include "game/maps/placed/placed_settings.h"
#include "game/monsters/mob.h"

using Utility = QD_CreatureGuaranteedLootUtility;
using Loot = QD_ContainerGuaranteedLootUtility;

std::vector<std::string> QD_GuaranteedLootUiLabels::GetPickModeDropdownLabels() {
  return {PickModeDropAll, PickModeRandomCount, PickModeFixedRandomCount};
}

void Utility::SanitizePickSettings(const Props& props) {
  if (!props) return;
  const int count = int(props->guaranteedDeathLootEntries.size());
  props->guaranteedDeathLootFixedCount =
      std::clamp(props->guaranteedDeathLootFixedCount, 1, std::max(count, 1));
  if (const int mode = int(props->guaranteedDeathLootPickMode); mode < 0 || mode > 2)
    props->guaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  std::ranges::for_each(props->guaranteedDeathLootEntries, Loot::SanitizeEntry);
}

void Utility::ApplyMapSaveData(const engine::Ref<Mob>& mob, bool enabled, const Entries& entries,
                               GuaranteedLootPickMode pickMode, int fixedCount) {
  if (!mob) return;
  mob->useGuaranteedDeathLootOverride = enabled;
  mob->guaranteedDeathLootPickMode = pickMode;
  mob->guaranteedDeathLootEntries = entries;
  const int least = std::max(fixedCount, 1);
  mob->guaranteedDeathLootFixedCount =
      entries.empty() ? least : std::min(least, int(entries.size()));
  std::ranges::for_each(mob->guaranteedDeathLootEntries, Loot::SanitizeEntry);
}

void Utility::SyncEditorToMob(const engine::Ref<Mob>& mob, const Props& props) {
  if (!mob || !props) return;
  SanitizePickSettings(props);
  ApplyMapSaveData(mob, props->useGuaranteedDeathLootOverride, props->guaranteedDeathLootEntries,
                   props->guaranteedDeathLootPickMode, props->guaranteedDeathLootFixedCount);
}

Utility::Props Utility::EnsureEditorProperties(const engine::Ref<engine::SceneObject>& root,
                                               const engine::Ref<Mob>& mob) {
  if (!root) return {};
  Props props = root->get<EditorProperties_Creature>();
  if (!props) props = &root->add<EditorProperties_Creature>();
  if (mob) {
    if (props->guaranteedDeathLootEntries.empty())
      props->guaranteedDeathLootEntries = mob->guaranteedDeathLootEntries;
    props->useGuaranteedDeathLootOverride = mob->useGuaranteedDeathLootOverride;
    props->guaranteedDeathLootPickMode = mob->guaranteedDeathLootPickMode;
    props->guaranteedDeathLootFixedCount = mob->guaranteedDeathLootFixedCount;
  }
  SanitizePickSettings(props);
  return props;
}
