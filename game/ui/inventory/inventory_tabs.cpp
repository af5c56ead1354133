#include "game/ui/inventory/inventory_tabs.h"

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/net/character_net_controller.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/inventory_slot.h"

COMPONENT(InventoryTabs, currentTab, buttons, inventoryScreens, Y_Long, btnIconColor_active,
          btnIconColor_deactive, ChangeTab, Btn_Close)

using States = InventoryManager::InventoryStates;

namespace {

constexpr float tapSeconds = 0.2f, holdSeconds = 0.5f;

bool isOffered(const engine::Ref<engine::Button>& button) { return button->object().isActive(); }

// Other players see what he is looking at.
void tellOthers(int tab) {
  constexpr int doing[] = {1, 3, 2, 4};
  const auto hero = GameManager::isOnline() ? GameManager::localHero() : nullptr;
  if (const auto entity = hero ? hero->NetEntityCharacter() : nullptr; entity && tab < 4)
    entity->ChangeGameState(doing[tab]);
}

}  // namespace

InventoryManager& InventoryTabs::IM() const { return *get<InventoryManager>(); }

// --- Tabs ---

void InventoryTabs::ChangeTab(int index) {
  InventoryManager& bag = IM();
  const int count = int(buttons.size());
  while (index >= 0 && index < count && !isOffered(buttons[std::size_t(index)])) ++index;
  const int target = index >= 0 && index < count ? index : 0;
  const bool changes = Tabs(target) != currentTab;
  if (changes) {
    if (asksAboutPoints([this, target] { ChangeTab(target); })) return;
    tellOthers(target);
    show::menuSound(bag.InvCloseSound);
  }
  currentTab = Tabs(target);
  UpdateButtons();
  for (int i = 0; i < count; ++i) {
    const auto icon = buttons[std::size_t(i)]->object().child("icon");
    const auto image = icon->get<engine::Image>();
    engine::tween::kill(image);
    engine::tween::kill(icon, true);
    engine::tween::colour(image, i == target ? btnIconColor_active : btnIconColor_deactive, 0.3f);
    if (changes && i == target) engine::tween::punchScale(icon, {0.2f, 0.2f}, 0.3f, 4, 0.5f);
  }
  for (int i = 0; i < int(inventoryScreens.size()); ++i)
    display::show(inventoryScreens[std::size_t(i)], i == (bag.sell ? 0 : target));

  if (currentTab != Tabs::INVENTORY) {
    enterOtherTab();
  } else if (bag.character) {
    if (bag.showsTradersItems()) bag.CurrentState = States::def;
    bag.UpdateEquipedInteractable(true);
    bag.DisplayInventory(bag.character->inventory, {});
    bag.ShowSortButton(true);
  }
  bag.gridScroll->value({1, 1});
  engine::selection::set(&buttons.at(std::size_t(target))->object());
  UpdateSplitScreenState();
}

void InventoryTabs::UpdateButtons() {
  const bool atTrader = IM().sell || IM().onlyTrade;
  for (int i = 1; i < int(buttons.size()); ++i)
    display::show(buttons[std::size_t(i)], Tabs(i) < Tabs::TRADE ? !atTrader : offersTab(Tabs(i)));
}

void InventoryTabs::Btn_Close() {
  GameManager::Instance->ShowInventory(false, IM().playerID(), false);
}

void InventoryTabs::enterOtherTab() { UNBUILT(); }

bool InventoryTabs::offersTab(Tabs tab) const { return UNBUILT(); }

bool InventoryTabs::asksAboutPoints(std::function<void()> goOn) { return UNBUILT(); }

void InventoryTabs::giveHeroToSheet() { UNBUILT(); }

void InventoryTabs::UpdateSplitScreenState() { UNBUILT(); }

// Help, journal, identification and the quick sale. True: one of them has the buttons.
bool InventoryTabs::readOtherWindows(const InputData& in) { return UNBUILT(); }

void InventoryTabs::readTrade(const InputData& in) { UNBUILT(); }

// --- The gamepad ---

