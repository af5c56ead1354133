#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::InitUsableSlots() { UNBUILT(); }

int Character::UsableGetNeighbour(int index, bool left, bool right) const { return UNBUILT(-1); }

void Character::UseQuickSlot(int index) { UNBUILT(); }

void Character::UsableMoveSelection(bool right) { UNBUILT(); }

void Character::UsableFoundNeighbour(int index) { UNBUILT(); }

void Character::UsableFoundNeighbour() { UNBUILT(); }

void Character::SaveCurUsableIndex() { UNBUILT(); }
