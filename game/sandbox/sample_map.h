#pragma once

#include "engine/core/component.h"

// Chooses a map that comes with the game, before anything reads which one is played.
class SampleMap : public engine::Component {
 public:
  engine::Ref<engine::TextAsset> map;

  void started() override;
};
