/*
 * Turns two selected items into a Work: what can be made of them, what comes out and what it
 * costs. plan looks for a recipe first and otherwise lets kindOfPair sort the pair. planResult
 * then builds the result and the points, and GetUpgradePrice turns these into gold and gems. Only
 * recipes go on to appraise, which may raise the price. CanCraft answers the simpler question of
 * whether one item suits another, with rules of its own, so a change to the pairs usually concerns
 * both paths.
 */
#include "game/ui/forge/forge_work.h"

#include "engine/assets/resources.h"
#include "engine/core/maths.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"

using engine::as, engine::is, engine::Ref;
using forge::Item, forge::Work;
using Forge = CraftingForgeUI;
using Gear = Ref<SO_ItemEquip>;

namespace {

// Also the upper limit for effect levels, and for the gem slots in inherit.
constexpr int best = int(Qualities::LEGENDARY5);
// Gems of quality 0 and 1 can merge, into 1 and 2. A gem of quality 2 is refused.
constexpr int bestMergedGem = 2;

int levelOf(const SO_ItemEquip& gear) { return std::clamp(int(gear.Quality), 0, best); }

// The model may be empty, which matches nothing, but the item must exist.
bool isNamedLike(const Item& item, const Item& model) { return model && item->Name == model->Name; }

bool gemsMerge(const Item& first, const Item& second) {
  const auto a = as<SO_ItemTrash>(first), b = forge::asGem(second);
  return a && b && a->Name == b->Name && a->Quality == b->Quality &&
         int(a->Quality) < bestMergedGem;
}

// Goes to the nearest multiple, up or down: with step 50, 1230 is 24.6 steps and becomes 1250.
int roundedTo(int step, int value) {
  return engine::toIntNearest(float(value) / float(step)) * step;
}

// With step 50, 101 becomes 150. A value of zero or less never gives a positive result, so a loss
// in value cannot raise a price in appraise.
int roundedUpTo(int step, int value) { return (value + step - 1) / step * step; }

// Effects already on the item are not added twice. With levels, each default effect gets the
// item's quality as its level, even if it was there before.
void addDefaultEffects(const Gear& gear, bool withLevels) {
  forge::withEffectList(gear, [&](auto& item) {
    for (const auto& effect : item.defaultEffects) {
      if (std::ranges::count(item.effects, effect) == 0) item.effects.push_back(effect);
      if (withLevels) item.effectsLvl[effect] = levelOf(item);
    }
  });
}

// Silver counts as two points of an upgrade. Effects from gems are kept.
void inherit(const Gear& result, const Gear& old) {
  const int points = old->upgradeProgress + 2;
  // With 3 points needed, old progress 0 gives 2 points and no step, so the 2 are kept. Old
  // progress 1 gives 3, which raises quality and slots by one and sets the progress back to 0.
  // Points beyond the need are not carried over.
  const int step = points < old->NextQualityProgress() ? 0 : 1;
  // Calculates the strength from the quality, just as loading a save does.
  result->ChangeQuality(Qualities(std::min(int(old->Quality) + step, best)), false, false);
  Forge::CopyEffectsLvls(result, old);  // after ChangeQuality, which resets the effects of weapons
  result->emptySlotsCount = std::min(old->emptySlotsCount + step, best);
  result->upgradeProgress = step == 0 ? points : 0;
  result->removedEffectsCount = old->removedEffectsCount;
  addDefaultEffects(result, false);
  forge::withEffectList(result, [&]<class Kind>(Kind& item) {
    const auto from = as<Kind>(old);
    // No more effects than the defaults means that there is nothing from gems to carry over. The
    // old defaults are skipped below, because the result has its own.
    if (!from || from->EffectsCount() <= std::ssize(from->defaultEffects)) return;
    for (const auto& effect : from->effects)
      if (std::ranges::count(from->defaultEffects, effect) == 0 &&
          std::ranges::count(item.effects, effect) == 0)
        item.effects.push_back(effect);
  });
}

// The order of the two items matters: gear must come first. A gem on gear without a free slot
// gives None instead of falling through to the upgrade. A kind does not yet mean that the work is
// possible, since planResult may still find no result, as for rings.
Work::Kind kindOfPair(const Item& first, const Item& second) {
  using enum Work::Kind;
  if (!first || !second) return None;
  if (const auto gear = as<SO_ItemEquip>(first)) {
    if (forge::asGem(second)) return gear->emptySlotsCount >= 1 ? SetGem : None;
    return forge::ingotPoints(second) > 0 || first->Name == second->Name ? Upgrade : None;
  }
  if (first->Name != second->Name) return None;
  return forge::asGem(first) ? MergeGems : Brew;
}

void planOnGear(Work& work, const Gear& gear, const Item& second) {
  work.progress = gear->upgradeProgress;
  work.need = gear->NextQualityProgress();
  if (work.kind == Work::Kind::SetGem) {
    // This is the player's own item and not a copy, so nothing may change the result while
    // planning.
    work.result = gear;
  } else if (gear->Quality != Qualities::LEGENDARY5) {
    // At the highest quality this is skipped, the result stays empty and canCraft becomes false.
    work.result = Forge::GetUpgradedItem(gear);
    const auto twin = as<SO_ItemEquip>(second);
    // A second piece of the same gear is worth its quality plus one: quality 2 gives 3 points.
    work.points = twin ? int(twin->Quality) + 1 : forge::ingotPoints(second);
  }
}

void planResult(Work& work, const Item& first, const Item& second) {
  const auto usable = as<SO_ItemUsable>(first);
  const bool isBrewed = usable && usable->forge_customResult;
  work.lacksAlchemist = isBrewed && forge::alchemistLevel() < 1;
  // Must be tested first, because a recipe's result is already in place and the other branches
  // would replace it. One point meets the default need of 1, so the work counts as full.
  if (work.isRecipe()) {
    work.points = 1;
  } else if (const Gear gear = forge::asGear(first)) {
    planOnGear(work, gear, second);
  } else if (gemsMerge(first, second)) {
    const auto gem = SO_ItemTrash::Copy(as<SO_ItemTrash>(first));
    // Otherwise, the price would increase twice, until the next save corrects it.
    gem->PriceNormal = engine::resources::find<SO_Item>(gem->Name)->PriceNormal;
    gem->CraftGem_SetQuality(Qualities(int(gem->Quality) + 1), true);
    work.result = gem;
  } else if (isBrewed && !work.lacksAlchemist) {
    work.result = Character::ItemCopy(usable->forge_customResult);
    work.points = 1;
  }
  work.canCraft = static_cast<bool>(work.result);
}

// The smith also charges for a plain item. The price covers any gain in value, so that players
// cannot profit from selling the result.
void appraise(Work& work, const Item& first, const Item& second) {
  // Recipes change the quality of gear, so its price has to be brought up to date before the gain
  // is measured.
  if (is<SO_ItemEquip>(work.result)) work.result->RecalculatePrice();
  const int gain = work.result->PriceSellMost() - first->PriceSellMost() - second->PriceSellMost();
  const int goldForGem = PurchaseManagerData::goldForGem();
  work.price.gold = std::max(work.price.gold, roundedUpTo(50, gain));
  // The gain is rounded up to the worth of ten gems, then converted. If a gem were worth 100 gold,
  // a gain of 730 would cost at least 750 gold or 1000 / 100 = 10 gems. goldForGem must be above
  // zero.
  work.price.gems = std::max(work.price.gems, roundedUpTo(10 * goldForGem, gain) / goldForGem);
}

// Player maps are the same for everybody, so all buildings have their highest level there.
int levelOf(const char* building, int highest) {
  return CustomMapManager::Current() ? highest : FileBasedPrefs::GetInt(building);
}

}  // namespace

