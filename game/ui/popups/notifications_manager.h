#pragma once

#include <string>

#include "engine/core/component.h"

// Short messages that rise into a stack on the screen, fade and go.
class NotificationsManager : public engine::Component {
 public:
  NESTED_ENUM(PenMessages, bestiary = 0, locations = 1, heWillRememberIt = 2, heGotItemsBack = 3,
              writeNote = 4, other = 5)
  static engine::Ref<NotificationsManager> Instance;

  void ShowMessage(PenMessages messageType, const std::string& value, engine::Colour color,
                   engine::Ref<engine::Sound> customSFX, float duration);
};
