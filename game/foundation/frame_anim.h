#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/heroes/forward.h"

// Shows a row of pictures, one after the other.
class SimpleSpriteAnimator : public engine::Component {
 public:
  // It begins anew whenever the hero comes to another scene.
  void RegisterCharacter(engine::Ref<Character> character) { UNBUILT(); }
};
