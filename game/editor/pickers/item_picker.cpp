#include "game/editor/pickers/item_picker.h"

#include "engine/core/types/type.h"
#include "game/editor/core/editor_manager.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"

COMPONENT(InEditor_UI_EditorItemPickerWindow)

using Picker = InEditor_UI_EditorItemPickerWindow;
using Items = InEditor_EditorItemCatalog;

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
                       item->titleLocalized.text() + " (" + Items::GetDisplayName(item) + ")"});
  return entries;
}
