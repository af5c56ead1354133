#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

struct Tutorial {
  std::string tutID;
  std::vector<std::string> tutTexts;
};

// An older way to explain things: pages that a tap turns, while time stands still. Only the sandbox
// still has it.
class TutorialManager : public engine::Component {
 public:
  engine::Ref<engine::Label> tutorialTextObj;
  std::vector<Tutorial> tuts;
  bool show = true;
  int curTutIndex = 0, curStringIndex = 0;
  engine::Ref<engine::Animator> anim;

  void ShowTutorial(const std::string& tutID);  // once for each player
  void ChangeText();                            // clips turn the page with it
  void TutorialTap();
  void UpdateRaycast(int canRaycast);

  void created() override;

 private:
  void showText();
};
