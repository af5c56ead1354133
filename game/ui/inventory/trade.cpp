// InventoryManager: selling, buying and buying back.
#include "engine/animation/tween.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/identify.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/prices.h"
#include "game/ui/rows/inventory_slot.h"

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;
using States = InventoryManager::InventoryStates;

namespace {

void countSale(const Item& item) {
  using Statistics = CharacterStatisticDatabase;
  using Kind = Statistics::StatisticTypesChilds;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::itemsSell, false);
  // The counters for rarity are reached by adding the quality to the first one, so they must stay
  // in the order of Qualities. Anything above LEGENDARY5 only enters the general count.
  if (const auto gear = as<SO_ItemEquip>(item); gear && gear->Quality <= Qualities::LEGENDARY5)
    Statistics::AddValue_All_Simple(Kind(int(Kind::itemsSell_rare0) + int(gear->Quality)), false);
  if (is<SO_ItemUsable>(item)) Statistics::AddValue_All_Simple(Kind::itemsSell_usable, false);
  if (const auto trash = as<SO_ItemTrash>(item))
    Statistics::AddValue_All_Simple(
        trash->Artifact ? Kind::itemsSell_artifacts : Kind::itemsSell_crafting, false);
}

// Moves items from one of the trader's lists to the hero, piece by piece.
void handOver(Character& hero, UO_Shop::Items& list, const Item& ware, int count, bool showPopup) {
  // A copy, so that the changes below don't reach a stack that stays with the trader.
  const Item piece = Character::ItemCopy(ware);
  // Without this, a trader would ask gems for it again.
  piece->gemsPrice = 0;
  if (const auto one = as<SO_ItemUsable>(piece)) {
    one->count = 1;
    one->uniqueID = 0;  // so that each gets its own
  }
  // Buying 2 of 5 leaves 3 in the list, while buying all 5 removes the entry. The cast relies on
  // anything with more than one piece being a usable.
  if (count < carried::pieces(ware))
    as<SO_ItemUsable>(ware)->count -= count;
  else
    std::erase(list, ware);
  while (count-- > 0) hero.AddItem(piece, {}, showPopup, false);
}

// Must run while the ware is still in the stock, because AddMarkup is given its index there.
void identify(InventoryManager& bag, const Item& ware, int index) {
  ware->isHidden = false;
  bag.itemIdentifyPopup->ShowPopup(ware);
  if (FileBasedPrefs::GetInt("StrMerch_BadItem") == 0 && ware->PriceNormal <= 999)
    FileBasedPrefs::SetInt("StrMerch_BadItem", 1);  // unlocks a comment by the trader
  bag.activeShopObject->AddMarkup(index);
}

// After prices have risen, each flashes, and ends up green if the hero can pay it.
void showMarkup(InventoryManager& bag) {
  namespace tween = engine::tween;
  // Cells and stock are matched by index, so the page has to be drawn again before this is called.
  const UO_Shop::Items& stock = bag.activeShopObject->ItemsForTrade();
  for (std::size_t i = 0; i < stock.size(); ++i) {
    const InventorySlot& cell = *bag.inventorySlots.at(i);
    const auto label = cell.GetTextPrice();
    // At 0, the label goes to red and then to green. At 1, it goes to white and then to red.
    const float dear = priceOf(bag, *stock[i]).canBePaid() ? 0 : 1;
    tween::shakePosition(&cell.GetIcon()->object(), 5, 0.5f, 20);
    tween::shakePosition(&label->object(), 3, 0.5f, 15);
    tween::Sequence()
        .append(tween::colour(label, {1, dear, dear, 1}, 0.5f))
        .append(tween::colour(label, {dear, 1 - dear, 0, 1}, 0.5f));
  }
}

}  // namespace

bool InventoryManager::isSellingAllowed() const {
  // A trader with onlyTrade set takes nothing from the bag, but his own items can still be bought.
  return sell && (!onlyTrade || showsTradersItems());
}

// After a deal, the next item moves below the button. The second click of a double click must not
// sell or buy that, too.
void InventoryManager::dealOnce(const std::function<void()>& deal) {
  if (!deals_.tryPress(lastItem.get())) return;
  // The deal may change deals_ by selecting another item. Putting the copy back keeps this press
  // in memory for the second click.
  const engine::DoublePress pressed = deals_;
  deal();
  deals_ = pressed;
}

// Like dealOnce, but for clicks on cells, which also select.
void InventoryManager::clickOnce(int index, const std::function<void()>& deed) {
  // A click on another cell starts afresh, so quick clicks on two cells both count.
  if (std::exchange(clicked_, index) != index) clicks_.forget();
  if (!clicks_.tryPress(shownAt(index).get())) return;
  // A click that got through frees the buttons, so a press right after choosing an item isn't
  // taken for a double click.
  deals_.forget();
  deed();
}

void InventoryManager::SellThisButton() {
  if (butSell->isUsable()) dealOnce([this] { SellThis(selectedIndex, true); });
}

