#include "engine/render/figure.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Figure, darkest, order, flash, rim, ahead, still, lively, step, width, height,
          hop, lunge, aside, lean, swing, wrist, reach, pull, join, guard, spin)
COMPONENT(engine::FigurePart, kind, behind)

namespace engine {

namespace {

// The figure and part on an object. Indexed by slot, to be found without a search.
struct Standing {
  Figure* figure = nullptr;
  FigurePart* part = nullptr;
};
std::vector<Standing> standing;
std::vector<Figure*> figures;
std::vector<FigurePart*> parts;

Standing& at(const SceneObject& object) {
  std::size_t slot = life::of(&object).slot & ~Handle::counted;
  if (slot >= standing.size()) standing.resize(slot + slot / 2 + 64);
  return standing[slot];
}

using Kind = FigurePart::Kind;

// The position of each part in cells. x points to the side to which the figure looks.
struct Row {
  Vec2 place, byFacing;  // `byFacing` shifts it in the direction of the aim
  float hops;            // 0 to 1: how far it follows a hop
  float steps;           // -1 or 1: moves with this foot
  int depth;             // drawing order, from the back
};
constexpr float handReach = 0.29f, flattened = 0.72f, shoulder = 0.24f, middle = 0.3f;
constexpr float gripLength = 0.13f;    // distance between two hands on a weapon
constexpr float raisedShield = 1.55f;  // scale
constexpr Row rows[] = {
    {{0, -0.01f}, {}, 0, 0, 0},                 // Shadow
    {{-0.1f, 0.01f}, {}, 0, 1, 1},              // LeftFoot
    {{0.1f, 0.01f}, {}, 0, -1, 1},              // RightFoot
    {{}, {}, 1, 0, 4},                          // Whole
    {{0, 0.08f}, {}, 1, 0, 4},                  // Above
    {{0, 0.21f}, {}, 0.6f, 0, 4},               // Body
    {{0, 0.5f}, {0.03f, 0}, 1, 0, 5},           // Head
    {{-0.21f, 0.2f}, {0.03f, 0.05f}, 1, 0, 6},  // OffHand
    {{0, shoulder}, {}, 1, 0, 7},               // Weapon
    {{0, shoulder}, {}, 1, 0, 8},               // Hand
};
constexpr int bodyDepth = 4;
bool isWeaponHand(Kind k) { return k == Kind::Weapon || k == Kind::Hand; }

// A figure that aims up the screen holds its weapon in front of itself: for us, behind the body.
bool aimsUp(float facing) { return std::sin(facing * degreesToRadians) > 0.35f; }

// Whether a part is the weapon or a hand that holds it.
bool isOnWeapon(const FigurePart& part, const Figure* figure) {
  return isWeaponHand(part.kind) || (part.kind == Kind::OffHand && figure && figure->join > 0.5f);
}

}  // namespace

void Figure::enabled() {
  at(object()).figure = this;
  if (!still) figures.push_back(this);
  was_ = object().position();
  speed_ = 0;
}

void Figure::started() {
  if (!still) return;
  for (SceneObject* child : object().children()) child->angle(0);
}

void Figure::disabled() {
  at(object()).figure = nullptr;
  std::erase(figures, this);
}

void FigurePart::enabled() {
  at(object()).part = this;
  parts.push_back(this);
}

void FigurePart::disabled() {
  at(object()).part = nullptr;
  std::erase(parts, this);
}

Drawing::Belongs Drawing::belonging(const SceneObject& object) {
  Belongs found{nullptr, -1};
  for (const SceneObject* o = &object; o; o = o->parent_) {
    const Standing here = at(*o);
    if (here.part && found.depth < 0) {
      found.depth = rows[int(here.part->kind)].depth;
      if (o->parent_ && aimsUp(o->parent_->angle()) &&
          isOnWeapon(*here.part, at(*o->parent_).figure))
        found.depth -= 5;
    }
    if (here.figure) {
      found.figure = here.figure;
      break;
    }
  }
  if (found.depth < 0) found.depth = bodyDepth;
  return found;
}

struct Posing {
  static constexpr float stepSeconds = 0.36f, breathSeconds = 1.8f;

  static void advance(Figure& f, float delta) {
    Vec2 here = f.object().position();
    auto sees = [&](const CameraView* c) {
      if (c->target && !c->layers.has(f.object().layer)) return false;  // e.g. a map
      Rect r = c->seen();
      return here.x > r.x - 3 && here.y > r.y - 3 && here.x < r.x + r.width + 3 &&
             here.y < r.y + r.height + 3;
    };
    f.seen_ = std::any_of(Drawing::cameras.begin(), Drawing::cameras.end(), sees);
    if (delta <= 0) return;
    float moved = distance(here, f.was_) / delta;
    f.was_ = here;
    // Physics moves bodies in steps, so the speed is averaged. Teleporting does not count.
    if (moved < 20) f.speed_ = lerp(f.speed_, moved, std::min(1.f, delta * 12));
    if (f.speed_ > 0.15f)
      f.walked_ = std::fmod(f.walked_ + delta / stepSeconds, 1.f);
    else
      f.walked_ = 0;
  }

