/*
 * Implements what items have in common: identity, origin, title, description, colour and copying.
 * Origin is worked out from the range of uniqueID together with wasCreatedInFortress, so both must
 * survive a copy. Titles and colours depend on the real type, which is found with dynamic_cast,
 * and equipment is handled before the other kinds. The Copy methods for usable and trash items
 * hand their own fields to copyKind as a lambda.
 */
#include "game/items/item.h"

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/items/copy_kind.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/inventory/inventory_manager.h"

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

namespace {

// An ID of 0 means none has been given yet, 1 to 99,999 marks a ware, and higher ones are
// ordinary. Moving this border would reclassify items whose IDs are already stored.
constexpr int firstOwnID = 100000;  // lower IDs mark items from a trader

// Returns the effect that ends the item's title.
engine::Ref<ItemEffect> lastEffect(const SO_ItemEquip& item) {
  // The effects of a second weapon are only used if the shield has none of its own.
  if (auto* shield = dynamic_cast<const SO_ItemShield*>(&item); shield && !shield->effects.empty())
    return shield->effects.back();
  // Kept in a local so that the empty test and back() look at the same vector; back() on an empty
  // vector is undefined.
  const auto effects = item.GetAllEffects();
  return effects.empty() ? engine::Ref<ItemEffect>() : effects.back();
}

// A ring gets its ending even at COMMON1, while other common equipment keeps the bare title.
std::string titleEnding(const SO_ItemEquip& item) {
  if (item.Quality == Qualities::COMMON1 && !dynamic_cast<const SO_ItemRing*>(&item)) return "";
  const auto effect = lastEffect(item);
  return effect ? effect->GetPostfix() : "";
}

std::string gemLevel(Qualities quality) {
  // ARTIFACT is mapped to level 1 by hand; the rest use their enum value plus one, so a value of 2
  // asks for Level_3. Renumbering Qualities would shift these keys.
  const int level = quality == Qualities::ARTIFACT ? 1 : int(quality) + 1;
  return engine::texts::translate("Items/CraftGems/Level_" + std::to_string(level));
}

}  // namespace

void SO_Item::loaded() {
  // Filled only when empty, so a path that was set earlier isn't overwritten.
  if (savingObjectPath.empty()) savingObjectPath = path();
  if (Name.empty()) Name = name;
}

std::string SO_Item::ToString() const { return std::string(type().name) + " : " + Name; }

void SO_Item::CreateUniqueID() {
  // An existing ID is left alone, which lets Copy call this on every item without changing its
  // identity.
  if (uniqueID == 0) uniqueID = engine::random().range(firstOwnID, 999999);
}

// Marked by the ID, because chests, saves and other players keep that.
void SO_Item::markAsWare() {
  // Replaces an ordinary ID with a new one, so anything that remembered the old ID no longer
  // matches. An item that is already a ware keeps its number.
  if (!isWare()) uniqueID = engine::random().range(1, firstOwnID);
}

bool SO_Item::isWare() const { return uniqueID > 0 && uniqueID < firstOwnID; }

bool SO_Item::wasBought() const {
  return isWare() || (wasCreatedInFortress && dynamic_cast<const SO_ItemTrash*>(this));
}

// Doesn't exclude wasBought: equipment from the fortress whose ID is in the ware range satisfies
// both.
bool SO_Item::isLent() const {
  return wasCreatedInFortress && dynamic_cast<const SO_ItemEquip*>(this);
}

bool SO_Item::isStillAtHome() const {
  return wasCreatedInFortress && GameManager::isOnPlayersMap();
}

bool SO_Item::goesOntoShelf() const {
  constexpr int wornOut = 100;  // above this, the value also contains the number of raids left
  // Equipment needs a stored value of at least 100, so 40 keeps it off the shelf and 103 puts it
  // there. For other items 1 is enough.
  return wasCreatedInFortress && FileBasedPrefs::GetInt(Name) >= (isLent() ? wornOut : 1);
}

std::string SO_Item::InGameTitle() const {
  std::string title = titleLocalized.text();
  auto* equipment = dynamic_cast<const SO_ItemEquip*>(this);
  if (isCursed) {
    const std::string gender = equipment ? engine::enumName(equipment->gender) : "he";
    // The name no longer comes first, so it goes through nameInside. This must happen before the
    // effect's ending is added below.
    title = engine::texts::translate("UI/Inventory/Cursed_" + gender) + " " + nameInside(title);
  }
  if (equipment) return title + titleEnding(*equipment);
  if (auto* trash = dynamic_cast<const SO_ItemTrash*>(this);
      trash && !trash->craftGem_sprites.empty())
    return gemLevel(trash->Quality) + " " + nameInside(title);
  return title;
}

std::string SO_Item::GetDescription(bool getShort) const {
  std::string text = getShort ? descriptionShortLocalized.text() : "";
  if (text.empty()) text = descriptionLocalized.text();
  // For a short description, a usable item's effect text replaces whatever was chosen above,
  // including the fallback to the full text.
  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(this); usable && usable->effect && getShort)
    text = usable->GetEffectDescription();
  // Placeholders are replaced one after another, so an inserted value that itself contains {1} is
  // expanded in the next pass.
  for (std::size_t i = 0; i < injectInDescription.size(); ++i)
    text = replaceAll(text, "{" + std::to_string(i) + "}", injectInDescription[i]);
  return text;
}

