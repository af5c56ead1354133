#pragma once

#include "engine/core/component.h"

// Opens and closes a window with its animation, also while time stands still. A window that opens
// over another one switches the three options off that reach beyond it, or it closes them all.
class QDUI_Controller : public engine::Component {
 public:
  // What closing does besides
  bool changeTimeScale_Hide = true;          // back to the game, and time runs again
  bool changeGameManagerState_Hide = false;  // back to the game
  bool hideGoldAndGems = true;
  bool saveOnClose = false;

  bool show = false;                    // counts as open: no longer while it is closing
  engine::Ref<engine::SceneObject> UI;  // the content

  void Show();
  void PlayShowAnimation();
  void Hide();
  engine::Routine SetTimeToNormal();

  void created() override;
  void enabled() override;
};

// A window that lasts only as long as its moment: going back to the game closes it.
class TempUiLayer : public engine::Component {
 public:
  virtual void Btn_Close() = 0;
};