  // Returns the position of the hand, relative to the shoulder.
  static Vec2 weaponHand(const Figure& f, float behind, float facing, float side) {
    Vec2 ray = Vec2::fromAngle(facing - side * (behind - f.swing)) * (handReach + f.reach);
    return {ray.x, ray.y * flattened};
  }

  static Vec2 offHand(const Figure& f, Vec2 place, float facing, float side) {
    Vec2 aim = Vec2::fromAngle(facing);
    place -= Vec2{aim.x, aim.y * flattened} * f.pull;
    place = lerp(place, Vec2{aim.x * 0.22f, middle + aim.y * 0.12f + f.hop}, f.guard);
    if (f.join <= 0) return place;
    Vec2 onWeapon =
        weaponHand(f, 31.5f, facing, side) + Vec2::fromAngle(facing + side * f.wrist) * gripLength;
    return lerp(place, Vec2{0, shoulder + f.hop} + onWeapon, f.join);
  }

  // Returns the direction in which the picture of a part points; 0 if it has none.
  static float pictureAngle(FigurePart& part) {
    if (!part.sprite_) part.sprite_ = part.get<Sprite>();
    const Sprite* sprite = part.sprite_.get();
    return sprite && sprite->picture ? sprite->picture->angle : 0;
  }

  static void place(FigurePart& part) {
    SceneObject& object = part.object();
    Figure* figure = Drawing::belonging(object).figure;
    if (!figure || !figure->seen_ || !object.parent()) return;
    const Figure& f = *figure;
    float facing = object.parent()->angle();
    Vec2 aim = Vec2::fromAngle(facing);
    float side = aim.x < 0 ? -1 : 1;
    float step = !f.lively ? f.step : f.speed_ > 0.15f ? std::sin(f.walked_ * 2 * pi) : 0;
    float breath = f.lively ? std::sin(float(std::fmod(time::now() / breathSeconds, 1.)) * 2 * pi +
                                       float(f.id() % 7))
                            : 0;
    float hop = f.hop + std::abs(step) * 0.035f;
    float tall = f.height * (1 + 0.015f * breath);

    const Row& row = rows[int(part.kind)];
    // In a small hop, the feet stay on the ground and the body bobs. A high one lifts everything.
    float stays = part.kind == Kind::Shadow ? hop : std::min(hop, 0.04f) * (1 - row.hops);
    Vec2 place{row.place.x, row.place.y + hop - stays};
    if (part.kind == Kind::OffHand) place.x *= side;
    place += row.byFacing * aim;
    if (row.steps != 0) place += {step * 0.05f, std::max(0.f, step * row.steps) * 0.05f};
    float angle = 0;
    bool upright = true;
    if (isWeaponHand(part.kind)) place += weaponHand(f, part.behind, facing, side);
    if (part.kind == Kind::OffHand) place = offHand(f, place, facing, side);
    if (part.kind == Kind::Weapon) angle = facing + side * f.wrist, upright = false;
    if (part.kind == Kind::Head || part.kind == Kind::Whole) angle = -side * (f.lean + step * 3);
    float points = pictureAngle(part);
    if (part.kind == Kind::Above) points = points != 0 ? points : 90;
    if (part.kind == Kind::Above || (part.kind == Kind::OffHand && points != 0))
      angle = facing, upright = false;
    angle -= points;
    if (f.spin != 0 && part.kind != Kind::Shadow) {
      Vec2 centre{0, middle + hop};
      place = centre + (place - centre).turned(-side * f.spin);
      angle -= side * f.spin;
    }

    place = Vec2{place.x * f.width, place.y * tall} + aim * f.lunge + aim.turned(90) * f.aside;
    if (part.kind != Kind::Shadow) place += f.shake;
    bool mirrors = part.kind == Kind::Whole || part.kind == Kind::Body || part.kind == Kind::Head;
    object.localPosition(Vec3(place.turned(-facing)) + Vec3{0, 0, object.localPosition().z});
    object.localAngle(angle - facing);
    float nearer = part.kind == Kind::OffHand ? lerp(1.f, raisedShield, f.guard) : 1;
    object.localScale(upright ? Vec2{(mirrors ? side : 1) * f.width, tall} * nearer : Vec2{1, 1});
  }
};

void Drawing::pose(float delta) {
  for (Figure* f : figures) Posing::advance(*f, delta);
  for (FigurePart* p : parts) Posing::place(*p);
}

}  // namespace engine
