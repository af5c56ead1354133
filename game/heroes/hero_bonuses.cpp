/*
 * Works out bonuses for loot. luckOf gives the value of one hero, bestBonus compares the heroes on
 * this machine, and bestLuck compares the whole player list, asking a hero's network controller
 * where NetConfirm does not hold and there is one.
 */
#include "game/heroes/hero_bonuses.h"

#include <optional>

#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/net/character_net_controller.h"

static float bagLuck(const Character& hero) {
  const std::size_t carried = hero.inventory.size(), worn = hero.equiped.size();
  // The limits are tested in order. 5 carried and 1 worn miss the first but give 0.02; 3 carried
  // and 3 worn miss both and give 0, as do 8 to 15 carried. 16 give -0.04 and 21 give -0.05.
  if (carried <= 3 && worn <= 1) return 0.03f;
  if (carried <= 7 && worn <= 2) return 0.02f;
  if (carried >= 21) return -0.05f;
  return carried >= 16 ? -0.04f : 0;
}

float bestBonus(const std::function<float(const Character&)>& gift) {
  const auto run = GameManager::Instance;
  const auto heroes = run ? run->Player_Local() : std::vector<engine::Ref<Character>>();
  float best = heroes.empty() ? 0 : gift(*heroes[0]);
  for (const auto& hero : heroes) best = std::max(best, gift(*hero));
  return best;
}

float luckOf(const Character& hero, Luck kind) {
  if (kind == Luck::Quality) return float(hero.ringEff_qualityChance);
  return kind == Luck::Drops ? hero.art_itemDropChanceMod * 0.03f : bagLuck(hero);
}

float bestLuck(Luck kind) {
  // Starts empty and not at 0, so that the best of several negative values still counts: -0.05 and
  // -0.04 give -0.04.
  std::optional<float> best;
  if (const auto run = GameManager::Instance)
    for (const auto& hero : run->playerList) {
      if (!hero) continue;
      const auto friends = hero->NetConfirm() ? nullptr : hero->NetEntityCharacter();
      const float luck = friends ? friends->luck(kind) : luckOf(*hero, kind);
      best = std::max(best.value_or(luck), luck);
    }
  return best.value_or(0);
}
