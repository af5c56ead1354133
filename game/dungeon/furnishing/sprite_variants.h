#pragma once

#include <vector>

#include "engine/core/component.h"

// Shows one picture of several.
class RandomSprite : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Picture>> spriteList;
  bool randomOnEnable = false;  // anew each time, not only at first
  engine::Ref<engine::Sprite> SR;
  engine::Ref<engine::Sprite>
      alternative;  // shows the picture of the same number from its own list
  std::vector<engine::Ref<engine::Picture>> altSpriteList;
  int randomIndexCache = -1;

  void created() override { Randomize(); }
  void enabled() override;
  void Randomize();
};
