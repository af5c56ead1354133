#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/flow/forward.h"

// A small picture of a place, or of a tower modifier with its percent.
class LocationPreview : public engine::Component {
 public:
  void InitializeAsMod(engine::Ref<TowerMod> mod, bool showScore) { UNBUILT(); }
};
