/*
 * Shows one badge per local player, with a device icon, a number and the colour of the hero class.
 * UpdateControllers reads the players from KeyBinding and passes icon, text and colour to SetValue
 * of each badge, which hides itself on an empty text. The canvas destroys its own object as soon
 * as it is created.
 */
#include "game/ui/kit/split_screen_canvas.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/prefs.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"

COMPONENT(SplitScreenPlayerController, _icon, _text, prevState)
COMPONENT(SplitScreenCanvas, _controllersPreviewRoot, _controllersPreview, _icon_gamepad,
          _icon_keyboard, _charsColors)

namespace texts = engine::texts;

void SplitScreenPlayerController::SetValue(const engine::Ref<engine::Picture>& newIcon,
                                           const std::string& newText, engine::Colour textColor) {
  object().setActive(!newText.empty());
  if (newText.empty()) {
    // Recorded so that the next text counts as a change and plays the punch.
    prevState = States::disabled;
    return;
  }
  _icon->object().setActive(bool(newIcon));
  // Without a new icon the old picture stays in place, hidden with its object.
  if (newIcon) _icon->picture = newIcon;
  _text->text(newText);
  _text->colour = textColor;
  const auto state = States(newIcon ? 1 : 2);
  // exchange() stores the new state and returns the old one. The punch therefore plays when a
  // hidden badge appears or its icon comes or goes, but not when just the text or colour changes.
  if (std::exchange(prevState, state) != state)
    engine::tween::punchScale(&object(), {0.1f, 0.1f}, 0.3f, 2, 0.3f);
}

void SplitScreenCanvas::created() { engine::destroy(engine::Ref(&object())); }

bool SplitScreenCanvas::IsActive() const { return object().isActiveInHierarchy(); }

void SplitScreenCanvas::ActivateView(bool value) { object().setActive(value); }

void SplitScreenCanvas::SetOffset(engine::Vec2 point) {
  // With both anchors on one point and no distance from it, the root keeps to that share of the
  // screen at any resolution. A point of 0.5, 0.5 is the middle.
  _controllersPreviewRoot->anchorMin = _controllersPreviewRoot->anchorMax = point;
  _controllersPreviewRoot->anchored = {};
}

void SplitScreenCanvas::UpdateControllers() {
  if (!KeyBinding::Instance) return;
  constexpr engine::Colour grey{0.5f, 0.5f, 0.5f, 1};
  // A badge's position in the list is also its player's index, so the list must be filled in
  // player order.
  for (int i = 0; i < std::ssize(_controllersPreview); ++i) {
    SplitScreenPlayerController& badge = *_controllersPreview[i];
    const engine::input::Player* player = KeyBinding::GetPlayer(i);
    // An empty text hides the badge, so all of them vanish while no player can connect.
    if (!KeyBinding::Instance->canConnectPlayer()) {
      badge.SetValue({}, "", grey);
    } else if (player && (i == 0 || KeyBinding::isSplitScreen())) {
      // Players count from 0 but are shown from 1. The first is shown even without split screen,
      // the others only with it.
      const std::string name =
          texts::format(texts::translate("Network/SplitScreen/PlayerIdShort"), {i + 1});
      // As an unsigned number, a negative class becomes huge, so it fails the size check below and
      // gets grey, like a class beyond the list.
      const auto hero = std::size_t(classOfPlayer(i));
      badge.SetValue(player->pads.empty() ? _icon_keyboard : _icon_gamepad,
                     player->playing ? "[" + name + "]" : name,
                     hero < _charsColors.size() ? _charsColors[hero] : grey);
    } else {
      badge.SetValue(
          {}, "- " + texts::lower(texts::translate("Network/SplitScreen/NotConnected")) + " -",
          grey);
    }
  }
  if (KeyBinding::isSplitScreen()) engine::scenes::keep(&object());
  get<engine::Canvas>()->order = KeyBinding::isSplitScreen() ? 2 : 1;
}
