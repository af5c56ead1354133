#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/objects/guaranteed_loot.h"

class EditorProperties_Creature;
class Mob;

// Texts for guaranteed loot in the editor.
struct QD_GuaranteedLootUiLabels {
  static constexpr const char* SectionContainerLoot = "Container loot";
  static constexpr const char* ManualGuaranteedLoot = "Manual guaranteed loot";
  static constexpr const char* ManualGuaranteedDeathLoot = "Manual guaranteed death loot";
  static constexpr const char* LootPickMode = "Loot pick mode";
  static constexpr const char* RandomItemCount = "Random item count";
  static constexpr const char* PickModeDropAll = "Drop all from list";
  static constexpr const char* PickModeRandomCount = "Random count (1…N)";
  static constexpr const char* PickModeFixedRandomCount = "Fixed random count";
  static constexpr const char* ContainerLootDisabledHint =
      "Disabled — standard container loot. Saved list is kept.";
  static constexpr const char* CreatureDeathLootDisabledHint =
      "Disabled — standard mob loot. Saved list is kept.";
  static constexpr const char* PoolEmptyHint =
      "Add items — pick mode (all / random count / fixed count) is set above.";
  static constexpr const char* AddItemsToListFirst = "Add items to the list first";
  static constexpr const char* PoolItemsHintSuffix = " item(s) in pool — see Loot pick mode above.";
  static constexpr const char* RandomCountRuntimeHintPrefix = "1…";
  static constexpr const char* RandomCountRuntimeHintSuffix = " (rolled at runtime)";
  static constexpr const char* ColumnPreview = "Preview";
  static constexpr const char* ColumnItem = "Item";
  static constexpr const char* ColumnQuality = "Quality";
  static constexpr const char* ColumnWeight = "Weight";
  static constexpr const char* ColumnCount = "Count";
  static constexpr const char* ToolbarAdd = "Add";
  static constexpr const char* ToolbarCopy = "Copy";
  static constexpr const char* ToolbarPaste = "Paste";
  static constexpr const char* PickerAddItem = "Add item";
  static constexpr const char* PickerReplaceItem = "Replace item";
  static constexpr const char* MissingBindingsHint =
      "Assign List Root and Row Prefab (InEditor_UI_ContainerGuaranteedLootRowItem) on the loot "
      "panel.";

  // In the order of GuaranteedLootPickMode.
  static std::vector<std::string> GetPickModeDropdownLabels();
};

// Guaranteed loot of a placed creature when it dies.
struct QD_CreatureGuaranteedLootUtility {
  using Props = engine::Ref<EditorProperties_Creature>;
  using Entries = QD_ContainerGuaranteedLootUtility::Entries;

  static void EnsureEntriesList(const Props& props) {}  // there always is one
  static void SanitizePickSettings(const Props& props);
  static void ApplyMapSaveData(const engine::Ref<Mob>& mob, bool enabled, const Entries& entries,
                               GuaranteedLootPickMode pickMode, int fixedCount);
  static void SyncEditorToMob(const engine::Ref<Mob>& mob, const Props& props);
  static Props EnsureEditorProperties(const engine::Ref<engine::SceneObject>& root,
                                      const engine::Ref<Mob>& mob);
};
