#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/maths.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"

// The killer of a hero, for the death screen. Recorded when the hero dies, because the killer may
// be dead, too, before the screen opens.
class KillerPortrait : public engine::Component {
 public:
  enum class Kind { Creature, Effect, Other };

  std::string name;  // empty: unknown
  int level = -1;    // -1: no level
  Kind kind = Kind::Other;
  engine::Ref<engine::Picture> picture;
  engine::Colour background;

  // Only for creatures
  float angle = 0, size = 1;
  engine::Colour colour;

  static void record(Character& fallen);

 private:
  void portray(const engine::Ref<engine::Object>& killer);
  void portray(Creature& killer);
};
