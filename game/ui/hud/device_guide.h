#pragma once

#include "engine/core/component.h"

class ActionKey;

// Adapts its children to the player who was last active. Those named "keyboard", "gamepad" or
// "touch" are only shown for that device, "buttons" for the first two. Keys and skill pictures are
// that player's, too.
class DeviceGuide : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> roll, potions;  // rows that are shown once the hero has these
  engine::Ref<engine::SceneObject> map, companions, quests;  // one key: only the first available
  engine::Ref<engine::SceneObject> toLastPotion;             // only with two or more quick slots
  engine::Ref<ActionKey> lastPotion;
  engine::Ref<engine::Image> attack, power, special;

  void enabled() override;
  void frame() override;

 private:
  void refresh();

  int player_ = -1;
  std::string device_;
};
