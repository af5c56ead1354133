#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Explains something in a box.
class Help : public engine::Component {
 public:
  static inline engine::Ref<Help> Instance;

  bool isShown() const { return UNBUILT(); }
  void HelpClose() { UNBUILT(); }
};
