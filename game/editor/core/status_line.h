#pragma once

#include "engine/core/component.h"

// The editor's status line: the map's file, the cell under the mouse, numbers of objects and
// creatures, and the zoom.
class InEditor_StatusLine : public engine::Component {
 public:
  engine::Ref<engine::Label> file, cell, counts, zoom;
  engine::Ref<engine::Label> mapTitle;  // part of the toolbar

  void frame() override;
};
