#include "game/editor/pickers/catalog_picker.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/rows/choices.h"
#include "game/ui/kit/tooltip.h"

COMPONENT(CatalogIconButton, _iconImage, _selectButton)
COMPONENT(InEditor_UI_ScenarioCreatureCatalogIconButton, _creatureNameLabel)
COMPONENT(CatalogPicker, _categoryCombobox, _iconsRoot, _scrollRect, _catalogIconButtonPrefab)

using engine::Ref;
using engine::texts::trimmed;

void CatalogIconButton::Setup(const Ref<engine::Picture>& icon, const std::string& displayName,
                              const std::function<void()>& onClicked, const std::string& tip) {
  if (_iconImage) {
    _iconImage->picture = icon;
    _iconImage->setEnabled(bool(icon));
  }
  if (const auto label = nameLabel()) label->text(displayName);
  if (const auto known = get<TipOnSelect>()) known->customText = tip.empty() ? displayName : tip;
  const Ref<engine::Button> button = _selectButton ? _selectButton : get<engine::Button>();
  if (!button) return;
  button->onClick.clear();
  if (onClicked) button->onClick.add(this, onClicked);
}

void CatalogPicker::created() {
  if (_categoryCombobox)
    _categoryCombobox->onChosen.add(this, &CatalogPicker::OnCategorySelectedFromCombobox);
}

void CatalogPicker::pick(const Chosen& onChosen, const std::string& title) {
  _onPathChosen = onChosen;
  Show(title);
  const auto labels = InEditor_Choices(categoryLabels()).texts;
  _lastCategoryIndex = std::clamp(_lastCategoryIndex, 0, int(labels.size()) - 1);
  if (_categoryCombobox) _categoryCombobox->setOptions(labels, _lastCategoryIndex);
  RebuildCatalogIcons(_lastCategoryIndex);
}

void CatalogPicker::OnCategorySelectedFromCombobox(int index, std::string) {
  _lastCategoryIndex = index;
  RebuildCatalogIcons(index);
}

void CatalogPicker::RebuildCatalogIcons(int categoryIndex) {
  ClearSpawnedIcons();
  const std::string tag = std::string(logTag()) + " ";
  if (!InEditor_Manager::Instance)
    return engine::log::warning(tag + "InEditor_Manager.Instance not found.", this);
  if (!_catalogIconButtonPrefab)
    return engine::log::warning(tag + "Assign the template of the icon buttons.", this);
  const auto parent = QD_ScenarioUiSpawnHierarchy::ResolveListParent(
      _iconsRoot, _scrollRect, &object(), "Picker icons root");
  if (!parent) return;
  for (const Entry& entry : entriesOf(categoryIndex)) {
    const std::string value(trimmed(entry.value));
    if (value.empty()) continue;
    const auto icon =
        engine::spawn(Ref(&_catalogIconButtonPrefab->object()), parent)->get<CatalogIconButton>();
    icon->object().setActive(true);
    icon->Setup(
        entry.icon, entry.name.empty() ? value : entry.name, [this, value] { choose(value); },
        entry.tip);
    _spawnedIcons.push_back(icon);
  }
  if (_scrollRect) _scrollRect->value({0, 1});
}

void CatalogPicker::ClearSpawnedIcons() {
  for (const auto& icon : std::exchange(_spawnedIcons, {}))
    if (icon) engine::destroy(&icon->object());
}

void CatalogPicker::choose(const std::string& value) {
  const Chosen chosen = std::exchange(_onPathChosen, {});
  if (chosen) chosen(value);
  Btn_Close();
}

void CatalogPicker::Btn_Close() {
  _onPathChosen = {};
  InEditor_UI_Window::Btn_Close();
}
