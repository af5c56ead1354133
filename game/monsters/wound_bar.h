#pragma once

#include "engine/render/renderer.h"
#include "game/combat/forward.h"

// Shows the remaining health above a wounded monster, and its name if it is special.
class WoundBar : public engine::Renderer {
 public:
  float height = 0.72f;  // cells above the ground, for monsters of normal size
  engine::Ref<engine::SceneObject> nameTemplate;

  void created() override;
  void lateFrame() override;
  void disabled() override;
  engine::Rect bounds() const override;
  void draw(engine::Batch& batch, const Look& look) override;

 private:
  bool isShown() const;
  engine::Vec2 place() const;  // centre of the bar
  void showName();

  engine::Ref<Creature> creature_;
  engine::Ref<engine::SceneObject> name_;
  float last_ = 1;
  double struckAt_ = 0;
  float drained_ = 1;  // share of the health up to which the last wounds still show
};
