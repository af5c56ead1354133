#pragma once

#include "engine/assets/resources.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"

// Returns a copy of one of the game's perks. The first level is 0.
inline engine::Ref<PassiveSkill> perkCard(PassiveSkillTypes type, int lvl = 0) {
  const auto card =
      engine::clone(engine::resources::find<PassiveSkill>("Perks/" + engine::enumName(type)));
  card->SetLvl(lvl);
  return card;
}