// The number is the level used on player maps. It does not limit the saved level.
int forge::smithLevel() { return levelOf(keys::bld_campForge, 4); }

int forge::alchemistLevel() { return levelOf(keys::bld_campForgeAlchemist, 4); }

int forge::enchanterLevel() { return levelOf(keys::bld_campForgeEnchanter, 3); }

forge::Price forge::purse() {
  // Needs a running GameManager, as the instance is used without a check.
  const GameManager& run = *GameManager::Instance;
  return {run.curMoney + run.moneyMod, run.curGems + run.GemsMod};
}

Ref<SO_ItemTrash> forge::asGem(const Item& item) {
  // Trash without gem effects, such as an ingot, does not count as a gem.
  const auto gem = as<SO_ItemTrash>(item);
  return gem && !gem->GemEffects.empty() ? gem : nullptr;
}

int forge::ingotPoints(const Item& item) {
  if (!is<SO_ItemTrash>(item)) return 0;
  // The names act as keys here and in the recipe search, so renaming these items would break
  // upgrades.
  return item->Name == "silver" ? 2 : item->Name == "steel_Ingot" ? 1 : 0;
}

Gear forge::asGear(const Item& item) {
  return is<SO_ItemRing>(item) ? nullptr : as<SO_ItemEquip>(item);
}

