// The rules for qualities, prices and loot, as plain functions.
#pragma once

#include <functional>

#include "engine/core/maths.h"
#include "game/foundation/constants.h"

using Dice = std::function<float()>;  // returns 0 to 1

// How a quality changes a piece of equipment.
struct QualityStep {
  int randomEffects = 0;
  float strength = 1;  // factor for damage and armour
  float price = 1;
  int priceExtra = 0;  // in coins
};

bool isBetterQuality(Qualities quality);  // UNCOMMON2 to LEGENDARY5
// Returns what the quality changes: nothing, except for the four better ones.
const QualityStep& qualityStep(Qualities quality);
int priceAtQuality(int price, Qualities quality);

struct QualityOdds {
  float luck = 0;                           // added to the roll
  int ringPercent = 0;                      // from the hero's quality rings
  float sinceLegendary = engine::infinity;  // in seconds
  float sinceEpic = engine::infinity;
};

// The luck of a place, not yet raised by the difficulty.
float placeLuck(int depth, bool bossArena, Locations location);
Qualities rollQuality(const QualityOdds& odds, const Dice& dice);

struct LootPlace {
  int depth = 1;
  bool bossArena = false;
  int bossLevel = 0;
};

// Deeper places have more expensive items, with a few random exceptions.
bool isLootPrice(int price, const LootPlace& place, const Dice& dice);

// Whether an item is too expensive to be found as a recipe there. `roll` is 0 to 1.
bool isAboveRecipePrice(int price, const LootPlace& place, float roll);

// Exact halves go to the even digit.
float toOneDecimal(float x);
