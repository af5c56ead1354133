#pragma once

#include "game/editor/properties/object_window.h"

// Whether the window shows these values, so that they can be copied too.
bool offersTrap(const InEditor_UI_ObjectProperties::Thing& target);
bool offersLooks(const InEditor_UI_ObjectProperties::Thing& target);

// Returns the providers in the order of their sections.
std::vector<std::unique_ptr<InEditor_UI_ObjectProperties::IObjectPropertiesProvider>>
allObjectPropertiesProviders();
