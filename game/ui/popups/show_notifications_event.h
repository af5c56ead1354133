#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A character who says one of several lines on each call, as a short message.
class ShowNotificationsEvent : public engine::Component {
 public:
  NESTED_ENUM(ShowingModes, Random, Sequential)

  std::string speakerNameKey;
  std::vector<std::string> notificationLocKeys;
  float duration = 3, minTimeBetweenShows = 1;  // seconds of game time
  ShowingModes showingMode = ShowingModes::Sequential;
  bool removeAfterShow = true;  // off: after the last line, all are said again
  bool shuffleSequential = false;
  std::vector<engine::Ref<engine::SceneObject>> onlyIfActive;  // says nothing if any is not

  float lastShowTime = 0;
  std::vector<int> remainingIndices;  // lines not yet said

  void ShowNotification();
  void ResetIndices();

  void created() override { ResetIndices(); }

 private:
  bool isShuffled() const { return showingMode == ShowingModes::Random || shuffleSequential; }
  std::string takeTerm();
};
