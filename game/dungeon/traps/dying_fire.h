#pragma once

#include "engine/core/component.h"

// A fire on the floor that goes out. Each game lights it when it sees the spell, and the host tells
// whoever arrives later how long it still burns.
class DyingFire : public engine::Component {
 public:
  static void burn(engine::SceneObject& fire, float seconds);  // it goes then
  float timeLeft() const;

  // For the network
  static void tell(int newcomer);
  static void hear(class Event_BurningGround& event);

 private:
  double end_ = 0;  // game time
};
