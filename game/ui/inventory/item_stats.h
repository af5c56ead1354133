#pragma once

#include "game/items/forward.h"

enum class CharacterStats : int;

const char* statTerm(CharacterStats stat);  // null: not an attribute
bool isIngot(const SO_ItemTrash& item);     // metal for the forge; its quality is that of artifacts
