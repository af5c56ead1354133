// Part of SO_ItemEquip and gems: qualities and random effects.
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/storage/store.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_bonuses.h"
#include "game/items/effect_kinds.h"
#include "game/items/equipment.h"
#include "game/items/rules.h"
#include "game/ui/forge/crafting_forge_ui.h"

namespace {

// Indexed by int(quality), so the rows must keep the order of the enum. The columns are random
// effects, strength, price factor and extra coins; the empty first row keeps the defaults and so
// changes nothing.
constexpr QualityStep qualitySteps[] = {
    {},                     // COMMON1
    {1, 1.25f, 1.5f, 80},   // UNCOMMON2
    {2, 1.4f, 2.4f, 200},   // RARE3
    {3, 1.75f, 3.3f, 320},  // EPIC4
    {4, 2.25f, 4.1f, 450},  // LEGENDARY5
};

// Starts at UNCOMMON2, which is why ChangeQuality subtracts 1 from the quality to get the index.
constexpr engine::Colour qualityColours[] = {SO_ItemEquip::rare1_color, SO_ItemEquip::rare2_color,
                                             SO_ItemEquip::rare3_color, SO_ItemEquip::rare4_color};

// These replace a ring's price instead of multiplying it, one entry for each quality from COMMON1
// on.
constexpr int ringPrices[] = {700, 1200, 2000, 3500, 5000};

// Accepts the five qualities that rollQuality can return, which are also the valid indexes of
// ringPrices.
bool isRolledQuality(Qualities quality) {
  return quality == Qualities::COMMON1 || isBetterQuality(quality);
}

// Drops the effects the item had, rolled ones included. Levels of other effects stay in
// effectsLvl, so a caller that wants none of them left must clear it first, not afterwards.
template <class Item>
void startWithDefaultEffects(Item& item, Qualities quality) {
  item.effects.clear();
  for (const auto& effect : item.defaultEffects) {
    item.effects.push_back(effect);
    // The level follows the quality, from 0 for COMMON1 to 4 for LEGENDARY5; the clamp keeps other
    // values of the enum inside that range.
    item.effectsLvl[effect] = std::clamp(int(quality), 0, 4);
  }
}

// Returns an effect of a kind that the item does not have yet, or null after too many attempts.
template <class Item, class Effect>
engine::Ref<Effect> randomNewEffect(const Item& item, const std::vector<engine::Ref<Effect>>& pool,
                                    int draws) {
  // Draws that hit an effect the item already has count too, so the loop ends even when the pool
  // holds nothing new. Bad luck can also give null while a new effect is still in the pool, and
  // callers have to expect that.
  while (!pool.empty() && draws-- > 0)
    if (const auto& effect = engine::random().pick(pool); !item.ItemContainsEffect(effect))
      return effect;
  return {};
}

// Stops at the first failed draw and returns false. The effects added before that stay on the
// item.
template <class Item>
bool addArmourEffects(Item& item, int count) {
  for (; count > 0; --count) {
    const auto effect = randomNewEffect(item, item.allEffects, 41);
    if (!effect) return false;
    item.effects.push_back(effect);
  }
  return true;
}

// For helmets and body armour. Without enough effects, their armour is not raised either.
template <class Item>
void changeArmourQuality(Item& item, Qualities quality, bool AddEffects, bool addPrice) {
  // Without this check a second call would multiply the armour and the price again.
  if (item.initialized) return;
  startWithDefaultEffects(item, quality);
  if (isBetterQuality(quality)) {
    const QualityStep& step = qualityStep(quality);
    // Stays true when no effects are wanted, so the armour is still raised in that case.
    bool success = true;
    if (AddEffects) Item::AddRandomEffect(&item, step.randomEffects, success);
    if (success) {
      // Fractions are cut off: 15 armour at UNCOMMON2 is 18.75 and becomes 18.
      item.Armor = engine::toIntTowardZero(float(item.Armor) * step.strength);
      item.Armor_alt = engine::toIntTowardZero(float(item.Armor_alt) * step.strength);
    }
  }
  // The base version must be named here. A plain call would pick the item's own ChangeQuality,
  // which leads straight back to this function before initialized is set.
  item.SO_ItemEquip::ChangeQuality(quality, AddEffects, addPrice);
  if (AddEffects) item.NormalizeEffects();
}

// Consults the lists of the effects already on the ring, not the list of the new one.
bool isCompatible(const SO_ItemRing& ring, const engine::Ref<ItemEffectArtifact>& effect) {
  return std::none_of(ring.RingResultEffects.begin(), ring.RingResultEffects.end(),
                      [&](const auto& own) {
                        const auto& others = own->incompatibleEffects;
                        return std::find(others.begin(), others.end(), effect) != others.end();
                      });
}

// Goes through the effects in order and stops at the first one raised, so earlier ones have better
// odds. With two that can still rise, the first has 20%, the second 0.8 * 0.2 = 16%, and in the
// other 64% the result is false.
bool raiseRandomEffect(SO_ItemRing& ring) {
  for (const auto& effect : ring.RingResultEffects) {
    if (!engine::random().shareChance(0.2f)) continue;
    // The highest level is the last index of customLvls. The cast to int comes before the
    // subtraction because an unsigned 0 - 1 would wrap to a huge number for an empty list.
    if (effect->customLvl >= int(effect->customLvls.size()) - 1) continue;
    ++effect->customLvl;
    return true;
  }
  return false;
}

// Skips null entries of the pool and gives up after 41 draws. The caller checks beforehand that
// the pool is not empty.
engine::Ref<ItemEffectArtifact> randomRingEffect(const SO_ItemRing& ring) {
  for (int draw = 0; draw < 41; ++draw)
    if (const auto& effect = engine::random().pick(ring.AllRandomEffects);
        effect && isCompatible(ring, effect))
      return effect;
  return {};
}

// Adds an effect or raises one, `count` times.
void addRingSteps(SO_ItemRing& ring, int count) {
  // Counts draws of effects that the ring already has at their highest level here. It runs over
  // the whole call, not one step, and the eleventh such draw ends it, so a ring that is full
  // cannot loop forever.
  int repeated = 0;
  while (count > 0) {
    // Raising comes first; a new effect is drawn when no raise happened.
    if (raiseRandomEffect(ring)) {
      --count;
      continue;
    }
    // With nothing to draw from, the step is used up without a result, which keeps the loop
    // finite.
    if (ring.AllRandomEffects.empty()) {
      --count;
      continue;
    }
    const auto effect = randomRingEffect(ring);
    if (!effect) return engine::log::error("TRY ADD EFFECTS TO RING FAILS", &ring);
    if (engine::Ref<ItemEffectArtifact> own; !ring.ItemContainsEffect(effect, own)) {
      // The ring needs its own copy because levels are raised in place. Without it, a raise would
      // change the effect in the pool as well.
      ring.RingResultEffects.push_back(engine::clone(effect));
      --count;
    } else if (own->customLvl <= 3) {
      ++own->customLvl;
      --count;
    } else if (++repeated == 11) {
      return engine::log::error("TRY ADD EFFECTS TO RING DUPLICATE FAILS", &ring);
    }
  }
}

}  // namespace

