#pragma once

#include "tools/bake/fields.h"
#include "tools/bake/sound/audio.h"

namespace bake {

/* A piece of music in two channels. What still sounds at its end goes on at its beginning, so that
   it can be repeated without a seam, unless it "ends" so many seconds after the last bar.
   tempo    beats per minute; beats: per bar, default 4
   chords   "Dm Bb F,C …": one a bar, or several that share it; the piece is as long as they are
   again    [first, last]: bars that are repeated
   parts    see music.cpp
   room     [seconds, share]
   lows     dB by which frequencies below 300 Hz are changed
   level    loudness in dB */
Audio compose(const Fields& recipe);

}  // namespace bake
