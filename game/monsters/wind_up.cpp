/*
 * Warns players of a coming attack. An Announce function stores the kind of area through begin(),
 * which also plays a sound; after that, progress alone drives the glow in lateFrame() and the
 * filling mark in draw(). Some kinds fix their landing point when announced, while others are
 * worked out from the monster's current place each time area() is called. FireWarning works
 * separately and only sets two animator flags from the state of the AI.
 */
#include "game/monsters/wind_up.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/figure.h"
#include "engine/render/strip.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_ai.h"

COMPONENT(WindUp, progress, glow, warning, sounds, areaSounds, Announce, AnnounceSweep,
          AnnounceLeap, AnnounceBlast, AnnounceRound, AnnounceFront, AnnounceStomp, AnnounceBreath,
          AnnounceFire, AnnounceCharge, AnnounceSwathe, AnnounceZone, MoveMark)
COMPONENT(FireWarning)

using engine::Colour;
using engine::Vec2;

void WindUp::created() {
  controller_ = get<Controller>();
  ai_ = get<AIController>();
}

void WindUp::begin(Area area) {
  // An area is stored only if both the controller and its creature exist, so code that runs with
  // an area set may use them unchecked. The sound still follows the requested area.
  area_ = controller_ && controller_->_creature ? area : Area::None;
  show::sound(object().position(), area == Area::None ? sounds : areaSounds);
}

void WindUp::Announce() { begin(Area::None); }

void WindUp::AnnounceSweep() { begin(Area::Sweep); }

void WindUp::AnnounceBlast() { begin(Area::Blast); }

void WindUp::AnnounceRound(float cells) {
  begin(Area::Round);
  radius_ = cells;
}

void WindUp::AnnounceFront(float cells) {
  begin(Area::Front);
  // begin() may have refused the area, and then there may be no controller to read.
  if (area_ != Area::Front) return;
  const Creature& creature = *controller_->_creature;
  if (cells > 0 && !controller_->canMove)  // the animation moves it forward until it reaches a wall
    if (const auto wall =
            engine::physics::castSelf(*get<engine::CircleCollider>(), object().forward(), cells,
                                      controller_->obstaclesLayer, engine::physics::Triggers::Skip))
      cells = wall.distance;
  // The point is fixed now and does not follow the monster. With an attackDistance of 1, a step of
  // 3 cells and a wall after 2, the mark lies 3 cells ahead.
  landing_ = Vec2(object().position()) + object().forward() * (creature.attackDistance + cells);
  radius_ = creature.attackRange / 2;
}

void WindUp::AnnounceSwathe(float cells) {
  // Reuses the sound, landing point and radius of a front attack without a step, then changes the
  // kind so that area() adds the way.
  AnnounceFront(0);
  if (area_ != Area::Front) return;
  area_ = Area::Swathe;
  const Vec2 front = object().forward();
  const auto wall = engine::physics::ray(landing_, front, cells, controller_->obstaclesLayer);
  // The way ends at the first wall, measured from the landing point.
  way_ = front * (wall ? wall.distance : cells);
}

void WindUp::AnnounceZone(float number) {
  // Needs a BossAI on the same object, and at() throws if the number is outside damageZones.
  const auto boss = get<BossAI>();
  const auto zone = boss->damageZones.at(std::size_t(number))->get<engine::CircleCollider>();
  AnnounceRound(zone->radius() * zone->object().worldScale().x);
}

void WindUp::MoveMark(float cells) {
  if (area_ == Area::None) return;
  // Only the centre changes: radius_ keeps the value of the last announcement that set it. The
  // kind becomes Front because that one reads both landing_ and radius_.
  landing_ = Vec2(object().position()) + object().forward() * cells;
  area_ = Area::Front;
}

void WindUp::AnnounceLeap(float cells) {
  begin(Area::Landing);
  // Only the centre is stored, because area() takes the radius of a landing from the creature's
  // attack range.
  if (area_ == Area::Landing) landing_ = blow::centre(*controller_) + object().forward() * cells;
}

// Without the component that area() would read, the attack is announced with no mark. The next
// three functions do the same for the AI.
void WindUp::AnnounceStomp() { begin(get<AI_ShakeScene>() ? Area::Stomp : Area::None); }

void WindUp::AnnounceBreath() { begin(ai_ ? Area::Breath : Area::None); }

void WindUp::AnnounceFire() { begin(ai_ ? Area::Fire : Area::None); }

void WindUp::AnnounceCharge() { begin(ai_ ? Area::Lane : Area::None); }

// Returns the area ahead, up to `length` or the next wall.
static WindUp::Circle areaAhead(AIController& ai, float length) {
  const Vec2 here = ai.object().position(), front = ai.object().forward();
  const float radius = ai.GetStuckBodyRadius();
  // Stops the centre one radius before the wall, so that the rim just touches it: a wall at 3
  // cells and a radius of 0.5 give 2.5. The limit of 0 keeps the area from pointing backwards when
  // the wall is closer than the radius.
  if (const auto wall = engine::physics::ray(here, front, length, ai.obstaclesLayer))
    length = std::max(wall.distance - radius, 0.f);
  return {here, radius, front * length};
}

