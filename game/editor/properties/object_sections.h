#pragma once

#include "game/editor/properties/object_window.h"

// Whether the window shows these values, which the clipboard then takes along.
bool offersTrap(const InEditor_UI_ObjectProperties::Thing& target);
bool offersLooks(const InEditor_UI_ObjectProperties::Thing& target);

// In the order of their sections.
std::vector<std::unique_ptr<InEditor_UI_ObjectProperties::IObjectPropertiesProvider>>
allObjectPropertiesProviders();
