#pragma once

#include "game/heroes/control/player_controller.h"

class CharacterSkillHolder;

// Logs which skills are activated by animations; enabled with --verbose.
namespace skill_trace {

using Candidates = std::vector<CharacterSkill::AnimationTriggers>;

// Pressing a button
void taken(const PlayerController& controller, const CharacterSkillHolder& holder, bool charges);
void tooEarly(const PlayerController& controller, const CharacterSkillHolder& holder);
void blocked(const PlayerController& controller, const CharacterSkillHolder& holder);
void expired(const PlayerController& controller);

// The strike of an animation
void struck(float mod);
void skipped(const PlayerController& controller, const Candidates& candidates);
void routed(const PlayerController& controller, const Candidates& candidates, const char* route,
            const CharacterSkillHolder* holder);
void heldUp(const PlayerController& controller, const CharacterSkillHolder& holder,
            const CharacterSkillHolder& charging);
void activated(const PlayerController& controller, const CharacterSkillHolder& holder);

}  // namespace skill_trace
