#pragma once

#include <string>

#include "game/heroes/control/player_controller.h"
#include "game/ui/forward.h"

class CharacterSkillHolder;

// What files share that deal with a hero and his player.
namespace slots {

engine::Ref<Character> heroOf(const PlayerController& controller);
// What his player has chosen at home, whatever is in the slot now.
engine::Ref<CharacterSkill> learntSkill(CharacterClasses heroClass, SkillType slot);
int fullLevel(const PlayerController& controller, const CharacterSkillHolder& holder);
int nextLevel(const PlayerController& controller, const CharacterSkillHolder& holder);  // next use
bool isKind(const CharacterSkillHolder& holder, CharacterSkill::SkillTypes kind);
engine::Ref<CharacterStatsUI> panelOf(int player);  // none: no HUD
// Of the level that the slot has; none: charging it shows nothing.
const ChargeParticles* chargeLooks(const PlayerController& controller,
                                   const CharacterSkillHolder& holder);
void showCharging(const PlayerController& controller, const CharacterSkill& skill, bool on);
// How far away he finds what he locks on to, before the search's own factors.
float lockRange(const Controller& controller);
// His skills end as if his player had let go of all buttons.
void letGo(PlayerController& controller);
void letGoOfSpecial(PlayerController& controller);

}  // namespace slots
