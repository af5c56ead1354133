#include "game/editor/pickers/item_picker.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"

COMPONENT(InEditor_UI_EditorItemPickerWindow)

using Picker = InEditor_UI_EditorItemPickerWindow;
using Items = InEditor_EditorItemCatalog;

Picker::Window Picker::make(const Window& prefab, const engine::Ref<engine::SceneObject>& parent,
                            const std::string& user) {
  if (!prefab) {
    engine::log::warning(user +
                         " Назначьте _itemPickerPrefab (InEditor_UI_EditorItemPickerWindow).");
    return {};
  }
  const auto picker = engine::spawn(engine::Ref(&prefab->object()), parent);
  picker->setActive(false);
  return picker->get<InEditor_UI_EditorItemPickerWindow>();
}

void Picker::ShowPickItem(const Chosen& onItemNameChosen,
                          const std::optional<std::string>& windowTitle) {
  pick(onItemNameChosen, windowTitle.value_or("Выбор предмета"));
}

std::vector<std::string> Picker::categoryLabels() const {
  return QD_EditorItemCategoryUi::GetDropdownLabels();
}

std::vector<CatalogPicker::Entry> Picker::entriesOf(int category) const {
  std::vector<Entry> entries;
  for (const auto& item :
       Items::GetItems(InEditor_Manager::Instance, QD_EditorItemCategory(category)))
    entries.push_back({item->Name, Items::GetDisplayName(item), item->Icon,
                       Items::GetDisplayName(item) + " (" + item->Name + ")"});
  return entries;
}
