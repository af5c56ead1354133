#pragma once

#include <cstdint>

/* What the build bakes into its folder, and how the game reads it.

   pictures.json       every picture by resource path, see below
   atlas/NAME.tex      pages of pictures: a Texture, then its levels
   fonts/ROLE.ttf      title, text, prose, strong
   sounds/NAME.ogg     resource path "sounds/NAME", in one channel or two. NAME_1, NAME_2… are
                       variants of a sound. "music_…" are pieces that die away and begin again
                       without a seam; "ambience_…" and "…_loop" have no beginning.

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

   A picture is read from its page when it is first drawn. The rect holds everything that is
   drawn. The frame is what counts for size and place; outlines, shadows and glows may reach beyond
   it, so a rect can be larger or, where a picture has empty edges, smaller than its frame. A sprite
   puts the pivot on its object and is frame / density units large. A UI image fits the frame to its
   rectangle. "pivot" is left out when it is the middle, "slice" when the picture is not a
   nine-slice. A nine-slice keeps its corners at density px a unit; a rectangle with no room for
   them shrinks them in proportion. "angle" tells where a weapon's tip points, its pivot being the
   grip, or the head of a beast that is seen from above: upward when it is left out.

   Colour is premultiplied by alpha and not linear. Around each rect lie 2 px of nothing; tile
   sheets wrap round for 16 px instead, so that cells can be cut out of them at every level. Normals
   are x right and y down as (n + 1) / 2 in red and green, height in blue, premultiplied alpha. */
struct Texture {
  char magic[4] = {'Q', 'T', 'E', 'X'};
  uint32_t width = 0, height = 0;
  uint32_t levels = 1;  // halved, rounded down; RGBA, 8 bits each, upper row first, no padding
};
