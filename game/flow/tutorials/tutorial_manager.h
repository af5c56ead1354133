#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

struct Tutorial {
  std::string tutID;
  std::vector<std::string> tutTexts;
};

// An old type of tutorial: pages to tap through during a pause. Only used in the sandbox.
class TutorialManager : public engine::Component {
 public:
  engine::Ref<engine::Label> tutorialTextObj;
  std::vector<Tutorial> tuts;
  bool show = true;
  int curTutIndex = 0, curStringIndex = 0;
  engine::Ref<engine::Animator> anim;

  void ShowTutorial(const std::string& tutID);  // only once for each player
  void ChangeText();                            // also called by animation clips
  void TutorialTap();
  void UpdateRaycast(int canRaycast);

  void created() override;

 private:
  void showText();
};
