#pragma once

#include "engine/render/renderer.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

// How a monster announces its blow: it brightens, is heard, and shows the ground that it will
// strike. Its clips move `progress` and call one of the operations as they begin.
class WindUp : public engine::Renderer {
 public:
  float progress = 0;      // from 0 to 1 until the blow falls
  engine::Colour glow;     // of the figure at the last moment
  engine::Colour warning;  // on the ground
  std::vector<engine::Ref<engine::Sound>> sounds;
  std::vector<engine::Ref<engine::Sound>> areaSounds;

  void Announce();
  void AnnounceSweep();  // a blow that reaches far round
  void AnnounceLeap(float cells);
  void AnnounceBlast();
  void AnnounceRound(float cells);  // as far as that from its middle
  // What bosses strike with `DamageFront`, when they have come so much farther.
  void AnnounceFront(float cells);
  // The same while it comes so much farther: all that lies between is struck, too.
  void AnnounceSwathe(float cells);
  void AnnounceZone(float number);  // as far as one of the boss's damage zones reaches round it
  void MoveMark(float cells);       // lays what was just announced so far ahead
  void AnnounceStomp();
  void AnnounceBreath();
  void AnnounceFire();
  void AnnounceCharge();

  bool isWindingUp() const { return progress > 0; }
  bool showsArea() const { return isWindingUp() && area_ != Area::None; }
  // These last longer than a roll protects.
  bool mustBeLeft() const { return showsArea() && area_ >= Area::Breath; }
  struct Circle {
    engine::Vec2 centre;
    float radius;
    engine::Vec2 way;  // along which it is swept: the lane of a charge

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
  engine::Vec2 way_;  // from there, of a swathe
  float radius_ = 0;  // of what lies round it
  float shown_ = 0;   // the progress that the figure glows with
};

// Fire all round begins without a clip. So this tells the animator when it is about to: "smoulder"
// while the monster is ready and near its prey, "burn" while it lasts.
class FireWarning : public engine::Component {
 public:
  void frame() override;
};
