/*
 * Implements a single switch row and a group that spawns one such row per item. Group::Setup
 * removes the old items, spawns and connects the new ones, and then sizes the group row to fit
 * them. The spawned rows are remembered, so that they can be disabled or released together. The
 * height comes from the layout if it can measure the items, otherwise from an estimate based on
 * the prefab.
 */
#include "game/editor/rows/toggle_rows.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"

COMPONENT(InEditor_UI_DynamicFormToggleRow, _txtLabel, _toggle)
COMPONENT(InEditor_UI_DynamicFormToggleGroupRow, _itemsRoot, _toggleItemPrefab)

using engine::Ref;
using ToggleRow = InEditor_UI_DynamicFormToggleRow;
using Group = InEditor_UI_DynamicFormToggleGroupRow;

// --- Single switch ---

void ToggleRow::Setup(const std::string& label, bool isOn,
                      const std::function<void(bool)>& onChanged) {
  write(_txtLabel, label);
  if (!_toggle) return;
  // Old listeners go first and the state is set silently, so showing the initial value doesn't
  // count as a change. This clears the listeners of other owners too.
  _toggle->onChanged.clear();
  _toggle->setSilent(isOn);
  if (onChanged) _toggle->onChanged.add(this, onChanged);
}

void ToggleRow::SetInteractable(bool interactable) {
  if (_toggle) _toggle->interactable(interactable);
}

void ToggleRow::ReleaseBindings() {
  if (_toggle) _toggle->onChanged.clear();
}

// --- Several switches ---

void Group::Setup(const std::vector<Item>& items, const Predicate& isSuppressed) {
  ClearItems();
  // Checked after clearing, so an incomplete row ends up empty. The layout methods below use both
  // references without checking them and rely on this return.
  if (!_itemsRoot || !_toggleItemPrefab) return;
  for (const Item& item : items) {
    const auto row = engine::spawn(&_toggleItemPrefab->object(), _itemsRoot)->get<ToggleRow>();
    // The predicate is asked at each change, not once during setup. An empty one suppresses
    // nothing.
    row->Setup(item.label, item.isOn, [onChanged = item.onChanged, isSuppressed](bool isOn) {
      if (onChanged && !(isSuppressed && isSuppressed())) onChanged(isOn);
    });
    _spawnedItems.push_back(row);
  }
  ApplyRowLayout(int(items.size()));
}

void Group::SetAllItemsInteractable(bool interactable) {
  for (const Ref<ToggleRow>& row : _spawnedItems)
    if (row) row->SetInteractable(interactable);
}

void Group::ClearItems() {
  // Releases the callbacks while the list still knows the rows; afterwards they could not be
  // reached.
  ReleaseBindings();
  _spawnedItems.clear();
  DestroyAllItemRootChildren();
}

void Group::ReleaseBindings() {
  for (const Ref<ToggleRow>& row : _spawnedItems)
    if (row) row->ReleaseBindings();
}

void Group::destroyed() { ReleaseBindings(); }  // the items are destroyed too

void Group::DestroyAllItemRootChildren() {
  if (!_itemsRoot) return;
  const auto all = _itemsRoot->children();
  // Works on a copy of the list, because destroying a child can change the list of children during
  // the loop.
  for (engine::SceneObject* child : std::vector(all.begin(), all.end())) engine::destroy(child);
}

void Group::ApplyRowLayout(int itemCount) {
  // Rebuilt before measuring, so that the new items count in the preferred size.
  if (const auto items = _itemsRoot->get<engine::RectTransform>()) engine::layout::rebuild(items);
  const float height = MeasureItemsHeight(itemCount);
  if (const auto element = get<engine::LayoutElement>())
    element->minSize.y = element->preferredSize.y = height;
  // The layout element informs a parent layout, while this sets the actual height for a row that
  // no layout controls.
  if (const auto rect = get<engine::RectTransform>()) rect->realHeight(height);
  InEditor_DynamicFormLayoutUtil::RefreshRowLayout(*this);
}

float Group::MeasureItemsHeight(int itemCount) const {
  if (itemCount < 1) return 0;
  const auto items = _itemsRoot->get<engine::RectTransform>();
  const float wanted = items ? engine::layout::preferredSize(*items).y : 0;
  // A measured height of 0 can't be right with at least one item, so the estimate is used.
  return wanted > 0 ? wanted : CalculateItemsHeight(itemCount);
}

float Group::CalculateItemsHeight(int itemCount) const {
  const auto element = _toggleItemPrefab->get<engine::LayoutElement>();
  const auto group = _itemsRoot->get<engine::LayoutGroup>();
  // A height of 0 or more is taken from the prefab; without an element or with a negative height,
  // 80 is assumed.
  const float height = element && element->preferredSize.y >= 0 ? element->preferredSize.y : 80;
  const float spacing = group ? group->spacing.y : 0;
  // Spacing lies only between items: three items of 80 with a spacing of 5 need 3 * 80 + 2 * 5 =
  // 250.
  return height * float(itemCount) + spacing * float(itemCount - 1);
}
