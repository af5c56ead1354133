#pragma once

#include "engine/core/types/values.h"

// Types of unlocks. The unlocks of a run are stored as keys that begin with the type.
ENUM(UnlocksTypes, ItemRecipe = 0, CraftRecipe = 1, TowerModifier = 2, PetSkill = 3,
     CharacterSkill = 4, CharacterPerk = 5, NewPetType = 6, BuildingBlueprint = 7)
