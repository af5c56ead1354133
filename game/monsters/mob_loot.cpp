// Mob: what it leaves when it dies.
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/difficulty.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_bonuses.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "game/maps/lists/catalogues.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::SceneObject;
using Piles = std::vector<Ref<ItemDrop>>;

namespace {

// Keeps a drop inactive until the monster dies.
Ref<ItemDrop> keep(Mob& mob, const Ref<SceneObject>& object) {
  // Both a null object and one without an ItemDrop give a null result, and neither is added to
  // dropedGo. Callers take a null result to mean that nothing was dropped and then charge nothing
  // for it.
  const auto drop = object ? object->get<ItemDrop>() : Ref<ItemDrop>();
  if (!drop) return {};
  ItemDrop::KeepPrivate(object);
  drop->DefInit(false);
  object->setActive(false);
  // This list owns the hidden drops: NormalizeCoins() erases merged piles from it and
  // ClearRuntimeDeathLootDrops() destroys what is left.
  mob.dropedGo.push_back(object);
  return drop;
}

Ref<ItemDrop> keepCopy(Mob& mob, const Ref<SceneObject>& model) {
  return keep(mob, engine::spawn(model, {mob.object().position()}));
}

Ref<ItemDrop> keepCoins(Mob& mob, int value) {
  const auto made = engine::spawn(mob.Coins, {mob.object().position()});
  // The value is set before keep() initialises the drop and hides it.
  if (const auto drop = made ? made->get<ItemDrop>() : Ref<ItemDrop>()) drop->Value = value;
  return keep(mob, made);
}

// --- What the hero's bag does to the luck ---

bool hasIt(const Character& hero, const Ref<SO_Item>& item) {
  // Worn things are searched only for equipment, since other items can only be in the bag.
  return GameManager::ListContainsItem(hero.inventory, item) ||
         (is<SO_ItemEquip>(item) && GameManager::ListContainsItem(hero.equiped, item));
}

// --- One roll ---

// Rolls the loot. The monster's price is the budget, and each step uses some of it.
class Roll {
 public:
  explicit Roll(Mob& mob)
      : mob_(mob),
        heroes_(GameManager::Instance->Player_Local()),
        luck_(bestLuck(Luck::Drops) + bestLuck(Luck::Bag)) {}

  // The loop runs while budget is left and either the weight is below maxLoot or fewer than
  // minLoot items have dropped. So a monster can exceed maxLoot to reach its minimum, but it can't
  // go on past its price.
  void run() {
    SO_ItemExtensions::Shuffle(mob_.dropItems);
    SO_ItemExtensions::Shuffle(mob_.dropTrash);
    while (spent_ < mob_.mobPrice && (weight_ < mob_.maxLoot || items_ < mob_.minLoot)) rollOnce();
    // Extra piles come after the loop because they are not paid from the budget, and before
    // NormalizeCoins() so that they are merged with the rest.
    addExtraCoins();
    mob_.NormalizeCoins(coins_);
  }

 private:
  void rollOnce() {
    const float roll = engine::random().unit();
    const float luck = roll + luck_;
    // Even a roll that gives nothing costs 1, which ends the loop when the lists are empty: a
    // price of 50 allows at most 50 such rolls.
    ++spent_;
    // Until minLoot items have dropped, this branch is closed and a roll can only try for an item
    // or trash. Afterwards luck pushes rolls over the limit, away from coins and healing.
    if (items_ >= mob_.minLoot && luck < smallLoot()) {
      if (engine::random().shareChance(0.75f))
        dropCoins();
      else if (engine::random().shareChance(0.5f))
        dropHeal();
    } else if (engine::random().shareChance(0.17f) && !mob_.dropItems.empty()) {
      // Passes the roll without luck, since dropItem() compares it with a limit of its own.
      dropItem(roll);
    } else {
      dropTrash();
    }
  }

  // Returns the limit below which a roll gives coins or healing.
  float smallLoot() const {
    // Once trash has dropped, the limit rises and further items become rarer. Without trash it is
    // 0.74 for a boss, 0.82 for other priorities from hero up, and 0.96 below that.
    const float usual = trash_ ? 0.975f : 0.96f;
    if (mob_.mobPriority == MobPriority::boss) return usual - 0.22f;
    return mob_.mobPriority >= MobPriority::hero ? usual - 0.14f : usual;
  }

