// Part of SO_ItemEquip: keeps the list of effects valid.
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/items/effect_kinds.h"
#include "game/items/equipment.h"

namespace {

// An effect without a buff equals no other, so two such effects are both kept.
bool haveSameBuff(const ItemEffect& a, const ItemEffect& b) {
  return a.effectBuff && b.effectBuff && a.effectBuff->buffType == b.effectBuff->buffType;
}

// Keeps the first of several equal effects.
template <class Effect, class Same>
void removeRepeated(std::vector<engine::Ref<Effect>>& effects, Same same) {
  // Only entries after i move, so effects[i] stays valid while it is compared. A, B, A, C, B
  // becomes A, B, C.
  for (std::size_t i = 0; i < effects.size(); ++i)
    effects.erase(std::remove_if(effects.begin() + std::ptrdiff_t(i) + 1, effects.end(),
                                 [&](const auto& later) { return same(effects[i], later); }),
                  effects.end());
}

template <class Effect>
void removeRepeatedKinds(std::vector<engine::Ref<Effect>>& effects) {
  removeRepeated(effects, [](const auto& a, const auto& b) { return isSameKind(*a, *b); });
}

// Calls `toDo` with the list that contains the item's own effects.
template <class Do>
void withOwnEffects(SO_ItemEquip& item, Do toDo) {
  if (auto* ring = dynamic_cast<SO_ItemRing*>(&item)) toDo(ring->RingResultEffects);
  if (auto* weapon = dynamic_cast<SO_ItemWeapon*>(&item)) toDo(weapon->effects);
  if (auto* body = dynamic_cast<SO_ItemBody*>(&item)) toDo(body->effects);
  if (auto* head = dynamic_cast<SO_ItemHead*>(&item)) toDo(head->effects);
  // Only the shield's own list is passed, not effectsWeapon.
  if (auto* shield = dynamic_cast<SO_ItemShield*>(&item)) toDo(shield->effects);
}

void removeFirstIfForbidden(SO_ItemWeapon& weapon) {
  if (int(weapon.effects.size()) <= int(weapon.Quality)) return;
  // Holds its own reference, because the list entry is erased before the level is removed.
  const auto first = weapon.effects.front();
  for (std::string_view name : SO_ItemEquip::effectsBlacklist_ONLY_DEFS) {
    if (first->name != name) continue;
    weapon.effects.erase(weapon.effects.begin());
    weapon.effectsLvl.remove(first);
    return;
  }
}

void removeForbidden(SO_ItemEquip& item) {
  if (dynamic_cast<SO_ItemRing*>(&item)) return;
  auto* weapon = dynamic_cast<SO_ItemWeapon*>(&item);
  withOwnEffects(item, [&](auto& effects) {
    for (std::string_view name : SO_ItemEquip::effectsBlacklist) {
      const auto found = std::find_if(effects.begin(), effects.end(),
                                      [&](const auto& effect) { return effect->name == name; });
      if (found == effects.end()) continue;
      // The level goes first, since erase makes found invalid.
      if (weapon) weapon->effectsLvl.remove(*found);
      effects.erase(found);
    }
  });
}

// Every effect costs one point, plus one per level above the first. The quality sets the limit.
void keepWithinBudget(SO_ItemRing& ring) {
  const int budget = int(ring.Quality) + 1;
  int used = 0;
  auto& effects = ring.RingResultEffects;
  for (std::size_t i = 0; i < effects.size(); ++i) {
    // With a budget of 4 and levels 1, 2 and 0, the first effect uses 2 points and the second
    // brings the sum to 5, so the third is cut. The check also keeps budget - used from going
    // negative, which std::clamp does not allow as an upper limit.
    if (budget < used) return effects.resize(i);
    // The clamp below writes into the effect object itself, so it affects whoever else refers to
    // that effect.
    int& level = effects[i]->customLvl;
    if (level + used >= budget) level = std::clamp(level, 0, budget - used);
    used += level + 1;
  }
}

void keepNormalCount(SO_ItemEquip& item) {
  const int normal = item.NormalEffectsCount(), count = item.EffectsCount();
  // With 4 normal effects and 3 present, one slot is empty. With enough effects the old number
  // stays.
  if (count < normal) item.emptySlotsCount = normal - count;
  if (count <= normal) return;
  auto* weapon = dynamic_cast<SO_ItemWeapon*>(&item);
  withOwnEffects(item, [&](auto& effects) {
    for (std::size_t i = std::size_t(normal); weapon && i < effects.size(); ++i) {
      weapon->effectsLvl.remove(effects[i]);
      engine::log::info("Remove effect: " + effects[i]->name, weapon);
    }
    // The surplus is cut from the end, after a weapon's levels for it are gone. Without the size
    // check a shorter list would grow by empty references.
    if (effects.size() > std::size_t(normal)) effects.resize(std::size_t(normal));
  });
}

}  // namespace

