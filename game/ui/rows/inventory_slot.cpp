/*
 * Draws an item in a cell and passes input on to the bag of the current run. Initialize redraws
 * background, icon, lock, count, price and curse from the item, which it doesn't keep; afterwards
 * only the icon's enabled state tells whether the cell is filled. Backgrounds come from the run's
 * bag or the camp's shop, depending on which exists. Without a bag there are no prices, and clicks
 * aren't passed on.
 */
#include "game/ui/rows/inventory_slot.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/colours.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/ui/hud/counters.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/prices.h"
#include "game/ui/kit/display.h"

COMPONENT(InventorySlot, img_bg, img_icon, img_eqpEffect, img_lockIcon, txt_consumCount,
          txt_tradePrice, overlaySprite_cursedItem, instanced_overlay_cursedItem, _index,
          unknowItem_sword, unknowItem_dagger, unknowItem_axe, unknowItem_hammer, unknowItem_spear,
          unknowItem_bow, unknowItem_staff, unknowItem_wand, unknowItem_bodyLight,
          unknowItem_bodyMedium, unknowItem_bodyHeavy, unknowItem_secShield, unknowItem_secBook,
          unknowItem_secGrimoire, unknowItem_secArrows, unknowItem_secBolts, unknowItem_helmet,
          unknowItem_bodyRing, unknowItem_bodyArtefact, unknowItem_bodyPotion, OnLeftClick,
          OnMiddleClick, OnRightClick, OnSelect)

using engine::as;
using engine::Picture;
using engine::Ref;

