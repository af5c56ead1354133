// Part of Container: its loot, and how it drops.
#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

using engine::Ref;
using engine::SceneObject;

namespace {

Ref<ItemDrop> dropOf(const Ref<SceneObject>& thing) {
  return thing ? thing->get<ItemDrop>() : nullptr;
}

// Creates a drop of coins or a gem.
Ref<ItemDrop> addDrop(Container& container, const Ref<SceneObject>& model) {
  const auto drop = dropOf(model ? engine::spawn(model, engine::Place{}) : nullptr);
  if (!drop) return {};
  container.droped.push_back(&drop->object());
  drop->DefInit(false);
  return drop;
}

// Lowers the limit on the first floors.
int lowerSumLimit(int limit) {
  const int depth = FileBasedPrefs::GetInt(keys::curDeep, 1);
  auto& dice = engine::random();
  // Each step needs a limit of at least 2, so none lowers it below 1. At depth 5 all three draws
  // count and can take 4 down to 1; at depth 10 the second is skipped, so 4 ends at 2 or more. A
  // limit of -1 passes through unchanged.
  if (limit >= 2 && depth <= 14 && dice.shareChance(0.5f)) --limit;
  if (limit >= 2 && depth <= 6 && dice.shareChance(0.7f)) --limit;
  if (limit >= 2 && dice.shareChance(0.33f)) --limit;
  // Zero turns into -1, which tryItem reads as no limit on the total.
  return limit == 0 ? -1 : limit;
}

// Spends the value of a container on coins and items.
class Roll {
 public:
  explicit Roll(Container& container) : box_(container) {}

  void run() {
    // Goes on while either goal is open, so too few items can push spending beyond the price. The
    // cap of 100 passes ends rolls that cannot reach a goal.
    for (int pass = 0; pass < 100 && (items() < box_.minDropItems || float(spent_) < box_.price);
         ++pass) {
      // Without coins, each pass uses up a fifth of the price: five passes spend an unchanged
      // price of 100 even if nothing is kept. At a price of 4, the 0.8 truncates to 0 and nothing
      // is spent.
      if (box_.coinsDrop.empty()) spend(box_.price * 0.2f);
      if (!box_.coinsDrop.empty() && engine::random().shareChance(0.35f - box_.itemDropMod))
        tryCoins();
      else if (!box_.itemsList.empty())
        tryItem();
    }
  }

 private:
  int items() const { return small_ + large_; }
  void spend(float amount) { spent_ += engine::toIntTowardZero(amount); }

  void tryCoins() {
    // Charged before the checks, so a try without a coin still costs 10 of a price of 100. A coin
    // that drops adds its own worth on top.
    spend(box_.price / 10);
    if (!engine::random().shareChance(0.5f) || coins_ >= box_.maxCoins) return;
    const auto drop = addDrop(box_, engine::random().pick(box_.coinsDrop));
    if (!drop) return;
    ++coins_;
    spent_ += drop->PricePerUnit * drop->Value;
  }

  // Returns -1 if nothing in the list may drop here.
  int randomIndex() const {
    // Draws at random instead of scanning, so -1 can also mean that 25 draws missed an item that
    // was allowed.
    for (int draws = 0; draws < 25; ++draws) {
      const int index = engine::random().range(0, int(box_.itemsList.size()));
      const auto& item = box_.itemsList[std::size_t(index)];
      if (!item || box_.CanGenerateLootItem(item)) return index;
    }
    return -1;
  }

  void tryItem() {
    const int index = randomIndex();
    if (index < 0) {
      box_.price += 40;
      return;
    }
    // Adds nothing once the large things kept equal the entries left in the list, or once the
    // total limit is reached.
    if (int(box_.itemsList.size()) <= large_ ||
        (box_.maxSumDrop != -1 && items() >= box_.maxSumDrop))
      return;
    if (!engine::random().shareChance(0.22f + box_.itemDropMod) && !box_.itemDrop100persent) return;
    // A failure with one item is logged and ends just this try, so run goes on with the next pass.
    try {
      drop(box_.itemsList[std::size_t(index)]);
    } catch (const std::exception& error) {
      engine::log::error(fmt::format("CREATE ITEM ERROR: {} (index: {})\n{}", box_.object().name,
                                     index, error.what()),
                         &box_);
    }
  }

