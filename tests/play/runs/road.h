#pragma once

#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_slime.h"
#include "tests/play/player/player.h"

// The places that a player passes, and the bosses that he meets.
struct Road {
  std::vector<std::string> places, bosses;

  void look() {
    const auto slime = engine::findFirst<BossAI_Slime>();
    if (slime && slime->FightStarted) note(bosses, slime->textName->text());
    if (const std::string place = engine::scenes::active()->name(); place != "_loadingScreen")
      note(places, place);
  }

  // Makes the hero invulnerable and extremely strong.
  static void bless(const Player& player) {
    Character& hero = *player.hero();
    hero.Immortal = true;
    hero.HP = hero.HP_max();  // poison and bleeding would kill him anyway
    hero.attackDamage = 500;
  }

 private:
  static void note(std::vector<std::string>& list, const std::string& name) {
    if (list.empty() || list.back() != name) list.push_back(name);
  }
};
