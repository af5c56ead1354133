#pragma once

#include "engine/core/types/values.h"

// A bar of the HUD: a fill, with optional parts.
struct StatsBar {
  engine::Ref<engine::Image> img_bar_Bg;  // its size is that of the whole bar
  engine::Ref<engine::Image> img_bar_current;
  engine::Ref<engine::Label> txt_bar_value;
  engine::Ref<engine::ClipPlayer> anim_bar;  // blinks at low values
  engine::Ref<engine::Image> img_bar_additionalFill;
  engine::Ref<engine::Image> img_bar_valueIndicator;  // follows the end of the fill
  engine::Ref<engine::Image> img_bar_prev;            // shows a recent loss
  bool playPreviousAnimation = false;
  bool flipUI = false;  // fills from right to left
  float previousValue = 1;
  engine::Vec2 barIndicatorVector;
  float barSize = 0;
  float barPreviousTimer = 0;
  bool _active = true;

  bool IsActive() const { return _active; }
  bool NeedPlayFillAnimation(float value) const {
    return playPreviousAnimation && value < previousValue;
  }
  void SetSize(float value);
  void SetSizeValue(float valueMin, float valueMax, float posY);
  void SetColor(int characterClass);
  void SetColor(engine::Colour colorOld, engine::Colour colorCurrent,
                engine::Colour colorIndicator);
  void UpdateValue(float valueCurrent, float valueMax);
  void UpdateAdditionalFill(float value);
  void Active(bool active);
  void AnimationStart();
  void AnimationStop(engine::Colour resetColor);

 private:
  void moveIndicator(float fill);
  void moveTrail(float fill);
};
