#pragma once

#include "engine/core/component.h"

// Selects a map that comes with the game, before other objects ask which one is played.
class SampleMap : public engine::Component {
 public:
  engine::Ref<engine::TextAsset> map;

  void started() override;
};