namespace {

// Tint for items that would sell for nothing.
constexpr engine::Colour worthless{0.32f, 0.32f, 0.32f, 0.75f};

// Empty outside a run, so callers have to check it.
Ref<InventoryManager> runBag() {
  return GameManager::Instance ? GameManager::Instance->Inventory : nullptr;
}

// --- Pictures ---

Ref<Picture> unknownWeapon(const InventorySlot& slot, WeaponTypesAdditional kind) {
  switch (kind) {
    case WeaponTypesAdditional::dagger:
      return slot.unknowItem_dagger;
    case WeaponTypesAdditional::axe:
      return slot.unknowItem_axe;
    case WeaponTypesAdditional::hammer:
      return slot.unknowItem_hammer;
    case WeaponTypesAdditional::spear:
      return slot.unknowItem_spear;
    case WeaponTypesAdditional::bow:
      return slot.unknowItem_bow;
    case WeaponTypesAdditional::staff:
      return slot.unknowItem_staff;
    case WeaponTypesAdditional::wand:
      return slot.unknowItem_wand;
    // Swords end up here, together with any kind that has no picture of its own.
    default:
      return slot.unknowItem_sword;
  }
}

Ref<Picture> unknownOffHand(const InventorySlot& slot, const SO_ItemShield& item) {
  // Books and arrows each have two pictures, and the item's class decides between them.
  switch (item.EquipSlot) {
    case EquipmentSlots::Book:
      return item.characterClass == CharacterClasses::NECROM ? slot.unknowItem_secGrimoire
                                                             : slot.unknowItem_secBook;
    case EquipmentSlots::Arrows:
      return item.characterClass == CharacterClasses::HUNTER ? slot.unknowItem_secBolts
                                                             : slot.unknowItem_secArrows;
    case EquipmentSlots::Shield:
      return slot.unknowItem_secShield;
    default:
      return slot.unknowItem_sword;
  }
}

// The first type that fits decides. Off-hand items share one type, so books, arrows and shields
// are told apart by their equipment slot. An item that fits nothing gets the sword.
Ref<Picture> unknownPicture(const InventorySlot& slot, const Ref<SO_Item>& item) {
  if (const auto weapon = as<SO_ItemWeapon>(item))
    return unknownWeapon(slot, weapon->weaponTypeAdditional);
  if (const auto body = as<SO_ItemBody>(item))
    return body->ArmorType_main == c::ArmorTypes::Medium  ? slot.unknowItem_bodyMedium
           : body->ArmorType_main == c::ArmorTypes::Heavy ? slot.unknowItem_bodyHeavy
                                                          : slot.unknowItem_bodyLight;
  if (const auto offHand = as<SO_ItemShield>(item)) return unknownOffHand(slot, *offHand);
  if (as<SO_ItemHead>(item)) return slot.unknowItem_helmet;
  if (as<SO_ItemRing>(item)) return slot.unknowItem_bodyRing;
  if (as<SO_ItemTrash>(item)) return slot.unknowItem_bodyArtefact;
  if (as<SO_ItemUsable>(item)) return slot.unknowItem_bodyPotion;
  return slot.unknowItem_sword;
}

// Both the bag and the camp's shop have a set of backgrounds, with equal names.
template <class Host>
Ref<Picture> qualityBackground(const Host& host, Qualities quality) {
  // A quality without a picture gets the empty background: with 6 pictures, that is 6 and above. A
  // negative value becomes a huge index here and ends the same way.
  const auto index = std::size_t(quality);
  return index < host.QualitySlotBg.size() ? host.QualitySlotBg[index] : host.SlotBg_Empty;
}

template <class Host>
Ref<Picture> kindBackground(const Host& host, const Ref<SO_Item>& item) {
  // For trash, having effects makes the difference between an artifact and a material. An empty
  // cell fits none of the types and reaches the last line.
  if (const auto gear = as<SO_ItemEquip>(item)) return qualityBackground(host, gear->Quality);
  if (const auto trash = as<SO_ItemTrash>(item))
    return trash->ArtEffects.empty() ? host.SlotBg_Material : host.SlotBg_Arts;
  if (const auto usable = as<SO_ItemUsable>(item))
    return usable->passive ? host.SlotBg_Passives : host.SlotBg_Consumables;
  return host.SlotBg_Empty;
}

void drawBackground(engine::Image& image, const Ref<SO_Item>& item) {
  const auto bag = runBag();
  const auto shop = ItemsShopManager::Instance;
  // An unidentified item gets the neutral background, since a coloured one would give away its
  // quality. Here the shop's picture is preferred if both hosts exist.
  if (item && item->isHidden) {
    if (shop || bag) image.picture = shop ? shop->SlotBg_Empty : bag->SlotBg_Empty;
  } else if (bag) {
    // Only the bag goes through slotBackground, which also looks at the quality of trash. The shop
    // sorts trash just by its effects.
    image.picture = slotBackground(*bag, item);
  } else if (shop) {
    image.picture = kindBackground(*shop, item);
  }
}

void drawCurse(InventorySlot& slot, bool cursed) {
  Ref<engine::SceneObject>& overlay = slot.instanced_overlay_cursedItem;
  // The overlay is created for the cell's first cursed item and then reused. For other items it is
  // only hidden, so cells that never hold a cursed item don't create one.
  if (cursed && !overlay) {
    const auto assets = AssetsContainerManager::Instance();
    const auto shop = ItemsShopManager::Instance;
    // The shop's model is used only when there is no asset container, not when the container has
    // no model.
    const auto model = assets ? assets->ui_overlayImage : shop ? shop->ui_overlayImage : nullptr;
    if (!model) return;
    overlay = engine::spawn(model, &slot.object());
    overlay->get<engine::Image>()->picture = slot.overlaySprite_cursedItem;
  }
  if (overlay) overlay->setActive(cursed);
}

// --- Price ---

bool showsPrice(const Ref<InventoryManager>& bag, const Ref<SO_Item>& item, bool isWorn) {
  if (!item || item->isLocked || !bag || !bag->IsSellingState()) return false;
  if (isWorn && bag->showsTradersItems()) return false;  // it would be the trader's price
  // GameManager exists here, because a bag can only have come from it.
  const auto tabs = GameManager::Instance->InvTabs;
  // When the bag is only for trade, the INVENTORY tab shows no prices. Without tabs the price is
  // shown.
  return !bag->onlyTrade || !tabs || tabs->currentTab != InventoryTabs::Tabs::INVENTORY;
}

void drawPrice(InventorySlot& slot, const Ref<SO_Item>& item) {
  const auto bag = runBag();
  const auto label = slot.txt_tradePrice;
  // A negative index marks a worn item. `shown` is false without an item, which keeps the next
  // line from reading the price of an empty one.
  const bool shown = label && showsPrice(bag, item, slot._index < 0);
  display::show(label, shown && item->PriceSell() != 0);
  if (!shown) return;
  // The label is already hidden at this point; the greyed icon alone tells that the item is
  // worthless.
  if (item->PriceSell() == 0) return slot.ChangeIconColor(worthless);

  const Price price = priceOf(*bag, *item);
  // A colour animation still running on the label would overwrite the colour set next.
  engine::tween::kill(label);
  // Only the trader's goods can be too dear. For the player's own items the colour depends on the
  // currency alone.
  label->colour =
      bag->showsTradersItems() && !price.canBePaid() ? tooDear : moneyColour(price.currency);
  label->text(moneyText(price.amount));
}

}  // namespace

