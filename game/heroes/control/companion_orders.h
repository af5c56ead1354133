#pragma once

#include <string>

#include "engine/core/component.h"

// By a key the hero gives all who follow him the next order: stay beside him, wait, avoid fights,
// guard, hunt.
class CompanionOrders : public engine::Component {
 public:
  std::string key = "O";

  void frame() override;
};
