#pragma once

#include "engine/core/component.h"

namespace engine {

// Something that stands on the ground. All renderers on its object and below form one picture: they
// are sorted by the position of its feet, which is that of the object, and lit by the light there.
//
// The object turns to where the figure looks. Its parts stay upright or turn along, see FigurePart.
class Figure : public Component {
 public:
  float darkest = 0.9f;      // share of the full light that it keeps in the dark; things: 0.5
  int order = 0;             // among other figures, before their height on the screen counts
  Colour flash{1, 1, 1, 0};  // mixed over it by its alpha
  Colour glow{1, 1, 1, 0};   // light of its own, on it and round it; its ink stays dark
  Colour rim{1, 1, 1, 0};    // outline of the whole figure
  float ahead = 0;           // cells by which it is sorted as if it were closer to the viewer
  // Furniture: never posed, so it costs nothing in a frame. Its children are set upright once.
  bool still = false;

  // The pose, which clips can animate. The figure stays upright when its object turns.
  bool lively = true;           // breathes, and walks when it moves; off: clips do that
  float step = 0;               // -1 to 1: which foot is in front, if not lively
  float width = 1, height = 1;  // scale
  float hop = 0, lunge = 0;     // cells: above the ground, and towards where it looks
  float aside = 0;              // cells to its left
  float lean = 0;               // degrees by which the head tilts forward
  float swing = 0, wrist = 0;   // degrees ahead of their rest: weapon hand, weapon
  float reach = 0, pull = 0;    // cells: weapon hand farther out, other hand farther back
  float join = 0;               // 0 to 1: how much the other hand also holds the weapon
  float guard = 0;              // 0 to 1: how far the other hand is raised in front of the body
  float spin = 0;               // degrees of a forward roll
  Vec2 shake;                   // offset in cells, for everything but the shadow

  void enabled() override;
  void started() override;
  void disabled() override;

 private:
  friend struct Posing;
  Vec2 was_;
  float speed_ = 0, walked_ = 0;  // cells a second; share of a step
  bool seen_ = false;             // close enough to a camera to be posed
};

// Moves the object of a sprite to its place on the figure. Its parent is the object that turns.
class FigurePart : public Component {
 public:
  NESTED_ENUM(Kind, Shadow, LeftFoot, RightFoot,
              Whole,  // a beast drawn in one piece: upright, with its pivot on the ground
              Above,  // a beast seen from above: turns along; its head is at the top of the picture
              Body, Head,
              OffHand,  // including what it holds
              Weapon,   // in the other hand; points where the figure aims
              Hand)     // drawn over the weapon's grip
  Kind kind = Kind::Body;
  float behind = 31.5f;  // degrees by which weapon and hand lag behind the aim; bows: 7

  void enabled() override;
  void disabled() override;

 private:
  friend struct Posing;
  Ref<Sprite> sprite_;  // empty until it is needed
};

}  // namespace engine