forge::Effects forge::ownEffects(const Item& item) {
  Effects effects;
  withEffectList(item,
                 [&](auto& gear) { effects.assign(gear.effects.begin(), gear.effects.end()); });
  return effects;
}

// Only the class of the gear matters, not its present effects: weapons take weapon effects, and
// body, head and shield take armour effects. Other items get an empty list.
forge::Effects forge::fittingEffects(const SO_ItemTrash& gem, const Item& gear) {
  Effects effects;
  withEffectList(gear, [&]<class Kind>(Kind&) {
    for (const auto& effect : gem.GemEffects)
      if (is<EffectOf<Kind>>(effect)) effects.push_back(effect);
  });
  return effects;
}

forge::Effects forge::newEffects(const SO_ItemTrash& gem, const Item& gear) {
  Effects effects = fittingEffects(gem, gear);
  withEffectList(gear, [&]<class Kind>(Kind& item) {
    std::erase_if(effects, [&](const auto& effect) {
      // The cast fits every effect left in the list, because fittingEffects has already chosen
      // them by the same class.
      return item.ItemContainsEffect(as<EffectOf<Kind>>(effect));
    });
  });
  return effects;
}

Work forge::plan(Forge& screen) {
  const Item first = screen.selectedItem_1, second = screen.selectedItem_2;
  Work work;
  // A recipe wins over the plain rules for the same pair. The call also fills in the result, type
  // and index.
  work.kind = screen.GetItemFromRecipe(work.result, work.recipeType, work.recipeIndex)
                  ? Work::Kind::Recipe
                  : kindOfPair(first, second);
  if (work.kind == Work::Kind::None) return work;
  // From here on both items exist, as a recipe and every kind but None require them. If the second
  // was created in the fortress, canCraft stays false, though a recipe still shows its result and
  // price.
  if (!second->wasCreatedInFortress) planResult(work, first, second);
  if (!work.result) return work;

  // Merging is priced by the gem that goes in, other work by what comes out. Recipes count the
  // price twice.
  const Item valued = work.kind == Work::Kind::MergeGems ? first : work.result;
  Forge::GetUpgradePrice(valued->PriceNormal * (work.isRecipe() ? 2 : 1), work.price.gold,
                         work.price.gems, second, work.isFull(),
                         std::min(work.points, std::max(work.need - work.progress, 0)),
                         work.isRecipe());
  if (work.isRecipe()) appraise(work, first, second);
  return work;
}

// --- Pairs and recipes ---

bool Forge::CanCraft(Item item) { return Instance && CanCraft(item, Instance->selectedItem_1); }

// The target takes the role of the first item and the other that of the second, so swapping them
// can change the answer.
bool Forge::CanCraft(Item item, Item targetItem) {
  if (!Instance || is<SO_ItemRing>(targetItem) || !item || !targetItem) return false;
  if (const auto gear = as<SO_ItemEquip>(targetItem)) {
    if (gear->emptySlotsCount >= 1 && forge::asGem(item)) return true;
    // Comes after the gem check, since gear of the highest quality may still have a free slot. It
    // also rules out recipes for such gear.
    if (gear->Quality == Qualities::LEGENDARY5) return false;
    if (forge::ingotPoints(item) > 0) return true;
  }
  // An unknown recipe is no refusal: the pair may still pass by the plain rules below.
  if (int type = 0, index = 0; Instance->GetItemFromRecipe(item, targetItem, type, index) &&
                               Instance->IsRecipeKnown(type, index))
    return true;
  if (is<SO_ItemTrash>(targetItem)) return gemsMerge(targetItem, item);
  const auto usable = as<SO_ItemUsable>(targetItem);
  return item->Name == targetItem->Name && (!usable || usable->forge_customResult);
}

