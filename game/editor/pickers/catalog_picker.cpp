#include "game/editor/pickers/catalog_picker.h"

#include "engine/core/type.h"

COMPONENT(CatalogIconButton, _iconImage, _selectButton)
COMPONENT(InEditor_UI_ScenarioCreatureCatalogIconButton, _creatureNameLabel)
COMPONENT(CatalogPicker, _categoryCombobox, _iconsRoot, _scrollRect, _catalogIconButtonPrefab)
