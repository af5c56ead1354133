#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/maths.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"

// What the death screen shows of whoever killed a hero. It is recorded at the death, because a
// friend may have slain the killer before the screen opens.
class KillerPortrait : public engine::Component {
 public:
  enum class Kind { Creature, Effect, Other };

  std::string name;  // empty: unknown
  int level = -1;    // -1: it has none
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
