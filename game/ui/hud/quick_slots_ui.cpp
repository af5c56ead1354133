/*
 * Fills a row of slot widgets from a hero's usable items and passes clicks on them to the input
 * manager. PlayerQuickSlotsUI::UpdateSlots drives it: it hides the widgets that the hero has no
 * slot for and gives each remaining one its item, its look and its gamepad hints, in that order.
 * UpdateSlot also stores the player and the index in the widget, which the button, the per-frame
 * check of the right stick and the pointer filter read later.
 */
#include "game/ui/hud/quick_slots_ui.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/quick_slots.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/ui/kit/display.h"

COMPONENT(PlayerQuickSlot, img_bg, img_icon, txt_number, txt_count, img_gmpd_useIcon,
          img_gmpd_arrowLeft, img_gmpd_arrowRight, _playerID, _index, color_empty, color_notEmpty,
          colorIcon_selected, colorIcon_notSelected, vectorSize_def, vectorSize_selectedSlot,
          vectorSize_notSelectedSlot, Btn_UseSlot)
COMPONENT(PlayerQuickSlotsUI, quickSlots)
COMPONENT(UsableSlot, icon, cd, countText, SlotBtn, curCD)

using engine::Ref;

namespace {

// The range excludes `end`, so an empty range gives false. That is why the first slot never gets a
// left arrow and the last never gets a right one.
bool anyFilled(const Character& hero, int from, int end) {
  for (int i = from; i < end; ++i)
    if (hero.isQuickSlotFilled(i)) return true;
  return false;
}

void show(const Ref<engine::Image>& image, bool on) {
  if (image) image->setEnabled(on);
}

}  // namespace

// --- One slot ---

void PlayerQuickSlot::UpdateSlot(Ref<SO_ItemUsable> item, int slotIndex, int playerID) {
  // Stored before the return for empty slots, because Btn_UseSlot, frame and the row's accepts
  // need them for those too.
  _playerID = playerID;
  _index = slotIndex;
  img_bg->colour = item ? color_notEmpty : color_empty;
  img_bg->catchesPointer = bool(item);  // an empty slot would only block attacks
  show(img_icon, bool(item));
  display::show(txt_number, bool(item));
  display::show(txt_count, item && item->count > 1);
  // The old picture and texts stay in the hidden parts until the next item overwrites them.
  if (!item) return show(img_gmpd_useIcon, false);
  img_icon->picture = item->Icon;
  const bool hasKeys = KeyBinding::Instance->InputType(playerID) == InputTypes::PC;
  // Action names count from 1: slot 0 has the action "SlotsQuick1".
  const std::string action = "SlotsQuick" + std::to_string(slotIndex + 1);
  display::write(txt_number, hasKeys ? glyphs::keyName(action) : "");
  if (const auto* use = glyphs::bindingOf(playerID, "GamepadUseSlot", true);
      use && img_gmpd_useIcon)
    img_gmpd_useIcon->picture = glyphs::pictureOf(*use);
  display::write(txt_count, std::to_string(item->count));
}

void PlayerQuickSlot::UpdateGamepadUI_IconColor(bool gamepadMod, bool selectedSlot) {
  const bool fades = gamepadMod && !selectedSlot;
  img_icon->colour = fades ? colorIcon_notSelected : colorIcon_selected;
  // Without a gamepad, all icons have the default size. With one, the selected icon grows and the
  // others shrink.
  img_icon->get<engine::RectTransform>()->size = fades        ? vectorSize_notSelectedSlot
                                                 : gamepadMod ? vectorSize_selectedSlot
                                                              : vectorSize_def;
}

void PlayerQuickSlot::UpdateGamepadUI(bool arrowLeft, bool arrowRight, bool useIcon) {
  show(img_gmpd_arrowLeft, arrowLeft);
  show(img_gmpd_arrowRight, arrowRight);
  show(img_gmpd_useIcon, useIcon);
}

void PlayerQuickSlot::ForceShowGamepadUI(bool on) { show(img_gmpd_useIcon, on); }

void PlayerQuickSlot::Btn_UseSlot() {
  if (PlayerInputManager::Instance) PlayerInputManager::Instance->UseSlotButton(_playerID, _index);
}

// While the player aims with the right stick, the button does nothing, so its icon is hidden.
void PlayerQuickSlot::frame() {
  // Changes only the opacity, so whether the icon is enabled remains the decision of
  // UpdateGamepadUI.
  if (img_gmpd_useIcon && KeyBinding::Instance)
    img_gmpd_useIcon->colour.a = KeyBinding::Instance->InputData(_playerID).RStickActive ? 0 : 1;
}

// --- The row ---

void PlayerQuickSlotsUI::UpdateSlots(Ref<Character> character, int curUsableIndex) {
  // Without a hero, only the number of visible slots is set; their contents stay as they were.
  const int size = character ? character->usablesSize : quickSlotsOfFortress();
  const auto controller = character ? as<PlayerController>(character->ctrl) : nullptr;
  const int player = controller ? controller->playerID() : 0;
  const bool gamepad = KeyBinding::Instance && KeyBinding::Instance->UsesGamepad(player);
  for (int s = 0; s < int(quickSlots.size()); ++s) {
    const Ref<PlayerQuickSlot>& slot = quickSlots[std::size_t(s)];
    if (!slot) continue;
    slot->object().setActive(s < size);
    if (s >= size || !character) continue;
    const Character& hero = *character;
    const bool filled = hero.isQuickSlotFilled(s), chosen = s == curUsableIndex;
    slot->UpdateSlot(filled ? hero.usables[std::size_t(s)] : nullptr, s, player);
    // An empty slot gets the unselected look even if it is the chosen one.
    slot->UpdateGamepadUI_IconColor(gamepad, chosen && filled);
    // Example: of 4 slots, 0 and 3 are filled and 1 is chosen. Both arrows appear, as [0, 1) and
    // [2, 4) each have an item, but the use icon does not, as slot 1 is empty.
    if (gamepad && chosen)
      slot->UpdateGamepadUI(anyFilled(hero, 0, s), anyFilled(hero, s + 1, size), filled);
    else
      slot->UpdateGamepadUI(false, false, false);
    // A single slot leaves nothing to choose, so its icon appears whatever curUsableIndex is. This
    // must follow the calls above, which would hide it again.
    if (gamepad && size == 1 && filled) slot->ForceShowGamepadUI(true);
  }
}

// The first slot stands for the whole row, since UpdateSlots gives the same player to each slot
// that it fills. The row must not be empty.
bool PlayerQuickSlotsUI::accepts(engine::Vec2 screen) const {
  return PlayerInputManager::isForButtons(quickSlots.at(0)->_playerID, screen);
}

// Searches each frame until there is a hero, and then keeps it.
void UsableSlot::frame() {
  if (!character) character = engine::findFirst<Character>();
}
