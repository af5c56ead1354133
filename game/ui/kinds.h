#pragma once

#include "engine/core/types/values.h"

// What can be unlocked. Heroes keep what a run unlocked as keys that begin with the kind.
ENUM(UnlocksTypes, ItemRecipe = 0, CraftRecipe = 1, TowerModifier = 2, PetSkill = 3,
     CharacterSkill = 4, CharacterPerk = 5, NewPetType = 6, BuildingBlueprint = 7)
