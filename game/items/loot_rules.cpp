// Part of SO_Item: where items can be found, as things or as recipes.
#include "engine/core/random.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"

bool isLootPrice(int price, const LootPlace& place, const Dice& dice) {
  struct Cap {
    int upTo, price;  // highest depth and price
  };
  const auto isBelow = [&](std::initializer_list<Cap> caps, int depth) {
    for (const Cap& cap : caps)
      if (depth <= cap.upTo) return price <= cap.price;
    return true;
  };
  if (dice() < 0.987f && !place.bossArena &&
      !isBelow({{2, 700}, {5, 1150}, {11, 1400}}, place.depth))
    return false;
  if (!isBelow({{19, 2000}, {29, 3000}}, place.depth)) return false;
  if (dice() >= 0.96f || !place.bossArena) return true;
  return isBelow({{2, 950}, {4, 1400}, {9, 2000}}, place.bossLevel);
}

bool isAboveRecipePrice(int price, const LootPlace& place, float roll) {
  if (!place.bossArena && place.depth <= 2 && price > 600) return true;
  if ((place.depth <= 4 && price > 1000) || (place.depth <= 9 && price > 1400)) return true;
  if (!place.bossArena || roll >= 0.95f) return false;
  return (place.bossLevel <= 2 && price > 1000) || (place.bossLevel <= 4 && price > 1400) ||
         (place.bossLevel <= 9 && price > 2000);
}

bool SO_Item::CanGenerateItem() const {
  const auto run = GameManager::Instance;
  if (!run) return false;
  engine::Random& dice = engine::random();
  const auto heroes = run->Players_Alived();
  const auto anyHero = [&](auto test) { return std::any_of(heroes.begin(), heroes.end(), test); };

  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(this);
      usable && usable->passive && dice.shareChance(0.75f))
    return false;
  if (dynamic_cast<const SO_ItemRing*>(this) && FileBasedPrefs::GetInt(keys::bld_jeweler, 0) == 0)
    return false;
  if (auto* weapon = dynamic_cast<const SO_ItemWeapon*>(this); weapon && PriceNormal <= 849) {
    const auto usesIt = [&](const auto& hero) { return hero->weaponType == weapon->weaponType; };
    if (!anyHero(usesIt) && !dice.shareChance(0.035f)) return false;
  }
  if (auto* shield = dynamic_cast<const SO_ItemShield*>(this)) {
    const auto bearsIt = [&](const auto& hero) {
      return hero->charClass == shield->characterClass;
    };
    if (!anyHero(bearsIt)) return false;
  }
  return isLootPrice(PriceNormal, {run->curDungLvl, run->BossArena, run->curBossLvl},
                     [&] { return dice.unit(); });
}
