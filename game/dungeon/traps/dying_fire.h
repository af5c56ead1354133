#pragma once

#include "engine/core/component.h"

class Event_BurningGround;

// A fire on the floor that goes out. Each game lights that of a spell when it sees the spell, and
// the host tells whoever arrives later how long it still burns.
class DyingFire : public engine::Component {
 public:
  static void burn(engine::SceneObject& fire, float seconds);        // it goes then
  static void burnForAll(engine::SceneObject& fire, float seconds);  // only the host lights it
  float timeLeft() const;

  // For the network
  static void tell(int newcomer);
  static void hear(Event_BurningGround& event);

 private:
  void describeIn(Event_BurningGround& event) const;

  double end_ = 0;  // game time
};
