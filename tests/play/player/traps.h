#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/scene_object.h"

// What a Player makes of the traps that he sees: he walks round them, and where there is no way
// round, he crosses when they rest.
class TrapSense {
 public:
  void look(engine::Vec2 here);
  engine::Vec2 steer(engine::Vec2 way);  // none: he waits
  engine::Vec2 escape() const;           // none: he can stay where he is
  // What lies in fire or poison, or stands this near to it or to spikes, is not worth it.
  bool guards(engine::Vec2 place, float near = 0) const;

 private:
  struct Danger {
    engine::Vec2 from, to;  // the same, but for a launcher's lane
    float reach;
    enum { Rests, Strikes, Lasts } state;

    float depthAt(engine::Vec2 place) const;
  };
  void note(const engine::SceneObject& trap);
  void noteLanes(const engine::SceneObject& launcher);
  bool leadsIn(engine::Vec2 step, bool onlyStriking) const;

  engine::Vec2 here_;
  std::vector<Danger> dangers_;
  float side_ = 1;
  double hinderedSince_ = 0, lastHindered_ = -9;
};
