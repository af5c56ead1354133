#pragma once

#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"

// Who uses a skill, as what he is: none when he is something else.
inline engine::Ref<Character> heroOf(const engine::Ref<Controller>& source) {
  return source ? engine::as<Character>(source->_creature) : nullptr;
}
inline engine::Ref<PlayerController> playerOf(const engine::Ref<Controller>& source) {
  return engine::as<PlayerController>(source);
}
inline int perkOf(const engine::Ref<Character>& hero, PerkEffectTypes perk) {
  return hero ? hero->GetPassiveParam(perk) : 0;
}
