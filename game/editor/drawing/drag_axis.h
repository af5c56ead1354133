#pragma once

#include "engine/core/component.h"
#include "engine/input/collider_listener.h"

// A part of a handle that can be held. Pulled, it changes the selection; a click on it is one on
// what lies below.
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

// The handle that moves the selection, along one axis or both.
class InEditor_DragAxis : public engine::Component {
 public:
  engine::Ref<engine::Sprite> sr_AxisX, sr_AxisY, sr_AxisXY;
  engine::Colour colEnabled, colDisabled{0.5f, 0.5f, 0.5f, 1};
  float sensitivity = 5;

  void enabled() override { AxisColor(AxisX, AxisY); }
  void AxisColor(bool x, bool y);
  void SelectAxis(bool x, bool y);  // is held now
  virtual void DragObjects(engine::Vec2 way) const;

 protected:
  virtual void hold(bool held);  // tells the editor
  bool AxisX = false, AxisY = false;
};

class InEditor_DragAxisHandler : public InEditor_HandlePart {
 public:
  engine::Ref<InEditor_DragAxis> Axis;
  bool AxisX = false, AxisY = false;  // where it leads

  void mouseOver() override { Axis->AxisColor(AxisX, AxisY); }
  void mouseLeft() override { Axis->AxisColor(false, false); }

 protected:
  void hold(bool held) override;
  void pull() override;

 private:
  engine::Vec2 toPointer() const;
  engine::Vec2 defDelta;  // from the part to the pointer, at the press
};

// The handle that scales the selection, for as long as it is pulled. Its middle keeps the shape.
class InEditor_DragAxisScale : public InEditor_DragAxis {
 public:
  void DragObjects(engine::Vec2 way) const override;

 protected:
  void hold(bool held) override;
};

// The ring that turns it towards the pointer.
class InEditor_DragAxisRot : public engine::Component {
 public:
  engine::Ref<engine::Sprite> sr_Axis;
  engine::Colour colEnabled, colDisabled{0.5f, 0.5f, 0.5f, 1};

  void enabled() override { AxisColor(rotAxis); }
  void AxisColor(bool active) const;
  void SelectAxis(bool active);  // is held now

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
