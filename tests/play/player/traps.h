#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/scene/scene_object.h"

// How a Player handles visible traps: he walks around them. If there is no other way, he crosses
// them while they are inactive.
class TrapSense {
 public:
  void look(engine::Vec2 here);
  engine::Vec2 steer(engine::Vec2 direction);  // zero: waits
  engine::Vec2 escape() const;                 // zero: no danger here
  // Whether a place is too dangerous to pick something up: in fire or poison, or within this
  // distance from those or from spikes.
  bool guards(engine::Vec2 place, float near = 0) const;

 private:
  struct Danger {
    engine::Vec2 from, to;  // equal, except for the line of fire of a launcher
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
