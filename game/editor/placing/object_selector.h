#pragma once

#include "engine/core/component.h"

engine::Rect around(const engine::Rect& a, const engine::Rect& b);  // the smallest that holds both

// Four corners round a selected thing.
class InEditor_ObjSelector : public engine::Component {
 public:
  using Part = engine::Ref<engine::SceneObject>;

  Part TARGET_OBJECT;
  Part lt, rt, ld, rd;   // left and right, at the top and below
  float sizeMod = 0.8f;  // share of the way from the thing's place to the corner
  bool logSelectionBoundsBreakdown = false;  // tells at each selection how the frame came about

  void lateFrame() override { RefreshCorners(); }
  void SelectObject(const Part& target);  // none: it goes away
  void RefreshCorners();

 private:
  bool TryBuildSelectionBounds(engine::Rect& bounds) const;
  void LogSelectionBoundsBreakdown() const;
};
