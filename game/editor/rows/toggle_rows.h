/*
 * Declares a single switch row and a group of them. The group uses the single row as its prefab,
 * so each item behaves like a separate ToggleRow and is set up and released through the same
 * methods.
 */
#pragma once

#include <vector>

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

// A switch with a label.
class InEditor_UI_DynamicFormToggleRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::Toggle> _toggle;

  engine::Ref<engine::Toggle> Toggle() const { return _toggle; }
  void Setup(const std::string& label, bool isOn, const std::function<void(bool)>& onChanged);
  void SetInteractable(bool interactable);
  void ReleaseBindings() override;
};

// Several switches, one below the other.
class InEditor_UI_DynamicFormToggleGroupRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Item = InEditor_DynamicFormToggleGroupItem;

  // Belongs to the group alone: ClearItems destroys all its children, including any that Setup
  // didn't spawn.
  engine::Ref<engine::SceneObject> _itemsRoot;
  engine::Ref<InEditor_UI_DynamicFormToggleRow> _toggleItemPrefab;

  void Setup(const std::vector<Item>& items, const Predicate& isSuppressed);
  void SetAllItemsInteractable(bool interactable);
  void ClearItems();
  void ReleaseBindings() override;
  void destroyed() override;

 private:
  void ApplyRowLayout(int itemCount);
  float MeasureItemsHeight(int itemCount) const;
  // The estimate for when the layout gives no usable height. Needs the prefab and the root.
  float CalculateItemsHeight(int itemCount) const;
  void DestroyAllItemRootChildren();

  // Entries can become empty when a row is destroyed elsewhere, so they are checked before use.
  std::vector<engine::Ref<InEditor_UI_DynamicFormToggleRow>> _spawnedItems;
};
