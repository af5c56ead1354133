#pragma once

#include <string>
#include <vector>

#include "tools/bake/drawing/pixels.h"
#include "tools/bake/fields.h"

// Reads the texts that contain music.
namespace bake {

struct Note {
  double start = 0, length = 0;  // beats
  double pitch = 0;              // semitones; 60 is middle C
  double strength = 1;
};

struct Chord {
  double start = 0, length = 0;  // beats
  int root = 0, bass = 0;        // semitones above C
  int third = 4, fifth = 7, seventh = 10;

  int degree(int number) const;  // semitones above the root; 8 is an octave
};

std::vector<Chord> readChords(const std::string& text, double beatsPerBar);

/* bars      [[first, last]…] in which the part plays; default: all
   rise      bars for fading each of these passages in and out
   around    the note around which the part is played
   One of:
   hold      "1 3 5": tones of the chord, as long as it lasts
   steps     "1 . 5 - | 8 …": tones of the chord in equal steps; "." is silence, "-" holds on
   tune      "D5:2 F5 -:1 | …": notes with their beats (default: 1); "-" is silence
   hits      "X..x..o. | …": loud, medium, soft */
std::vector<Note> readPart(const Fields& part, const std::vector<Chord>& chords,
                           double beatsPerBar);

}  // namespace bake
