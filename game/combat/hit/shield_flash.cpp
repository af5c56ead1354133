#include "game/combat/hit/shield_flash.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/figure.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/show.h"

COMPONENT(ShieldFlash, sparks, gleam)

using engine::Vec2;

void ShieldFlash::show() {
  const Vec2 ahead = object().forward();
  const Vec2 shield = Vec2{ahead.x * 0.34f, ahead.y * 0.2f + 0.3f} * object().worldScale().x;
  show::effect(sparks, Vec2(object().position()) + shield, 0.6, object().angle());
  stop(fading_);
  if (isActiveAndEnabled()) fading_ = start(fade());
}

engine::Routine ShieldFlash::fade() {
  constexpr float seconds = 0.3f;  // longer than the red flash of a hit
  const auto figure = get<engine::Figure>();
  if (!figure) co_return;
  const engine::OnExit over([figure] {
    if (figure) figure->glow.a = 0;
  });
  for (float age = 0; age < seconds; age += engine::time::delta()) {
    figure->glow = gleam.withAlpha(gleam.a * std::min(1.f, 3 * (1 - age / seconds)));
    co_await engine::nextGameFrame();
  }
}
