#pragma once

#include "engine/core/component.h"

// Changes the look of a hidden thing when a compass reveals it.
class HiddenObjectAltSprite : public engine::Component {
 public:
  engine::Ref<engine::Picture> customSprite;  // shown with the compass
  engine::Colour customColor{0, 0, 0, 0};     // also shown with the compass; transparent: its own

  // Caches
  engine::Ref<engine::Picture> _defSprite;
  engine::Colour _defColor;
  bool _useDarkness = false;

  static bool isRevealed();  // whether a hero on this screen has the compass

  void started() override;
  void ChangeSpriteType(bool useCompass);

 private:
  engine::Ref<engine::Sprite> sprite_;  // empty until started
};
