/*
 * Fills rows of the editor's lists with texts, numbers and callbacks, and is written so that a row
 * can be filled again for another entry. Setup replaces the listeners of the open and delete
 * buttons, and the rows with numbers clear the fields they use before they listen to them again.
 * These rows build on the plain one: they decide which fields to show, call Setup, and then
 * correct the visibility of buttons, which Setup leaves alone. Typed numbers pass through one
 * shared listener that parses and limits them before the entry's callback gets them.
 */
#include "game/editor/events/list_rows.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/properties/list_columns.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_ScenarioLogicRowItem, txt_summary, btn_open, btn_properties, btn_delete,
          img_icon)
COMPONENT(InEditor_UI_ScenarioSpawnCreatureRowItem, _countFieldRoot, _countInput, _weightFieldRoot,
          _weightInput)

using engine::Ref;
using Row = InEditor_UI_ScenarioLogicRowItem;
using TableRow = InEditor_UI_ScenarioSpawnCreatureRowItem;

namespace {

// Replaces all listeners, so that a row filled twice does not run two actions per click. An empty
// action leaves the button without a listener.
void listen(const Ref<engine::Button>& button, const Row::Action& onClick) {
  if (!button) return;
  button->onClick.clear();
  if (onClick) button->onClick.add(&*button, onClick);
}

void setShown(const auto& part, bool on) {
  if (part) part->object().setActive(on);
}
void setShown(const Ref<engine::SceneObject>& part, bool on) {
  if (part) part->setActive(on);
}

Ref<engine::RectTransform> rectOf(const Ref<engine::SceneObject>& part) {
  return part ? part->get<engine::RectTransform>() : nullptr;
}

bool hasOptionalColumns(const TableRow::Columns& columns) {
  return columns.ShowWeightColumn || columns.ShowCountColumn || columns.ShowQualityColumn;
}

// Text that is not a whole number is replaced by the last valid one.
void listen(const Ref<engine::TextInput>& input, int value, int least, int most,
            const TableRow::NumberAction& onCommitted) {
  // A stored value outside the limits is only corrected on screen: 0 with the limits 1 to 99
  // appears as 1, and the callback is not told.
  const std::string first = std::to_string(std::clamp(value, least, most));
  input->setSilent(first);
  // The listener is added to those already there, so callers clear onEndEdit first. It is mutable
  // because it keeps the last accepted text in its own copy.
  input->onEndEdit.add(&*input, [=, shown = first](const std::string& text) mutable {
    double typed = 0;
    // Leaving the field without a change must not be reported as an edit.
    if (text == shown) return;
    if (!InEditor_DynamicFormNumberUtil::TryParse(text, true, typed))
      return input->setSilent(shown);
    // In a field limited to 1 to 99, typing 150 gives 99, which is both shown and reported.
    const int number = std::clamp(int(typed), least, most);
    input->setSilent(shown = std::to_string(number));
    if (onCommitted) onCommitted(number);
  });
}

}  // namespace

// --- All rows ---

void Row::Setup(const std::string& summaryText, engine::Colour summaryColor, const Action& onOpen,
                const Action& onDelete, const Icon& icon) {
  if (txt_summary) {
    txt_summary->text(inPlayersLanguage(summaryText));
    txt_summary->colour = summaryColor;
  }
  if (img_icon) {
    img_icon->picture = icon;
    img_icon->setEnabled(bool(icon));
  }
  listen(btn_open, onOpen);
  listen(btn_delete, oncePerDoubleClick(onDelete));
}

// An empty action removes the old listener as well as hiding the button, so nothing of a former
// entry remains.
void Row::SetPropertiesButton(const Action& onProperties) {
  listen(ResolvePropertiesButton(), onProperties);
  SetPropertiesButtonVisible(bool(onProperties));
}

void Row::SetPropertiesButtonVisible(bool visible) { setShown(ResolvePropertiesButton(), visible); }

// Templates may leave the button unassigned. Then a child of this name is looked up and kept in
// the field for later calls; if there is none, the result is null and the next call searches
// again.
Ref<engine::Button> Row::ResolvePropertiesButton() {
  if (btn_properties) return btn_properties;
  const auto child = object().child("Button_Properties");
  return btn_properties = child ? child->get<engine::Button>() : nullptr;
}

Ref<engine::RectTransform> Row::OpenButtonRect() const {
  return btn_open ? btn_open->get<engine::RectTransform>() : nullptr;
}

void Row::SetOpenButtonVisible(bool visible) { setShown(btn_open, visible); }
void Row::SetDeleteButtonVisible(bool visible) { setShown(btn_delete, visible); }

// Setup sets the picture but not its colour, so a tint stays until the next call of this method.
void Row::SetIconTint(engine::Colour tint) {
  if (img_icon) img_icon->colour = tint;
}

