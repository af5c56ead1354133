#pragma once

#include "tools/bake/fields.h"
#include "tools/bake/sound/audio.h"

namespace bake {

// How a sound is played as a note.
struct Played {
  double pitch = 1;   // factor
  double length = 0;  // seconds; only for "held" layers
};

// Creates a sound from its layers. Variants differ in the random numbers.
Audio synthesise(const Fields& recipe, int variant, const Played& played = {});
// Sets the loudness and the ends of a finished sound.
Audio finish(const Fields& recipe, Audio audio);

}  // namespace bake