// --- Rules ---

float toOneDecimal(float x) { return float(std::nearbyint(double(x) * 10) / 10); }

// Relies on the four better qualities being neighbours in the enum.
bool isBetterQuality(Qualities quality) {
  return quality >= Qualities::UNCOMMON2 && quality <= Qualities::LEGENDARY5;
}

// Any other quality gets row 0, so the index cannot leave the table.
const QualityStep& qualityStep(Qualities quality) {
  return qualitySteps[isBetterQuality(quality) ? int(quality) : 0];
}

// The extra coins are added after the factor: a price of 100 at UNCOMMON2 gives 150 + 80 = 230.
int priceAtQuality(int price, Qualities quality) {
  const QualityStep& step = qualityStep(quality);
  return engine::toIntTowardZero(float(price) * step.price) + step.priceExtra;
}

float placeLuck(int depth, bool bossArena, Locations location) {
  // Depth 100 gives 0.045, and a boss arena makes it 0.05. Without an arena, the cap of 0.077 is
  // reached at depth 172.
  const float luck = float(depth) * 0.00045f + (bossArena ? 0.005f : 0);
  // The bonus for the location is added after the clamp, so the result can reach 0.092.
  return std::clamp(luck, 0.f, 0.077f) + (int(location) >= 8 ? 0.015f : 0);
}

