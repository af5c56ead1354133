#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Asks how many.
class WarningConsumable : public engine::Component {
 public:
  bool IsActive() const { return object().isActiveInHierarchy(); }
  void BtnClose() { UNBUILT(); }
};
