// The rules of qualities, prices and loot: numbers in, numbers out.
#pragma once

#include <functional>

#include "engine/core/maths.h"
#include "game/foundation/constants.h"

using Dice = std::function<float()>;  // 0 to 1

// What a quality makes of a piece of equipment.
struct QualityStep {
  int randomEffects = 0;
  float strength = 1;  // of damage and armour
  float price = 1;
  int priceExtra = 0;  // coins
};

bool isBetterQuality(Qualities quality);  // UNCOMMON2 to LEGENDARY5
// All but the four better qualities leave a thing as it is.
const QualityStep& qualityStep(Qualities quality);
int priceAtQuality(int price, Qualities quality);

struct QualityOdds {
  float luck = 0;                           // is added to the roll
  int ringPercent = 0;                      // of the hero's rings of quality
  float sinceLegendary = engine::infinity;  // seconds
  float sinceEpic = engine::infinity;
};

// The luck of a place, before the difficulty raises it.
float placeLuck(int depth, bool bossArena, Locations location);
Qualities rollQuality(const QualityOdds& odds, const Dice& dice);

struct LootPlace {
  int depth = 1;
  bool bossArena = false;
  int bossLevel = 0;
};

// Deeper places give dearer things; small exceptions are left to luck.
bool isLootPrice(int price, const LootPlace& place, const Dice& dice);

// Whether an item is too dear to be found as a recipe there. The roll is from 0 to 1.
bool isAboveRecipePrice(int price, const LootPlace& place, float roll);

// To the even neighbour where two are equally near.
float toOneDecimal(float x);
