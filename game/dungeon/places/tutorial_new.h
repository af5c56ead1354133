#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/kinds.h"

class ScriptManager;

// Shows the texts of a tutorial: messages with several pages that are typed letter by letter, a
// short pulsing hint, and a hand that points at parts of the screen.
class TutorialNew : public engine::Component {
 public:
  // Clips of the right and the left panel
  std::string show = "tutorial_show", change = "tutorial_change", hide = "tutorial_hide";
  std::string showLeft = "tutorial_showLeft", changeLeft = "tutorial_changeLeft",
              hideLeft = "tutorial_hideLeft";

  // Set in the scene
  engine::Ref<engine::Label> tutorialText, tutorialTextLeft, speaker, speakerLeft;
  engine::Ref<engine::SceneObject> Hand;
  engine::Ref<ScriptManager> Manager;  // told when a message ends
  engine::Ref<engine::Label> tutMessage_Rich;
  engine::Ref<engine::Sound> sfx_showTutor, sfx_press;

  // State
  bool canClose = true;  // whether the player may close it
  std::vector<std::string> strs;
  int index = 0;
  bool right = false;
  bool showed = false;  // a page is waiting for the player
  bool _forcedDrawText = false;
  bool isShowed = false;  // the page is completely typed
  engine::RoutineHandle DrawTextCoroutine;

  // Caches
  engine::Ref<engine::ClipPlayer> animator;
  engine::Ref<engine::Animator> tutMessageAnim;

  void created() override;
  void frame() override;
  void ShowMessage(std::vector<std::string> pages, bool canClose, bool right,
                   bool useDrawAnimation);
  void RequestMessage(bool closeAnyway);  // for a press: completes the page, or turns it
  void DropMessage();                     // closes it without telling the manager
  void ShowTutorialMessage(const std::string& text, float delay);
  void HideTutorialMessage();
  bool isHintShown() const;
  void SetHandPosition(float x, float y, float angle);  // on 1280 x 800; adds to the angle

 private:
  std::string continueLine() const;
  std::string page() const { return strs.at(std::size_t(index)) + continueLine(); }
  void write(const std::string& text);
  void draw();
  engine::Routine DrawText(std::string text);
  engine::Routine turnPage();

  InputTypes device_{};  // the device in the "continue" line
};
