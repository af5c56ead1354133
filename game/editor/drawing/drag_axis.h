#pragma once

#include "engine/core/component.h"
#include "engine/input/collider_listener.h"

// A part of a handle that can be dragged to change the selection. Clicks without dragging are
// passed on to things below it.
class InEditor_HandlePart : public engine::Component, public engine::ColliderListener {
 public:
  void mousePressed() override;
  void mouseHeld() override;
  void mouseReleased() override;

 protected:
  virtual void hold(bool held) = 0;
  virtual void pull() = 0;

 private:
  engine::Vec2 pressedAt;  // on the screen
  float pressedTime = 0;
  bool isPulled = false;
};

// Handle for moving the selection, along one or both axes.
class InEditor_DragAxis : public engine::Component {
 public:
  engine::Ref<engine::Sprite> sr_AxisX, sr_AxisY, sr_AxisXY;
  engine::Colour colEnabled, colDisabled{0.5f, 0.5f, 0.5f, 1};
  float sensitivity = 5;

  void enabled() override { AxisColor(AxisX, AxisY); }
  void AxisColor(bool x, bool y);
  void SelectAxis(bool x, bool y);  // the axis being dragged
  virtual void DragObjects(engine::Vec2 offset) const;

 protected:
  virtual void hold(bool held);  // passes it to the editor
  bool AxisX = false, AxisY = false;
};

class InEditor_DragAxisHandler : public InEditor_HandlePart {
 public:
  engine::Ref<InEditor_DragAxis> Axis;
  bool AxisX = false, AxisY = false;  // directions in which it moves things

  void mouseOver() override { Axis->AxisColor(AxisX, AxisY); }
  void mouseLeft() override { Axis->AxisColor(false, false); }

 protected:
  void hold(bool held) override;
  void pull() override;

 private:
  engine::Vec2 toPointer() const;
  engine::Vec2 defDelta;  // distance from the part to the pointer when it was pressed
};

// Handle for scaling the selection while it is dragged. The middle part keeps the proportions.
class InEditor_DragAxisScale : public InEditor_DragAxis {
 public:
  void DragObjects(engine::Vec2 offset) const override;

 protected:
  void hold(bool held) override;
};

// Ring that turns the selection towards the pointer.
class InEditor_DragAxisRot : public engine::Component {
 public:
  engine::Ref<engine::Sprite> sr_Axis;
  engine::Colour colEnabled, colDisabled{0.5f, 0.5f, 0.5f, 1};

  void enabled() override { AxisColor(rotAxis); }
  void AxisColor(bool active) const;
  void SelectAxis(bool active);  // while it is dragged

 private:
  bool rotAxis = false;
};

class InEditor_DragAxisRotHandler : public InEditor_HandlePart {
 public:
  engine::Ref<InEditor_DragAxisRot> Axis;

  void mouseOver() override { Axis->AxisColor(true); }
  void mouseLeft() override { Axis->AxisColor(false); }

 protected:
  void hold(bool held) override;
  void pull() override;
};
