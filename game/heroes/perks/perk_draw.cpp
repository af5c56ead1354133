#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::ResetPerkProgress(bool incrementCounter) { UNBUILT(); }

void Character::RemovePerksProgress() { UNBUILT(); }

int Character::GetPerksRerollPrice() const { return UNBUILT(); }

int Character::GetKilledMobsSum() const { return UNBUILT(); }

std::vector<engine::Ref<Perk>> Character::GetRandomPerks(int count) { return UNBUILT(); }

void Character::AddPassiveSkill(engine::Ref<Perk> card) { UNBUILT(); }

void Character::AddCompanionPassiveSkillBonuses(engine::Ref<Mob> mob) { UNBUILT(); }

int Character::GetAvailablePassiveSlotsCount() const { return UNBUILT(); }
