#pragma once

#include <cstdint>

/* What the build bakes into its folder, and how the game reads it.

   pictures.json       every picture by resource path, see below
   atlas/NAME.tex      pages of pictures: a Texture, then its levels
   fonts/ROLE.ttf      title, text, prose, strong
   sounds/NAME.ogg     resource path "sounds/NAME", mono or stereo. NAME_1, NAME_2… are variants
                       of a sound. "music_…" fades out at its end and restarts without a gap;
                       "ambience_…" and "…_loop" are seamless loops.

   pictures.json:
   { "atlases": { "figures": {
       "pages": [ { "colour": "atlas/figures_0.tex" } ],  "normal" too, where there is relief
       "pictures": { "art/rat": {
         "page": 0,
         "rect": [left, top, width, height],     px of the page, y down
         "frame": [left, top, width, height],    px, from the rect's corner
         "pivot": [x, y],                        shares of the frame, y down
         "density": 228.5,                       px a cell, or px a UI unit
         "slice": [left, top, right, bottom],    px, from the rect's edges
         "angle": 45 } } } } }                   degrees, counter-clockwise

   A picture is read from its page when it is first drawn. The rect contains everything that is
   drawn. The frame determines size and place; outlines, shadows and glows may extend beyond it. So
   a rect can be larger than its frame or, if a picture has empty edges, smaller. A sprite puts the
   pivot on its object and is frame / density units large. A UI image fits the frame to its
   rectangle. "pivot" is left out if it is the centre, "slice" if the picture is not a nine-slice. A
   nine-slice keeps its corners at density px per unit; they shrink in proportion if the rectangle
   is too small for them. "angle" is the direction of a weapon's tip, with the pivot at the grip, or
   of the head of a beast seen from above. It is left out if it is upward.

   Colours are premultiplied by alpha and not linear. Each rect is surrounded by 2 empty px. Tile
   sheets instead repeat their opposite edges for 16 px, so that cells can be cut out at every
   level. Normal maps have x (right) and y (down) as (n + 1) / 2 in red and green, height in blue,
   and premultiplied alpha. */
struct Texture {
  char magic[4] = {'Q', 'T', 'E', 'X'};
  uint32_t width = 0, height = 0;
  uint32_t levels = 1;  // halved, rounded down; RGBA, 8 bits each, upper row first, no padding
};
