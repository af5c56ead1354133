#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tools/bake/drawing/picture.h"

namespace bake {

class Icons;

// Colours the piece at a point, or all pieces whose centre lies inside a box. Units of the icon.
struct Zone {
  float x0 = 0, y0 = 0, x1 = 0, y1 = 0;
  bool isPoint = false;
  Colour colour;
};

// From this share of the way from grip to tip on, the glyph has the colour.
struct Stretch {
  float from = 0;
  Colour colour;
};

struct Glyph {
  std::string icon;
  Colour colour;
  std::vector<Zone> zones;  // pieces of the icon
  std::vector<Zone> gaps;   // openings inside its outline
  std::vector<Stretch> along;
  std::vector<Zone> cuts;             // what lies in these boxes is left out
  bool flipX = false, flipY = false;  // the icon, before light falls on it; zones are flipped too
  bool hollow = false;                // openings stay open: bows, rings, chains
  bool dead = false;                  // dark and grey, without ink
  Colour ink;
  int size = 256;     // px that the icon is drawn at
  float outline = 9;  // px
};

// Returns the colour as it appears on a corpse.
Colour deadened(const Colour& colour);

// Turns a flat icon into an enamel figure with ink outline, coloured pieces and relief. The frame
// of the picture is the icon's box.
Picture bakeGlyph(const Glyph& glyph, Icons& icons);

}  // namespace bake
