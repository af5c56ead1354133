// InventoryTabs: gamepad buttons.
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/creature_details.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/popups/help.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/sheet/sheet.h"

using States = InventoryManager::InventoryStates;
using Tabs = InventoryTabs::Tabs;

namespace {

constexpr float tapSeconds = 0.2f, holdSeconds = 0.5f;

bool isOffered(const engine::Ref<engine::Button>& button) { return button->object().isActive(); }

void readJournal(const InputDataTriggers& pressed) {
  const auto journal = GameManager::Instance->questManagerUI;
  if (!journal) return;
  if (pressed.Btn_X.triggered() && journal->offersToFollow()) journal->ButtonFollowThisQuest();
  if (pressed.Btn_Y.triggered() && journal->offersBestiary()) journal->ShowBesty();
}

}  // namespace

void InventoryTabs::frame() {
  InventoryManager& bag = IM();
  if (!KeyBinding::Instance || !bag.character) return;
  display::write(freePoints, std::to_string(bag.character->lvl));
  display::show(freePoints->object().parent(),
                CharacterStatsManager::canSpendPoints(*bag.character));
  const InputData& in = KeyBinding::Instance->InputData();
  holdToSellList(in);
  if (!get<WindowLayer>()->isInnermost()) return;
  const auto focus = engine::selection::get();
  for (const auto& button : {bag.butEquip, bag.butUse})  // elsewhere, A does something else
    button->object().child("pad")->setActive(focus && focus->get<InventorySlot>());
  compareWithWorn();  // on each frame, so as not to miss the trigger's release
  if (usesHalves() && currentTab == Tabs::BESTIARY)
    showCreature();
  else if (usesHalves() && in.WasPressed.Btn_L2.triggered())
    return turnSide();
  if (std::exchange(bag.showInventoryDelay, false) || readPage(in)) return;
  if (currentTab == Tabs::STATS)
    readJournal(in.WasPressed);
  else if (currentTab != Tabs::QUESTS && currentTab != Tabs::BESTIARY)
    readItemActions(in);
}

// Returns true if nothing else may happen in this frame.
bool InventoryTabs::readPage(const InputData& in) {
  if (in.WasPressed.Btn_B.triggered() && goBack()) return true;
  if (!in.WasPressed.Btn_R1.triggered()) return false;
  const bool wasLeft = std::exchange(splitScreenHalfInvIsLeft, true);
  if (!wasLeft || std::ranges::count_if(buttons, isOffered) > 1) ChangeTab(int(currentTab) + 1);
  return true;
}

// The bestiary handles B itself.
bool InventoryTabs::goBack() {
  InventoryManager& bag = IM();
  if (Help::Instance && Help::Instance->isShown()) return Help::Instance->HelpClose(), true;
  if (currentTab == Tabs::BESTIARY) return false;
  KeyBinding::Instance->InputData().B_pressed = false;
  if (currentTab == Tabs::QUESTS && GameManager::Instance->CSM->goBack()) return true;
  if (bag.sortButtonsContainer->isActiveInHierarchy()) {
    bag.ShowSortContainer(false);
  } else if (currentTab != Tabs::INVENTORY && currentTab != openedOn) {
    ChangeTab(0);
  } else {
    Btn_Close();
  }
  return true;
}

void InventoryTabs::readItemActions(const InputData& in) {
  InventoryManager& bag = IM();
  const InputDataTriggers& pressed = in.WasPressed;
  if (holdToDestroy(in)) return;
  if (pressed.Btn_LS.triggered()) bag.SwitchDescrMinimize();
  if (pressed.Btn_RS.triggered()) bag.butLockItem->click();
  if (pressed.Btn_A.triggered())
    accept();
  else if (pressed.Btn_X.triggered() && bag.CurrentState == States::def && !bag.isSellingAllowed())
    bag.butDrop->click();
  else if (bag.usSlots.at(0)->isUsable())
    readQuickSlots(in);
  readTrade(in);
  if (engine::ScrollView& list = *bag.DescriptionEffectsScroll;
      in.rotateDirection.y != 0 && KeyBinding::Instance->isGamepad())
    list.value(list.value() + engine::Vec2{0, in.rotateDirection.y * 0.025f});
}

void InventoryTabs::readTrade(const InputData& in) {
  InventoryManager& bag = IM();
  if (in.WasPressed.Btn_X.triggered())
    bag.butSell->click();
  else if (in.WasPressed.Btn_Y.triggered())
    bag.butSellAll->click();
}

// Only handles selling. Arrows, A and B work in the list as in any window.
void InventoryTabs::holdToSellList(const InputData& in) {
  InventoryManager& bag = IM();
  x_time =
      in.X_pressed && bag.isQuickSellOpen() ? x_time + float(engine::time::unscaledDelta()) : 0;
  x_pressRing->fillAmount(x_time / holdSeconds);
  if (x_time >= holdSeconds) bag.Btn_QuickSellConfirm();
}

