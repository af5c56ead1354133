#pragma once

#include "engine/core/component.h"
#include "engine/input/collider_listener.h"

// The handle that moves the selection, along one axis or both.
class InEditor_DragAxis : public engine::Component {
 public:
  engine::Ref<engine::Sprite> sr_AxisX, sr_AxisY, sr_AxisXY;
  engine::Colour colEnabled, colDisabled{0.5f, 0.5f, 0.5f, 1};
  float sensitivity = 5;

  void enabled() override { AxisColor(AxisX, AxisY); }
  void AxisColor(bool x, bool y);
  void SelectAxis(bool x, bool y);  // is held now
  void DragObjects(engine::Vec2 way) const;

 private:
  bool AxisX = false, AxisY = false;
};

// A part of it that can be held.
class InEditor_DragAxisHandler : public engine::Component, public engine::ColliderListener {
 public:
  engine::Ref<InEditor_DragAxis> Axis;
  bool AxisX = false, AxisY = false;  // where it leads

  void mouseOver() override { Axis->AxisColor(AxisX, AxisY); }
  void mouseLeft() override { Axis->AxisColor(false, false); }
  void mousePressed() override;
  void mouseHeld() override;
  void mouseReleased() override;

 private:
  engine::Vec2 toPointer() const;
  engine::Vec2 defDelta;  // from the part to the pointer, at the press
};
