#pragma once

#include "engine/render/renderer.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

// Announces a monster's attack with a glow, a sound, and a mark on the ground that will be hit. Its
// animations change `progress`, and first call one of the functions below.
class WindUp : public engine::Renderer {
 public:
  float progress = 0;      // 0 to 1; the attack happens at 1
  engine::Colour glow;     // of the figure when the attack happens
  engine::Colour warning;  // of the mark on the ground
  std::vector<engine::Ref<engine::Sound>> sounds;
  std::vector<engine::Ref<engine::Sound>> areaSounds;

  void Announce();
  void AnnounceSweep();  // a sweep with a long reach
  void AnnounceLeap(float cells);
  void AnnounceBlast();
  void AnnounceRound(float cells);  // radius around its centre
  // For bosses' `DamageFront`, after moving forward by this distance.
  void AnnounceFront(float cells);
  // Like AnnounceFront, but also marks everything on its way.
  void AnnounceSwathe(float cells);
  void AnnounceZone(float number);  // a circle as large as this damage zone of the boss
  void MoveMark(float cells);       // moves the current mark this far ahead
  void AnnounceStomp();
  void AnnounceBreath();
  void AnnounceFire();
  void AnnounceCharge();

  bool isWindingUp() const { return progress > 0; }
  bool showsArea() const { return isWindingUp() && area_ != Area::None; }
  // Whether the attack lasts too long to be avoided by rolling.
  bool outlastsRoll() const { return showsArea() && area_ >= Area::Breath; }
  struct Circle {
    engine::Vec2 centre;
    float radius;
    engine::Vec2 way;  // extends the circle in this direction; zero: a plain circle

    engine::Vec2 nearestCentre(engine::Vec2 point) const;
  };
  Circle area() const;

  void created() override;
  void lateFrame() override;
  engine::Rect bounds() const override;
  void draw(engine::Batch& batch, const Look& look) override;

 private:
  enum class Area { None, Sweep, Landing, Blast, Round, Front, Stomp, Breath, Fire, Lane, Swathe };
  void begin(Area area);

  engine::Ref<Controller> controller_;
  engine::Ref<AIController> ai_;
  Area area_ = Area::None;
  engine::Vec2 landing_;
  engine::Vec2 way_;  // from the landing point
  float radius_ = 0;  // radius of the area
  float shown_ = 0;   // progress shown by the glow
};

// Fire around a monster starts without an animation. This sets the animator's "smoulder" while the
// monster is ready and near its target, and "burn" while there is fire.
class FireWarning : public engine::Component {
 public:
  void frame() override;
};
