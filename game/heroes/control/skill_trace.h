#pragma once

#include "game/heroes/control/player_controller.h"

class CharacterSkillHolder;

// Lines of the log about which skill an animation activates; --verbose switches them on.
namespace skillTrace {

using Candidates = std::vector<CharacterSkill::AnimationTriggers>;

// A press
void taken(const PlayerController& controller, const CharacterSkillHolder& holder, bool charges);
void tooEarly(const PlayerController& controller, const CharacterSkillHolder& holder);
void blocked(const PlayerController& controller, const CharacterSkillHolder& holder);
void expired(const PlayerController& controller);

// A blow of the animation
void struck(float mod);
void skipped(const PlayerController& controller, const Candidates& candidates);
void routed(const PlayerController& controller, const Candidates& candidates, const char* route,
            const CharacterSkillHolder* holder);
void heldUp(const PlayerController& controller, const CharacterSkillHolder& holder,
            const CharacterSkillHolder& charging);
void activated(const PlayerController& controller, const CharacterSkillHolder& holder);

}  // namespace skillTrace
