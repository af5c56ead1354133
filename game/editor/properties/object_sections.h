#pragma once

#include "game/editor/properties/object_window.h"

// In the order of their sections.
std::vector<std::unique_ptr<InEditor_UI_ObjectProperties::IObjectPropertiesProvider>>
allObjectPropertiesProviders();
