#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/text/label.h"
#include "game/combat/forward.h"

// One short message. It disappears 1.1 seconds after its duration.
class NotificationPopup : public engine::Component {
 public:
  engine::Ref<engine::ClipPlayer> anim;  // the writing pen
  engine::Ref<engine::Label> text_message;
  engine::Ref<engine::Image> img_iconPaper, img_iconPen;
  engine::Ref<engine::Image> plate;  // background of the text

  void ShowMessage(engine::Ref<engine::Picture> iconPaper, const std::string& value,
                   engine::Colour color, engine::Ref<engine::Sound> customSFX,
                   engine::Label::Align anchor, float duration);

 private:
  void makeRoom();
  engine::Routine showFor(float duration, engine::Colour color);
};

// Short messages that appear in a stack on the screen, then fade.
class NotificationsManager : public engine::Component {
 public:
  NESTED_ENUM(PenMessages, bestiary = 0, locations = 1, heWillRememberIt = 2, heGotItemsBack = 3,
              writeNote = 4, other = 5)
  static constexpr int createdOrder = 2;
  static engine::Ref<NotificationsManager> Instance;

  engine::Ref<engine::SceneObject> contentRoot;
  engine::Ref<engine::SceneObject> notificationTemplate;
  std::vector<engine::Ref<engine::Sound>> updPenSound;
  engine::Ref<engine::Picture> updBestyIcon;
  engine::Ref<engine::LayoutGroup> layoutGroup;

  // For `other`, `value` is the text. All other types create a text from it, and have a fixed
  // duration. Times are in seconds of game time.
  void ShowMessage(PenMessages messageType, const std::string& value, float duration = 1);
  void ShowMessage(PenMessages messageType, const std::string& value, engine::Colour color,
                   engine::Ref<engine::Sound> customSFX, float duration);
  // Any message that appears before the delay is over replaces it.
  void ShowMessageWithDelay(float delay, PenMessages messageType, const std::string& value,
                            engine::Colour color, float duration);
  // For a particular hero. Two players on one screen see the same messages.
  static void notify(const engine::Ref<Creature>& hero, const std::string& text,
                     engine::Colour color, const engine::Ref<engine::Sound>& clip, float duration);

  void created() override;
  void lateFrame() override;

 private:
  engine::Routine arrange();

  int shownAt_ = -1;  // frame number of the last message
};
