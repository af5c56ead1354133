#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Somebody who says one of his lines, as a toast, whenever he is asked to.
class ShowNotificationsEvent : public engine::Component {
 public:
  NESTED_ENUM(ShowingModes, Random, Sequential)

  std::string speakerNameKey;
  std::vector<std::string> notificationLocKeys;
  float duration = 3, minTimeBetweenShows = 1;  // seconds of game time
  ShowingModes showingMode = ShowingModes::Sequential;
  bool removeAfterShow = true;  // off: when all are said, they come again
  bool shuffleSequential = false;
  std::vector<engine::Ref<engine::SceneObject>> onlyIfActive;  // all of them

  float lastShowTime = 0;
  std::vector<int> remainingIndices;  // of the lines that this round has left

  void ShowNotification();
  void ResetIndices();

  void created() override { ResetIndices(); }

 private:
  bool isShuffled() const { return showingMode == ShowingModes::Random || shuffleSequential; }
  std::string takeTerm();
};
