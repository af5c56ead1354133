/*
 * Prices and sells skill levels, paid for with the hero's own levels. buySkillLevel takes its
 * price from skillPrice and leaves the limit of isBelowCap to its caller.
 */
#include "game/ui/sheet/skill_price.h"

#include "game/dungeon/run/game_manager.h"
#include "game/foundation/percent.h"
#include "game/heroes/character.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/skills/levels.h"

int skillPrice(const SkillHolder& holder, const Character* hero) {
  const auto run = GameManager::Instance;
  if (!run || run->location == Locations::_shop) return holder.lvl + 1;
  const int discount = hero ? hero->GetPassiveParam(PerkEffectTypes::penalties_SklPriceInDung) : 0;
  // At level 4 without a discount this gives 6 + 1 = 7, against 5 in the shop. Level 0 costs 1 in
  // both.
  return engine::toIntFloor((1.5f - shareOf(discount)) * float(holder.lvl)) + 1;
}

bool isBelowCap(const SkillHolder& holder, int maxLvl) {
  constexpr int freeLevels = 3;  // for default skills, without any building
  return holder.lvl <
         std::min(holder.skill->isDef ? std::max(maxLvl, freeLevels) : maxLvl, lastSkillLevel);
}

bool buySkillLevel(SkillHolder& holder, Character& hero) {
  const int price = skillPrice(holder, &hero);
  // A price equal to hero.lvl can still be paid and leaves 0.
  if (holder.customLvlStat != CharacterStats::_null || holder.lvl < 0 ||
      holder.lvl >= lastSkillLevel || hero.lvl < price)
    return false;
  hero.lvl -= price;
  ++holder.lvl;
  return true;
}