float Row::GetReferenceRowWidth(const Ref<engine::SceneObject>& rowPrefab) {
  const auto rect = rectOf(rowPrefab);
  return rect ? rect->realSize().x : 0;
}

float Row::GetReferenceRowWidth(const Ref<engine::SceneObject>& list,
                                const Ref<engine::SceneObject>& rowPrefab) {
  if (const auto rect = rectOf(list)) {
    // The list may not have been laid out yet, so this is done before its width is read. A width
    // of 0 still leads to the template's width below.
    engine::layout::rebuild(rect);
    if (rect->realSize().x > 0) return rect->realSize().x;
  }
  return GetReferenceRowWidth(rowPrefab);
}

// --- Rows with numbers ---

void TableRow::ConfigureAsSpawnEntryRow(const Entry& entry, bool applyTableLayout) {
  // A weight needs both the flag and a callback, since otherwise an edit could not be reported.
  const bool hasWeight = entry.showWeight && entry.onWeightCommitted;
  _columnVisibility = entry.columnVisibility.value_or(Columns());
  // If no column is chosen at all, the count is shown, and the weight as well if this row has one.
  if (!hasOptionalColumns(_columnVisibility)) _columnVisibility = {hasWeight, true, false};
  // The table can have a weight column while this row has no weight. Both facts are kept, because
  // the layout takes the columns and the row's own fields separately.
  _rowShowsWeight = hasWeight && _columnVisibility.ShowWeightColumn;
  _rowShowsCount = _columnVisibility.ShowCountColumn;
  setShown(_countFieldRoot, _rowShowsCount);
  setShown(_weightFieldRoot, _rowShowsWeight);
  SetDeleteButtonVisible(bool(entry.onDelete));
  Setup(entry.summaryWithoutCount, entry.summaryColor, entry.onOpen, entry.onDelete, entry.icon);
  SetOpenButtonVisible(entry.showOpenButton);
  // The button is hidden here, so ConfigureAsSpawnCreatureEntryRow has to set it after this
  // method, not before.
  SetPropertiesButton({});
  if (_countInput) {
    _countInput->onEndEdit.clear();
    listen(_countInput, entry.count, leastCount, mostCount, entry.onCountCommitted);
  }
  if (_weightInput) {
    // Cleared even if there is no weight now, so that a reused row does not report to its former
    // entry.
    _weightInput->onEndEdit.clear();
    if (hasWeight)
      listen(_weightInput, entry.weight, leastWeight, mostWeight, entry.onWeightCommitted);
  }
  if (applyTableLayout) ApplyTableLayout();
}

void TableRow::ConfigureAsSpawnCreatureEntryRow(const Entry& entry) {
  ConfigureAsSpawnEntryRow(entry, true);
  SetPropertiesButton(entry.showPropertiesButton ? entry.onProperties : Action());
}

// Only the weight of this row is removed, in a copy of the entry. The chosen columns stay, so the
// row can still line up with others that have a weight.
void TableRow::ConfigureAsSpawnObjectEntryRow(const Entry& entry) {
  Entry withoutWeight = entry;
  withoutWeight.showWeight = false;
  withoutWeight.onWeightCommitted = {};
  ConfigureAsSpawnCreatureEntryRow(withoutWeight);
}

// Uses the count field for the cost, with limits of 0 to 9999 instead of 1 to 99, so a cost of 0
// can be entered. The weight field and the table layout are not touched.
void TableRow::ConfigureAsCustomMenuButtonRow(const std::string& richSummary,
                                              engine::Colour summaryColor, bool showCostField,
                                              int costAmount, const Icon& icon,
                                              engine::Colour iconTint, const Action& onOpen,
                                              const Action& onDelete,
                                              const NumberAction& onCostAmountCommitted) {
  setShown(_countFieldRoot, showCostField);
  SetDeleteButtonVisible(bool(onDelete));
  Setup(richSummary, summaryColor, onOpen, onDelete, icon);
  SetOpenButtonVisible(bool(onOpen));
  SetPropertiesButton({});
  if (icon) SetIconTint(iconTint);
  if (!_countInput) return;
  _countInput->onEndEdit.clear();
  if (showCostField) listen(_countInput, costAmount, 0, mostCost, onCostAmountCommitted);
}

// Uses the columns and flags stored by ConfigureAsSpawnEntryRow, so it belongs after that call. It
// can be repeated without filling the row again.
void TableRow::ApplyTableLayout() {
  QD_ContainerLootTableLayout::ApplyRow(get<engine::RectTransform>(), OpenButtonRect(), {},
                                        rectOf(_weightFieldRoot), rectOf(_countFieldRoot),
                                        _columnVisibility, _rowShowsWeight, _rowShowsCount, false);
}
