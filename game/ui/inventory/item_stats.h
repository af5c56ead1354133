#pragma once

#include "game/items/forward.h"

bool isIngot(const SO_ItemTrash& item);  // the forge's metal, though it has an artifact's quality
