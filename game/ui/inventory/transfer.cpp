// InventoryManager: moving items to a chest, the forge and the smelter.
#include "engine/storage/texts.h"
#include "engine/ui/text/rich_text.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/smelting.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/popups/warning_consumable.h"

using engine::is, engine::Ref;
using Item = Ref<SO_Item>;
using States = InventoryManager::InventoryStates;

namespace {

// Call this after the hero's inventory has changed, as it draws from the list as it is now.
void refresh(InventoryManager& bag) {
  bag.DisplayInventory(bag.character->inventory, {});
  bag.UpdateStats();
  bag.UpdateSort();
}

// Also closes the question about the number of pieces.
void close(InventoryManager& bag) {
  GameManager::Instance->ShowInventory(false, bag.playerID(), true);
}

// Asks for the number of pieces, unless there is only one.
void askHowMany(InventoryManager& bag, const Item& item, const char* question, const char* deed,
                const std::function<void(int)>& then) {
  // A single piece is handled at once, before this function returns. With more, the work waits in
  // the callback until a number from 1 to most is chosen, so the callback must not rely on
  // positions noted before.
  const int most = carried::pieces(item);
  if (most == 1) return then(1);
  GameManager::Instance->WarningConsumable->ShowWarning(
      engine::texts::format(engine::texts::translate(question),
                            {engine::coloured("yellow", item->InGameTitle())}),
      item->Icon, engine::texts::upper(engine::texts::translate(deed)), 1, most, then,
      [screen = Ref(&bag)] { screen->redraw(); }, true);
  // Reached only if a question was opened, as the case of one piece has returned above.
  bag.showInventoryDelay = true;
}

// Returns the item's position. If the item left the bag while the question was open, it is the end.
int indexInBag(const InventoryManager& bag, const Item& item) {
  // In a bag of 5 items, the third gives 2 and a lost one gives 5. It can't be confused with a
  // worn place, as those are negative.
  const auto& list = bag.character->inventory;
  return int(std::ranges::find(list, item) - list.begin());
}

void smelt(InventoryManager& bag, const Item& item, int count) {
  // The position is looked up now, not when the item was clicked, since the list may have changed
  // in between. Drawing the bag comes after the smelter has had the item.
  bag.activeItemSmeltingObject->HandleInventorySelection(bag.character, indexInBag(bag, item),
                                                         count);
  refresh(bag);
  close(bag);
}

}  // namespace

// The forge is asked first because it also accepts worn items, whose indices are negative. The
// smelter and the chest get only what carriedAt finds. If the object for the current state is
// absent, nothing happens.
void InventoryManager::transfer(int index) {
  if (CurrentState == States::crafting && CraftingForgeUI::Instance) return putInForge(index);
  const Item item = carriedAt(index);
  if (!item) return;
  if (CurrentState == States::smelting && activeItemSmeltingObject) {
    selectedIndex = index;
    askHowMany(*this, item, "UI/Warning/ChooseItem", "UI/Warning/Choose",
               [screen = Ref(this), item](int count) { smelt(*screen, item, count); });
  } else if (CurrentState == States::chest && ChestContainer::Instance) {
    selectedIndex = index;
    askHowMany(*this, item, "UI/Warning/PutInItem", "UI/Words/PutIn",
               [screen = Ref(this), item](int count) {
                 // PutInChestConsumable works on selectedIndex, so the index is found again from
                 // the item before the call.
                 screen->selectedIndex = indexInBag(*screen, item);
                 screen->PutInChestConsumable(count);
               });
  }
}

// Takes the item from selectedIndex, which must be set beforehand. If nothing is found there,
// nothing is moved, but the bag is still redrawn and closed.
void InventoryManager::PutInChestConsumable(int count) {
  if (const Item item = carriedAt(selectedIndex))
    ChestContainer::Instance->PutInTheChest_Item(carried::putDown(*character, item, count));
  refresh(*this);
  close(*this);
}

// Opening the forge closes the bag.
void InventoryManager::putInForge(int index) {
  Character& hero = *character;
  // A two-handed weapon also fills the off hand, so choosing place -4 then means the weapon at -6.
  if (index == worn::OffHand && worn::isTwoHanded(hero.Weapon)) index = worn::Weapon;
  const Item item = index < 0 ? worn::at(hero, index) : carriedAt(index);
  if (!item) return;
  // Only one piece leaves the bag, even from a stack. The flag is false for carried items and true
  // for worn ones.
  if (index >= 0) return CraftingForgeUI::Instance->ReturnItem(carried::take(hero, item, 1), false);
  // The local reference keeps the item after its slot is emptied. The hero is brought up to date
  // before the forge gets the item, because the bag closes then.
  worn::remove(hero, index);
  refreshAfterGearChange();
  CraftingForgeUI::Instance->ReturnItem(item, true);
}
