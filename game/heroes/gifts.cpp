/*
 * Asks a function about each local hero and returns the highest answer, which may be negative, or
 * 0 without a run or heroes.
 */
#include "game/heroes/gifts.h"

#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"

float bestGift(const std::function<float(const Character&)>& gift) {
  const auto run = GameManager::Instance;
  const auto heroes = run ? run->Player_Local() : std::vector<engine::Ref<Character>>();
  float best = heroes.empty() ? 0 : gift(*heroes[0]);
  for (const auto& hero : heroes) best = std::max(best, gift(*hero));
  return best;
}
