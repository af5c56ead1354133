/*
 * Fills one row of a loot table and passes the author's edits back through callbacks. Configuring
 * a row first decides which values it shows, then sets up the common part of the row, the number
 * fields and the quality list, and finally the layout. The decisions are stored in the row,
 * because the table repeats the layout later without the entry.
 */
#include "game/editor/loot/loot_row.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/properties/list_columns.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_ContainerGuaranteedLootRowItem, _countFieldRoot, _countInput,
          _weightFieldRoot, _weightInput, _qualityFieldRoot, _qualityDropdown)

using engine::Ref;
using LootRow = InEditor_UI_ContainerGuaranteedLootRowItem;
using Loot = QD_ContainerGuaranteedLootUtility;

void LootRow::ConfigureAsContainerLootRow(const Entry& entry) {
  _columnVisibility = entry.columnVisibility;
  // All three conditions must hold. A weight without a callback stays hidden, since an edit could
  // not be saved.
  _rowShowsWeight =
      _columnVisibility.ShowWeightColumn && entry.showWeight && entry.onWeightCommitted;
  _rowShowsCount =
      _columnVisibility.ShowCountColumn && entry.showUsableCount && entry.onUsableStackCommitted;
  _rowShowsQuality = _columnVisibility.ShowQualityColumn && entry.showEquipQuality &&
                     entry.onEquipQualityIndexCommitted;
  SetDeleteButtonVisible(bool(entry.onDelete));
  Setup(entry.summary, entry.summaryColor, entry.onOpen, entry.onDelete, entry.icon);
  SetOpenButtonVisible(bool(entry.onOpen));
  configureNumber(_weightInput, _rowShowsWeight, entry.weight, mostWeight, entry.onWeightCommitted);
  configureNumber(_countInput, _rowShowsCount, entry.usableStackCount, mostCount,
                  entry.onUsableStackCommitted);
  if (_qualityDropdown) {
    // Done even if the quality is hidden, so that a row configured again does not keep its old
    // callback.
    _qualityDropdown->onChanged.removeAll(this);
    if (_rowShowsQuality)
      configureQuality(entry.equipQualityDropdownIndex, entry.onEquipQualityIndexCommitted);
  }
  RefreshTableLayout();
}

void LootRow::configureNumber(const Ref<engine::TextInput>& input, bool isShown, int value,
                              int most, const NumberAction& onCommitted) {
  if (!input) return;
  // Removes this row's earlier listener, or a second configuration would commit each edit twice.
  // It comes before the check for hidden fields, which must not commit at all.
  input->onEndEdit.removeAll(this);
  if (!isShown) return;
  const std::string first = std::to_string(std::clamp(value, 1, most));
  input->setSilent(first);
  // Keeps the last accepted text between edits. With a limit of 99, typing 250 shows and commits
  // 99. If the next text cannot be parsed, 99 is put back and nothing is committed.
  input->onEndEdit.add(this, [=, shown = first](const std::string& text) mutable {
    double typed = 0;
    if (!InEditor_DynamicFormNumberUtil::TryParse(text, true, typed))
      return input->setSilent(shown);
    // The limits are applied to the double before the conversion, because converting a double that
    // does not fit into an int is undefined.
    const int number = int(std::clamp(typed, 1., double(most)));
    input->setSilent(shown = std::to_string(number));
    onCommitted(number);
  });
}

void LootRow::configureQuality(int index, const NumberAction& onChosen) {
  const auto labels = Loot::GetEquipQualityDropdownLabels();
  _qualityDropdown->options.clear();
  for (std::size_t i = 0; i < labels.size(); ++i)
    _qualityDropdown->options.push_back(
        Loot::FormatEquipQualityDropdownLabel(int(i), inPlayersLanguage(labels[i])));
  // An index outside the list moves to the nearest option: with 5 labels, 7 selects option 4 and
  // -1 selects option 0.
  _qualityDropdown->setSilent(std::clamp(index, 0, int(labels.size()) - 1));
  _qualityDropdown->showValue();
  // The callback gets the position in the dropdown, not the stored quality. The table converts it.
  _qualityDropdown->onChanged.add(this, onChosen);
}

void LootRow::RefreshTableLayout() {
  const auto rectOf = [](const Ref<engine::SceneObject>& object) {
    return object ? object->get<engine::RectTransform>() : Ref<engine::RectTransform>();
  };
  // Uses only what the last configuration stored, so it can be repeated at any time after that.
  QD_ContainerLootTableLayout::ApplyRow(get<engine::RectTransform>(), OpenButtonRect(),
                                        rectOf(_qualityFieldRoot), rectOf(_weightFieldRoot),
                                        rectOf(_countFieldRoot), _columnVisibility, _rowShowsWeight,
                                        _rowShowsCount, _rowShowsQuality);
}
