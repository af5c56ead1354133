#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Many small pictures that are born, fly and fade.
class Particles : public Renderer {
 public:
  struct Particle {
    Vec2 position, velocity;
    float angle = 0, spin = 0;
    float size = 0.1f;
    float age = 0, lifetime = 1;
    Colour colour;
  };
  NESTED_ENUM(Shape, Point, Disc, Ring, Box, Cone)

  // How they are born
  Ref<Picture> picture;
  float aspect = 0;  // their height for a width of 1; 0: that of the picture
  bool playOnEnable = true, loop = true;
  float duration = 1;  // seconds of one round
  float rate = 10;     // a second
  int burst = 0;       // at once, at the beginning of each round
  int most = 200;
  Shape shape = Shape::Disc;
  float radius = 0.2f;
  Vec2 box{1, 1};
  float direction = 90, spread = 360;  // degrees
  bool inWorld = true;                 // they stay behind when the object moves

  // Each: from a to b, drawn at birth
  Vec2 lifetime{0.5f, 1}, speed{0.5f, 1}, size{0.1f, 0.2f}, startAngle{0, 0}, spin{0, 0};
  Colour colour, colourTo;  // drawn between the two
  // Over its life
  Curve sizeOverLife, alphaOverLife;
  Colour endTint;  // multiplied in towards its end
  Vec2 gravity;
  float drag = 0, noise = 0;
  bool destroyWhenDone = false;
  bool unscaled = false;     // goes on while the game stands still
  bool inInterface = false;  // no camera draws it, but a ParticleImage

  Event<> onStopped;

  void play();  // with all particle systems below its object
  void stop();  // no new ones; the living finish
  void clear();
  void emit(int count);
  bool isPlaying() const { return playing_; }
  std::vector<Particle>& alive() { return alive_; }

  Rect bounds() const override;
  void draw(Batch& batch, const Look& look) override;
  void paint(Batch& batch, const Affine& place) const;
  void enabled() override;
  void disabled() override;

 private:
  friend struct Drawing;
  void advance(float delta);
  Particle born();
  std::vector<Particle> alive_;
  float time_ = -1;  // of this round; -1: it has not played, or its end was reported
  float due_ = 0;
  bool playing_ = false;
};

}  // namespace engine
