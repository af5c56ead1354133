#pragma once

#include "game/items/forward.h"

enum class CharacterStats : int;

const char* statTerm(CharacterStats stat);  // none: it is no attribute
bool isIngot(const SO_ItemTrash& item);  // the forge's metal, though it has an artifact's quality