  // Expensive monsters drop more coins.
  void dropCoins() {
    // Counts towards maxLoot even if the monster has no coin template.
    ++weight_;
    if (!mob_.Coins) return;
    const struct {
      float divisor;
      int least, most, cost;
    } purses[] = {{600, 25, 33, 20}, {400, 15, 24, 17}, {240, 8, 14, 14}, {155, 5, 7, 10}};
    // One roll is compared with all purses, richest first, and the first match wins. A price of
    // 120 gives limits of 0.2, 0.3, 0.5 and about 0.77, so a roll of 0.4 takes the third purse
    // with 8 to 14 coins. If none matches, the defaults of 1 to 4 coins stay.
    const float roll = engine::random().unit();
    int least = 1, most = 4, cost = 5;
    for (const auto& purse : purses)
      if (roll < float(mob_.mobPrice) / purse.divisor) {
        least = purse.least, most = purse.most, cost = purse.cost;
        break;
      }
    const int count = engine::random().rangeInclusive(least, most);
    if (const auto drop = keepCoins(mob_, count)) coins_.push_back(drop);
    mob_._coinsDrop += count;
    const int difficulty = static_cast<int>(GameManager::Instance->ActualDifficulty());
    // The modifier works as a percentage: at 100, 10 coins from the third purse use 14 * 10 = 140
    // of the budget. A larger modifier makes the same coins cheaper and leaves more for later
    // rolls.
    spent_ += engine::toIntTowardZero(
        100 / DifficultySettings::GetLootGoldCountModifier(difficulty) * float(cost * count));
  }

  void dropHeal() {
    if (mob_.dropHeals.empty()) return;
    const auto model = engine::random().pick(mob_.dropHeals);
    const auto drop = model ? keepCopy(mob_, &model->object()) : Ref<ItemDrop>();
    if (!drop) return;
    // The price is read from the copy, so a heal that could not be made costs nothing and adds no
    // weight.
    spent_ += drop->PricePerUnit * drop->Value;
    ++weight_;
  }

  // An item is still useful if only one of two players has it.
  bool isNewToSomebody(const Ref<SO_Item>& item) const {
    // Without heroes all_of would be true and every item would count as owned, so that case is
    // handled first.
    return heroes_.empty() ||
           !std::ranges::all_of(heroes_, [&](const auto& hero) { return hasIt(*hero, item); });
  }

  bool hasRoom() const {
    // Here any_of would be false without heroes, so an empty list counts as having room.
    return heroes_.empty() || std::ranges::any_of(heroes_, [](const auto& hero) {
             return hero->inventory.size() < 12;
           });
  }

  Ref<SO_Item> findItem() {
    // Draws can repeat and perhaps no item qualifies, so the search gives up after 60 and returns
    // null.
    for (int draws = 0; draws < 60; ++draws) {
      const auto item = engine::random().pick(mob_.dropItems);
      // A monster with price 50 can drop an item priced 500 but not one priced 600.
      // CanGenerateItem() is a random roll, so it comes last and is made only for items that
      // passed the other checks.
      if (item && item->PriceNormal / 10 <= mob_.mobPrice && isNewToSomebody(item) &&
          item->CanGenerateItem())
        return item;
    }
    return {};
  }

  // The highest rolls give nothing. Luck is ignored, because it would only change which rolls win.
  void dropItem(float roll) {
    const auto item = findItem();
    // After minLoot is reached, a normal monster without luck or trash gets here only with rolls
    // from 0.96, so just those up to 0.98 win. A luck of 0.1 widens that window to 0.86 to 0.98.
    if (!item || roll >= (mob_.mobPriority == MobPriority::boss ? 0.88f : 0.98f)) return;
    if (!item->CanGenerateItem()) return;  // a second roll, which makes rare items even rarer
    const auto drop = keep(mob_, item->CreateDrop(mob_.object().position(), true));
    if (!drop) return;
    if (drop->item) drop->item->CreateUniqueID();
    const auto gear = as<SO_ItemEquip>(item);
    // Equipment costs half its price times its quality, other items just half: a price of 40 and a
    // quality value of 3 use 60.
    spent_ += (gear ? static_cast<int>(gear->Quality) : 1) * (item->Price() / 2);
    // Items weigh 5, trash 3, and a pile of coins or a heal 1, so two items fill a maxLoot of 10.
    weight_ += 5;
    ++items_;
    // Takes the item out of the monster's own list, from which findItem() draws.
    GameManager::RemoveItemFromList(mob_.dropItems, item, true);
  }

  void dropTrash() {
    // With all bags full, trash is dropped half as often.
    const bool isWanted = hasRoom() || engine::random().shareChance(0.5f);
    // Only about one attempt in 40 passes the second check. The others cost no more than the 1
    // that rollOnce() charged.
    if (mob_.dropTrash.empty() || !engine::random().shareChance(0.025f) || !isWanted) return;
    const auto item = engine::random().pick(mob_.dropTrash);
    if (!item || !keep(mob_, item->CreateDrop(mob_.object().position(), true))) return;
    trash_ = true;
    weight_ += 3;
    spent_ += item->PriceNormal / 5;
    ++items_;
    GameManager::RemoveItemFromList(mob_.dropTrash, item, true);
  }

