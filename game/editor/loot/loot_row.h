/*
 * Defines a row of a loot table and the data needed to fill it. The table builds an Entry with
 * values, visibility flags and callbacks, and hands it over in one call. The row never touches the
 * loot list itself: edits leave it through the callbacks.
 */
#pragma once

#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/editor/events/list_rows.h"

// An item in a loot table, with its settings.
class InEditor_UI_ContainerGuaranteedLootRowItem : public InEditor_UI_ScenarioLogicRowItem {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;
  using NumberAction = std::function<void(int)>;

  // Upper limits for typed numbers. The lower limit is 1 for both, so a weight of 12000 becomes
  // 9999 and 0 becomes 1.
  static constexpr int mostCount = 99, mostWeight = 9999;

  engine::Ref<engine::SceneObject> _countFieldRoot;
  engine::Ref<engine::TextInput> _countInput;
  engine::Ref<engine::SceneObject> _weightFieldRoot;
  engine::Ref<engine::TextInput> _weightInput;
  engine::Ref<engine::SceneObject> _qualityFieldRoot;
  engine::Ref<engine::Dropdown> _qualityDropdown;

  // A value is only shown if its column is visible and its callback is set.
  struct Entry {
    std::string summary;
    engine::Colour summaryColor{1, 1, 1, 1};
    Icon icon;
    Columns columnVisibility;
    bool showWeight = false;
    int weight = 1;
    NumberAction onWeightCommitted;
    bool showUsableCount = false;
    int usableStackCount = 1;
    NumberAction onUsableStackCommitted;
    bool showEquipQuality = false;
    // Position in the dropdown, to be converted from and to the quality in the loot list by the
    // caller.
    int equipQualityDropdownIndex = 0;
    NumberAction onEquipQualityIndexCommitted;
    // If one of these is empty, its button is hidden.
    Action onOpen, onDelete;
  };
  void ConfigureAsContainerLootRow(const Entry& entry);
  void RefreshTableLayout();

 private:
  void configureNumber(const engine::Ref<engine::TextInput>& input, bool isShown, int value,
                       int most, const NumberAction& onCommitted);
  void configureQuality(int index, const NumberAction& onChosen);

  // Results of the last configuration, kept for RefreshTableLayout.
  Columns _columnVisibility;
  bool _rowShowsWeight = false, _rowShowsCount = false, _rowShowsQuality = false;
};
