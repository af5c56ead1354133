#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tools/bake/drawing/picture.h"

namespace bake {

class Icons;

// Colours the piece at a point, or all pieces with their centre in a box. In units of the icon.
struct Zone {
  float x0 = 0, y0 = 0, x1 = 0, y1 = 0;
  bool isPoint = false;
  Colour colour;
};

// The colour of the icon from here on, as a share of the way from grip to tip.
struct Stretch {
  float from = 0;
  Colour colour;
};

struct Glyph {
  std::string icon;
  Colour colour;
  std::vector<Zone> zones;  // colours of pieces
  std::vector<Zone> gaps;   // colours of openings inside the outline
  std::vector<Stretch> along;
  std::vector<Zone> cuts;             // boxes that are removed
  bool flipX = false, flipY = false;  // mirrors the icon before lighting, and the zones
  bool hollow = false;                // keeps openings open: bows, rings, chains
  bool dead = false;                  // dark and grey, without ink
  Colour ink;
  int size = 256;     // of the icon, in pixels
  float outline = 9;  // pixels
};

// Returns the colour as it appears on a corpse.
Colour deadened(const Colour& colour);

// Turns a flat icon into an enamel figure with ink outline, coloured pieces and relief. The frame
// of the picture is the icon's box.
Picture bakeGlyph(const Glyph& glyph, Icons& icons);

}  // namespace bake
