// InventoryManager: selling many items at once, from a list.
#include "engine/scene/children.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/ui/hud/counters.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/quick_sell_row.h"
#include "game/ui/kit/window.h"

using Item = engine::Ref<SO_Item>;

bool InventoryManager::isQuickSellOpen() const {
  return quickSellGo && quickSellGo->isActive() && quickSellGo->get<QDUI_Controller>()->show;
}

void InventoryManager::Btn_ShowQuickSell(bool show) {
  // Asking for the state it is already in does nothing, so the gamepad lock changes once for each
  // real opening or closing.
  if (!quickSellGo || show == isQuickSellOpen()) return;
  GameManager::Instance->lockGamepadInput(show);
  if (!show) {
    if (isOpen()) start(QuickSell_ListClearDelay());
    return quickSellGo->get<QDUI_Controller>()->Hide();
  }
  // A list closed a moment ago may still have its rows, because they are cleared with a delay.
  QuickSell_ClearList();
  quickSellGo->get<QDUI_Controller>()->Show();
  QuickSell_CreateList();
  quickSell_scroll->value({0, 1});
  // Makes InventoryTabs::frame skip the page's buttons once, so the press that opened the list
  // does nothing else there.
  showInventoryDelay = true;
  QuickSell_UpdateSelectIndex(0);
}

void InventoryManager::QuickSell_CreateList() {
  if (!character) return;
  for (int i = 0; i < int(character->inventory.size()); ++i) {
    const Item item = carriedAt(i);
    if (!item || item->Price() <= 0 || item->isLocked) continue;
    const auto row = engine::spawn(quickSellItemTemplate, quickSellListRoot);
    // Numbered by row, not by place in the bag, since QuickSell_UpdateSelectIndex looks the row up
    // by this name.
    row->name = "sale" + std::to_string(quickSellList.size());
    // The row reports its item's index in the bag, which differs from the row number as soon as an
    // item has been skipped.
    row->get<ItemPreview_QuickSell>()->Initialize(item).OnChangeState = [this, i] {
      QuickSellChangeState(i);
    };
    quickSellList.push_back(item);
    quickSellIndexes.push_back(i);
  }
  // Matches the rows, which Initialize draws as ticked.
  quickSellCheckmarks.assign(quickSellList.size(), true);
  QuickSellRecalculatePrice();
}

void InventoryManager::QuickSell_ClearList() {
  engine::destroyChildren(*quickSellListRoot);
  quickSellList.clear();
  quickSellIndexes.clear();
  quickSellCheckmarks.clear();
}

// Keeps the rows until the window has faded out.
engine::Routine InventoryManager::QuickSell_ListClearDelay() {
  co_await engine::realSeconds(0.2);
  // If the list was opened again during the wait, the rows belong to the new list and must stay.
  if (!isQuickSellOpen()) QuickSell_ClearList();
}

// Selects a row, from where the arrow keys lead through the list.
void InventoryManager::QuickSell_UpdateSelectIndex(int newValue) {
  const int rows = int(quickSellList.size());
  // With no rows the upper bound below would be -1, which std::clamp does not allow.
  if (rows == 0) return;
  quickSell_GamepadSelect = std::clamp(newValue, 0, rows - 1);
  engine::selection::set(
      quickSellListRoot->child("sale" + std::to_string(quickSell_GamepadSelect)));
}

// Turns an index in the bag into a row. If item 1 is locked, the rows hold items 0, 2 and 3, and
// index 2 gives row 1.
int InventoryManager::QuickSellGetCheckmarkIndex(int index) const {
  const auto found = std::ranges::find(quickSellIndexes, index);
  return found == quickSellIndexes.end() ? index : int(found - quickSellIndexes.begin());
}

void InventoryManager::QuickSellChangeState(int index) {
  quickSellCheckmarks.at(std::size_t(QuickSellGetCheckmarkIndex(index))).flip();
  QuickSellRecalculatePrice();
}

int InventoryManager::QuickSell_GetPrice() const {
  int sum = 0;
  // Adds up PriceSell and not bulkPrice, because the confirmation sells piece by piece through
  // SellThis.
  for (std::size_t i = 0; i < quickSellList.size(); ++i)
    if (quickSellCheckmarks[i])
      sum += quickSellList[i]->PriceSell() * carried::pieces(quickSellList[i]);
  return sum;
}

void InventoryManager::QuickSellRecalculatePrice() {
  const int sum = QuickSell_GetPrice();
  quickSell_textPrice->text(moneyText(sum));
  quickSellBtn->interactable(sum > 0);
}

// Searches for each item again: online, the bag can change while the list is open.
void InventoryManager::Btn_QuickSellConfirm() {
  if (!isQuickSellOpen() || !quickSellBtn->isUsable()) return;
  // With nothing selected, SellThis doesn't ask whether the sell button is usable, and sellPiece
  // doesn't move the focus after each piece.
  const int selected = std::exchange(selectedIndex, -1);
  // Taken away during the loop, so that the sale is heard once at the end and not for each piece.
  const auto sound = std::exchange(SellSound, {});
  const auto& list = character->inventory;
  for (std::size_t row = quickSellList.size(); row-- > 0;) {
    const Item item = quickSellList[row];
    const int index = int(std::ranges::find(list, item) - list.begin());
    // An item that has left the bag is not found, which gives the list's size as index.
    if (!quickSellCheckmarks[row] || index == int(list.size())) continue;
    // The false puts off sorting until all is sold. Sorting between two pieces could move another
    // item to this index.
    for (int left = carried::pieces(item); left > 0; --left) SellThis(index, false);
  }
  SellSound = sound;
  selectedIndex = selected;
  redraw();
  refreshAfterDeal();
  show::menuSound(SellSound);
  Btn_ShowQuickSell(false);
}

void InventoryManager::QuickSell(Item /*item*/, int index) {
  if (IsSellingState()) SellThis(index, true);
}
