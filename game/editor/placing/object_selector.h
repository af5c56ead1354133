#pragma once

#include "engine/core/component.h"

engine::Rect around(const engine::Rect& a, const engine::Rect& b);  // smallest that contains both

// Four corner marks around a selected thing.
class InEditor_ObjSelector : public engine::Component {
 public:
  using Part = engine::Ref<engine::SceneObject>;

  Part TARGET_OBJECT;
  Part lt, rt, ld, rd;                       // left top, right top, left bottom, right bottom
  float sizeMod = 0.8f;                      // share of the distance to the corner
  bool logSelectionBoundsBreakdown = false;  // logs how the frame was calculated

  void lateFrame() override { RefreshCorners(); }
  void SelectObject(const Part& target);  // empty: hides it
  void RefreshCorners();

 private:
  bool TryBuildSelectionBounds(engine::Rect& bounds) const;
  void LogSelectionBoundsBreakdown() const;
};