// Tests the qualities from best to worst against one shared roll. Each gate takes a new number
// from the dice, but only if the conditions before it hold, so the number of draws varies from
// call to call. An item that fails a gate or comes too soon after the last one falls through to
// the next lower quality.
Qualities rollQuality(const QualityOdds& odds, const Dice& dice) {
  using E = SO_ItemEquip;
  // Luck is added to the roll, not multiplied, so the sum may exceed 1.
  const float roll = odds.luck + dice();
  const float ring = E::GetRingQualityMult(odds.ringPercent);
  const float pause = E::GetRingCooldownMult(odds.ringPercent);
  const auto passes = [&](float threshold) {
    return roll > E::GetRingAdjustedThreshold(threshold, ring);
  };
  // For legendary items, quality rings only improve the second chance.
  if (roll > E::QualityThresholdLegendary && odds.sinceLegendary > pause * E::LegCooldownBase &&
      dice() < E::GetRingAdjustedLegendaryGate(ring))
    return Qualities::LEGENDARY5;
  if (passes(E::QualityThresholdEpic) && odds.sinceEpic > pause * E::EpCooldownBase &&
      dice() < E::QualityGateEpic)
    return Qualities::EPIC4;
  if (passes(E::QualityThresholdRare) && dice() < E::QualityGateRare) return Qualities::RARE3;
  return passes(E::QualityThresholdUncommon) ? Qualities::UNCOMMON2 : Qualities::COMMON1;
}

// A ringEff of 30 gives 1.3; values below 1 change nothing.
float SO_ItemEquip::GetRingQualityMult(int ringEff) {
  return ringEff < 1 ? 1 : 1 + 0.01f * float(ringEff);
}

// A ringEff of 30 shortens the waiting time to 0.7 of its length. From 90 on it stays at 0.1, so
// some waiting remains.
float SO_ItemEquip::GetRingCooldownMult(int ringEff) {
  return ringEff < 1 ? 1 : std::max(0.1f, 1 - 0.01f * float(ringEff));
}

// Stretches the part above the threshold: 0.9 with a ringMult of 1.5 becomes 1 - 0.1 * 1.5 = 0.85,
// which raises the chance from 10% to 15%.
float SO_ItemEquip::GetRingAdjustedThreshold(float baseThreshold, float ringMult) {
  return ringMult > 1 ? 1 - (1 - baseThreshold) * ringMult : baseThreshold;
}

float SO_ItemEquip::GetRingAdjustedLegendaryGate(float ringMult) {
  return std::min(1.f, QualityGateLegendary * ringMult);
}

// --- All equipment ---

void SO_ItemEquip::RandomQuality() {
  // An item gets its quality once; later calls leave it as it is.
  if (!canBeRare || initialized) return;
  InitializeEffects();

  QualityOdds odds;
  // Outside a run, luck and ring bonus stay at 0 and the roll alone decides.
  if (const auto run = GameManager::Instance) {
    odds.luck = placeLuck(run->curDungLvl, run->BossArena, run->location) *
                DifficultySettings::GetLootQualityModifier(int(run->ActualDifficulty()));
    odds.ringPercent = int(bestLuck(Luck::Quality));
  }
  const auto now = engine::time::nowSeconds();
  // The times of the last legendary and epic item are kept in the store and not in the item, so
  // the waiting time is shared by all equipment.
  odds.sinceLegendary = now - engine::store::getFloat(keys::leg_time);
  odds.sinceEpic = now - engine::store::getFloat(keys::ep_time);

  const Qualities quality = rollQuality(odds, [] { return engine::random().unit(); });
  // The item must still be uninitialized here, because the versions of ChangeQuality for the
  // single kinds return at once otherwise.
  ChangeQuality(quality, true, true);
  if (quality == Qualities::LEGENDARY5) engine::store::set(keys::leg_time, now);
  if (quality == Qualities::EPIC4) engine::store::set(keys::ep_time, now);
  initialized = true;
}

// Common items keep their colour and price. This version does not check initialized itself, so
// calling it twice with addPrice raises the price twice.
void SO_ItemEquip::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  Quality = quality;
  if (isBetterQuality(quality)) {
    itemColor = qualityColours[int(quality) - 1];
    if (addPrice) PriceNormal = priceAtQuality(PriceNormal, quality);
  }
  initialized = true;
}

void SO_ItemEquip::InitializeEffects() {
  // A generic lambda, because each kind has its own type of effects. Casts that do not fit arrive
  // as null and are skipped.
  const auto reset = [&](auto* item) {
    if (!item) return;
    effectsLvl.clear();
    startWithDefaultEffects(*item, Quality);
  };
  reset(dynamic_cast<SO_ItemHead*>(this));
  reset(dynamic_cast<SO_ItemBody*>(this));
  reset(dynamic_cast<SO_ItemShield*>(this));
  reset(dynamic_cast<SO_ItemWeapon*>(this));
  if (auto* ring = dynamic_cast<SO_ItemRing*>(this)) {
    ring->RingResultEffects.clear();
    if (ring->DefaultRingEffect) ring->RingResultEffects.push_back(ring->DefaultRingEffect);
  }
}

engine::Ref<SO_ItemEquip> SO_ItemEquip::LoadResourcesEquipTemplate() const {
  return engine::resources::find<SO_ItemEquip>(savingObjectPath);
}

