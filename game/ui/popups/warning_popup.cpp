#include "game/ui/popups/warning_popup.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(WarningPopup, panel, _txt_message, _btn_cancel, _btn_confirm, _sfx_warningShow,
          _sfx_warningHide, Btn_Confirm, Btn_Cancel)

using engine::Ref;

namespace {

constexpr float below = -800;  // y of the panel when it is hidden

void fade(const WarningPopup& popup, float alpha) {
  const auto group = popup.get<engine::CanvasGroup>();
  engine::tween::kill(group);
  if (alpha > 0)
    engine::tween::fade(group, alpha, 0.1f);
  else
    engine::tween::fade(group, alpha, 0.3f).ease(engine::Ease::InQuad);
}

}  // namespace

void WarningPopup::created() {
  const auto faceOf = [](const Ref<engine::Button>& button) {
    return Face{button->get<engine::Image>()->picture, button->pressedPicture};
  };
  _def_Cancel = faceOf(_btn_cancel);
  _def_Confirm = faceOf(_btn_confirm);
}

void WarningPopup::put(const Ref<engine::Button>& button, const Face& face,
                       const std::string& caption) {
  button->normalPicture = face.normal;
  button->pressedPicture = face.pressed;
  button->interactable(true);
  button->object().getInChildren<engine::Label>()->text(caption);
}

void WarningPopup::ShowWarning(const std::string& text, const std::string& cancel,
                               const std::string& confirm, std::function<void()> onCancel,
                               std::function<void()> onConfirm, bool hideOnConfirm,
                               bool reverseBtnsColor) {
  object().setActive(true);
  get<WindowLayer>()->open();
  _isActive = true;
  fade(*this, 1);
  _txt_message->text(text);
  const bool isSwapped = reverseBtnsColor && !KeyBinding::menusUseGamepad();  // A confirms
  put(_btn_cancel, isSwapped ? _def_Confirm : _def_Cancel, cancel);
  put(_btn_confirm, isSwapped ? _def_Cancel : _def_Confirm, confirm);
  _onCancel = std::move(onCancel);
  _onConfirm = std::move(onConfirm);
  _hideOnConfirm = hideOnConfirm;

  engine::tween::kill(panel);
  panel->localPosition({});
  panel->localScale(1);
  engine::tween::punchScale(panel, {0.25f, 0.25f}, 0.3f, 4, 0.4f);
  engine::selection::clear();
  show::menuSound(_sfx_warningShow);
}

// onConfirm may ask another question, which must stay open.
void WarningPopup::Btn_Confirm() {
  if (!_isActive || !WindowLayer::wasRead()) return;
  const bool hides = _hideOnConfirm;
  if (const auto act = _onConfirm) act();
  if (hides) Hide();
}

void WarningPopup::Btn_Cancel() {
  if (!_isActive || (_onCancel && !WindowLayer::wasRead())) return;
  if (const auto act = _onCancel) act();
  Hide();
}

// With a gamepad, A and B answer directly, so nothing is selected. For a keyboard, something must
// be. Players can change between them at any time.
void WarningPopup::frame() {
  if (!_isActive) return;
  if (!KeyBinding::menusUseGamepad()) {
    if (!engine::selection::last()) engine::selection::set(&_btn_cancel->object());
  } else {
    engine::selection::clear();
    if (get<WindowLayer>()->pressed().Btn_A.triggered()) Btn_Confirm();
  }
}

void WarningPopup::Hide() {
  _isActive = false;
  fade(*this, 0);
  engine::tween::kill(panel);
  engine::tween::moveLocal(panel, {panel->localPosition().x, below}, 0.3f)
      .delay(0.05f)
      .onEnd([this] { object().setActive(false); });
  KeyBinding::Vibrate(0.3f, 0.05f, true, KeyBinding::actingPlayer);
  get<WindowLayer>()->close();
  show::menuSound(_sfx_warningHide);
}
