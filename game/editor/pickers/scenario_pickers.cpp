#include "game/editor/pickers/scenario_pickers.h"

#include "engine/core/types/type.h"
#include "game/editor/actions/creature_pictures.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/lists/catalogues.h"

COMPONENT(InEditor_UI_ScenarioObjectCatalogIconButton, _objectNameLabel)
COMPONENT(InEditor_UI_ScenarioCreaturePickerWindow)
COMPONENT(InEditor_UI_ScenarioObjectPickerWindow)

using Creatures = InEditor_ScenarioCreatureCatalog;
using Objects = InEditor_ScenarioObjectCatalog;
using CreaturePicker = InEditor_UI_ScenarioCreaturePickerWindow;
using ObjectPicker = InEditor_UI_ScenarioObjectPickerWindow;

void CreaturePicker::ShowPickCreature(const Chosen& onResourcesPathChosen,
                                      const std::optional<std::string>& windowTitle) {
  pick(onResourcesPathChosen, windowTitle.value_or("Выбор существа"));
}

std::vector<std::string> CreaturePicker::categoryLabels() const {
  return QD_ScenarioCreatureCategoryUi::GetDropdownLabels();
}

std::vector<CatalogPicker::Entry> CreaturePicker::entriesOf(int category) const {
  std::vector<Entry> entries;
  for (const auto& model :
       Creatures::GetTemplates(InEditor_Manager::Instance, QD_ScenarioCreatureCategory(category)))
    entries.push_back({Creatures::GetResourcesPath(model), Creatures::GetDisplayName(model),
                       QD_ScenarioCreatureRowVisuals::TryGetSpriteFromTemplate(model),
                       titleOf(model)});
  return entries;
}

void ObjectPicker::ShowPickObject(const Chosen& onResourcesPathChosen,
                                  const std::optional<std::string>& windowTitle) {
  pick(onResourcesPathChosen, windowTitle.value_or("Choose object"));
}

std::vector<std::string> ObjectPicker::categoryLabels() const {
  return QD_ScenarioObjectCategoryUi::GetDropdownLabels();
}

std::vector<CatalogPicker::Entry> ObjectPicker::entriesOf(int category) const {
  std::vector<Entry> entries;
  for (const auto& model :
       Objects::GetTemplates(InEditor_Manager::Instance, QD_ScenarioObjectCategory(category)))
    entries.push_back({Objects::GetResourcesPath(model), Objects::GetDisplayName(model),
                       Objects::TryGetSpriteFromTemplate(model), titleOf(model)});
  return entries;
}
