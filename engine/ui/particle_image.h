#pragma once

#include "engine/ui/graphic.h"

namespace engine {

// Draws the Particles on its object as part of the interface, even while the game is paused.
class ParticleImage : public Graphic {
 public:
  void created() override;
  void paint(Painter&) const override;
};

}  // namespace engine
