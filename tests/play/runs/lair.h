#pragma once

#include "game/monsters/bosses/boss_slime.h"
#include "tests/play/runs/arena.h"

// The slime's, with a hero who has twice the health of a new one.
struct Lair : Arena {
  engine::Ref<BossAI_Slime> slime;

  Lair(engine::Game& game, CharacterClasses hero)
      : Arena(game, "floor_catacombsBoss", hero, {160, 6}), slime(boss->get<BossAI_Slime>()) {}
};
