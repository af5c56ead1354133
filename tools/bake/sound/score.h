#pragma once

#include <string>
#include <vector>

#include "tools/bake/drawing/pixels.h"
#include "tools/bake/fields.h"

// Reads the texts in which music is written.
namespace bake {

struct Note {
  double start = 0, length = 0;  // beats
  double pitch = 0;              // semitones; 60 is the middle C
  double strength = 1;
};

struct Chord {
  double start = 0, length = 0;  // beats
  int root = 0, bass = 0;        // semitones above C
  int third = 4, fifth = 7, seventh = 10;

  int degree(int number) const;  // semitones above the root; 8 is an octave
};

std::vector<Chord> readChords(const std::string& text, double beatsPerBar);

/* bars      [[first, last]…] in which the part plays; all unless given
   rise      bars in which each of these stretches grows from and fades to nothing
   around    the note near which the part lies
   One of:
   hold      "1 3 5": tones of the chord, as long as it lasts
   steps     "1 . 5 - | 8 …": tones of the chord in equal steps; "." is silence, "-" holds on
   tune      "D5:2 F5 -:1 | …": notes with their beats, 1 unless given; "-" is silence
   hits      "X..x..o. | …": loud, middling, soft */
std::vector<Note> readPart(const Fields& part, const std::vector<Chord>& chords,
                           double beatsPerBar);

}  // namespace bake
