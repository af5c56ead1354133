#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"

void Creature::AddHP(float value, bool showPopup) { UNBUILT(); }

void Creature::AddST(float value) { UNBUILT(); }

void Creature::VampireHP(float value, engine::Vec2 sourcePosition) { UNBUILT(); }

void Creature::VampireST(float value, engine::Vec2 sourcePosition) { UNBUILT(); }

void Creature::FixedUpdateTick() { UNBUILT(); }
