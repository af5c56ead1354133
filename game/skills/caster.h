#pragma once

#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/skills/effects/effect.h"

// Who uses a skill, as what he is: none when he is something else.
inline engine::Ref<Character> heroOf(const engine::Ref<Controller>& source) {
  return source ? engine::as<Character>(source->_creature) : nullptr;
}
inline engine::Ref<PlayerController> playerOf(const engine::Ref<Controller>& source) {
  return engine::as<PlayerController>(source);
}
// What an effect has put into the world for this hero; none while there is nothing.
inline engine::Ref<engine::SceneObject>& placedBy(const SkillEffect& effect,
                                                  const engine::Ref<Controller>& source) {
  return playerOf(source)->spawnedBySkillEffects[const_cast<SkillEffect*>(&effect)];
}
inline int perkOf(const engine::Ref<Character>& hero, PerkEffectTypes perk) {
  return hero ? hero->GetPassiveParam(perk) : 0;
}
