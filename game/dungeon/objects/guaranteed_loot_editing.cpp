// Part of QD_ContainerGuaranteedLootUtility: limits, map files and the editor's dropdowns.
#include <fmt/format.h>

#include "engine/core/colour32.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/items/equipment.h"
#include "game/maps/file/map_file.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/placed_settings.h"

using engine::Ref;
using engine::texts::isBlank;
using engine::texts::trimmed;
using Utility = QD_ContainerGuaranteedLootUtility;
using Entries = Utility::Entries;

// --- Limits and copies ---

void Utility::SanitizeEntry(Entry& entry) {
  entry.weight = std::clamp(entry.weight, 1, 9999);
  entry.usableStackCount = std::clamp(entry.usableStackCount, 1, 99);
  if (entry.equipQuality > 4) entry.equipQuality = EquipQualityRandom;
}

void Utility::SanitizePickSettings(Ref<EditorProperties_Container> props) {
  if (!props) return;
  EnsureEntriesList(props);
  const int most = std::max(1, int(props->guaranteedLootEntries.size()));
  props->guaranteedLootFixedCount = std::clamp(props->guaranteedLootFixedCount, 1, most);
  if (!UsesWeightedPick(props->guaranteedLootPickMode))
    props->guaranteedLootPickMode = PickMode::DropAll;
  for (Entry& entry : props->guaranteedLootEntries) SanitizeEntry(entry);
}

void Utility::EnsureEntriesList(Ref<EditorProperties_Container> props) {
  if (props && props->guaranteedLootEntries.empty())
    props->guaranteedLootEntries = MigrateLegacyItemNames(props->guaranteedLootItemNames);
}

Entries Utility::MigrateLegacyItemNames(const std::vector<std::string>& legacyNames) {
  Entries entries;
  for (const std::string& name : legacyNames)
    if (!isBlank(name)) entries.push_back({.itemName = std::string(trimmed(name))});
  return entries;
}

Entries Utility::ResolveSavedEntries(const Entries& savedEntries,
                                     const std::vector<std::string>& legacyNames) {
  return savedEntries.empty() ? MigrateLegacyItemNames(legacyNames) : savedEntries;
}

bool Utility::EntriesEqual(const Entries& left, const Entries& right) {
  return std::ranges::equal(left, right, [](const Entry& a, const Entry& b) {
    return trimmed(a.itemName) == trimmed(b.itemName) && a.weight == b.weight &&
           a.usableStackCount == b.usableStackCount && a.equipQuality == b.equipQuality;
  });
}

// --- Map files ---

QDMapContainerLootEntryData Utility::ToMapDto(const Entry& entry) {
  return {entry.itemName, entry.weight, entry.usableStackCount, entry.equipQuality};
}

std::optional<Utility::Entry> Utility::FromMapDto(const QDMapContainerLootEntryData& dto) {
  if (isBlank(dto.ItemName)) return {};
  Entry entry{std::string(trimmed(dto.ItemName)), dto.Weight, dto.UsableStackCount,
              dto.EquipQuality};
  SanitizeEntry(entry);
  return entry;
}

std::vector<QDMapContainerLootEntryData> Utility::ToMapDtoList(const Entries& entries) {
  std::vector<QDMapContainerLootEntryData> dtos;
  std::ranges::transform(entries, std::back_inserter(dtos), ToMapDto);
  return dtos;
}

Entries Utility::FromMapDtoList(const std::vector<QDMapContainerLootEntryData>& dtos) {
  Entries entries;
  for (const auto& dto : dtos)
    if (const auto entry = FromMapDto(dto)) entries.push_back(*entry);
  return entries;
}

void Utility::ApplyMapSaveData(Ref<Container> container, bool enabled, const Entries& entries,
                               PickMode pickMode, int fixedCount) {
  if (!container) return;
  container->guaranteedLootPickMode = pickMode;
  container->useGuaranteedLootOverride = enabled;
  container->guaranteedLootEntries = entries;
  container->guaranteedLootFixedCount =
      entries.empty() ? std::max(1, fixedCount) : std::clamp(fixedCount, 1, int(entries.size()));
  for (Entry& entry : container->guaranteedLootEntries) SanitizeEntry(entry);
}