bool Forge::GetItemFromRecipe(Item item_1, Item item_2, int& type, int& index) {
  // Index 0 is also a valid place in a list, so callers must go by the returned bool.
  type = index = 0;
  if (!item_1 || !item_2) return false;
  const auto search = [&](recipeType kind, const auto& recipes, const auto& isSecond) {
    const auto found = std::ranges::find_if(recipes, [&](const auto& recipe) {
      // Recipes without a result are passed over. The two items are tried both ways round, so
      // their order does not matter.
      return recipe.result_item &&
             ((isNamedLike(item_1, recipe.first_item) && isSecond(item_2, recipe)) ||
              (isNamedLike(item_2, recipe.first_item) && isSecond(item_1, recipe)));
    });
    if (found == recipes.end()) return false;
    type = int(kind);
    index = int(found - recipes.begin());
    return true;
  };
  // The lists are searched in this order and the first match ends the search, so a pair of
  // duplicates is found before a standard recipe with the same items.
  return search(recipeType::duplicates, customRecipes_Duplicates,
                [](auto& item, auto& recipe) { return isNamedLike(item, recipe.first_item); }) ||
         search(recipeType::withSteel, customRecipes_WithSteel,
                [](auto& item, auto&) { return item->Name == "silver"; }) ||
         search(recipeType::standart, customRecipes,
                [](auto& item, auto& recipe) { return isNamedLike(item, recipe.second_item); });
}

bool Forge::GetItemFromRecipe(int& type, int& index) {
  return GetItemFromRecipe(selectedItem_1, selectedItem_2, type, index);
}

bool Forge::GetItemFromRecipe(Item& resultItem, int& type, int& index) {
  resultItem = {};
  if (!GetItemFromRecipe(type, index)) return false;
  const auto kind = recipeType(type);
  const auto at = std::size_t(index);
  // ItemCopy comes first because quality, slots and effects are changed below, and the recipe must
  // keep its own item as it is.
  resultItem = Character::ItemCopy(kind == recipeType::standart ? customRecipes[at].result_item
                                   : kind == recipeType::duplicates
                                       ? customRecipes_Duplicates[at].result_item
                                       : customRecipes_WithSteel[at].result_item);
  const Gear gear = as<SO_ItemEquip>(resultItem);
  if (!gear) return true;
  const Gear old =
      as<SO_ItemEquip>(is<SO_ItemEquip>(selectedItem_1) ? selectedItem_1 : selectedItem_2);
  // Steel recipes carry on the old gear with its progress and gems. The others make fresh gear,
  // whose effect levels follow from its own quality.
  if (kind != recipeType::withSteel) {
    gear->effectsLvl.clear();
    addDefaultEffects(gear, true);
  } else if (old) {
    inherit(gear, old);
  } else {
    // Neither item was gear, so there is nothing to inherit and the result simply gets one step of
    // quality and one slot.
    gear->ChangeQuality(Qualities(int(gear->Quality) + 1), false, false);
    ++gear->emptySlotsCount;
    addDefaultEffects(gear, false);
  }
  // One marked item is enough to mark the result, so the mark cannot be lost by crafting.
  gear->wasCreatedInFortress =
      selectedItem_1->wasCreatedInFortress || selectedItem_2->wasCreatedInFortress;
  gear->SetInitialized(true);  // otherwise, dropping the item would roll its quality again
  return true;
}

// --- Upgrades and prices ---

