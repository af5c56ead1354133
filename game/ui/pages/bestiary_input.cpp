// BasicListAdapterBestiary: keys and gamepad buttons.
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/world_map.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/pages/bestiary_list.h"
#include "game/ui/rows/bestiary_row.h"

using engine::Ref;
using Tabs = BestiaryDetailsManager::DescrTabs;

// Passes the presses of the frame to one receiver: the location filter, the prey screen, the
// details or the list, tested in this order. Without an open window, or once the presses are
// spent, none of them gets any.
void BasicListAdapterBestiary::frame() {
  if (!KeyBinding::Instance) return;
  const bool isGamepad = KeyBinding::menusUseGamepad();
  // The hints on screen differ between keyboard and gamepad, so they are refreshed in the frame of
  // the change.
  if (std::exchange(lastCollectAllGamepadMode, isGamepad) != isGamepad) {
    UpdateCollectAllGamepadIconVisibility();
    if (sortType != SortTypes::_def) showHeaders(sortType);
  }
  const auto layer = WindowLayer::innermost();
  if (!layer || WindowLayer::isPressSpent()) return;
  InputData& in = KeyBinding::Instance->InputData();
  // A copy, so clearing B in `in` does not change what the calls below receive.
  const InputDataTriggers pressed = in.WasPressed;
  const bool escapes = engine::input::keyPressed("Escape") && engine::selection::obeysPointer();
  const bool back = pressed.Btn_B.triggered() || escapes;
  if (back) in.WasPressed.Btn_B.Reset();  // otherwise, the window below would close, too
  if (layer->object().isBelow(bestyLocs->object())) return readFilter(pressed, back);
  // The prey screen holds back all other input until it is closed.
  if (bestyDetails->windowShowed) {
    if (back) bestyDetails->Btn_ClosePreyScreen();
    return;
  }
  // The list must lie inside the innermost window. Otherwise the input belongs to a window above
  // it.
  if (!object().isBelow(layer->object())) return;
  if (back) return Back();
  if (bestyDetails->isShowed)
    readDetails(in);
  else
    readList(pressed);
}

void BasicListAdapterBestiary::Back() {
  bestyDetails->isShowed ? bestyDetails->HideBestiaryDetails() : Close();
}

void BasicListAdapterBestiary::Close() {
  // The list is used in several places, each with its own way out. A run comes first: there,
  // closing means going back to the inventory tab.
  if (const auto run = GameManager::Instance)
    run->InvTabs->ChangeTab(int(InventoryTabs::Tabs::INVENTORY));
  else if (BaseManager::Instance)
    BaseManager::Instance->ShowBestiary(false);
  else if (WorldManager::Instance)
    WorldManager::Instance->ShowBestiary(false);
  else
    BestiaryUI::Instance->HideBestiary();
}

// `back` comes separately because it also covers Escape, which is read apart from `pressed`.
void BasicListAdapterBestiary::readFilter(const InputDataTriggers& pressed, bool back) {
  if (!bestyLocs->isOpen()) return;
  if (back)
    bestyLocs->HideLocationsSelector();
  else if (pressed.Btn_A.triggered())
    bestyLocs->AcceptCheckmark(bestyLocs->selectedIndex);
  else if (pressed.Btn_Down.triggered() || pressed.Btn_Up.triggered())
    bestyLocs->SelectLocation(bestyLocs->selectedIndex + (pressed.Btn_Down.triggered() ? 1 : -1));
}

// In the bag, R1 turns the pages, so rewards are only reached with the arrow keys.
void BasicListAdapterBestiary::readList(const InputDataTriggers& pressed) {
  const bool hasR1 = !GameManager::Instance;
  // Read before the hold is updated, so R1 below goes by the state at the start of the frame.
  // While all rewards can be collected at once, a press does not collect a single one.
  const bool takesAll = IsCollectAllAvailable();
  if (hasR1) UpdateCollectAllR1Hold();
  if (pressed.Btn_R2.triggered() || pressed.Btn_L2.triggered()) {
    const int next = int(sortType) + (pressed.Btn_R2.triggered() ? 1 : -1);
    // The range is checked here because TopPanelButtonSelect clamps: with five columns, R2 on
    // column 4 would ask for 5, get 4 again and reverse the order.
    if (next >= 0 && next < int(topPanelButtons.size())) TopPanelButtonSelect(next);
  } else if (pressed.Btn_Y.triggered()) {
    // Choosing the current column again reverses its order.
    TopPanelButtonSelect(int(sortType));
  } else if (pressed.Btn_X.triggered()) {
    bestyLocs->ShowLocationsSelector();
    bestyLocs->SelectLocation(0);
  } else if (pressed.Btn_R1.triggered() && hasR1 && !takesAll) {
    TryCollectSelectedRankReward();
  }
}

