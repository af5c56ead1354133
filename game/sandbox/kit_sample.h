#pragma once

#include "engine/core/component.h"

class TextLineRich;

// For trying out what all screens share: questions, toasts, and the lines of an item.
class KitSample : public engine::Component {
 public:
  engine::Ref<TextLineRich> damage, armour, speed;
  engine::Ref<engine::Picture> goods, gem;

  void Ask();
  void Sell();
  void Buy();
  void Note();

  void enabled() override;
};
