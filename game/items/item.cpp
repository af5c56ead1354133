#include "game/items/item.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(SO_Item, sortIndex, drawInTable, titleLocalized, descriptionLocalized,
      descriptionShortLocalized, descriptionCanMinimize, lineBreakAfterShortDescription,
      customMinimizeTag, injectInDescription, TitleRU, TitleEN, Name, Icon, titleInTable,
      PriceNormal, priceProcess, priceCalculated, itemColor, itemClass, CanBeRecipe, sfx_drop,
      sfx_drop_qualities, sfx_get, dropObj, savingObjectPath, wasCreatedInFortress, isLocked,
      curseEffects, isCursed, isHidden, gemsPrice, unique, uniqueID, DescriptionRU, DescriptionEN,
      DescriptionRU_short, DescriptionEN_short, CustomInvIconBorder)

ASSET(SO_ItemUsable, effect, passive, destroyOnUsePassive, count, useSound, foodType, usableType,
      canAddInQuickSlots, forge_customResult)

ASSET(SO_ItemTrash, Artifact, Quality, ArtEffects, GemEffects, craftGem_sprites, isInitialized,
      sfx_equip, sfx_unequip)

std::string SO_Item::ToString() const { return UNBUILT(); }

void SO_Item::CreateUniqueID() { UNBUILT(); }

std::string SO_Item::GetDescription(bool getShort) const { return UNBUILT(); }

std::string SO_Item::InGameTitle() const { return UNBUILT(); }

engine::Ref<SO_Item> SO_Item::Copy(engine::Ref<SO_Item> item, engine::Ref<SO_Item> itemOut) {
  return UNBUILT(item);
}

std::string SO_ItemUsable::GetEffectDescription() const { return UNBUILT(); }

engine::Ref<SO_ItemUsable> SO_ItemUsable::Copy(engine::Ref<SO_ItemUsable> item,
                                               engine::Ref<SO_ItemUsable> itemOut) {
  return UNBUILT(item);
}

engine::Ref<SO_ItemTrash> SO_ItemTrash::Copy(engine::Ref<SO_ItemTrash> item,
                                             engine::Ref<SO_ItemTrash> itemOut) {
  return UNBUILT(item);
}