void InventoryTabs::frame() {
  InventoryManager& bag = IM();
  if (!KeyBinding::Instance || !bag.character || !get<WindowLayer>()->isInnermost()) return;
  compareWithWorn();  // letting go must not be missed
  if (std::exchange(bag.showInventoryDelay, false)) return;
  const InputData& in = KeyBinding::Instance->InputData();
  const InputDataTriggers& pressed = in.WasPressed;
  if (readOtherWindows(in)) return;
  if (pressed.Btn_B.triggered()) return goBack();
  if (pressed.Btn_R1.triggered() && buttons.size() > 1) return ChangeTab(int(currentTab) + 1);
  if (holdToDestroy(in)) return;

  if (pressed.Btn_LS.triggered()) bag.SwitchDescrMinimize();
  if (pressed.Btn_RS.triggered()) bag.butLockItem->click();
  if (pressed.Btn_A.triggered())
    accept();
  else if (pressed.Btn_X.triggered() && bag.CurrentState == States::def &&
           (!bag.sell || bag.onlyTrade))
    bag.butDrop->click();
  else if (bag.usSlots.at(0)->isUsable())
    readQuickSlots(in);
  readTrade(in);
  if (engine::ScrollView& list = *bag.DescriptionEffectsScroll;
      in.rotateDirection.y != 0 && KeyBinding::Instance->isGamepad())
    list.value(list.value() + engine::Vec2{0, in.rotateDirection.y * 0.025f});
}

void InventoryTabs::goBack() {
  KeyBinding::Instance->InputData().B_pressed = false;
  if (IM().sortButtonsContainer->isActiveInHierarchy())
    IM().ShowSortContainer(false);
  else if (currentTab != Tabs::INVENTORY)
    ChangeTab(0);
  else
    Btn_Close();
}

// On anything but a cell, A belongs to the control that has the focus.
void InventoryTabs::accept() {
  InventoryManager& bag = IM();
  const auto focus = engine::selection::get();
  const auto cell = focus ? focus->get<InventorySlot>() : nullptr;
  if (!cell) return;
  if (cell->GetIndex() != bag.selectedIndex || !bag.lastItem) return cell->OnLeftClick();
  (isOffered(bag.butEquip) ? bag.butEquip : bag.butUse)->click();
}

// While a trigger is held, the details are those of what the selected item would replace.
void InventoryTabs::compareWithWorn() {
  InventoryManager& bag = IM();
  const auto& player = *KeyBinding::GetPlayer(KeyBinding::Instance->lastActivePlayer());
  if (cachedSelectedIndex != -1 && (player.released("L2") || player.released("R2")))
    return bag.OnSlotDown(std::exchange(cachedSelectedIndex, -1));
  const bool first = player.pressed("L2");
  if (currentTab != Tabs::INVENTORY || bag.selectedIndex < 0 || !bag.lastItem ||
      (!first && !player.pressed("R2")))
    return;
  const int view = bag.GetCorrespondingEquipSlot(!first);
  if (view < 0) return;
  cachedSelectedIndex = bag.selectedIndex;
  bag.OnEquipDown(view == 3 ? 5 : view == 5 ? 3 : view);  // the views have the hands the other way
}

// A tap of Y destroys the item, holding it all that are like it. True: the frame is spent.
bool InventoryTabs::holdToDestroy(const InputData& in) {
  InventoryManager& bag = IM();
  if (!y_press && (!in.Y_pressed || bag.sell)) return false;
  if (!std::exchange(y_press, true)) y_index = bag.selectedIndex;
  const bool isSame = y_index == bag.selectedIndex && isOffered(bag.butDestroy);
  if (in.Y_pressed) y_time += float(engine::time::unscaledDelta());
  if (isSame && in.Y_pressed && y_time < holdSeconds) {
    Y_Long->fillAmount(y_time / holdSeconds);
    return true;
  }
  const bool hasCopies = isOffered(bag.butDestroyAll);
  bag.destroyAll = in.Y_pressed && hasCopies;
  if (isSame && (in.Y_pressed || y_time < tapSeconds || !hasCopies)) bag.DestroyWarningConfirm();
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
  } else if (in.WasPressed.Btn_L2.triggered() && !KeyBinding::isSplitScreen()) {
    bag.curUsableIndex = (bag.curUsableIndex + count - 1) % count;
  } else {
    return;
  }
  bag.RedrawDetails();
}
