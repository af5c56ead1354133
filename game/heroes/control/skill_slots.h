#pragma once

#include <string>

#include "game/heroes/control/player_controller.h"
#include "game/ui/forward.h"

class CharacterSkillHolder;

// Helpers shared by the code for heroes and their players.
namespace slots {

engine::Ref<Character> heroOf(const PlayerController& controller);
// Returns the skill selected at home, whatever the slot currently contains.
engine::Ref<CharacterSkill> learntSkill(CharacterClasses heroClass, SkillType slot);
int fullLevel(const PlayerController& controller, const CharacterSkillHolder& holder);
// Returns the level that the next use will have.
int nextLevel(const PlayerController& controller, const CharacterSkillHolder& holder);
bool isKind(const CharacterSkillHolder& holder, CharacterSkill::SkillTypes kind);
engine::Ref<CharacterStatsUI> panelOf(int player);  // empty: no HUD
// Returns the particles for the slot's level; null if charging shows none.
const ChargeParticles* chargeLooks(const PlayerController& controller,
                                   const CharacterSkillHolder& holder);
void showCharging(const PlayerController& controller, const CharacterSkill& skill, bool on);
// The distance at which targets can be locked, before other factors.
float lockRange(const Controller& controller);
// End skills as if the player had released the buttons.
void releaseButtons(PlayerController& controller);
void releaseSpecialButton(PlayerController& controller);

}  // namespace slots
