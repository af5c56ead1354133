/*
 * Runs the tab bar of the bag window and decides which page, item list and half of a split screen
 * is visible. ChangeTab() looks for a tab on offer, may hand over to a warning about unapplied
 * points, and then redraws buttons, page and items. The bag on the same object, reached through
 * IM(), is shared state: its `sell`, `onlyTrade` and shop determine the tabs, and its CurrentState
 * is set here to say whose items it lists. `currentTab` must be set before the drawing methods
 * run, since they read it.
 */
#include "game/ui/inventory/inventory_tabs.h"

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/maps/play.h"
#include "game/net/character_net_controller.h"
#include "game/ui/inventory/identify.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/sheet/sheet.h"

RECORD(ObjectsGroup, objects, newPositions)
COMPONENT(InventoryTabs, currentTab, buttons, inventoryScreens, openTabPicture, closedTabPicture,
          pageTitle, freePoints, but_quickSell, bestiaryList, Y_Long, x_pressRing,
          btnIconColor_active, btnIconColor_deactive, tabsRoot, leftObjects, rightObjects, sheet,
          halfWidth, halfScale, wholeScreenObjects, ChangeTab, Btn_Close)

using States = InventoryManager::InventoryStates;

namespace {

// Online, the other players see which page is open.
void sendOpenPage(int tab) {
  // Tabs 0 to 3 are sent as 1 to 4; the trader's lists, 4 and 5, aren't announced.
  constexpr int pages = 4;
  const auto hero = GameManager::isOnline() ? soleHero() : nullptr;
  if (const auto entity = hero ? hero->NetEntityCharacter() : nullptr; entity && tab < pages)
    entity->ChangeGameState(tab + 1);
}

}  // namespace

void ObjectsGroup::Activate(bool state) const {
  if (objects.empty()) return engine::log::error("<color=red>objects group not found!</color>");
  // Objects beyond the end of `newPositions` keep their place: with three objects and one
  // position, only the first moves.
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (state && i < newPositions.size()) objects[i]->localPosition(newPositions[i]);
    objects[i]->setActive(state);
  }
}

InventoryManager& InventoryTabs::IM() const { return *get<InventoryManager>(); }

void InventoryTabs::Btn_Close() {
  GameManager::Instance->ShowInventory(false, IM().playerID(), false);
}

// The bag can also be closed by the game, while other windows are open above it.
void InventoryTabs::disabled() {
  Disable_Y_process();
  if (engine::scenes::isUnloading(object().scene()) || !IM().inited) return;
  InventoryManager& bag = IM();
  if (GameManager::Instance) bag.Btn_ShowQuickSell(false);
  bag.quickSellGo->setActive(false);
  bag.itemIdentifyPopup->closeAtOnce();
  // Only a trader's page is ended here; the chest, crafting and smelting states are left alone.
  if (bag.showsTradersItems()) bag.CurrentState = States::def;
}

// --- Tabs ---

void InventoryTabs::ChangeTab(int index) {
  InventoryManager& bag = IM();
  // Tabs that aren't on offer are skipped upwards. At a trader, 1 leads past journal, sheet and
  // bestiary to 4 if that is offered, else to 5 or, past the end, back to the bag at 0. A negative
  // index gives 0 as well.
  const int count = int(buttons.size());
  while (index >= 0 && index < count && !offersTab(Tabs(index))) ++index;
  const int target = index >= 0 && index < count ? index : 0;
  const bool changes = Tabs(target) != currentTab;
  if (changes) {
    // Nothing has changed up to here, so cancelling leaves the sheet open. After discarding,
    // ChangeTab() starts again with the tab found above.
    if (askAboutOpenPoints([this, target] { ChangeTab(target); })) return;
    sendOpenPage(target);
    show::menuSound(bag.InvCloseSound);
  }
  currentTab = Tabs(target);
  UpdateButtons();
  if (currentTab == Tabs::QUESTS) giveHeroToSheet();
  drawTabs(changes);
  for (int i = 0; i < int(inventoryScreens.size()); ++i)
    display::show(inventoryScreens[std::size_t(i)], i == (bag.sell ? 0 : target));
  if (currentTab == Tabs::BESTIARY && bestiaryList && bestiaryList->IsInitialized())
    bestiaryList->UpdateLocationsList();
  display::show(but_quickSell,
                bag.sell && !bag.onlyTrade && FileBasedPrefs::GetInt(keys::bld_shopUnlocks) > 1);
  but_quickSell->interactable(currentTab == Tabs::INVENTORY);
  UpdateSplitScreenState();
  fillPage();
  bag.gridScroll->value({1, 1});
  // UpdateSplitScreenState() has hidden the tabs if the player looks at the right half; the
  // selection then stays where it is.
  if (tabsRoot->isActive()) engine::selection::set(&buttons.at(std::size_t(target))->object());
}

bool InventoryTabs::offersTab(Tabs tab) const {
  const InventoryManager& bag = IM();
  const bool deals = bag.sell && !bag.onlyTrade && bag.activeShopObject;
  switch (tab) {
    case Tabs::INVENTORY:
      return true;
    case Tabs::TRADE:
      // Player maps are the same for everybody, whatever they have built.
      return bag.onlyTrade || (deals && (CustomMapManager::Current() ||
                                         FileBasedPrefs::GetInt(keys::bld_trader) > 3));
    case Tabs::BUYBACK:
      return deals && !bag.activeShopObject->ItemsPlayerSold().empty();
    default:
      // Tabs 1 to 3 each need an entry in `inventoryScreens`, even an empty one, since at() throws
      // otherwise.
      return !bag.sell && !bag.onlyTrade && inventoryScreens.at(std::size_t(tab));
  }
}