// Brings back price, armour and weapon damage, and leaves quality, effects and initialized as they
// are. Returns false if there is no template or the item is the template itself.
bool SO_ItemEquip::RestoreBaseCombatStatsFromResourcesTemplate() {
  const auto model = LoadResourcesEquipTemplate();
  if (!model || model == this) return false;
  PriceNormal = model->PriceNormal;
  const auto restoreArmour = [&](auto* item) {
    using Item = std::remove_pointer_t<decltype(item)>;
    const auto* from = dynamic_cast<const Item*>(model.get());
    if (!item || !from) return;
    item->Armor = from->Armor;
    // Compiled only for kinds that have a second armour value.
    if constexpr (requires { item->Armor_alt; }) item->Armor_alt = from->Armor_alt;
  };
  restoreArmour(dynamic_cast<SO_ItemHead*>(this));
  restoreArmour(dynamic_cast<SO_ItemBody*>(this));
  restoreArmour(dynamic_cast<SO_ItemShield*>(this));
  auto* weapon = dynamic_cast<SO_ItemWeapon*>(this);
  if (const auto from = engine::as<SO_ItemWeapon>(model); weapon && from) {
    weapon->_damageMin = from->_damageMin;
    weapon->_damageMax = from->_damageMax;
    weapon->damageSecondaryMin = from->damageSecondaryMin;
    weapon->damageSecondaryMax = from->damageSecondaryMax;
  }
  return true;
}

// Progress stops at 0: 3 with a mod of -5 gives 0, not -2.
void SO_ItemEquip::UpdateProgress(int mod) { upgradeProgress = std::max(0, upgradeProgress + mod); }

int SO_ItemEquip::NextQualityProgress() const {
  return CraftingForgeUI::ProgressCount[std::clamp(int(Quality), 0, 4)];
}

// --- The kinds ---

void SO_ItemWeapon::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  if (initialized) return;
  // Has to come before the default effects, which write their levels into the same map.
  effectsLvl.clear();
  startWithDefaultEffects(*this, quality);
  if (isBetterQuality(quality)) {
    const QualityStep& step = qualityStep(quality);
    // Damage keeps one decimal, with exact halves going to the even digit: 5 at UNCOMMON2 is 6.25
    // and becomes 6.2.
    _damageMin = toOneDecimal(_damageMin * step.strength);
    _damageMax = toOneDecimal(_damageMax * step.strength);
    // Runs after the damage was raised, since it may multiply that damage once more when effects
    // run out.
    if (AddEffects) AddRandomEffect(this, step.randomEffects);
  }
  SO_ItemEquip::ChangeQuality(quality, AddEffects, addPrice);
  if (AddEffects) NormalizeEffects();
}

void SO_ItemWeapon::AddRandomEffect(engine::Ref<SO_ItemWeapon> item, int count) {
  // Taken before the loop counts down, so it reflects the number requested: 3 effects give 1.3.
  const float strength = 1 + float(count) / 10;
  for (; count > 0; --count) {
    const auto effect = randomNewEffect(*item, item->allPossibleEffects, 31);
    // When no new effect turns up, more damage takes the place of the remaining ones: 10 becomes
    // 13 for a count of 3. Effects added before that stay.
    if (!effect) {
      item->_damageMin = toOneDecimal(item->_damageMin * strength);
      item->_damageMax = toOneDecimal(item->_damageMax * strength);
      return;
    }
    item->effects.push_back(effect);
    // Levels depend on the difficulty of the run, so without a run the new effect gets no level
    // here.
    if (const auto run = GameManager::Instance; run && hasLevels(*effect))
      item->effectsLvl[effect] =
          GenerateEffectLevelWithDecreasingProbability(int(run->ActualDifficulty()) + 2);
  }
}

void SO_ItemBody::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  changeArmourQuality(*this, quality, AddEffects, addPrice);
}

// The result goes back through success, by which changeArmourQuality decides whether to raise the
// armour.
void SO_ItemBody::AddRandomEffect(engine::Ref<SO_ItemBody> item, int count, bool& success) {
  success = addArmourEffects(*item, count);
}

void SO_ItemHead::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  changeArmourQuality(*this, quality, AddEffects, addPrice);
}

void SO_ItemHead::AddRandomEffect(engine::Ref<SO_ItemHead> item, int count, bool& success) {
  success = addArmourEffects(*item, count);
}