// The common way for one piece: without a trader it is transferred, on the trader's pages bought,
// and otherwise sold.
void InventoryManager::SellThis(int index, bool updateSortAndStats) {
  if (!character || !isOpen()) return;
  // The button only speaks for the selected item. Other indexes are checked further down.
  if (index >= 0 && index == selectedIndex && lastItem && !butSell->isUsable()) return;
  if (!sell)
    transfer(index);
  else if (index >= 0 && isSellingAllowed())
    showsTradersItems() ? buy(index, 1) : sellPiece(index);
  if (updateSortAndStats) refreshAfterDeal();
}

void InventoryManager::SellAllItems() {
  if (!butSellAll->isUsable() || !isSellingAllowed()) return;
  dealOnce([this] {
    if (showsTradersItems())
      buy(selectedIndex, carried::pieces(shownAt(selectedIndex)));
    else
      sellAllLikeSelected();
    refreshAfterDeal();
  });
}

void InventoryManager::refreshAfterDeal() {
  UpdateStats();
  UpdateSort();
  pulseCoins();
  get<InventoryTabs>()->UpdateButtons();
}

// Buys from the trader's stock, or buys back.
void InventoryManager::buy(int index, int count) {
  const Item ware = shownAt(index);
  if (!ware) return;
  Character& hero = *character;
  // Fixed before identify can raise the prices, so revealing a ware doesn't make this deal dearer.
  const Price price = priceOf(*this, *ware).times(count);
  // Money, room and uniqueness must all allow the full count. With room for 3, an order of 5 fails
  // and nothing is paid.
  const bool isDeal =
      price.canBePaid() && carried::roomFor(hero, ware) >= count && hero.CheckUniqueItem(ware);
  // Noted now, because identify clears isHidden.
  const bool reveals = isDeal && ware->isHidden;
  if (isDeal) {
    const bool isNew = CurrentState == States::trade;
    auto& list = isNew ? activeShopObject->ItemsForTrade() : activeShopObject->ItemsPlayerSold();
    price.pay();
    if (reveals) identify(*this, ware, index);
    // A single ware from the stock moves over as the same object. Stacks and items bought back go
    // through handOver, which gives the hero copies.
    if (isNew && !is<SO_ItemUsable>(ware)) {
      ware->gemsPrice = 0;  // from now on, its price is in gold
      ware->CreateUniqueID();
      hero.inventory.push_back(ware);
      std::erase(list, ware);
    } else {
      handOver(hero, list, ware, count, count > 1);
    }
  }
  DisplayInventory(shownItems(), {});
  // Another item may be there now. It only gets selected with a gamepad, whose focus is on it.
  if (shownAt(index) == ware || KeyBinding::menusUseGamepad()) OnSlotDown(index);
  // Comes after the page is drawn, as the cells must already show the remaining stock.
  if (reveals) showMarkup(*this);
  show::menuSound(isDeal ? SellSound : CantDestroySound);
}

void InventoryManager::sellPiece(int index) {
  const Item item = carriedAt(index);
  if (!item) return;
  if (item->isLocked) return LockIconPlayAnim();
  const int price = item->PriceSell();
  // Something without a price stays in the bag, with no sound.
  if (price == 0) return;
  purse::receive(price);
  countSale(item);
  const Item sold = carried::giveAway(*character, item, 1);
  // What giveAway returns goes on the list from which the hero can buy back.
  if (activeShopObject) activeShopObject->ItemsPlayerSold().push_back(sold);
  if (selectedIndex == index && !character->inventory.empty()) {
    // After the last of 5 items is sold, index 4 becomes 3. If a stack still has pieces, or
    // another item moves up, the index stays.
    selectedIndex = std::min(index, int(character->inventory.size()) - 1);
    engine::selection::set(&viewOf(selectedIndex)->object());
  }
  redraw();
  show::menuSound(SellSound);
}

// Stacks are sold alone.
std::vector<Item> InventoryManager::soldTogether(const Item& item) {
  return is<SO_ItemUsable>(item) ? std::vector{item} : GetItemsALL();
}

void InventoryManager::sellAllLikeSelected() {
  const Item selected = carriedAt(selectedIndex);
  if (!selected) return;
  // Only a locked stack ends it here. For other items, GetItemsALL decides what goes along.
  if (selected->isLocked && is<SO_ItemUsable>(selected)) return LockIconPlayAnim();
  const std::vector<Item> like = soldTogether(selected);
  for (auto item = like.rbegin(); item != like.rend(); ++item) {
    // The price counts the pieces of the entry, so it is worked out before giveAway takes them.
    // Unlike sellPiece, this includes the hero's bonus and the trader's anger.
    purse::receive(bulkPrice(*this, *item));
    const Item sold = carried::giveAway(*character, *item, carried::pieces(*item));
    if (activeShopObject) activeShopObject->GetItemFromPlayer(sold);
  }
  redraw();
  show::menuSound(SellSound);
}
