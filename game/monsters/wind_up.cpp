#include "game/monsters/wind_up.h"

#include "engine/core/type.h"
#include "engine/render/figure.h"
#include "engine/render/strip.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/foundation/show.h"

COMPONENT(WindUp, progress, glow, warning, sounds, areaSounds, Announce, AnnounceSweep,
          AnnounceLeap, AnnounceBlast)

using engine::Colour;
using engine::Vec2;

void WindUp::created() { controller_ = get<Controller>(); }

void WindUp::begin(Area area) {
  area_ = controller_ && controller_->_creature ? area : Area::None;
  show::sound(object().position(), area == Area::None ? sounds : areaSounds);
}

void WindUp::Announce() { begin(Area::None); }

void WindUp::AnnounceSweep() { begin(Area::Sweep); }

void WindUp::AnnounceBlast() { begin(Area::Blast); }

void WindUp::AnnounceLeap(float cells) {
  begin(Area::Landing);
  if (area_ == Area::Landing) landing_ = blow::centre(*controller_) + object().forward() * cells;
}

WindUp::Circle WindUp::area() const {
  if (area_ == Area::Blast) return {object().position(), controller_->explRadius};
  return {area_ == Area::Landing ? landing_ : blow::centre(*controller_),
          controller_->_creature->attackRange * controller_->rangeMod};
}

// It is bright from the first moment on: players need all of the time.
void WindUp::lateFrame() {
  if (progress == shown_) return;
  shown_ = progress;
  const float strength = isWindingUp() ? engine::lerp(0.45f, 1.f, progress) : 0;
  if (const auto figure = get<engine::Figure>()) figure->glow = glow.withAlpha(glow.a * strength);
}

// --- On the ground ---

namespace {

constexpr int corners = 40;

Vec2 onRim(const WindUp::Circle& circle, int corner) {
  return circle.centre + Vec2::fromAngle(360.f * float(corner) / corners) * circle.radius;
}

void drawRim(engine::Batch& batch, const WindUp::Circle& circle, Colour colour, float pixel) {
  std::array<engine::StripPoint, corners> line;
  for (int i = 0; i < corners; ++i) line[std::size_t(i)] = {onRim(circle, i), 0.035f, colour};
  drawStrip(batch, line, {.closed = true, .soft = pixel});
}

void drawDisc(engine::Batch& batch, const WindUp::Circle& circle, Colour inner, Colour outer) {
  for (int i = 0; i < corners; i += 2)
    batch.quad({engine::Batch::Corner{circle.centre, {}, inner},
                {onRim(circle, i), {}, outer},
                {onRim(circle, i + 1), {}, outer},
                {onRim(circle, i + 2), {}, outer}});
}

}  // namespace

engine::Rect WindUp::bounds() const {
  if (!showsArea()) return {};
  const auto [centre, radius] = area();
  return {centre.x - radius, centre.y - radius, 2 * radius, 2 * radius};
}

// The blow falls when the filling meets the rim.
void WindUp::draw(engine::Batch& batch, const Look& look) {
  if (!showsArea()) return;
  const Circle whole = area();
  drawDisc(batch, whole, warning.withAlpha(0.08f), warning.withAlpha(0.14f));
  drawDisc(batch, {whole.centre, whole.radius * progress}, warning.withAlpha(0.04f),
           warning.withAlpha(0.32f));
  drawRim(batch, whole, warning, look.pixel);
}
