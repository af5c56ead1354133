#pragma once

#include "engine/core/component.h"

// What the editor tells at its lower edge: the map's file, the cell under the mouse, how much
// stands there, and how near it is.
class InEditor_StatusLine : public engine::Component {
 public:
  engine::Ref<engine::Label> file, cell, counts, zoom;
  engine::Ref<engine::Label> mapTitle;  // on the toolbar

  void frame() override;
};
