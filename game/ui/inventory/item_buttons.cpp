// InventoryManager: buttons for the selected item.
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/rows/inventory_slot.h"

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;
using States = InventoryManager::InventoryStates;

// Copes with an empty item, since the flags test it before reading its fields. The row check at
// the end reads what the earlier steps have shown or hidden, so it has to stay last.
void InventoryManager::drawButtons(const Item& item) {
  const bool isOwn = item && !item->isHidden && !showsTradersItems();
  // A selectedIndex below 0 stands for a worn item, 0 and above for a cell of the bag.
  const bool isPlainBag = CurrentState == States::def, isWorn = selectedIndex < 0;
  const auto usable = as<SO_ItemUsable>(item);
  const bool canDestroy = isOwn && isPlainBag && !usable && !item->unique;
  const bool isUsed = isOwn && isPlainBag && usable && !usable->passive;
  int copies = 0;

  display::show(butEquip, isOwn && (isWorn || canWear(item)));
  butEquip->object()
      .child("face/text")
      ->get<engine::Label>()
      ->text(engine::texts::translate(isWorn ? "UI/Inventory/Unequip" : "UI/Inventory/Equip"));
  display::show(butUse, isUsed);
  if (isUsed) butUse->interactable(canUse(*usable));
  const bool isForSale = isSellingAllowed() && !isWorn;
  // While selling is possible, usable items and trash in the bag lose the drop button. Worn items
  // keep it, as isForSale is false for them.
  display::show(butDrop, isOwn && (isPlainBag || isWorn) &&
                             !(isForSale && (usable || is<SO_ItemTrash>(item))));
  display::show(butDestroy, canDestroy);
  display::show(butDestroyAll, canDestroy && CanDestroyOrSellALL(item, copies));
  display::show(butLockItem, item && isPlainBag && !isWorn &&
                                 FileBasedPrefs::GetInt(keys::bld_shopUnlocks, 0) > 0);
  if (item) UpdateLockIcon(item->isLocked);
  // With an empty item the quick slots are still drawn but take no presses. This is the case for
  // items that can't be used and while selling from the bag.
  drawQuickSlots(isUsed && !isForSale ? item : Item());
  drawSlotHints(item);

  // Hidden first, so that nothing is left over from the item before if none is selected now.
  for (const auto& button : {butSell, butSellAll}) display::show(button, false);
  if (item && sell && showsTradersItems())
    DrawBuyScreen(item);
  else if (item)
    drawSellButtons(item);

  // At a trader, X and Y are used for trading.
  butDrop->object().child("pad")->setActive(isPlainBag && !isSellingAllowed());
  // Reads the state of butSell, so it must come after the trade buttons are drawn.
  butDestroy->object().child("pad")->setActive(!butSell->object().isActive());
  for (const auto& button : {butDrop, butEquip, butSell}) {
    engine::SceneObject& row = *button->object().parent();
    row.setActive(std::ranges::any_of(row.children(), &engine::SceneObject::isActive));
  }
}

// The quick slots are always visible, but only take presses if the selected item fits in.
void InventoryManager::drawQuickSlots(const Item& item) {
  const auto usable = as<SO_ItemUsable>(item);
  const bool takesIt = usable && usable->canAddInQuickSlots;
  const auto& slots = character->usables;
  // Taking the smaller number keeps a usablesSize beyond the list from causing a read past its
  // end.
  const int count = std::min(character->usablesSize, int(slots.size()));
  display::show(quickTitle, count > 0);
  const bool isSteered = takesIt && KeyBinding::menusUseGamepad();
  // An index that no longer fits, such as 3 with only 2 slots, starts again at 0.
  if (isSteered && (curUsableIndex < 0 || curUsableIndex >= count)) curUsableIndex = 0;
  quickTitle->text(
      engine::texts::translate(isSteered ? "UI/Words/PutIn" : "UI/Inventory/QuickSlots"));
  quickTitle->object().child("put")->setActive(isSteered);
  for (int i = 0; i < int(usSlots.size()); ++i) {
    engine::Button& button = *usSlots[std::size_t(i)];
    const engine::SceneObject& cell = button.object();
    const auto held = i < count ? slots[std::size_t(i)] : nullptr;
    display::show(&button, i < count);
    button.interactable(takesIt);
    cell.child("icon")->get<engine::Image>()->picture = held ? held->Icon : nullptr;
    cell.child("count")->get<engine::Label>()->text(held ? std::to_string(held->count) : "");
    // With a gamepad this marks the slot to be filled, otherwise the slot that already holds the
    // selected item. Testing held keeps empty slots from matching an empty usable.
    cell.child("chosen")->setActive(isSteered ? i == curUsableIndex : held && held == usable);
    // Wraps around: with 3 slots and index 2, (2 + 1) % 3 gives 0. A single slot has no next one.
    cell.child("next")->setActive(isSteered && count > 1 && i == (curUsableIndex + 1) % count);
  }
}

// Marks the selected cell and the worn items that a gamepad's triggers compare it with.
void InventoryManager::drawSlotHints(const Item& item) {
  for (const auto* views : {&inventorySlots, &equipmentSlots, &artifactSlots})
    for (const auto& view : *views)
      view->object().child("chosen")->setActive(item && view->GetIndex() == selectedIndex);

  const bool compares =
      item && selectedIndex >= 0 && !showsTradersItems() && KeyBinding::menusUseGamepad();
  // -1 equals no slot index, so without a comparison the hints are all switched off.
  const int first = compares ? GetCorrespondingEquipSlot(false) : -1;
  const int second = compares ? GetCorrespondingEquipSlot(true) : -1;
  for (int i = 0; i < int(equipmentSlots.size()); ++i) {
    const auto hint = equipmentSlots[std::size_t(i)]->object().child("hint");
    hint->setActive(i == first || i == second);
    // If both calls give the same slot, L2 wins.
    hint->get<KeyIconObject>()->ManualChange(i == first ? KeyIconData::KeyID::L2
                                                        : KeyIconData::KeyID::R2);
  }
}
