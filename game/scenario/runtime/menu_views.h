#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/scenario/model/enums.h"

class QD_ScenarioCustomMenuButtonView;
class QD_ScenarioCustomMenuController;

// A menu over an own map: title, description and a column of buttons. Its background stays for a
// moment when it closes, and also when the content is hidden while something loads behind it.
class QD_ScenarioCustomMenuPanelView : public engine::Component {
 public:
  using Done = std::function<void()>;
  using Buttons = std::vector<engine::Ref<engine::Button>>;

  // Authored
  engine::Ref<engine::SceneObject> _panelRoot;  // shown while it is open; none: its own object
  engine::Ref<engine::Image> _backgroundImage;  // keeps the pointer from the game
  engine::Ref<engine::SceneObject> _contentRoot;
  float _backgroundCloseFadeDuration = 0.35f;  // seconds
  engine::Ref<engine::Label> _titleText, _descriptionText;
  engine::Ref<engine::SceneObject> _buttonsContent;
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<engine::SceneObject> leaveButton;  // shown where one may leave
  float mostListHeight = 440;

  engine::Colour _backgroundColorTarget;  // while it is open
  engine::Event<> onLeft;                 // without a choice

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
  void ResetAfterClose();  // ready for the next opening
  void ApplyToController(QD_ScenarioCustomMenuController& controller);

  // A copy of the model below the others. Many buttons scroll.
  engine::Ref<QD_ScenarioCustomMenuButtonView> addButton(
      const engine::Ref<engine::SceneObject>& model);

  // Arrows lead up and down the column; gamepads find a button selected.
  void ApplyGamepadNavigation();
  void CancelGamepadSelection();
  Buttons CollectMenuButtons() const;
  static void ConfigureVerticalExplicitNavigation(const Buttons& buttons);
  static bool ShouldSelectFirstButtonForGamepad();
  static engine::Ref<engine::Button> FindFirstSelectableButton(const Buttons& buttons);

  // By its close button, a press beside the window, or B.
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

// One of its buttons.
class QD_ScenarioCustomMenuButtonView : public engine::Component {
 public:
  using Presets = QD_CustomMenuButtonColorPreset;

  engine::Ref<engine::Button> _button;
  engine::Ref<engine::Image> _background;  // has the colour of the preset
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

  int _authorIndex = 0;  // of its row in the action
  std::string _buttonId;
  std::function<void(int)> _onClicked;
};
