#pragma once

#include <string>

#include "game/combat/forward.h"

class Event_EffectEnds;

// The other players are told when an effect begins, and let it run out by themselves. Only of one
// that ends early they must hear again.
namespace effect_ends {

void tell(const Creature& creature, const engine::Ref<IEffect>& effect);
void hear(const Event_EffectEnds& event);
std::string assetOf(const std::string& effect);  // by the name of a copy

}  // namespace effect_ends