namespace {

// Qualities without a case, such as COMMON1 and TREASURES, keep the caller's colour.
engine::Colour colourOf(Qualities quality, engine::Colour usual) {
  switch (quality) {
    case Qualities::UNCOMMON2:
      return SO_ItemEquip::rare1_color;
    case Qualities::RARE3:
      return SO_ItemEquip::rare2_color;
    case Qualities::EPIC4:
      return SO_ItemEquip::rare3_color;
    case Qualities::LEGENDARY5:
      return SO_ItemEquip::rare4_color;
    default:
      return usual;
  }
}

}  // namespace

engine::Colour SO_Item::TitleColour(engine::Colour usual) const {
  if (auto* gear = dynamic_cast<const SO_ItemEquip*>(this)) return colourOf(gear->Quality, usual);
  // May be null when no game is running, so the colours taken from it below fall back to the usual
  // one. Equipment and gems don't need it.
  const auto bag = GameManager::Instance ? GameManager::Instance->Inventory : nullptr;
  if (auto* usable = dynamic_cast<const SO_ItemUsable*>(this))
    return !bag ? usual : usable->passive ? bag->colorPassives : bag->colorUsables;
  auto* trash = dynamic_cast<const SO_ItemTrash*>(this);
  if (!trash) return usual;
  // Tested before the quality, so an artifact gets its own colour whatever its Quality is.
  if (trash->Artifact) return bag ? bag->colorArtifacts : usual;
  if (trash->Quality == Qualities::TREASURES) return bag ? bag->colorTreasures : usual;
  return trash->GemEffects.empty() ? usual : colourOf(trash->Quality, usual);
}

engine::Ref<SO_Item> SO_Item::Copy(engine::Ref<SO_Item> item, engine::Ref<SO_Item> itemOut) {
  if (!item) return {};
  if (!itemOut) itemOut = engine::makeAsset<SO_Item>();
  const SO_Item& from = *item;
  SO_Item& to = *itemOut;

  // Members not assigned here, such as sortIndex and isHidden, keep the values that itemOut
  // already had.
  to.name = from.name;
  to.titleLocalized = from.titleLocalized;
  to.descriptionLocalized = from.descriptionLocalized;
  to.descriptionShortLocalized = from.descriptionShortLocalized;
  to.descriptionCanMinimize = from.descriptionCanMinimize;
  to.lineBreakAfterShortDescription = from.lineBreakAfterShortDescription;
  to.customMinimizeTag = from.customMinimizeTag;
  // An empty list doesn't clear the target's, so a reused itemOut keeps its old entries. The same
  // goes for sfx_drop.
  if (!from.injectInDescription.empty()) to.injectInDescription = from.injectInDescription;
  to.Name = from.Name;
  to.Icon = from.Icon;
  to.PriceNormal = from.PriceNormal;
  to.itemColor = from.itemColor;
  to.itemClass = from.itemClass;
  to.CanBeRecipe = from.CanBeRecipe;
  if (!from.sfx_drop.empty()) to.sfx_drop = from.sfx_drop;
  to.sfx_drop_qualities = from.sfx_drop_qualities;
  to.sfx_get = from.sfx_get;
  // Looked up by name and not taken from the source, so a source without a drop object doesn't
  // matter.
  to.dropObj = engine::resources::find<engine::SceneObject>("_DropItem");
  to.savingObjectPath = from.savingObjectPath;
  to.wasCreatedInFortress = from.wasCreatedInFortress;
  to.isLocked = from.isLocked;
  to.curseEffects = from.curseEffects;
  to.isCursed = from.isCursed;
  to.unique = from.unique;
  to.uniqueID = from.uniqueID;
  // Must follow the assignment of uniqueID, which would otherwise overwrite a new number with 0. A
  // source with 250000 passes that on; one with 0 stays at 0 while the copy gets its own.
  to.CreateUniqueID();
  to.CustomInvIconBorder = from.CustomInvIconBorder;
  return itemOut;
}

std::string SO_ItemUsable::GetEffectDescription() const {
  if (!effect) return "";
  // The order of the values matters: first the highlighted number, then the time.
  return engine::texts::format(
      effect->GetDescription(),
      {"<color=yellow>" + engine::texts::number(effect->shownValue()) + "</color>",
       effect->time()});
}

engine::Ref<SO_ItemUsable> SO_ItemUsable::Copy(engine::Ref<SO_ItemUsable> item,
                                               engine::Ref<SO_ItemUsable> itemOut) {
  return copyKind(item, itemOut, [](const SO_ItemUsable& from, SO_ItemUsable& to) {
    to.effect = from.effect;
    to.passive = from.passive;
    to.destroyOnUsePassive = from.destroyOnUsePassive;
    to.count = from.count;
    to.useSound = from.useSound;
    to.foodType = from.foodType;
    to.usableType = from.usableType;
    to.canAddInQuickSlots = from.canAddInQuickSlots;
    to.forge_customResult = from.forge_customResult;
  });
}

engine::Ref<SO_ItemTrash> SO_ItemTrash::Copy(engine::Ref<SO_ItemTrash> item,
                                             engine::Ref<SO_ItemTrash> itemOut) {
  return copyKind(item, itemOut, [](const SO_ItemTrash& from, SO_ItemTrash& to) {
    to.Quality = from.Quality;
    to.Artifact = from.Artifact;
    to.ArtEffects = from.ArtEffects;
    to.GemEffects = from.GemEffects;
    to.sfx_equip = from.sfx_equip;
    to.sfx_unequip = from.sfx_unequip;
    to.craftGem_sprites = from.craftGem_sprites;
    // Travels with the effect lists above, so the flag still describes the lists that the copy
    // holds.
    to.isInitialized = from.isInitialized;
  });
}
