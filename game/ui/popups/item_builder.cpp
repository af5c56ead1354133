/*
 * Builds copies of items for display and picks the icons of their effects. CreateDisplayItem loads
 * the asset named by the saved data, copies it and restores the saved state on the copy, by
 * separate ways for equipment and for other items. PrepareDebugItem also starts from a copy, but
 * can give equipment a rolled quality instead of a saved one.
 */
#include "game/ui/popups/item_builder.h"

#include "engine/core/random.h"
#include "game/dungeon/run/game_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"

using engine::as;
using engine::Ref;

namespace {

void restorePlainItem(const Ref<SO_Item>& item, const DungItem& saved) {
  item->wasCreatedInFortress = saved.wasCreatedInFortress;
  item->isLocked = saved.isLocked;
  item->uniqueID = saved.uniqueID;
  // A saved count of 0 or less leaves the count that the copy already has.
  if (const auto stack = as<SO_ItemUsable>(item); stack && saved.count > 0)
    stack->count = saved.count;
  // Qualities outside 1 to 4 are ignored, and the gem keeps its own.
  if (const auto gem = as<SO_ItemTrash>(item); gem && saved.quality >= 1 && saved.quality <= 4)
    gem->CraftGem_SetQuality(Qualities(saved.quality), true);
}

}  // namespace

Ref<SO_Item> ItemsMessagePopupItemBuilder::CreateDisplayItem(const DungItem& dungItem) {
  const auto asset =
      dungItem.path.empty() ? nullptr : DungeonSaving::ResourcesLoad_Item(dungItem.path);
  // An empty path and an asset that can't be loaded end the same way, so callers must check the
  // result.
  if (!asset) return {};
  const auto item = ItemDrop::ItemCopy(asset);
  if (const auto gear = as<SO_ItemEquip>(item))
    DungeonSaving::GetEffects(gear, dungItem);
  else
    restorePlainItem(item, dungItem);
  // Applies to both kinds of item, hence after the branches.
  DungeonSaving::GetCurses(item, dungItem);
  return item;
}

std::vector<Ref<engine::Picture>> ItemsMessagePopupItemBuilder::GetEffectIcons(Ref<SO_Item> item,
                                                                               int maxCount) {
  std::vector<Ref<engine::Picture>> icons;
  const auto collect = [&](const auto& effects) {
    // Effects without an icon don't use up a place: with maxCount 2, the first two that have icons
    // are taken. A maxCount of 0 gives an empty list.
    for (const auto& effect : effects)
      if (effect && effect->Icon && int(icons.size()) < maxCount) icons.push_back(effect->Icon);
  };
  if (const auto offHand = as<SO_ItemShield>(item)) {
    collect(offHand->effects);
    collect(offHand->effectsWeapon);
  } else if (const auto gear = as<SO_ItemEquip>(item)) {
    collect(gear->GetAllEffects());
  }
  return icons;
}

Ref<SO_Item> ItemsMessagePopupItemBuilder::PrepareDebugItem(Ref<SO_Item> item, bool likeDrop) {
  const auto copy = ItemDrop::ItemCopy(item);
  if (const auto gear = as<SO_ItemEquip>(copy); gear && likeDrop) ApplyDropLikeRandomEquip(*gear);
  return copy;
}

void ItemsMessagePopupItemBuilder::ApplyDropLikeRandomEquip(SO_ItemEquip& equip) {
  equip.ResetInitialization();
  equip.useRandomQuality = false;
  equip.ChangeQuality(RollDebugEquipQuality(), /*AddEffects=*/true, /*addPrice=*/true);
  // Effect levels are added only while there is a GameManager; elsewhere the item keeps just its
  // quality and effects.
  if (GameManager::Instance) equip.AddEffectLevels();
}

Qualities ItemsMessagePopupItemBuilder::RollDebugEquipQuality() {
  return Qualities(engine::random().range(1, 5));
}
