#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/scenario/model/enums.h"

class QD_ScenarioCustomMenuButtonView;
class QD_ScenarioCustomMenuController;

// A menu of a player-made map: title, description and a column of buttons. The background stays for
// a moment when the menu closes, or while something loads behind it.
class QD_ScenarioCustomMenuPanelView : public engine::Component {
 public:
  using Done = std::function<void()>;
  using Buttons = std::vector<engine::Ref<engine::Button>>;

  // Authored
  engine::Ref<engine::SceneObject> _panelRoot;  // active while the menu is open; empty: this object
  engine::Ref<engine::Image> _backgroundImage;  // blocks the pointer
  engine::Ref<engine::SceneObject> _contentRoot;
  float _backgroundCloseFadeDuration = 0.35f;  // seconds
  engine::Ref<engine::Label> _titleText, _descriptionText;
  engine::Ref<engine::SceneObject> _buttonsContent;
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<engine::SceneObject> leaveButton;  // only visible if the menu can be closed
  float mostListHeight = 440;

  engine::Colour _backgroundColorTarget;  // while the menu is open
  engine::Event<> onLeft;                 // closed without a choice

  void created() override;
  void lateFrame() override;

  engine::Ref<engine::SceneObject> PanelRoot();
  engine::Ref<engine::Image> BackgroundImage() const { return _backgroundImage; }
  engine::Ref<engine::Label> TitleText() const { return _titleText; }
  engine::Ref<engine::Label> DescriptionText() const { return _descriptionText; }
  engine::Ref<engine::SceneObject> ButtonsContent() const { return _buttonsContent; }
  engine::Ref<engine::ScrollView> ScrollRect() const { return _scrollRect; }
  bool IsCloseAnimating() const { return _closeFadeRoutine.running(); }

  void SetBackgroundColor(engine::Colour colour);
  void PrepareForOpen();
  void HideContentKeepBackground();
  void CloseWithBackgroundFade(Done onComplete = {});
  void CancelCloseAnimation();
  void ResetAfterClose();  // prepares for the next opening
  void ApplyToController(QD_ScenarioCustomMenuController& controller);

  // Adds a copy of `model` below the other buttons. The list scrolls if there are many.
  engine::Ref<QD_ScenarioCustomMenuButtonView> addButton(
      const engine::Ref<engine::SceneObject>& model);

  // Arrow keys move up and down the column. With a gamepad, a button is selected at once.
  void ApplyGamepadNavigation();
  void CancelGamepadSelection();
  Buttons CollectMenuButtons() const;
  static void ConfigureVerticalExplicitNavigation(const Buttons& buttons);
  static bool ShouldSelectFirstButtonForGamepad();
  static engine::Ref<engine::Button> FindFirstSelectableButton(const Buttons& buttons);

  // With the close button, a click beside the window, or B.
  void allowLeaving(bool on);
  void Leave();

 private:
  void show(bool content);
  void CompleteClose(const Done& onComplete);
  engine::Routine BackgroundCloseFadeRoutine(Done onComplete);
  engine::Routine SelectButtonDeferred(engine::Ref<engine::Button> button);

  engine::RoutineHandle _closeFadeRoutine, _selectButtonRoutine;
  bool canLeave = false;
};

// A button of the menu.
class QD_ScenarioCustomMenuButtonView : public engine::Component {
 public:
  using Presets = QD_CustomMenuButtonColorPreset;

  engine::Ref<engine::Button> _button;
  engine::Ref<engine::Image> _background;  // shows the colour of the preset
  engine::Ref<engine::Label> _label, _disabledReason, _costsLine;
  engine::Ref<engine::Image> _icon;

  void created() override { findParts(); }

  void Bind(int authorIndex, const std::string& buttonId, const std::string& labelText,
            const std::string& disabledReason, const std::string& costsDisplay, Presets colorPreset,
            bool interactable, const std::string& iconId, std::function<void(int)> onClicked);
  const std::string& ButtonId() const { return _buttonId; }
  void ApplyColorPreset(Presets preset, bool interactable);
  void ApplyIcon(const std::string& iconId);
  static engine::Colour ResolveIconTint(const std::string& iconId);
  void OnButtonClicked();

 private:
  void findParts();

  int _authorIndex = 0;  // index of its row in the action
  std::string _buttonId;
  std::function<void(int)> _onClicked;
};
