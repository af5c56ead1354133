#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"

enum class InEditor_ConfirmPopupStyle : int {
  PositiveConfirm,
  DestructiveConfirm,
  UnsavedChangesThreeChoice
};

// A question above the whole editor, to be answered with its buttons. Part of the scene, and
// inactive while there is no question. A new question replaces the last one.
class InEditor_UI_ConfirmPopup : public engine::Component {
 public:
  using Action = std::function<void()>;
  using Style = InEditor_ConfirmPopupStyle;
  enum class PopupMode : int { TwoButton, ThreeButton };

  // Authored
  engine::Ref<engine::CanvasGroup> overlayCanvasGroup;  // darkens the editor
  engine::Ref<engine::RectTransform> panelRoot;
  engine::Ref<engine::Label> txt_message, txt_confirmLabel, txt_cancelLabel;
  engine::Ref<engine::Button> btn_confirm, btn_cancel, btn_third;  // pale pictures to be tinted
  engine::Ref<engine::Label> txt_thirdLabel;

  // Colours of buttons. The first, fourth and fifth are only for buttons without a picture.
  engine::Colour _colorConfirmPositive{0.25f, 0.72f, 0.38f, 1};
  engine::Colour _colorConfirmDestructive{0.78f, 0.22f, 0.22f, 1};
  engine::Colour _colorCancelSafe{0.25f, 0.72f, 0.38f, 1};
  engine::Colour _colorCancelAbort{0.78f, 0.22f, 0.22f, 1};
  engine::Colour _colorThirdNeutral{0.55f, 0.55f, 0.55f, 1};

  // Animation: seconds, scales and opacity
  float overlayFadeSeconds = 0.1f, overlayShownAlpha = 0.52f;
  float panelEnterSeconds = 0.12f, panelExitSeconds = 0.09f, panelHiddenScale = 0.93f;
  float panelShowPunchStrength = 0.04f, panelShowPunchSeconds = 0.12f;
  int panelShowPunchVibrato = 6;
  float panelHidePunchStrength = 0.025f, panelHidePunchSeconds = 0.08f;

  void Show(const std::string& message, const std::string& confirmText,
            const std::string& cancelText, const Action& onConfirm, const Action& onCancel = {},
            Style style = Style::PositiveConfirm);
  void ShowThreeChoice(const std::string& message, const std::string& applyText,
                       const std::string& discardText, const std::string& cancelText,
                       const Action& onApply, const Action& onDiscard, const Action& onCancel = {},
                       Style style = Style::UnsavedChangesThreeChoice);
  void ForceClose();  // without an answer

  void created() override;
  void destroyed() override { KillTweens(); }

 private:
  void HandleConfirmClicked() { answer(_onConfirm); }
  void HandleCancelClicked() { answer(_onCancel); }
  void HandleThirdClicked();
  void answer(const Action& chosen);
  void ask(const std::string& message, Style style);
  void CapturePrefabButtonColors();
  void ApplyButtonStyle(Style style);
  void SetThirdButtonVisible(bool visible);
  void PlayShowAnimation();
  void PlayPanelShowPunch();
  void PlayHideThenDeactivate();
  void blockPointer(bool on);
  void finishHiding();
  void ClearCallbacks();
  void KillTweens();

  PopupMode _mode = PopupMode::TwoButton;
  Action _onConfirm, _onCancel, _onThird;
  engine::Colour _prefabConfirmColor, _prefabCancelColor, _prefabThirdColor;
  bool _prefabColorsCaptured = false;
  int asked_ = 0;  // number of questions so far
};
