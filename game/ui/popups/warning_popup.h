#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"

// Asks the player to confirm something.
class WarningPopup : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> panel;  // slides in and out
  engine::Ref<engine::Label> _txt_message;
  engine::Ref<engine::Button> _btn_cancel, _btn_confirm;
  engine::Ref<engine::Sound> _sfx_warningShow, _sfx_warningHide;

  void created() override;
  void frame() override;
  bool IsActive() const { return _isActive && object().isActiveInHierarchy(); }
  // Captions are already translated. reverseBtnsColor swaps the look of the buttons, so that nobody
  // confirms a second question by habit.
  void ShowWarning(const std::string& text, const std::string& cancel, const std::string& confirm,
                   std::function<void()> onCancel, std::function<void()> onConfirm,
                   bool hideOnConfirm, bool reverseBtnsColor);
  void onCancel(std::function<void()> act) { _onCancel = std::move(act); }  // for this question
  void Btn_Confirm();
  void Btn_Cancel();
  void Hide();

 private:
  struct Face {
    engine::Ref<engine::Picture> normal, pressed;
  };
  static void put(const engine::Ref<engine::Button>& button, const Face& face,
                  const std::string& caption);

  Face _def_Cancel, _def_Confirm;
  std::function<void()> _onCancel, _onConfirm;
  bool _hideOnConfirm = true;
  bool _isActive = false;
};
