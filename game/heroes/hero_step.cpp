#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::physicsStep() { UNBUILT(); }

std::vector<engine::Ref<Mob>> Character::NearestMobs(float distance) const { return UNBUILT(); }

float Character::GetBonusHP() const { return UNBUILT(); }

void Character::AddBonusHP(float value) { UNBUILT(); }

void Character::Death() { UNBUILT(); }

void Character::SetGhostState() { UNBUILT(); }

void Character::CheckControlled(engine::Ref<Creature> creature) { UNBUILT(); }

void Character::ChangeFaction(c::Factions faction) { UNBUILT(); }

void Character::WaitHost(engine::Ref<engine::SceneObject> host) { UNBUILT(); }

engine::Routine Character::WaitTimeServices_RestEffect() { return UNBUILT(); }

void Character::RefreshCameraScreenEffects() { UNBUILT(); }
