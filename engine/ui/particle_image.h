#pragma once

#include "engine/ui/graphic.h"

namespace engine {

// Draws the Particles of its object as a part of the interface: in its units, around the pivot,
// and also while the game stands still.
class ParticleImage : public Graphic {
 public:
  void created() override;
  void paint(Painter&) const override;
};

}  // namespace engine
