#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A large line for messages about floors, bosses and goals, and a small one for news of other
// players. Does nothing in scenes without them.
class FloorMessages : public engine::Component {
 public:
  NESTED_ENUM(MessageAnimations, ColorFade = 0, PingPong = 1, PunchScale = 2)
  static constexpr int createdOrder = 2;
  static engine::Ref<FloorMessages> Instance;

  engine::Ref<engine::Label> rich_messageText;  // the large one
  engine::Ref<engine::Label> messageText;
  engine::Ref<engine::Animator> messageAnim;

  void created() override;

  // The large line. `delay` is how long it stays, in seconds.
  static void ShowMessage(const std::string& message, engine::Ref<engine::Sound> sound,
                          float delay);
  static void ShowMessage(const std::string& message, MessageAnimations animation,
                          engine::Colour targetColor, engine::Ref<engine::Sound> sound, float delay,
                          int fontSize);
  // The same, but after the current message. One hit can end a floor and two quests.
  static void ShowMessageNext(const std::string& message, engine::Ref<engine::Sound> sound,
                              float delay);
  static void DismissMessage(float delay);
  static void ScheduleMessageHide(float delay);  // 0: stays until the next message
  static void KillMessageTweens();
  static bool IsMessageDisplayed();
  static std::string FormatRichMessageText(const std::string& message, int fontSize);

  // The small line
  static void ShowMessageFunction(const std::string& message, engine::Ref<engine::Sound> sound);
  static void ShowMessageColor(const std::string& message, engine::Colour colour,
                               engine::Ref<engine::Sound> sound);
  static void ShowMessageStatic(const std::string& message, const std::string& colour, float size);

 private:
  struct News {
    std::string text;
    engine::Ref<engine::Sound> sound;
    float delay = 0;
  };
  engine::Routine showQueuedMessages();

  std::vector<News> news_;
};