// The open tab stays visible, even after its last item was bought back.
void InventoryTabs::UpdateButtons() {
  // Counted in a pass of its own, since the highlight of the open tab depends on the total: a lone
  // tab gets none.
  int shown = 0;
  for (int i = 0; i < int(buttons.size()); ++i) {
    const bool isShown = Tabs(i) == currentTab || offersTab(Tabs(i));
    display::show(buttons[std::size_t(i)], isShown);
    shown += isShown;
  }
  for (int i = 0; i < int(buttons.size()); ++i)
    buttons[std::size_t(i)]->object().child("pad")->setActive(Tabs(i) == currentTab && shown > 1);
}

void InventoryTabs::drawTabs(bool hasChanged) {
  for (int i = 0; i < int(buttons.size()); ++i) {
    const bool isOpen = Tabs(i) == currentTab;
    const engine::SceneObject& tab = buttons[std::size_t(i)]->object();
    const auto icon = tab.child("icon");
    const auto image = icon->get<engine::Image>();
    tab.get<engine::Image>()->picture = isOpen ? openTabPicture : closedTabPicture;
    if (isOpen) pageTitle->text(tab.child("text")->get<engine::Label>()->text());
    engine::tween::kill(image);
    engine::tween::kill(icon, true);
    engine::tween::colour(image, isOpen ? btnIconColor_active : btnIconColor_deactive, 0.3f);
    if (hasChanged && isOpen) engine::tween::punchScale(icon, {0.2f, 0.2f}, 0.3f, 4, 0.5f);
  }
}

void InventoryTabs::fillPage() {
  InventoryManager& bag = IM();
  const bool isOwn = currentTab == Tabs::INVENTORY;
  // Journal, sheet and bestiary have no item list. The comparison relies on TRADE and BUYBACK
  // being the last tabs.
  if (!bag.character || (!isOwn && (currentTab < Tabs::TRADE || !bag.activeShopObject))) return;
  if (currentTab == Tabs::BUYBACK) SortBuybackInventory();
  // The state must be set before the items are fetched below. The bag's own tab replaces only the
  // trader's states, so chest, crafting and smelting survive a redraw.
  if (!isOwn)
    bag.CurrentState = currentTab == Tabs::TRADE ? States::trade : States::buyback;
  else if (bag.showsTradersItems())
    bag.CurrentState = States::def;
  bag.UpdateEquipedInteractable(isOwn);
  bag.DisplayInventory(bag.shownItems(), {});
  bag.UpdateStats();  // points spent on the character sheet may have changed them
  bag.ShowSortButton(isOwn);
}

// Combines items that were sold one by one into stacks, in the place of the first.
void InventoryTabs::SortBuybackInventory() {
  // The list is moved out and left empty first, so that GetItemFromPlayer() can refill it while
  // the loop runs over the old one.
  if (const auto shop = IM().activeShopObject)
    for (const auto& item : std::exchange(shop->ItemsPlayerSold(), {}))
      shop->GetItemFromPlayer(item);
}

// --- The character sheet ---

bool InventoryTabs::sheetHasOpenPoints() const {
  const auto page = GameManager::Instance->CSM;
  return currentTab == Tabs::QUESTS && page && page->canReset();
}

bool InventoryTabs::askAboutOpenPoints(std::function<void()> goOn) {
  using engine::texts::translate, engine::texts::upper;
  if (!sheetHasOpenPoints()) return false;
  // Runs only if the player chooses to continue, after this method has returned; hence the copies
  // of `page` and `goOn`. Callers must stop when they get true.
  const auto discard = [page = GameManager::Instance->CSM, goOn] {
    page->ResetUpgrades();
    goOn();
  };
  GameManager::Instance->WarningPopup->ShowWarning(
      translate("UI/Warning/CharStatsNotSaved"), upper(translate("UI/Warning/Cancel")),
      upper(translate("UI/Warning/Continue")), {}, discard, true, false);
  return true;
}

void InventoryTabs::giveHeroToSheet() {
  if (const auto page = GameManager::Instance->CSM) page->SetCharacter(IM().character);
}

// --- Half a screen ---

bool InventoryTabs::usesHalves() {
  return KeyBinding::localPlayerCount() > 1 && KeyBinding::_splitScreenHalfInventory;
}

void InventoryTabs::UpdateSplitScreenState() {
  const bool halves = usesHalves();
  // A `wholeWidth` of 0 means that the sheet isn't halved, so there is nothing to restore.
  if (!halves && wholeWidth == 0) return;
  fitSheet(halves);
  tabsRoot->setActive(!halves || splitScreenHalfInvIsLeft);
  if (const ObjectsGroup* left = leftObjects.find(int(currentTab)))
    left->Activate(!halves || splitScreenHalfInvIsLeft);
  if (const ObjectsGroup* right = rightObjects.find(int(currentTab)))
    right->Activate(!halves || !splitScreenHalfInvIsLeft);
}

void InventoryTabs::fitSheet(bool toHalf) {
  // Saved only once, as later calls would store the halved width. With a width of 1200 and a
  // `halfWidth` of 600, halving stores 1200, further calls keep it, and going back restores 1200
  // and clears the mark.
  if (wholeWidth == 0) wholeWidth = sheet->size.x;
  sheet->size.x = toHalf ? halfWidth : std::exchange(wholeWidth, 0);
  // The anchor is the middle of the player's half: a quarter of the screen for player 0, three
  // quarters for the other.
  sheet->anchorMin.x = sheet->anchorMax.x = !toHalf ? 0.5f : IM().playerID() == 0 ? 0.25f : 0.75f;
  sheet->object().localScale(toHalf ? halfScale : 1);
  wholeScreenObjects.Activate(!toHalf);
}