// --- The editor ---

void Utility::SyncEditorToContainer(Ref<Container> container,
                                    Ref<EditorProperties_Container> props) {
  if (!container || !props) return;
  SanitizePickSettings(props);
  ApplyMapSaveData(container, props->useGuaranteedLootOverride, props->guaranteedLootEntries,
                   props->guaranteedLootPickMode, props->guaranteedLootFixedCount);
}

Ref<EditorProperties_Container> Utility::EnsureEditorProperties(Ref<engine::SceneObject> root,
                                                                Ref<Container> container) {
  if (!root) return {};
  auto props = root->get<EditorProperties_Container>();
  if (!props) props = &root->add<EditorProperties_Container>();
  EnsureEntriesList(props);
  if (container) {
    if (props->guaranteedLootEntries.empty())
      props->guaranteedLootEntries = container->guaranteedLootEntries;
    props->useGuaranteedLootOverride = container->useGuaranteedLootOverride;
    props->guaranteedLootPickMode = container->guaranteedLootPickMode;
    props->guaranteedLootFixedCount = container->guaranteedLootFixedCount;
  }
  SanitizePickSettings(props);
  return props;
}

std::vector<std::string> Utility::GetPickModeDropdownLabels() {
  return QD_GuaranteedLootUiLabels::GetPickModeDropdownLabels();
}

int Utility::PickModeToDropdownIndex(PickMode mode) {
  return UsesWeightedPick(mode) ? int(mode) : 0;
}

Utility::PickMode Utility::PickModeFromDropdownIndex(int index) {
  return PickMode(std::clamp(index, 0, 2));
}

bool Utility::UsesWeightedPick(PickMode mode) {
  return mode == PickMode::RandomCount || mode == PickMode::FixedRandomCount;
}

std::vector<std::string> Utility::GetEquipQualityDropdownLabels() {
  return {"Random (default)", "Common", "Uncommon", "Rare", "Epic", "Legendary"};
}

int Utility::EquipQualityToDropdownIndex(int equipQuality) {
  return equipQuality >= 0 && equipQuality <= 4 ? equipQuality + 1 : 0;
}

int Utility::EquipQualityFromDropdownIndex(int dropdownIndex) {
  return std::clamp(dropdownIndex, 0, 5) - 1;
}

bool Utility::TryGetEquipQualityDropdownColor(int dropdownIndex, engine::Colour& color) {
  constexpr engine::Colour colours[] = {SO_ItemEquip::rare1_color, SO_ItemEquip::rare2_color,
                                        SO_ItemEquip::rare3_color, SO_ItemEquip::rare4_color};
  const bool hasOne = dropdownIndex >= 2 && dropdownIndex <= 5;
  color = hasOne ? colours[dropdownIndex - 2] : engine::Colour{1, 1, 1, 1};
  return hasOne;
}

std::string Utility::FormatEquipQualityDropdownLabel(int dropdownIndex,
                                                     const std::string& plainLabel) {
  engine::Colour colour;
  if (!TryGetEquipQualityDropdownColor(dropdownIndex, colour)) return plainLabel;
  const engine::Colour32 c = engine::toEvenColour32(colour);
  return fmt::format("<color=#{:02X}{:02X}{:02X}{:02X}>{}</color>", c.r, c.g, c.b, c.a, plainLabel);
}

QD_ContainerLootTableColumnVisibility Utility::ResolveTableColumnVisibility(
    PickMode pickMode, const Entries& entries) {
  QD_ContainerLootTableColumnVisibility columns{.ShowWeightColumn = UsesWeightedPick(pickMode)};
  for (const Entry& entry : entries) {
    const auto item = InEditor_EditorItemCatalog::TryGetItemByName(entry.itemName);
    columns.ShowCountColumn |= engine::is<SO_ItemUsable>(item);
    columns.ShowQualityColumn |= engine::is<SO_ItemEquip>(item);
  }
  return columns;
}
