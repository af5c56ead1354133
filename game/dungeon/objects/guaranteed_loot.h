#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/kinds.h"
#include "game/items/forward.h"

class Container;
class EditorProperties_Container;
struct QDMapContainerLootEntryData;

// An item that a container or monster always drops.
struct QD_ContainerGuaranteedLootEntryData {
  std::string itemName;      // empty: ignored
  int weight = 1;            // 1 to 9999
  int usableStackCount = 1;  // 1 to 99
  int equipQuality = -1;     // 0 to 4; -1: rolled as usual

  QD_ContainerGuaranteedLootEntryData Clone() const { return *this; }
  bool fixesQuality() const { return equipQuality >= 0 && equipQuality <= 4; }
};

// The columns that the editor's table of entries needs.
struct QD_ContainerLootTableColumnVisibility {
  bool ShowWeightColumn = false;
  bool ShowCountColumn = false;
  bool ShowQualityColumn = false;
};

// Rules for these lists, shared by containers and monsters.
struct QD_ContainerGuaranteedLootUtility {
  using Entry = QD_ContainerGuaranteedLootEntryData;
  using Entries = std::vector<Entry>;
  using PickMode = GuaranteedLootPickMode;
  static constexpr int MaxEntries = 32;  // limit in the editor
  static constexpr int EquipQualityRandom = -1;

  // Rolling
  static bool TryPickWeightedEntryIndex(const Entries& pool, int& pickedIndex);
  static void ApplyEntryToRuntimeItem(engine::Ref<SO_Item> item, const Entry& entry);
  // Returns the entries that drop this time, each at most once.
  static Entries Choose(const Entries& entries, PickMode mode, int fixedCount);
  static int Count(PickMode mode, int fixedCount, int poolSize);

  // Limits and copies
  static void SanitizeEntry(Entry& entry);
  static void SanitizePickSettings(engine::Ref<EditorProperties_Container> props);
  static void EnsureEntriesList(engine::Ref<EditorProperties_Container> props);
  static Entries CloneEntries(const Entries& source) { return source; }
  static Entries MigrateLegacyItemNames(const std::vector<std::string>& legacyNames);
  static Entries ResolveSavedEntries(const Entries& savedEntries,
                                     const std::vector<std::string>& legacyNames);
  static bool EntriesEqual(const Entries& left, const Entries& right);

  // Map files and the editor
  static QDMapContainerLootEntryData ToMapDto(const Entry& entry);
  static std::optional<Entry> FromMapDto(const QDMapContainerLootEntryData& dto);  // empty: no name
  static std::vector<QDMapContainerLootEntryData> ToMapDtoList(const Entries& entries);
  static Entries FromMapDtoList(const std::vector<QDMapContainerLootEntryData>& dtos);
  static void ApplyMapSaveData(engine::Ref<Container> container, bool enabled,
                               const Entries& entries, PickMode pickMode, int fixedCount);
  static void SyncEditorToContainer(engine::Ref<Container> container,
                                    engine::Ref<EditorProperties_Container> props);
  static engine::Ref<EditorProperties_Container> EnsureEditorProperties(
      engine::Ref<engine::SceneObject> root, engine::Ref<Container> container);

  // Dropdowns
  static std::vector<std::string> GetPickModeDropdownLabels();
  static int PickModeToDropdownIndex(PickMode mode);
  static PickMode PickModeFromDropdownIndex(int index);
  static bool UsesWeightedPick(PickMode mode);
  static std::vector<std::string> GetEquipQualityDropdownLabels();
  static int EquipQualityToDropdownIndex(int equipQuality);
  static int EquipQualityFromDropdownIndex(int dropdownIndex);
  static bool TryGetEquipQualityDropdownColor(int dropdownIndex, engine::Colour& color);
  static std::string FormatEquipQualityDropdownLabel(int dropdownIndex,
                                                     const std::string& plainLabel);
  static QD_ContainerLootTableColumnVisibility ResolveTableColumnVisibility(PickMode pickMode,
                                                                            const Entries& entries);
};
