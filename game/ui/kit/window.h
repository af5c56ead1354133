#pragma once

#include "engine/core/component.h"

// Opens and closes a window with its animation, also during a pause. For a window that opens over
// another one, switch the first three options off: otherwise, closing it leads back to the game.
class QDUI_Controller : public engine::Component {
 public:
  // What closing the window also does
  bool changeTimeScale_Hide = true;          // returns to the game and ends the pause
  bool changeGameManagerState_Hide = false;  // returns to the game
  bool hideGoldAndGems = true;
  bool saveOnClose = false;

  bool show = false;                    // false as soon as the window starts closing
  engine::Ref<engine::SceneObject> UI;  // the window's content

  void Show();
  void PlayShowAnimation();
  void Hide();
  engine::Routine SetTimeToNormal();

  void created() override;
  void enabled() override;
};

// A window that is closed when the game continues.
class TempUiLayer : public engine::Component {
 public:
  virtual void Btn_Close() = 0;
};
