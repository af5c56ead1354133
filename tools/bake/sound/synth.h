#pragma once

#include "tools/bake/fields.h"
#include "tools/bake/sound/audio.h"

namespace bake {

// How a sound is played as an instrument.
struct Played {
  double pitch = 1;   // factor
  double length = 0;  // seconds for which layers that are "held" go on
};

// A sound as its layers give it. Variants of a sound differ by their number.
Audio synthesise(const Fields& recipe, int variant, const Played& played = {});
// The same with the loudness and the ends that a finished sound has.
Audio finish(const Fields& recipe, Audio audio);

}  // namespace bake
