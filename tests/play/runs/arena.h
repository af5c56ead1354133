#pragma once

#include <functional>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_ai.h"
#include "tests/play/player/player.h"

// A place with a boss, and a hero who can roll.
struct Arena {
  engine::Game& game;
  Player player;
  engine::Ref<BossAI> boss;

  struct Strength {  // for a warrior; other classes differ as usual
    float health, damage;
  };
  Arena(engine::Game& game, const char* scene, CharacterClasses hero, Strength strength)
      : game(game) {
    FileBasedPrefs::SetInt(keys::curChar, int(hero));
    FileBasedPrefs::SetInt(keys::curDeep, 5);
    FileBasedPrefs::SetInt(keys::bld_veterans, 1);
    engine::scenes::load(scene);
    game.run(0.2);
    boss = engine::findFirst<BossAI>();
    Character& body = *player.hero();
    body.HP = body.hpMax = strength.health * body.hpMax / 80;
    body.attackDamage *= strength.damage / 6;
  }

  // Runs until the hero or the boss is dead. `look` is called after each frame.
  void fight(const std::function<void()>& look) {
    for (int frame = 0;
         frame < 300 * 60 && boss->_creature->alive && player.hero() && player.hero()->alive;
         ++frame) {
      player.play();
      game.frame();
      look();
    }
  }
};
