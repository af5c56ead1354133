/*
 * Asks a question with two or three answers and runs the callback of the chosen one. Both ways of
 * asking store callbacks and labels first, then share the steps that set the message, colour the
 * buttons and start the opening animation. An answer takes its callback out of the stored state,
 * runs it and plays the closing animation, which deactivates the object at its end. A counter of
 * questions tells whether the callback has asked a new one, in which case the popup stays. Closing
 * by force skips both callbacks and animation.
 */
#include "game/editor/forms/confirm_popup.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_ConfirmPopup, overlayCanvasGroup, panelRoot, txt_message, txt_confirmLabel,
          txt_cancelLabel, btn_confirm, btn_cancel, btn_third, txt_thirdLabel,
          _colorConfirmPositive, _colorConfirmDestructive, _colorCancelSafe, _colorCancelAbort,
          _colorThirdNeutral, overlayFadeSeconds, overlayShownAlpha, panelEnterSeconds,
          panelExitSeconds, panelHiddenScale, panelShowPunchStrength, panelShowPunchSeconds,
          panelShowPunchVibrato, panelHidePunchStrength, panelHidePunchSeconds)

using engine::Ref;
using Popup = InEditor_UI_ConfirmPopup;
namespace tween = engine::tween;

namespace {

void write(const Ref<engine::Label>& label, const std::string& text, const char* otherwise) {
  // An empty text selects the default, which is a translation key. A given text goes through
  // inPlayersLanguage instead.
  if (label)
    label->text(text.empty() ? engine::texts::translate(otherwise) : inPlayersLanguage(text));
}

Ref<engine::Image> faceOf(const Ref<engine::Button>& button) {
  if (!button) return {};
  // The button's own graphic is preferred if it is an image. Otherwise an image on the button's
  // object is used, and the result may be null.
  const auto face = button->graphic ? engine::as<engine::Image>(button->graphic) : nullptr;
  return face ? face : button->get<engine::Image>();
}

engine::Colour ReadButtonColor(const Ref<engine::Button>& button, engine::Colour fallback) {
  const auto face = faceOf(button);
  return face ? face->colour : fallback;
}

void SetButtonColor(const Ref<engine::Button>& button, engine::Colour color) {
  if (const auto face = faceOf(button)) face->colour = color;
}

}  // namespace

void Popup::created() {
  // Has to run before any style is applied, while the buttons still have their original colours.
  CapturePrefabButtonColors();
  if (overlayCanvasGroup) overlayCanvasGroup->alpha = 0;
  const auto bind = [this](const Ref<engine::Button>& button, void (Popup::*handler)()) {
    if (!button) return;
    // Removing first keeps a single subscription if this runs again, so one click does not answer
    // twice.
    button->onClick.remove(this, handler);
    button->onClick.add(this, handler);
  };
  bind(btn_confirm, &Popup::HandleConfirmClicked);
  bind(btn_cancel, &Popup::HandleCancelClicked);
  bind(btn_third, &Popup::HandleThirdClicked);
}

// --- Questions ---

void Popup::Show(const std::string& message, const std::string& confirmText,
                 const std::string& cancelText, const Action& onConfirm, const Action& onCancel,
                 Style style) {
  _mode = PopupMode::TwoButton;
  _onConfirm = onConfirm;
  _onCancel = onCancel;
  _onThird = {};
  SetThirdButtonVisible(false);
  write(txt_confirmLabel, confirmText, "UI/Forms/OK");
  write(txt_cancelLabel, cancelText, "UI/Forms/Cancel");
  ask(message, style);
}

void Popup::ShowThreeChoice(const std::string& message, const std::string& applyText,
                            const std::string& discardText, const std::string& cancelText,
                            const Action& onApply, const Action& onDiscard, const Action& onCancel,
                            Style style) {
  // Without a third button the question shrinks to discard or cancel, and the message gains a
  // paragraph about it. Confirm then runs onDiscard, onApply cannot be chosen, and the requested
  // style gives way to the destructive one.
  if (!btn_third)
    return Show(message + "\n\n" + engine::texts::translate("UI/Forms/DiscardUnsaved"), discardText,
                cancelText, onDiscard, onCancel, Style::DestructiveConfirm);
  _mode = PopupMode::ThreeButton;
  _onConfirm = onApply;
  _onCancel = onCancel;
  // Discarding sits on the third button here, while in the two-button form above it sits on
  // confirm.
  _onThird = onDiscard;
  SetThirdButtonVisible(true);
  write(txt_confirmLabel, applyText, "UI/Forms/ApplyChanges");
  write(txt_thirdLabel, discardText, "UI/Forms/Discard");
  write(txt_cancelLabel, cancelText, "UI/Forms/Cancel");
  ask(message, style);
}

void Popup::ask(const std::string& message, Style style) {
  if (txt_message) txt_message->text(inPlayersLanguage(message));
  ApplyButtonStyle(style);
  PlayShowAnimation();
}

// --- Colours ---

void Popup::CapturePrefabButtonColors() {
  // Only the first call reads the colours. A later one could pick up colours set by a style and
  // take them for the originals.
  if (std::exchange(_prefabColorsCaptured, true)) return;
  _prefabConfirmColor = ReadButtonColor(btn_confirm, _colorConfirmPositive);
  _prefabCancelColor = ReadButtonColor(btn_cancel, _colorCancelAbort);
  _prefabThirdColor = ReadButtonColor(btn_third, _colorThirdNeutral);
}

