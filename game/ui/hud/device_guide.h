#pragma once

#include "engine/core/component.h"

class ActionKey;

// Speaks to the player who acted last. Below it, parts named "keyboard", "gamepad" or "touch" show
// only on that device ("buttons": on the first two), keys are his, and so are the pictures of
// skills.
class DeviceGuide : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> roll, potions;            // rows: once he has it
  engine::Ref<engine::SceneObject> map, companions, quests;  // one key: the first that he has
  engine::Ref<engine::SceneObject> toLastPotion;             // with two quick slots or more
  engine::Ref<ActionKey> lastPotion;
  engine::Ref<engine::Image> attack, power, special;

  void enabled() override;
  void frame() override;

 private:
  void refresh();

  int player_ = -1;
  std::string device_;
};