// Shows the other half of the page and moves the focus there.
void InventoryTabs::turnSide() {
  InventoryManager& bag = IM();
  splitScreenHalfInvIsLeft = !splitScreenHalfInvIsLeft;
  UpdateSplitScreenState();
  if (!inventoryScreens.at(0)->isActive()) return;
  const auto cell = bag.viewOf(splitScreenHalfInvIsLeft ? 0 : worn::Head);
  engine::selection::set(&cell->object());
}

// In the bestiary, the triggers have other uses, so the half is changed automatically.
void InventoryTabs::showCreature() {
  if (splitScreenHalfInvIsLeft == bestiaryList->bestyDetails->isShowed) turnSide();
}

// Only acts on cells. Other controls handle A themselves.
void InventoryTabs::accept() {
  InventoryManager& bag = IM();
  const auto focus = engine::selection::get();
  const auto cell = focus ? focus->get<InventorySlot>() : nullptr;
  if (!cell) return;
  // Somebody who hurries through a trader's conversation, or just wants to leave, must not use the
  // first item by accident, however often the button is pressed.
  if (bag.sell && !WindowLayer::wasRead()) return get<WindowLayer>()->restartReadingTime();
  const bool isChosen = bag.hasChosen || KeyBinding::menusUseGamepad();
  if (!isChosen || cell->GetIndex() != bag.selectedIndex || !bag.lastItem)
    return cell->OnLeftClick();
  (isOffered(bag.butEquip) ? bag.butEquip : bag.butUse)->click();
}

// While a trigger is held, shows the worn item that the selected one would replace.
void InventoryTabs::compareWithWorn() {
  InventoryManager& bag = IM();
  const auto& player = *KeyBinding::GetPlayer(KeyBinding::Instance->lastActivePlayer());
  if (cachedSelectedIndex != -1 && (player.released("L2") || player.released("R2")))
    return bag.OnSlotDown(std::exchange(cachedSelectedIndex, -1));
  const bool first = player.pressed("L2");
  if (currentTab != Tabs::INVENTORY || usesHalves() || bag.selectedIndex < 0 || !bag.lastItem ||
      (!first && !player.pressed("R2")))
    return;
  const int view = bag.GetCorrespondingEquipSlot(!first);
  if (view < 0) return;
  cachedSelectedIndex = bag.selectedIndex;
  bag.OnEquipDown(view == 3 ? 5 : view == 5 ? 3 : view);  // worn::Place has the hands swapped
}

// A short press of Y works like the "destroy" button. Holding it destroys all similar items, after
// a ring has filled. Returns true if nothing else may happen in this frame.
bool InventoryTabs::holdToDestroy(const InputData& in) {
  InventoryManager& bag = IM();
  // If this press has just sold an item, it must not destroy the next one.
  if (!y_press && (!in.WasPressed.Btn_Y.triggered() || isOffered(bag.butSell))) return false;
  if (!std::exchange(y_press, true)) y_index = bag.selectedIndex;
  const bool isSame = y_index == bag.selectedIndex && isOffered(bag.butDestroy);
  if (in.Y_pressed) y_time += float(engine::time::unscaledDelta());
  if (isSame && in.Y_pressed && y_time < holdSeconds) {
    Y_Long->fillAmount(y_time / holdSeconds);
    return true;
  }
  const bool hasCopies = isOffered(bag.butDestroyAll);
  bag.destroyAll = in.Y_pressed && hasCopies;
  if (isSame && in.Y_pressed)
    bag.DestroyWarningConfirm();
  else if (isSame && (y_time < tapSeconds || !hasCopies))
    bag.DestroyWarningButton();
  Disable_Y_process();
  return true;
}

void InventoryTabs::Disable_Y_process() {
  if (KeyBinding::Instance) KeyBinding::Instance->InputData().Y_pressed = false;
  cachedSelectedIndex = -1;
  y_press = false;
  y_time = 0;
  if (Y_Long) Y_Long->fillAmount(0);
}

void InventoryTabs::readQuickSlots(const InputData& in) {
  InventoryManager& bag = IM();
  const int count = std::min(bag.character->usablesSize, int(bag.usSlots.size()));
  if (in.WasPressed.Btn_L1.triggered()) {
    bag.SetUsableSlotButton(bag.curUsableIndex);
    bag.character->curUsableIndex = bag.curUsableIndex;
    bag.character->UsableFoundNeighbour();
    bag.character->SaveCurUsableIndex();
  } else if (in.WasPressed.Btn_R2.triggered()) {
    bag.curUsableIndex = (bag.curUsableIndex + 1) % count;
  } else if (in.WasPressed.Btn_L2.triggered() && KeyBinding::localPlayerCount() == 1) {
    bag.curUsableIndex = (bag.curUsableIndex + count - 1) % count;
  } else {
    return;
  }
  bag.RedrawDetails();
}