  // Takes the reference by value, because the argument is an element of itemsList, which is
  // changed before the item is last used.
  void drop(Ref<SO_Item> item) {
    const Ref<ItemDrop> drop = item->CreateDrop()->get<ItemDrop>();
    const int worth = item->Price();
    GameManager::RemoveItemFromList(box_.itemsList, item, true);
    // Without itemDrop100persent and at a price of 100, equipment worth 403 passes the price
    // check, as 403 / 4 gives 100, while 404 gives 101 and is refused at a cost of 10. Small
    // things beyond maxTrashDrop go through the same checks as equipment. Exceeding the large
    // limit costs 100 / 24, truncated to 4.
    if (drop->effect != DropEffect::ITEM_EQUIP && small_ < box_.maxTrashDrop)
      keep(drop, worth, small_);
    else if (!box_.itemDrop100persent && float(worth / 4) > box_.price)
      refuse(drop, box_.price * 0.1f);
    else if (large_ < box_.maxOtherDrop && box_.CanGenerateLootItem(item))
      keep(drop, worth, large_);
    else
      refuse(drop, box_.price / 24);
  }

  void keep(const Ref<ItemDrop>& drop, int worth, int& counter) {
    spent_ += worth;
    box_.droped.push_back(&drop->object());
    box_.DefInitDropWithQuality(drop);
    ++counter;
  }

  void refuse(const Ref<ItemDrop>& drop, float cost) {
    // The object was created before the decision and is not in droped, so it has to be destroyed
    // here.
    engine::destroy(Ref(&drop->object()));
    spend(cost);
  }

  Container& box_;
  int spent_ = 0, coins_ = 0;
  // Equipment counts as large, and so do small things beyond their limit.
  int small_ = 0, large_ = 0;
};

// Comes on top of the rolled value and counts toward none of the limits in Roll. With minCoins 2
// it tries for two to four coins, and with minGems 1 for one or two gems.
void addTreasure(Container& chest) {
  auto& dice = engine::random();
  if (!chest.coinsDrop.empty())
    for (int left = dice.rangeInclusive(chest.minCoins, chest.minCoins + 2); left > 0; --left)
      addDrop(chest, dice.pick(chest.coinsDrop));
  if (chest.minGems > 0)
    for (int left = dice.rangeInclusive(chest.minGems, chest.minGems + 1); left > 0; --left)
      addDrop(chest, chest.GM->gemGo);
}

void rollLoot(Container& container) {
  if (container.GM->BossArena) engine::shuffleRandom().shuffle(container.itemsList);
  if (!container.itemsList.empty() || !container.coinsDrop.empty()) {
    container.maxSumDrop = lowerSumLimit(container.maxSumDrop);
    Roll(container).run();
    container.ApplyShowItemsSpritesFromDroped();
  }
  if (container.containerType == Container::ContainerType::Chest) addTreasure(container);
}

// Lets the owner remember what to demand back.
void claim(NPC& owner, const std::vector<Ref<SceneObject>>& loot) {
  using enum DropEffect;
  for (const auto& thing : loot) {
    const auto drop = dropOf(thing);
    if (!drop) continue;
    if (drop->effect == ADD_GOLD) owner.itsMyCoins += drop->Value;
    if (drop->effect == ITEM_EQUIP || drop->effect == ITEM_USABLE || drop->effect == ITEM_TRASH)
      owner.itsMyItemsList.push_back(drop->item);
  }
}

}  // namespace

// --- Rolling ---

void Container::GenerateLoot() {
  GM = GameManager::Instance;  // also set here, because `started` has not run if it was inactive
  if (EDITOR_OBJECT || belongsToAnotherPeer()) return;
  if (useGuaranteedLootOverride)
    GenerateGuaranteedLootOnly();
  else
    rollLoot(*this);
  NormalizeLootRPC();
}

