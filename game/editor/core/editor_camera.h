#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The editor's view of the map.
class InEditor_CameraController : public engine::Component {
 public:
  static engine::Ref<InEditor_CameraController> Instance() { return UNBUILT(); }  // none: no editor

  void UpdateLightingAmbient(engine::Colour colour) { UNBUILT(); }
};
