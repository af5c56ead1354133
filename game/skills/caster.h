#pragma once

#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/skills/effects/effect.h"

// The caster as a hero, or null.
inline engine::Ref<Character> heroOf(const engine::Ref<Controller>& source) {
  return source ? engine::as<Character>(source->_creature) : nullptr;
}
inline engine::Ref<PlayerController> playerOf(const engine::Ref<Controller>& source) {
  return engine::as<PlayerController>(source);
}
// The object that an effect has placed for this hero; null if there is none.
inline engine::Ref<engine::SceneObject>& placedBy(const SkillEffect& effect,
                                                  const engine::Ref<Controller>& source) {
  return playerOf(source)->spawnedBySkillEffects[const_cast<SkillEffect*>(&effect)];
}
inline int perkOf(const engine::Ref<Character>& hero, PerkEffectTypes perk) {
  return hero ? hero->GetPassiveParam(perk) : 0;
}
