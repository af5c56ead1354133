#pragma once

#include "engine/core/component.h"

// Makes an altar call monsters before it blesses.
class UO_Component_CursedAltar : public engine::Component {
 public:
  void DisableCurse();
};