Gear Forge::GetUpgradedItem(Gear item) {
  if (!item || item->savingObjectPath.empty()) return {};
  const std::string& path = item->savingObjectPath;
  Gear model = item->LoadResourcesEquipTemplate();
  // Falls back to the last part of the path: "a/b/axe" gives "axe". Without a slash, rfind returns
  // npos, which wraps to 0 when one is added, and the whole path is used.
  if (!model) model = engine::resources::find<SO_ItemEquip>(path.substr(path.rfind('/') + 1));
  if (!model) return {};

  const Gear copy = as<SO_ItemEquip>(Character::ItemCopy(model));
  if (item->Quality != Qualities::LEGENDARY5) {
    copy->ChangeQuality(Qualities(int(item->Quality) + 1), false, true);
    copy->emptySlotsCount = item->emptySlotsCount + 1;
  }
  copy->wasCreatedInFortress = item->wasCreatedInFortress;
  if (item->isWare()) copy->markAsWare();
  copy->removedEffectsCount = item->removedEffectsCount;
  copy->isLocked = item->isLocked;
  forge::withEffectList(copy, [&]<class Kind>(Kind& better) {
    // Has to follow ChangeQuality, which resets the effects of weapons. An item without effects
    // leaves those of the template in place.
    if (const auto old = as<Kind>(item); old && old->EffectsCount() > 0)
      better.effects = old->effects;
  });
  CopyEffectsLvls(copy, item);
  if (!item->isCursed || item->curseEffects.empty()) return copy;
  copy->isCursed = true;
  for (const auto& curse : item->curseEffects)
    if (std::ranges::count(copy->curseEffects, curse) == 0) copy->curseEffects.push_back(curse);
  return copy;
}

void Forge::CopyEffectsLvls(Gear resultItem, Gear item) {
  if (!resultItem || !item || item->effectsLvl.empty()) return;
  // Takes over all old levels, then sets the default effects to the quality of the result. At
  // quality 3 they get level 3, while gem effects keep the level they had.
  resultItem->effectsLvl = item->effectsLvl;
  forge::withEffectList(resultItem, [](auto& gear) {
    for (const auto& effect : gear.defaultEffects) gear.effectsLvl[effect] = levelOf(gear);
  });
}

void Forge::GetUpgradePrice(int price, int& price_gold, int& price_gems, Item upgradeItem,
                            bool fullUpgrade, int progress_mod, bool craftFromRecipe) {
  // Trace for price 1000, a steel ingot and a partial upgrade: 1400 gold and 25 gems, times 1.5
  // gives 2100 and 37, halved gives 1050 and 18, rounded gives 1050 and 20.
  if (price == 0) price = 200;
  int gold = std::max(engine::toIntTowardZero(float(price) * 1.4f), 300);
  int gems = price < 600 ? 15 : price / 40;
  // Fractions are dropped after every factor, so the order of the calls can change small amounts.
  const auto scale = [&](float factor) {
    gold = engine::toIntTowardZero(float(gold) * factor);
    gems = engine::toIntTowardZero(float(gems) * factor);
  };
  const auto usable = as<SO_ItemUsable>(upgradeItem);
  // Stays 0 for anything not usable, which is why the branches below may read usable without a
  // check.
  const int alchemist = usable ? forge::alchemistLevel() : 0;

  if (const auto gem = forge::asGem(upgradeItem); gem && !craftFromRecipe) {
    const int grade = int(gem->Quality);
    // The factor grows with the gem: 2 at quality 0, 2.5 at quality 2. A quality out of range
    // counts as 2.
    scale(grade >= 0 && grade <= best ? 2 + 0.25f * float(grade) : 2);
  } else if (!craftFromRecipe) {
    if (is<SO_ItemTrash>(upgradeItem)) scale(1.5f);
    if (alchemist >= 3 && usable->usableType == SO_ItemUsable::UsableTypes::Potion) {
      scale(0);
    } else if (alchemist >= 2) {
      scale(0.2f);
      // The limits apply before the halving for partial work, so the minimum at the end is still
      // needed.
      gold = std::clamp(gold, 50, 500);
      gems = std::clamp(gems, 5, 20);
    }
    if (!fullUpgrade) scale(0.5f);
  }
  const int times = std::max(progress_mod, 1);
  // Rounding comes before the multiplication, so each point costs the same. The minimum applies to
  // the total and drops to 0 at alchemist level 3, or free potions would cost 50 gold.
  price_gold = std::max(roundedTo(50, gold) * times, alchemist >= 3 ? 0 : 50);
  price_gems = std::max(roundedTo(10, gems) * times, alchemist >= 3 ? 0 : 5);
}
