#pragma once

#include "audio.h"
#include "fields.h"

namespace bake {

// A sound effect from its layers. Variants of a sound differ by their number.
Audio synthesise(const Fields& recipe, int variant);

// A piece of music that loops without a seam: see music.cpp.
Audio compose(const Fields& recipe);

}  // namespace bake
