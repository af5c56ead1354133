#pragma once

#include "engine/core/component.h"

namespace engine {

// A thing that stands on the ground. The renderers at and below its object are one picture: sorted
// by the place of its feet, which is its object's, and lit by the light there.
//
// The object turns towards what it looks at; its parts stay upright or turn along, see FigurePart.
class Figure : public Component {
 public:
  float darkest = 0.9f;      // share of the full light that it keeps in the dark; things: 0.5
  int order = 0;             // among other figures, before their height on the screen counts
  Colour flash{1, 1, 1, 0};  // mixed over it by its alpha
  Colour glow{1, 1, 1, 0};   // light of its own, on it and round it; its ink stays dark
  Colour rim{1, 1, 1, 0};    // outline of the whole figure
  float ahead = 0;           // cells by which it seems closer to the viewer than it is when sorted
  // Furniture: never posed, so it costs nothing in a frame. Its children are set upright once.
  bool still = false;

  // Pose, for clips to move. Upright, however the object turns.
  bool lively = true;           // breathes, and walks when its place changes; off: clips do that
  float step = 0;               // -1 to 1: which foot is ahead, when it is not lively
  float width = 1, height = 1;  // stretched
  float hop = 0, lunge = 0;     // cells: off the ground, and towards where it looks
  float aside = 0;              // cells towards its left
  float lean = 0;               // degrees that the head tilts forward
  float swing = 0, wrist = 0;   // degrees that weapon hand and weapon are ahead of their rest
  float reach = 0, pull = 0;    // cells that the weapon hand is farther out, the other one back
  float join = 0;               // 0 to 1: how much the other hand holds the weapon too
  float guard = 0;              // 0 to 1: how far the other hand is raised before the body
  float spin = 0;               // degrees forward that it has tumbled round its middle
  Vec2 shake;                   // cells that all but its shadow is beside its place

  void enabled() override;
  void started() override;
  void disabled() override;

 private:
  friend struct Posing;
  Vec2 was_;
  float speed_ = 0, walked_ = 0;  // cells a second; turns of a step
  bool seen_ = false;             // near enough to a camera to be posed
};

// Puts the object of a sprite where it belongs on its figure. Its parent is what turns.
class FigurePart : public Component {
 public:
  NESTED_ENUM(Kind, Shadow, LeftFoot, RightFoot,
              Whole,  // a beast in one piece: upright, its pivot on the ground
              Above,  // one that is seen from above: turns along, its head up in the picture
              Body, Head,
              OffHand,  // with what it holds
              Weapon,   // in the other hand; it points where the figure aims
              Hand)     // over the weapon's grip
  Kind kind = Kind::Body;
  float behind = 31.5f;  // degrees that weapon and hand stay behind the aim; bows: 7

  void enabled() override;
  void disabled() override;

 private:
  friend struct Posing;
  Ref<Sprite> sprite_;  // once it was found
};

}  // namespace engine