bool isSameKind(const ItemEffectWeapon& a, const ItemEffectWeapon& b) {
  return a.effect == b.effect && (a.effect != WeaponEffects::_addEffect || haveSameBuff(a, b));
}

bool isSameKind(const ItemEffectArmor& a, const ItemEffectArmor& b, PerkEffects perkEffects) {
  if (a.effect != b.effect) return false;
  if (a.effect == ArmorEffect::_addEffect) return haveSameBuff(a, b);
  if (a.effect != ArmorEffect::_addPerkStats || perkEffects == PerkEffects::CountAsOne) return true;
  // Perk effects are compared by their first entry only; one without entries differs from all
  // others.
  return !a.perkStats.empty() && !b.perkStats.empty() && a.perkStats[0].type == b.perkStats[0].type;
}

void SO_ItemEquip::NormalizeEffects() {
  auto* weapon = dynamic_cast<SO_ItemWeapon*>(this);
  if (weapon) removeFirstIfForbidden(*weapon);
  // Forbidden effects go before the count, so that their places can show up as empty slots. Levels
  // come last and are given only to effects that stayed.
  removeForbidden(*this);
  if (auto* ring = dynamic_cast<SO_ItemRing*>(this))
    keepWithinBudget(*ring);
  else
    keepNormalCount(*this);
  withOwnEffects(*this, [](auto& effects) { removeRepeated(effects, std::equal_to<>()); });
  AddEffectLevels();
}

void SO_ItemEquip::AddEffectLevels() {
  if (!GameManager::Instance) return;
  const int highest = int(GameManager::Instance->ActualDifficulty()) + 2;
  // Existing levels are kept. A new level may lie beyond the effect's list of values, since
  // TryGetEffectLevel clamps it when it is read.
  for (const auto& effect : GetAllEffects())
    if (effect && hasLevels(*effect) && !effectsLvl.Contains(effect))
      effectsLvl[effect] = GenerateEffectLevelWithDecreasingProbability(highest);
}

// Each level has less than a third of the chance of the level below.
int SO_ItemEquip::GenerateEffectLevelWithDecreasingProbability(int maxLevel) {
  if (maxLevel < 0) return maxLevel;
  float sum = 0, weight = 1;
  // For maxLevel 2 the weights are 1, 0.3 and 0.09, together 1.39, so the levels come up in about
  // 72, 22 and 6 percent of cases. A roll of 1.1 passes level 0, leaves 0.1 and gives level 1.
  for (int level = 0; level <= maxLevel; ++level, weight *= 0.3f) sum += weight;
  float left = engine::random().range(0.f, sum);
  weight = 1;
  for (int level = 0; level < maxLevel; ++level, weight *= 0.3f) {
    if (left <= weight) return level;
    left -= weight;
  }
  return maxLevel;
}

void SO_ItemWeapon::NormalizeEffects() {
  // Equal kinds have to go first; otherwise the base method would count them and might cut effects
  // that differ.
  removeRepeatedKinds(effects);
  SO_ItemEquip::NormalizeEffects();
}

void SO_ItemBody::NormalizeEffects() {
  removeRepeatedKinds(effects);
  SO_ItemEquip::NormalizeEffects();
}

void SO_ItemHead::NormalizeEffects() {
  removeRepeatedKinds(effects);
  SO_ItemEquip::NormalizeEffects();
}

void SO_ItemShield::NormalizeEffects() {
  removeRepeatedKinds(effects);
  SO_ItemEquip::NormalizeEffects();
}

void SO_ItemRing::NormalizeEffects() {
  removeRepeatedKinds(RingResultEffects);
  SO_ItemEquip::NormalizeEffects();
}
