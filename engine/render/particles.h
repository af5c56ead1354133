#pragma once

#include "engine/render/renderer.h"

namespace engine {

// Emits many small pictures that move and fade.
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

  // Emission
  Ref<Picture> picture;
  float aspect = 0;  // height / width of a particle; 0: that of the picture
  bool playOnEnable = true, loop = true;
  float duration = 1;  // length of a round, in seconds
  float rate = 10;     // particles a second
  int burst = 0;       // particles emitted at the start of each round
  int most = 200;
  Shape shape = Shape::Disc;
  float radius = 0.2f;
  Vec2 box{1, 1};
  float direction = 90, spread = 360;  // degrees
  bool inWorld = true;                 // particles do not follow the object

  // Ranges for each particle, from which random values are taken
  Vec2 lifetime{0.5f, 1}, speed{0.5f, 1}, size{0.1f, 0.2f}, startAngle{0, 0}, spin{0, 0};
  Colour colour, colourTo;  // a random mixture of the two
  // Changes over a particle's lifetime
  Curve sizeOverLife, alphaOverLife;
  Colour endTint;  // by which the colour is gradually multiplied
  Vec2 gravity;
  float drag = 0, noise = 0;
  bool destroyWhenDone = false;
  bool unscaled = false;     // also runs while the game is paused
  bool inInterface = false;  // drawn by a ParticleImage, not by cameras

  Event<> onStopped;

  void play();  // including all particle systems below its object
  void stop();  // existing particles continue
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
  Particle newParticle();
  std::vector<Particle> alive_;
  float time_ = -1;  // in this round; -1: not started, or its end was reported
  float due_ = 0;
  bool playing_ = false;
};

}  // namespace engine