void Container::RegenerateRuntimeLoot() {
  // GenerateLoot makes similar checks, but they must come before the old loot is destroyed, or a
  // refused call would leave the container empty.
  if (EDITOR_OBJECT || isInEditor() || belongsToAnotherPeer()) return;
  // The list is emptied first, because rolling appends to it.
  for (const auto& thing : std::exchange(droped, {})) engine::destroy(thing);
  GenerateLoot();
}

bool Container::CanGenerateLootItem(Ref<SO_Item> item) {
  return item && (itemDrop100persent || item->CanGenerateItem());
}

void Container::DefInitDropWithQuality(Ref<ItemDrop> drop) {
  drop->DefInit(false);
  TryApplyContainerQualityModifier(drop);
  if (itemEffectCurses.empty() || !engine::random().shareChance(curseChance)) return;
  drop->item->curseEffects.push_back(engine::random().pick(itemEffectCurses));
  drop->item->isCursed = true;
}

void Container::TryApplyContainerQualityModifier(
    Ref<ItemDrop> itemDrop, const QD_ContainerGuaranteedLootEntryData* guaranteedEntry) {
  if (!useQualityModifiers || !itemDrop || itemDrop->effect != DropEffect::ITEM_EQUIP) return;
  const auto gear = engine::as<SO_ItemEquip>(itemDrop->item);
  if (!gear || !gear->canBeRare || (guaranteedEntry && guaranteedEntry->fixesQuality())) return;
  itemDrop->SetPendingContainerEquipQuality(RollContainerQualityModifier());
  itemDrop->TryApplyPendingContainerEquipQuality();
}

Qualities Container::RollContainerQualityModifier() {
  // Drawn from the best down, so each chance applies to what the earlier draws left: with 0.1 for
  // legendary and 0.2 for epic, epic comes out at 0.9 * 0.2 = 0.18.
  auto& dice = engine::random();
  if (dice.shareChance(quality_legChance)) return Qualities::LEGENDARY5;
  if (dice.shareChance(quality_epicChance)) return Qualities::EPIC4;
  if (dice.shareChance(quality_rareChance)) return Qualities::RARE3;
  return dice.shareChance(quality_uncommonChance) ? Qualities::UNCOMMON2 : Qualities::COMMON1;
}

// --- Holding ---

void Container::ApplyShowItemsSpritesFromDroped() {
  auto slot = ShowItemsSRs.begin();
  for (const auto& thing : droped) {
    const auto drop = dropOf(thing);
    // Drops without an item use no slot, so they leave no gaps between the pictures. Drops beyond
    // the last slot are not shown.
    if (!drop || !drop->item || slot == ShowItemsSRs.end()) continue;
    if (*slot) (*slot)->picture = drop->item->Icon;
    ++slot;
  }
}

void Container::NormalizeLootRPC() {
  for (const auto& thing : droped)
    if (thing) thing->setActive(false);
}

void Container::ClearDroplist(bool destroyObjects) {
  std::erase_if(droped, [&](const Ref<SceneObject>& thing) {
    const auto drop = dropOf(thing);
    if (!drop || !drop->item) return false;
    if (destroyObjects) engine::destroy(thing);
    return true;
  });
}

// --- Spilling ---

void Container::ActivateDrop(engine::Vec2 offset) {
  if (droped.empty()) return;
  const engine::Vec2 place = engine::Vec2(object().position()) + offset;
  // Both uses of the owner read droped, so they come before the list goes to CreateLoot.
  if (Master && Master->object().isActiveInHierarchy()) claim(*Master, droped);
  if (Master) Master->RegisterStolenLoot(droped, place);
  GameManager::Instance->CreateLoot(droped, place, false);
  if (!useGuaranteedLootOverride) GameManager::Instance->TrySpawnSpecialDrop(Ref(this), true);
}