// Arrow keys lead to the next creature or affix, while the focus stays on the creature's row.
void BasicListAdapterBestiary::readDetails(const InputData& in) {
  const InputDataTriggers& pressed = in.WasPressed;
  const Tabs tab = bestyDetails->tab;
  // CreatureSelect reloads the list, after which another row object may show the creature. So the
  // focus is set again by index.
  if (const auto row = rowAt(selectedIndex);
      row && KeyBinding::menusUseGamepad() && !row->selectButton->isSelected())
    engine::selection::set(&row->selectButton->object());
  // One branch runs per frame, the first that matches. The level slider comes last, so a held key
  // does not move it while another press is handled.
  if (pressed.Btn_L2.triggered() || pressed.Btn_R2.triggered())
    bestyDetails->SelectTab(int(tab) + (pressed.Btn_R2.triggered() ? 1 : -1));
  else if (pressed.Btn_Y.triggered() && tab == Tabs::description)
    bestyDetails->Btn_ShowPreyScreen();
  else if (pressed.Btn_X.triggered() && bestyDetails->resistsListIndicator->isUsable())
    bestyDetails->SwitchShowResist();
  else if (KeyBinding::menusUseGamepad() &&
           (pressed.Btn_Up.triggered() || pressed.Btn_Down.triggered()))
    step(pressed.Btn_Down.triggered() ? 1 : -1);
  else if (bestyDetails->detLvl_slider->object().isActiveInHierarchy())
    moveLevel(in);

  if (const float way = in.rotateDirection.y; way != 0) {
    const auto& scroll = *bestyDetails->scrollRootRect;
    // The part of the content that does not fit. Scroll values run from 0 to 1, so with a room of
    // 600, a `way` of 1 adds 12 / 600 = 0.02 per frame. If everything fits, there is nothing to
    // scroll or to divide by.
    const float room = scroll.content->realSize().y - scroll.viewport->realSize().y;
    if (room > 0)
      bestyDetails->scrollRootRect->value(
          {0, std::clamp(scroll.value().y + 12 * way / room, 0.f, 1.f)});
  }
  if (pressed.Btn_L1.triggered() && tab == Tabs::drop) bestyDetails->SelectItemTab_Next();
}

// Moves through the affixes on the upgrades tab and through the creatures on the other tabs. Both
// stop at the ends.
void BasicListAdapterBestiary::step(int direction) {
  if (bestyDetails->tab == Tabs::upgrades) {
    const auto rows = bestyDetails->affixRows();
    if (rows.empty()) return;
    upperIndex = std::clamp(upperIndex + direction, 0, int(rows.size()) - 1);
    return rows[std::size_t(upperIndex)]->OnPressUpgrade();
  }
  if (selectedIndex < 0) return;
  const int target = std::clamp(selectedIndex + direction, 0, int(SortedMobs.size()) - 1);
  // CreatureSelect refuses unknown creatures, so the list glides to such a row while the details
  // stay as they are.
  if (target != selectedIndex) CreatureSelect(target);
  CreatureSelectEvent(target);
}

// The divisor for the counter in `moveLevel`. The longer a key is held, the smaller it gets, and
// the more often the level changes.
int BasicListAdapterBestiary::nextKeySpeedIndex() const {
  return nextKeyEvent > 32   ? 1
         : nextKeyEvent > 25 ? 2
         : nextKeyEvent > 18 ? 3
         : nextKeyEvent > 9  ? 4
                             : 5;
}

void BasicListAdapterBestiary::moveLevel(const InputData& in) {
  if (!in.dir_left_pressed && !in.dir_right_pressed) {
    // One short of 5: the next press makes it 5, and as 5 % 5 is 0, the slider moves at once.
    // Holding the key then brings the steps closer together, until above 33 each frame moves it.
    nextKeyEvent = 4;
    return;
  }
  if (++nextKeyEvent % nextKeySpeedIndex() == 0)
    bestyDetails->detLvl_slider->value(bestyDetails->detLvl_slider->value() +
                                       (in.dir_right_pressed ? 1.f : -1.f));
}
