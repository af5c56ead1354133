#pragma once

#include "engine/render/renderer.h"
#include "game/combat/forward.h"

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

  bool isWindingUp() const { return progress > 0; }
  bool showsArea() const { return isWindingUp() && area_ != Area::None; }
  struct Circle {
    engine::Vec2 centre;
    float radius;
  };
  Circle area() const;

  void created() override;
  void lateFrame() override;
  engine::Rect bounds() const override;
  void draw(engine::Batch& batch, const Look& look) override;

 private:
  enum class Area { None, Sweep, Landing, Blast };
  void begin(Area area);

  engine::Ref<Controller> controller_;
  Area area_ = Area::None;
  engine::Vec2 landing_;
  float shown_ = 0;  // the progress that the figure glows with
};
