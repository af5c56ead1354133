#pragma once

#include "engine/core/component.h"

class Event_BurningGround;

// A fire on the floor that goes out after a while. Each game creates the fires of spells itself.
// The host tells players who join later how long they still burn.
class DyingFire : public engine::Component {
 public:
  static void burn(engine::SceneObject& fire, float seconds);        // removed after that time
  static void burnForAll(engine::SceneObject& fire, float seconds);  // for the host, in all games
  float timeLeft() const;

  // For the network
  static void sendTo(int newcomer);
  static void hear(Event_BurningGround& event);

 private:
  void writeTo(Event_BurningGround& event) const;

  double end_ = 0;  // game time
};
