#pragma once

#include <string>

#include "game/combat/forward.h"

class Event_EffectEnds;

// Other players' games are told when an effect begins, and end it by themselves when its time is
// up. Only effects that end early need another message.
namespace effect_ends {

void tell(const Creature& creature, const engine::Ref<IEffect>& effect);
void hear(const Event_EffectEnds& event);
std::string assetOf(const std::string& effect);  // Returns the asset's name for the name of a copy.

}  // namespace effect_ends
