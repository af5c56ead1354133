#pragma once

#include <functional>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_slime.h"
#include "tests/play/player.h"

// The slime's lair, with a hero who can roll and is about twice as strong as a new one.
struct Lair {
  engine::Game& game;
  Player player;
  engine::Ref<BossAI_Slime> slime;

  Lair(engine::Game& game, CharacterClasses hero) : game(game) {
    FileBasedPrefs::SetInt(keys::curChar, int(hero));
    FileBasedPrefs::SetInt(keys::curDeep, 5);
    FileBasedPrefs::SetInt(keys::bld_veterans, 1);
    engine::scenes::load("floor_catacombsBoss");
    game.run(0.2);
    slime = engine::findFirst<BossAI_Slime>();
    Character& body = *player.hero();
    body.HP = body.hpMax = 160;
    body.attackDamage = 10;
  }

  // Until one of the two is dead; `look` is called after each frame.
  void fight(const std::function<void()>& look) {
    for (int frame = 0;
         frame < 300 * 60 && slime->_creature->alive && player.hero() && player.hero()->alive;
         ++frame) {
      player.play();
      game.frame();
      look();
    }
  }
};