  void addExtraCoins() {
    if (!mob_.Coins) return;
    // This counts piles, not coins; each pile gets 8 to 14 coins below.
    int count = mob_.mobPriority >= MobPriority::hero ? 15 : 0;
    using enum DifficultySettings::Levels;
    const auto difficulty = GameManager::Instance->ActualDifficulty();
    if (difficulty == Inferno) count += engine::random().rangeInclusive(4, 7);
    if (difficulty == Nightmare) count += engine::random().rangeInclusive(2, 5);
    // For the elite and upper priorities, piles from the rolls count towards a minimum. An elite
    // monster with 2 piles that rolls 5 gets at least 3 more.
    const int made = int(coins_.size());
    if (mob_.mobPriority == MobPriority::elite)
      count = std::max(count, engine::random().rangeInclusive(4, 6) - made);
    if (mob_.mobPriority == MobPriority::upper) count = std::max(count, 3 - made);
    for (; count > 0; --count)
      if (const auto drop = keepCoins(mob_, engine::random().rangeInclusive(8, 14)))
        coins_.push_back(drop);
  }

  Mob& mob_;
  std::vector<Ref<Character>> heroes_;
  float luck_;
  Piles coins_;
  // Trash counts in items_ too, so it also helps to reach minLoot.
  int items_ = 0, weight_ = 0, spent_ = 0;
  bool trash_ = false;
};

}  // namespace

void Mob::GenerateLoot() {
  // Roll uses the manager without checking it, so there is no random loot until one exists.
  if (GameManager::Instance) Roll(*this).run();
}

// Merges many small piles of coins into a few large ones.
void Mob::NormalizeCoins(Piles& coins) {
  const bool isBoss = mobPriority == MobPriority::miniBoss || mobPriority == MobPriority::boss;
  engine::Random& dice = engine::random();
  const int target = isBoss                              ? dice.rangeInclusive(12, 15)
                     : mobPriority == MobPriority::elite ? dice.rangeInclusive(4, 6)
                                                         : dice.rangeInclusive(3, 4);
  // Few enough piles keep their values unchanged.
  if (int(coins.size()) <= target) return;
  int total = 0;
  // Summed before piles are removed, so that their coins pass to the remaining ones.
  for (const Ref<ItemDrop>& pile : coins) total += pile->Value;
  while (int(coins.size()) > target) {
    const Ref<SceneObject> gone = &coins.back()->object();
    coins.pop_back();
    // The object must leave dropedGo before it is destroyed, or the list would keep a dead drop.
    std::erase(dropedGo, gone);
    destroy(gone);
  }
  // The division drops the remainder, and each pile then varies on its own, so the sum is only
  // roughly kept. For 50 coins in 4 piles the average is 12, and each pile gets about 8 to 14.
  const auto average = float(total / target);
  for (const Ref<ItemDrop>& pile : coins)
    pile->UpgradeCoinsState(engine::toIntTowardZero(dice.range(0.7f * average, 1.2f * average)));
}

// --- Loot that an author fixed ---

void Mob::GenerateGuaranteedDeathLootOnly() {
  for (const auto& entry : QD_ContainerGuaranteedLootUtility::Choose(
           guaranteedDeathLootEntries, guaranteedDeathLootPickMode, guaranteedDeathLootFixedCount))
    TryAddGuaranteedDeathLootDrop(entry);
}

int Mob::ResolveGuaranteedDeathLootDropCount(int poolSize) {
  return QD_ContainerGuaranteedLootUtility::Count(guaranteedDeathLootPickMode,
                                                  guaranteedDeathLootFixedCount, poolSize);
}

void Mob::TryAddGuaranteedDeathLootDrop(const QD_ContainerGuaranteedLootEntryData& entry) {
  // The catalogue is asked first and the resources second; a name found in neither is skipped
  // silently.
  auto item = InEditor_EditorItemCatalog::TryGetItemByName(entry.itemName);
  if (!item) item = engine::resources::find<SO_Item>(entry.itemName);
  if (!item) return;
  // An exception is logged here, so one bad entry does not stop the remaining ones.
  try {
    const auto made = item->CreateDrop(object().position(), true);
    if (const auto drop = made ? made->get<ItemDrop>() : Ref<ItemDrop>()) {
      QD_ContainerGuaranteedLootUtility::ApplyEntryToRuntimeItem(drop->item, entry);
      drop->wasLoaded = true;
      drop->item->CanBeRecipe = false;
      if (keep(*this, made) && drop->item) drop->item->CreateUniqueID();
    }
  } catch (const std::exception& error) {
    engine::log::error("GUARANTEED DEATH LOOT ERROR: " + object().name +
                           " (item: " + entry.itemName + ")\n" + error.what(),
                       this);
  }
}

void Mob::RegenerateRuntimeDeathLoot() {
  if (!initialed) return;
  // Old drops go first, so calling this again replaces the loot instead of adding to it. The fixed
  // loot, if enabled, ignores the monster's price.
  ClearRuntimeDeathLootDrops();
  if (useGuaranteedDeathLootOverride)
    GenerateGuaranteedDeathLootOnly();
  else if (mobPrice > 0)
    GenerateLoot();
}

void Mob::ClearRuntimeDeathLootDrops() {
  // The list is emptied before the first drop is destroyed, so it never refers to destroyed drops.
  for (const Ref<SceneObject>& drop : std::exchange(dropedGo, {}))
    if (drop) destroy(drop);
}