void SO_ItemShield::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  if (initialized) return;
  startWithDefaultEffects(*this, quality);
  if (isBetterQuality(quality)) {
    const QualityStep& step = qualityStep(quality);
    // A shield's armour stays a whole number: 15 * 1.25 = 18.75 becomes 18.
    Armor = std::trunc(Armor * step.strength);
    if (AddEffects) AddRandomEffect(this, step.randomEffects);
  }
  SO_ItemEquip::ChangeQuality(quality, AddEffects, addPrice);
  if (AddEffects) NormalizeEffects();
}

void SO_ItemShield::AddRandomEffect(engine::Ref<SO_ItemShield> item, int count) {
  const float strength = 1 + float(count) / 10;
  for (; count > 0; --count) {
    const auto effect = randomNewEffect(*item, item->allEffects, 31);
    if (!effect) {
      // Rounding to one decimal first keeps a product that lies a hair below a whole number from
      // losing a full point to trunc.
      item->Armor = std::trunc(toOneDecimal(item->Armor * strength));
      item->DamageDefence = toOneDecimal(item->DamageDefence * strength);
      return;
    }
    item->effects.push_back(effect);
  }
}

void SO_ItemRing::ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) {
  if (initialized) return;
  RingResultEffects.clear();
  // Copied, because the steps below may raise the level of this effect in place.
  if (AddEffects && DefaultRingEffect)
    RingResultEffects.push_back(engine::clone(DefaultRingEffect));
  // A ring without a default effect gets one more step instead. An EPIC4 ring thus takes 4 steps,
  // or 5 without a default.
  int steps = DefaultRingEffect ? 0 : 1;
  if (isRolledQuality(quality)) {
    PriceNormal = ringPrices[int(quality)];
    steps += int(quality) + 1;
  }
  if (AddEffects) AddRandomEffect(this, steps);
  // The price already comes from ringPrices, so the base version must not raise it again.
  SO_ItemEquip::ChangeQuality(quality, AddEffects, false);
  if (AddEffects) NormalizeEffects();
}

void SO_ItemRing::AddRandomEffect(engine::Ref<SO_ItemRing> item, int count) {
  addRingSteps(*item, count);
  // Covers the ring's whole list, so effects from before this call get GetRandomSkill as well.
  for (const auto& effect : item->RingResultEffects)
    if (const auto skill = engine::as<ItemEffectArt_RingSkill>(effect)) skill->GetRandomSkill();
}

// --- Craft gems ---

void SO_ItemTrash::CraftGem_RandomQuality() {
  if (isInitialized || GemEffects.empty() || craftGem_sprites.empty()) return;
  using Levels = DifficultySettings::Levels;
  const auto run = GameManager::Instance;
  // Outside a run the gem is rolled as on Normal, which rules out the two best qualities.
  const Levels difficulty = run ? run->ActualDifficulty() : Levels::Normal;
  const float roll = engine::random().unit();
  Qualities quality = Qualities::COMMON1;
  // Later lines overwrite earlier ones, so the last condition that holds decides. A roll of 0.97
  // gives EPIC4 above Normal and stays RARE3 otherwise; 0.99 gives LEGENDARY5 on Inferno alone.
  if (roll > 0.76f) quality = Qualities::UNCOMMON2;
  if (roll > 0.92f) quality = Qualities::RARE3;
  if (roll > 0.96f && difficulty > Levels::Normal) quality = Qualities::EPIC4;
  if (roll > 0.985f && difficulty == Levels::Inferno) quality = Qualities::LEGENDARY5;
  CraftGem_SetQuality(quality, true);
}

// Changes nothing until both checks of the picture have passed. A failed call leaves isInitialized
// false, so the gem can be rolled again. There is no check for a second call, which would multiply
// the price again.
void SO_ItemTrash::CraftGem_SetQuality(Qualities quality, bool updatePrice) {
  if (craftGem_sprites.empty()) return;
  const int index = int(quality), pictures = int(craftGem_sprites.size());
  if (index < 0 || index >= pictures)
    return engine::log::error("[" + name + "] Quality index " + std::to_string(index) +
                              " is out of range! Array length: " + std::to_string(pictures));
  if (!craftGem_sprites[std::size_t(index)])
    return engine::log::error("[" + name + "] Sprite at index " + std::to_string(index) +
                              " is null!");
  static constexpr float prices[] = {1, 2.5f, 4, 8, 15};
  Quality = quality;
  Icon = craftGem_sprites[std::size_t(index)];
  // A quality that has a picture but no entry in prices keeps its price. A price of 100 at index 1
  // becomes 250.
  if (updatePrice && index < int(std::size(prices)))
    PriceNormal = engine::toIntTowardZero(float(PriceNormal) * prices[index]);
  isInitialized = true;
}