// Needs an area other than None, since the default branch uses the controller and its creature
// unchecked.
WindUp::Circle WindUp::area() const {
  const Vec2 here = object().position();
  switch (area_) {
    case Area::Blast:
      return {here, controller_->explRadius};
    case Area::Round:
      return {here, radius_};
    case Area::Front:
      return {landing_, radius_};
    case Area::Swathe:
      return {landing_, radius_, way_};
    case Area::Stomp:
      return {get<AI_ShakeScene>()->centre(), get<AI_ShakeScene>()->_damageRange};
    case Area::Breath:
      // A range of 0 means a straight lane as wide as the body; otherwise the breath hits a circle
      // at CA_distance ahead.
      if (ai_->CA_range == 0) return areaAhead(*ai_, ai_->CA_distance);
      return {here + object().forward() * ai_->CA_distance, ai_->CA_range};
    case Area::Fire:
      return {here, ai_->explorateRange};
    case Area::Lane: {
      // With a step of 0.02 s the pace is 0.28, so a speed of 10, a modifier of 1 and an
      // RA_maxTime of 1 give 2.8 * 3 = 8.4 cells.
      const float pace = 14 * engine::time::step();  // cells per second for each point of speed
      return areaAhead(*ai_,
                       pace * ai_->speed_move * brain::chargeSpeedMod * (2 + ai_->RA_maxTime));
    }
    default:
      return {area_ == Area::Landing ? landing_ : blow::centre(*controller_),
              controller_->_creature->attackRange * controller_->rangeMod};
  }
}

Vec2 WindUp::Circle::nearestCentre(Vec2 point) const {
  // A plain circle has no way, and the projection below would divide by zero.
  if (way == Vec2{}) return centre;
  // Projects the point onto the way and clamps it to the ends. From centre (0, 0) with way (4, 0),
  // the point (3, 2) gives 12 / 16 = 0.75 and thus (3, 0), while (6, 2) gives the far end (4, 0).
  return centre + way * std::clamp(dot(point - centre, way) / way.squaredLength(), 0.f, 1.f);
}

// Bright from the start, because players need the whole time to react.
void WindUp::lateFrame() {
  if (progress == shown_) return;
  shown_ = progress;
  // The glow jumps to 0.45 as soon as progress leaves 0, is 0.725 halfway, and goes out when
  // progress returns to 0.
  const float strength = isWindingUp() ? engine::lerp(0.45f, 1.f, progress) : 0;
  if (const auto figure = get<engine::Figure>()) figure->glow = glow.withAlpha(glow.a * strength);
}

// --- On the ground ---

namespace {

// Must be even, because drawDisc() uses two edges for each quad.
constexpr int corners = 40;

Vec2 cornerOf(const WindUp::Circle& circle, int corner) {
  // Angles start at the way, and the half step keeps corners off the right angle to it, so exactly
  // half of them move to the far end. Corner 40 falls on corner 0, which closes the disc.
  const Vec2 out = Vec2::fromAngle(circle.way.angle() + 360 * (float(corner) + 0.5f) / corners);
  return circle.centre + out * circle.radius + (dot(out, circle.way) > 0 ? circle.way : Vec2{});
}

void drawRim(engine::Batch& batch, const WindUp::Circle& circle, Colour colour, float pixel) {
  std::array<engine::StripPoint, corners> line;
  for (int i = 0; i < corners; ++i) line[std::size_t(i)] = {cornerOf(circle, i), 0.035f, colour};
  drawStrip(batch, line, {.closed = true, .soft = pixel});
}

void drawDisc(engine::Batch& batch, const WindUp::Circle& circle, Colour inner, Colour outer) {
  // Each quad is the centre with three neighbouring corners. This fan fills the stretched shape
  // too, because it is convex.
  for (int i = 0; i < corners; i += 2)
    batch.quad({engine::Batch::Corner{circle.centre, {}, inner},
                {cornerOf(circle, i), {}, outer},
                {cornerOf(circle, i + 1), {}, outer},
                {cornerOf(circle, i + 2), {}, outer}});
}

}  // namespace

engine::Rect WindUp::bounds() const {
  if (!showsArea()) return {};
  const Circle whole = area();
  // A square around the middle of the way encloses both ends: a radius of 1 and a way of 4 cells
  // give a square with sides of 6.
  const Vec2 middle = whole.centre + whole.way / 2;
  const float radius = whole.radius + whole.way.length() / 2;
  return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
}

// The attack happens when the filling reaches the rim.
void WindUp::draw(engine::Batch& batch, const Look& look) {
  if (!showsArea()) return;
  const Circle whole = area();
  drawDisc(batch, whole, warning.withAlpha(0.08f), warning.withAlpha(0.14f));
  // A plain circle fills by growing its radius, a stretched one by growing along its way at full
  // width.
  const Circle filled{whole.centre, whole.radius * (whole.way == Vec2{} ? progress : 1),
                      whole.way * progress};
  drawDisc(batch, filled, warning.withAlpha(0.04f), warning.withAlpha(0.32f));
  drawRim(batch, whole, warning, look.pixel);
}

// --- Before fire all round ---

void FireWarning::frame() {
  constexpr float secondsBefore = 0.8f, cellsBefore = 1.5f;
  const auto ai = get<AIController>();
  if (!ai || !ai->controlled || !ai->EnsureAnim()) return;  // other games get it from the owner
  const float reach = ai->explorateRange + cellsBefore;
  // Ready from 0.8 seconds before the skill may be used, so the smouldering is seen before the
  // fire.
  const bool isReady =
      engine::time::nowSeconds() > ai->curUseSkillTime - secondsBefore && ai->_creature->HP >= 5;
  const bool isNear =
      ai->_target && brain::squaredDistanceTo(*ai, ai->_target->position()) < reach * reach;
  // Smouldering stays on during the fire, even if the target leaves the range.
  ai->anim->set("smoulder", ai->fireEffect || (isReady && isNear));
  ai->anim->set("burn", ai->fireEffect);
}