void Popup::ApplyButtonStyle(Style style) {
  CapturePrefabButtonColors();
  if (style == Style::DestructiveConfirm) {
    SetButtonColor(btn_confirm, _colorConfirmDestructive);
    SetButtonColor(btn_cancel, _colorCancelSafe);
  } else if (style == Style::UnsavedChangesThreeChoice) {
    // Here the third button discards, so it gets the destructive colour and confirm keeps its
    // original one.
    SetButtonColor(btn_confirm, _prefabConfirmColor);
    SetButtonColor(btn_cancel, _colorCancelSafe);
    SetButtonColor(btn_third, _colorConfirmDestructive);
  } else {
    SetButtonColor(btn_confirm, _prefabConfirmColor);
    SetButtonColor(btn_cancel, _prefabCancelColor);
    SetButtonColor(btn_third, _prefabThirdColor);
  }
}

void Popup::SetThirdButtonVisible(bool visible) {
  if (btn_third) btn_third->object().setActive(visible);
}

// --- Answers ---

void Popup::HandleThirdClicked() {
  // The mode returns to two buttons as soon as an answer is taken, so another click on this button
  // during the closing animation does nothing.
  if (_mode == PopupMode::ThreeButton) answer(_onThird);
}

// Stays open if the callback has asked another question.
void Popup::answer(const Action& chosen) {
  // Copied because the argument refers to one of the members that the next line empties.
  const Action act = chosen;
  // Cleared before the call, not after it, so that callbacks stored by a new question are kept.
  ClearCallbacks();
  const int asked = asked_;
  if (act) act();
  // If the counter was 3 and the callback asks again, it is now 4 and the popup stays open. If it
  // is still 3, the popup closes.
  if (asked == asked_) PlayHideThenDeactivate();
}

void Popup::ClearCallbacks() {
  _onConfirm = _onCancel = _onThird = {};
  _mode = PopupMode::TwoButton;
}

void Popup::ForceClose() {
  // No callback runs, not even the one for cancelling, so the caller of the question gets no
  // answer.
  ClearCallbacks();
  KillTweens();
  if (overlayCanvasGroup) overlayCanvasGroup->alpha = 0;
  if (panelRoot) panelRoot->object().localScale(panelHiddenScale);
  finishHiding();
}

// --- Animation ---

void Popup::PlayShowAnimation() {
  ++asked_;
  // A closing animation may still be running, and its end would deactivate the popup under the new
  // question.
  KillTweens();
  object().setActive(true);
  if (overlayCanvasGroup) {
    overlayCanvasGroup->alpha = 0;
    // The pointer is blocked from the start, while the overlay is still transparent, so clicks do
    // not reach what lies behind it.
    blockPointer(true);
    tween::fade(overlayCanvasGroup, overlayShownAlpha, overlayFadeSeconds);
  }
  if (!panelRoot) return;
  const Ref<engine::SceneObject> panel = &panelRoot->object();
  panel->setActive(true);
  panel->localScale(panelHiddenScale);
  // The punch waits for the end of this tween, because both change the scale of the same panel.
  tween::scale(panel, {1, 1}, panelEnterSeconds).ease(engine::Ease::OutQuad).onEnd([this] {
    PlayPanelShowPunch();
  });
}

void Popup::PlayPanelShowPunch() {
  // A strength or duration of zero or less turns the punch off.
  if (!panelRoot || panelShowPunchStrength <= 0 || panelShowPunchSeconds <= 0) return;
  tween::punchScale(&panelRoot->object(), {panelShowPunchStrength, panelShowPunchStrength},
                    panelShowPunchSeconds, panelShowPunchVibrato, 0.55f);
}

void Popup::PlayHideThenDeactivate() {
  KillTweens();
  // The fade lasts at least 0.01 seconds, even if the exit time is zero or negative.
  if (overlayCanvasGroup) tween::fade(overlayCanvasGroup, 0, std::max(panelExitSeconds, 0.01f));
  // Without a panel there is no scale tween whose end could finish the hiding, so it is finished
  // at once.
  if (!panelRoot) return finishHiding();
  const Ref<engine::SceneObject> panel = &panelRoot->object();
  const bool punches = panelHidePunchStrength > 0 && panelHidePunchSeconds > 0;
  if (punches)
    tween::punchScale(panel, {panelHidePunchStrength, panelHidePunchStrength},
                      panelHidePunchSeconds, 3, 0.45f);
  // The shrinking starts after the punch. With a punch of 0.1 and an exit of 0.2 seconds, the
  // object is deactivated after 0.3 seconds, although the overlay has faded by 0.2.
  tween::scale(panel, {panelHiddenScale, panelHiddenScale}, panelExitSeconds)
      .delay(punches ? panelHidePunchSeconds : 0)
      .ease(engine::Ease::InQuad)
      .onEnd([this] { finishHiding(); });
}

void Popup::blockPointer(bool on) {
  if (overlayCanvasGroup) overlayCanvasGroup->blocksPointer = overlayCanvasGroup->interactable = on;
}

void Popup::finishHiding() {
  // Released before the object is deactivated, so the overlay is left with neither flag set. The
  // next question sets both again.
  blockPointer(false);
  SetThirdButtonVisible(false);
  object().setActive(false);
}

void Popup::KillTweens() {
  tween::kill(&object());
  // Tweens are ended by target. The fades run on the overlay and the scaling on the panel, so each
  // needs its own call.
  if (overlayCanvasGroup) tween::kill(overlayCanvasGroup);
  if (panelRoot) tween::kill(&panelRoot->object());
}
