#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/kinds.h"

class ScriptManager;

// The voice of a tutorial: messages of several pages that are typed letter by letter, a short hint
// that pulses, and a hand that points at parts of the screen.
class TutorialNew : public engine::Component {
 public:
  // Clips of the right panel and of the left one
  std::string show = "tutorial_show", change = "tutorial_change", hide = "tutorial_hide";
  std::string showLeft = "tutorial_showLeft", changeLeft = "tutorial_changeLeft",
              hideLeft = "tutorial_hideLeft";

  // Authored
  engine::Ref<engine::Label> tutorialText, tutorialTextLeft, speaker, speakerLeft;
  engine::Ref<engine::SceneObject> Hand;
  engine::Ref<ScriptManager> Manager;  // hears when a message ends
  engine::Ref<engine::Label> tutMessage_Rich;
  engine::Ref<engine::Sound> sfx_showTutor, sfx_press;

  // State
  bool canClose = true;  // by the player
  std::vector<std::string> strs;
  int index = 0;
  bool right = false;
  bool showed = false;  // a page waits for the player
  bool _forcedDrawText = false;
  bool isShowed = false;  // the page is typed to its end
  engine::RoutineHandle DrawTextCoroutine;

  // Caches
  engine::Ref<engine::ClipPlayer> animator;
  engine::Ref<engine::Animator> tutMessageAnim;

  void created() override;
  void frame() override;
  void ShowMessage(std::vector<std::string> pages, bool canClose, bool right,
                   bool useDrawAnimation);
  void RequestMessage(bool closeAnyway);  // a press: types the page to its end, then turns it
  void DropMessage();                     // nobody hears that it has ended
  void ShowTutorialMessage(const std::string& text, float delay);
  void HideTutorialMessage();
  bool hintIsShown() const;
  void SetHandPosition(float x, float y, float angle);  // of a screen of 1280x800; turns it further

 private:
  std::string continueLine() const;
  std::string page() const { return strs.at(std::size_t(index)) + continueLine(); }
  void write(const std::string& text);
  void draw();
  engine::Routine DrawText(std::string text);
  engine::Routine turnPage();

  InputTypes device_{};  // that the continue line is about
};
