#include "game/dungeon/run/local_hero.h"

#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"

using engine::Ref;

bool hasHero() { return bool(soleHero()); }

Ref<Character> soleHero() { return GameManager::localHero(); }  // there is only one

// The first player controls the menus in the fortress, where all this is chosen.
Ref<Character> heroOfLeader() { return GameManager::localHero(); }

Ref<Character> heroWhoPressed() {
  return GameManager::localHero(
      KeyBinding::localPlayerCount() > 1 ? KeyBinding::Instance->lastActivePlayer() : -1);
}

Ref<Character> ownHeroNear(engine::Vec2 place) {
  const auto run = GameManager::Instance;
  const auto nearest = run ? run->Player_Nearest(place) : nullptr;
  return nearest && nearest->NetConfirm() ? nearest : soleHero();
}