Ref<Picture> slotBackground(const InventoryManager& bag, const Ref<SO_Item>& item) {
  if (const auto trash = as<SO_ItemTrash>(item)) {
    // Relies on the order of Qualities: everything from UNCOMMON2 to LEGENDARY5 counts, both
    // included. Trash of other qualities, apart from treasures, falls through to the choice by
    // effects.
    if (trash->Quality >= Qualities::UNCOMMON2 && trash->Quality <= Qualities::LEGENDARY5)
      return qualityBackground(bag, trash->Quality);
    if (trash->Quality == Qualities::TREASURES) return bag.SlotBg_Treasures;
  }
  return kindBackground(bag, item);
}

void InventorySlot::Initialize(int index, Ref<SO_Item> item) {
  // Set before anything is drawn, as drawPrice reads its sign to recognise worn items.
  _index = index;
  if (!img_bg) img_bg = get<engine::Image>();
  drawBackground(*img_bg, item);
  // HasItem reads this flag, so nothing else should switch the icon off or on.
  img_icon->setEnabled(bool(item));
  if (item) {
    img_icon->picture = item->isHidden ? unknownPicture(*this, item) : item->Icon;
    // Removes a scale that an unfinished AnimateIconSize may have left from the previous item.
    img_icon->object().localScale(1);
  }
  display::show(img_lockIcon, item && item->isLocked);
  display::show(img_eqpEffect, false);

  const auto stack = as<SO_ItemUsable>(item);
  // Only consumables that are used up show a count; passive ones don't.
  display::show(txt_consumCount, stack && !stack->passive);
  if (txt_consumCount && stack) txt_consumCount->text(std::to_string(stack->count));
  // Must come after the icon has been enabled, because greying a worthless item goes through
  // ChangeIconColor, which ignores empty cells.
  drawPrice(*this, item);
  drawCurse(*this, item && item->isCursed);
}

bool InventorySlot::HasItem() const { return img_icon && img_icon->isEnabled(); }

void InventorySlot::ChangeBgColor(engine::Colour newColor, engine::Colour oldColor,
                                  float duration) {
  if (!img_bg || !img_bg->isEnabled()) return;
  // Jumps to the old colour at once and then fades to the new one, whatever colour the cell had
  // before.
  img_bg->colour = oldColor;
  engine::tween::colour(img_bg, newColor, duration);
}

void InventorySlot::ChangeIconColor(engine::Colour newColor, float duration) {
  if (!HasItem()) return;
  img_icon->colour = {0, 0, 0, 0};
  engine::tween::colour(img_icon, newColor, duration);
}

void InventorySlot::ChangeIconColor(engine::Colour newColor) {
  if (HasItem()) img_icon->colour = newColor;
}

void InventorySlot::AnimateIconSize(float power, float duration) {
  // Further calls are ignored until the running animation ends, so quick clicks don't stack their
  // scales.
  if (!HasItem() || animationActive) return;
  animationActive = true;
  img_icon->object().localScale(1);
  engine::tween::punchScale(&img_icon->object(), {power, power}, duration, 10, 0.5f).onEnd([this] {
    animationActive = false;
  });
}

void InventorySlot::OnLeftClick() {
  if (const auto bag = runBag()) bag->OnSlotDown(_index);
  // Runs after the bag has handled the click. If that emptied the cell, HasItem is false and
  // nothing moves.
  AnimateIconSize(0.12f, 0.25f);
}

void InventorySlot::OnMiddleClick() {
  if (const auto bag = runBag()) bag->OnSlotDown_MiddleClick(_index);
}

void InventorySlot::OnRightClick() {
  if (const auto bag = runBag()) bag->OnSlotDown_RightClick(_index);
}

void InventorySlot::OnSelect() {
  const auto bag = runBag();
  const auto keys = KeyBinding::Instance;
  // With a gamepad, moving onto a cell acts like a left click. With other input, selecting does
  // nothing.
  if (!bag || !keys || keys->InputType(bag->playerID()) != InputTypes::GAMEPAD) return;
  // Turns the index into a row: cell 12 is in row 12 / 5 = 2, counted from 0. Worn items from -1
  // to -4 give 0 as well, since the division rounds toward zero.
  bag->OnSelectMoveVerticalBar(_index / INVENTORY_ROWS);
  OnLeftClick();
}
