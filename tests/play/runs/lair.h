#pragma once

#include "game/monsters/bosses/boss_slime.h"
#include "tests/play/runs/arena.h"

// The slime's lair, with a hero whom it cannot kill before it has shown all of its moves.
struct Lair : Arena {
  engine::Ref<BossAI_Slime> slime;

  Lair(engine::Game& game, CharacterClasses hero)
      : Arena(game, "floor_catacombsBoss", hero, {500, 7}), slime(boss->get<BossAI_Slime>()) {}
};
