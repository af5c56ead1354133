#include "tools/bake/drawing/painters.h"

#include <stdexcept>

#include "tools/bake/decals.h"
#include "tools/bake/drawing/glyph.h"
#include "tools/bake/icons.h"
#include "tools/bake/land.h"
#include "tools/bake/tiles.h"
#include "tools/bake/ui.h"
#include "tools/bake/wrecks.h"

namespace bake {

/* icon, colour, zones, gaps, along, cuts, flip ("x", "y"), hollow, dead, ink, drawn, outline:
           see Glyph
   px      size of the icon's box in the atlas
   cells   its size in the world
   grip    how far up from the lower left corner the hand holds it
   angle   direction of the head, for creatures seen from above; default: 90
   up      height of its middle above the ground, in cells */
Picture paintGlyph(const Fields& recipe, Icons& icons) {
  Glyph glyph{.icon = recipe.text("icon"),
              .zones = recipe.zones("zones"),
              .gaps = recipe.zones("gaps"),
              .along = recipe.stretches("along"),
              .cuts = recipe.zones("cuts"),
              .flipX = recipe.text("flip", "") == "x",
              .flipY = recipe.text("flip", "") == "y",
              .hollow = recipe.flag("hollow"),
              .dead = recipe.flag("dead"),
              .ink = recipe.colour("ink", hex("#0C0A14")),
              .size = int(recipe.number("drawn", 256)),
              .outline = recipe.number("outline", 9)};
  glyph.colour = glyph.along.empty() ? recipe.colour("colour") : glyph.along[0].colour;

  const float cells = recipe.number("cells", 1), px = recipe.number("px");
  Picture picture = bakeGlyph(glyph, icons);
  picture.angle = recipe.number("angle", 0);
  // To the game, 0 means that a picture has no direction.
  if (recipe.has("angle") && picture.angle == 0) picture.angle = 360;
  picture.density = float(glyph.size) / cells;
  if (recipe.has("grip")) picture.holdAt(recipe.number("grip"));
  picture.pivotY += recipe.number("up", 0) / cells;
  if (px < float(glyph.size)) picture.shrink(float(glyph.size) / px);
  return picture;
}

namespace {

constexpr NamedPainter painters[] = {
    {"stones", paintStones},     {"grass", paintGrass},     {"crack", paintCrack},
    {"rubble", paintRubble},     {"blood", paintBlood},     {"litter", paintLitter},
    {"niche", paintNiche},       {"stairs", paintStairs},   {"shapes", paintShapes},
    {"panel", paintPanel},       {"button", paintButton},   {"focus", paintFocus},
    {"slot", paintSlot},         {"trough", paintTrough},   {"filling", paintFilling},
    {"round", paintRoundButton}, {"diamond", paintDiamond}, {"key", paintKey},
    {"splashes", paintSplashes}, {"cracked", paintCracked}, {"wreck", paintWreck},
    {"land", paintLand}};

}  // namespace

Picture paint(const Fields& recipe, Icons& icons) {
  const std::string name = recipe.text("draw", "");
  if (name.empty()) return paintGlyph(recipe, icons);
  for (const NamedPainter& painter : painters)
    if (name == painter.name) return painter.paint(recipe, icons);
  throw std::runtime_error("nothing draws \"" + name + "\"");
}

}  // namespace bake
