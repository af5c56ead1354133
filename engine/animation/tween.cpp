/*
 * Plays tweens and sequences. The functions in `tween` build a state whose closures read and write
 * the value, and put it in the list `all`, which owns it; a Tween handle holds just a weak
 * pointer. Each frame, runTweens() adds the passed time to the live entries and calls goTo(),
 * which works out the value for that time. A sequence takes its tweens out of the list and drives
 * them with its own time. Ending something sets `killed`, and the list is tidied after the loop,
 * since callbacks may start or end tweens meanwhile.
 */
#include "engine/animation/tween.h"

#include "engine/animation/property.h"
#include "engine/core/random.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

namespace engine {

namespace detail {

// An animated value consists of up to four numbers.
using Value = Colour;

// Which value of its target a tween writes, so that endOtherSwings() can tell which swings
// compete.
enum class What : int { Number, Place, Scale, Angle, Look };

struct Playing {
  Clock clock = Clock::Real;
  std::function<void()> onEnd;
  bool killed = false;

  virtual ~Playing() = default;
  // Takes the whole time since the start, delay included, and not a step.
  virtual void goTo(float seconds) = 0;
  virtual float total() const = 0;  // seconds
  virtual bool hasTarget() const { return true; }
  virtual int killTweensOf(const Object* target,
                           bool finish) = 0;  // null: all; returns their number
  float elapsed = 0;

  void end() {
    // Set first, and the function moved out, so that it runs once even if it leads back here.
    killed = true;
    if (onEnd) guarded("end of a tween", nullptr, std::exchange(onEnd, nullptr));
  }
};

struct TweenState : Playing {
  Ref<Object> target;
  What what = What::Number;
  std::function<Value()> read;
  std::function<void(Value)> write;
  Value first, last;
  // Instead of moving to `last`, adds this to the first value. It ends at zero.
  std::function<Value(float share)> swing;
  std::function<Value(Value first, float share)> way;

  float seconds = 0, delay = 0;
  int loops = 1;
  bool backAndForth = false, relative = false, began = false;
  Ease ease = Ease::OutQuad;
  float amplitude = 1;
  std::function<void()> onUpdate;

  bool hasTarget() const override { return bool(target); }
  float total() const override {
    // The delay counts once, before the first loop: 0.5 + 2 * 3 = 6.5 seconds. A count of 0 plays
    // as 1.
    return loops < 0 ? infinity : delay + seconds * float(std::max(loops, 1));
  }
  int killTweensOf(const Object* o, bool finish) override;
  void begin();
  void goTo(float time) override;
  void finish() {
    if (!target) return;
    goTo(loops < 0 ? delay + seconds : total());
  }
};

struct SequenceState : Playing {
  struct Part {
    float at;
    std::shared_ptr<TweenState> tween;  // null: a call
    std::function<void()> call;
    // Not reset by a jump backwards, so a finished part does not play again.
    bool done = false;
  };
  std::vector<Part> parts;
  float lastAt = 0, length = 0;

  float total() const override { return length; }
  int killTweensOf(const Object* target, bool finish) override;
  void goTo(float time) override;
};

}  // namespace detail

namespace {

using namespace detail;

// Callbacks may add entries while a loop runs, which would invalidate iterators, so the loops go
// by index.
std::vector<std::shared_ptr<Playing>> all;

// Ends other swings of the same value, whose offset would otherwise become the position of rest.
void endOtherSwings(const TweenState& begins) {
  // A swing still in its delay has not moved anything yet, so it is left alone.
  auto meets = [&](const TweenState& t) {
    return &t != &begins && t.swing && t.began && !t.killed && t.target == begins.target &&
           t.what == begins.what;
  };
  auto end = [&](TweenState& t) {
    if (!meets(t)) return;
    // Must come before `killed`, because goTo() ignores killed tweens. It writes the rest value,
    // which begin() then reads.
    t.finish();
    t.killed = true;
  };
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (auto* t = dynamic_cast<TweenState*>(all[i].get())) end(*t);
    if (auto* s = dynamic_cast<SequenceState*>(all[i].get()))
      for (auto& part : s->parts)
        if (part.tween) end(*part.tween);
  }
}

}  // namespace

// --- One tween ---

void TweenState::begin() {
  began = true;
  // Other swings must be back at rest before the value is read, and a relative end needs that
  // reading: turning by 30 from 90 ends at 120.
  if (swing) endOtherSwings(*this);
  if (read) first = read();
  if (relative) last = first + last;
}

void TweenState::goTo(float time) {
  if (killed || time < delay) return;
  if (!began) begin();
  // With a delay of 0.5, loops of 2 seconds and time 4, 1.75 rounds have passed: round 1, share
  // 0.75, or 0.25 on the way back. A finished tween stays in its last round at share 1, so two
  // loops back and forth end at the first value. With zero seconds, a finite tween is over at
  // once.
  float rounds = seconds > 0 ? (time - delay) / seconds : infinity;
  bool isOver = loops >= 0 && rounds >= float(std::max(loops, 1));
  float round = isOver ? float(std::max(loops, 1)) - 1 : std::floor(rounds);
  float share = isOver ? 1 : rounds - round;
  if (backAndForth && std::fmod(round, 2.f) == 1) share = 1 - share;
  float e = eased(ease, share, amplitude);
  // A swing gets the plain share without the ease, and ends exactly on `first`.
  if (swing)
    write(share >= 1 ? first : first + swing(share));
  else if (way)
    write(way(first, e));
  else
    write(e == 0 ? first : e == 1 ? last : first * (1 - e) + last * e);
  if (onUpdate) onUpdate();
}

// Returns 1 if this call ended the tween, otherwise 0. `onEnd` stays silent, even if the tween
// jumps to its end first.
int TweenState::killTweensOf(const Object* o, bool finishes) {
  if (killed || (o && target != o)) return 0;
  if (finishes) guarded("tween", o, [this] { finish(); });
  killed = true;
  return 1;
}

// --- Sequences ---

// Completes finished parts in order, so that later ones start where earlier ones ended.
void SequenceState::goTo(float time) {
  // Parts run in the order in which they were added, not by `at`. The index and the copied tween
  // pointer stay usable if a callback adds parts and the vector moves its contents.
  for (std::size_t i = 0; i < parts.size() && !killed; ++i) {
    if (parts[i].done || parts[i].at > time) continue;
    std::shared_ptr<TweenState> tween = parts[i].tween;
    if (!tween) {
      // Marked before the call, so that a call which jumps the sequence does not run again.
      parts[i].done = true;
      guarded("call of a sequence", nullptr, parts[i].call);
      continue;
    }
    // An endless tween gets one loop. For a tween of 2 seconds placed at 1, time 2.5 means its own
    // 1.5; from 3 on it is set to exactly 2 and ended.
    float end = std::isinf(tween->total()) ? tween->delay + tween->seconds : tween->total();
    bool isOver = time - parts[i].at >= end;
    parts[i].done = isOver || tween->killed || !tween->hasTarget();
    if (tween->killed || !tween->hasTarget()) continue;
    guarded("tween", tween->target.get(), [&] { tween->goTo(isOver ? end : time - parts[i].at); });
    if (isOver && !tween->killed) tween->end();
  }
}

int SequenceState::killTweensOf(const Object* target, bool finish) {
  int count = 0;
  for (std::size_t i = 0; i < parts.size(); ++i)
    if (std::shared_ptr<TweenState> t = parts[i].tween; t && !parts[i].done)
      count += t->killTweensOf(target, finish);
  // If a target is given, the sequence itself goes on: its calls and its tweens of other targets
  // still play.
  if (!target) killed = true;
  return count;
}

// --- The frame ---

namespace steps {

// Tweens started here first run in the next frame.
void runTweens(float delta, float unscaledDelta) {
  // `n` leaves new tweens for the next frame. The second test is needed because handing a tween to
  // a sequence shortens the list.
  for (std::size_t i = 0, n = all.size(); i < n && i < all.size(); ++i) {
    std::shared_ptr<Playing> t = all[i];
    float passed = t->clock == Clock::Game ? delta : unscaledDelta;
    if (t->killed || passed <= 0) continue;
    if (!t->hasTarget()) {
      t->killed = true;
      continue;
    }
    t->elapsed += passed;
    bool isSound = false;
    // `isSound` stays false if goTo() throws. The tween is then dropped, as it could fail again in
    // every frame.
    guarded("tween", nullptr, [&] { t->goTo(t->elapsed), isSound = true; });
    if (!isSound) t->killed = true;
    if (!t->killed && t->elapsed >= t->total()) t->end();
  }
  std::erase_if(all, [](const std::shared_ptr<Playing>& t) { return t->killed; });
}

void forgetTweens() {
  // Killing comes before clearing, because Sequence handles own their state and would otherwise
  // still count as active.
  tween::killAll();
  all.clear();  // no more frames will remove them
}

}  // namespace steps

// --- Making and ending them ---

struct TweenMaker {
  static Tween start(std::shared_ptr<TweenState> state) {
    Tween t;
    t.state_ = state;
    all.push_back(std::move(state));
    return t;
  }
  static std::shared_ptr<TweenState> stateOf(const Tween& t) { return t.state_.lock(); }
  // Hands a tween over to a sequence.
  static std::shared_ptr<TweenState> take(const Tween& t) {
    // This pointer keeps the state alive once the list lets go of it. Left in the list, the tween
    // would be advanced by both the frame and the sequence. An expired handle gives null.
    std::shared_ptr<TweenState> state = t.state_.lock();
    std::erase(all, state);
    return state;
  }
};

// A setter does nothing once the tween is gone. The macro is variadic because commas in the body
// would otherwise split it into several arguments.
#define CHANGE_TWEEN(...)                                      \
  if (std::shared_ptr<detail::TweenState> s = state_.lock()) { \
    __VA_ARGS__;                                               \
  }                                                            \
  return *this

Tween& Tween::ease(Ease e, float amplitude) { CHANGE_TWEEN(s->ease = e, s->amplitude = amplitude); }
Tween& Tween::delay(float seconds) { CHANGE_TWEEN(s->delay = std::max(seconds, 0.f)); }
Tween& Tween::loops(int count, bool backAndForth) {
  CHANGE_TWEEN(s->loops = count, s->backAndForth = backAndForth);
}
Tween& Tween::clock(Clock c) { CHANGE_TWEEN(s->clock = c); }
Tween& Tween::onEnd(std::function<void()> f) { CHANGE_TWEEN(s->onEnd = std::move(f)); }
Tween& Tween::onUpdate(std::function<void()> f) { CHANGE_TWEEN(s->onUpdate = std::move(f)); }
Tween& Tween::from() {
  // A tween made by value() has no `read` and stays as it is. Setting `began` keeps goTo() from
  // reading the start again. At 2 with the goal 10, the value jumps to 10 and runs back to 2; a
  // relative turn by 30 at 90 runs from 120 to 90. `first` has to be worked out before `last` is
  // overwritten.
  CHANGE_TWEEN(if (!s->began && s->read && s->target) {
    s->began = true;
    s->first = s->relative ? s->read() + s->last : s->last;
    s->last = s->read();
    s->write(s->first);
  });
}

#undef CHANGE_TWEEN

void Tween::kill(bool finish) {
  if (std::shared_ptr<detail::TweenState> s = state_.lock()) s->killTweensOf(nullptr, finish);
}
// Also true during the delay. Turns false as soon as the target is destroyed, before a frame
// removes the tween.
bool Tween::isActive() const {
  std::shared_ptr<detail::TweenState> s = state_.lock();
  return s && !s->killed && s->hasTarget();
}

namespace tween {

namespace {

// The closures added by the callers mostly dereference the target, so check that it exists before
// calling `read`, `write` or goTo().
template <class T>
std::shared_ptr<TweenState> make(const Ref<T>& target, What what, float seconds) {
  auto s = std::make_shared<TweenState>();
  s->target = target;
  s->what = what;
  s->seconds = std::max(seconds, 0.f);
  return s;
}

// Numbers travel in a Colour: x and y in r and g, a single number in r.
Value packed(Vec2 v) { return {v.x, v.y, 0, 0}; }
Vec2 vector(Value v) { return {v.r, v.g}; }

std::shared_ptr<TweenState> ofPlace(const Ref<SceneObject>& o, float seconds) {
  auto s = make(o, What::Place, seconds);
  s->read = [o] { return packed(o->localPosition()); };
  // z is read anew for each write, so a change of depth during the tween is kept.
  s->write = [o](Value v) { o->localPosition({v.r, v.g, o->localPosition().z}); };
  return s;
}
std::shared_ptr<TweenState> ofWorldPlace(const Ref<SceneObject>& o, float seconds) {
  auto s = make(o, What::Place, seconds);
  s->read = [o] { return packed(o->position()); };
  s->write = [o](Value v) { o->position({v.r, v.g, o->position().z}); };
  return s;
}
std::shared_ptr<TweenState> ofScale(const Ref<SceneObject>& o, float seconds) {
  auto s = make(o, What::Scale, seconds);
  s->read = [o] { return packed(o->localScale()); };
  s->write = [o](Value v) { o->localScale(vector(v)); };
  return s;
}
std::shared_ptr<TweenState> ofAngle(const Ref<SceneObject>& o, float seconds) {
  auto s = make(o, What::Angle, seconds);
  s->read = [o] { return packed({o->localAngle(), 0}); };
  s->write = [o](Value v) { o->localAngle(v.r); };
  return s;
}

Tween to(std::shared_ptr<TweenState> s, Value last) {
  s->last = last;
  return TweenMaker::start(std::move(s));
}

// Swings about `vibrato` times a second, less each time.
Tween punch(std::shared_ptr<TweenState> s, Vec2 strength, int vibrato, float elasticity) {
  // 10 a second for 0.55 seconds make 5 swings. Each is half a sine wave, so the value comes back
  // to rest between them. With elasticity 1 their peaks are 1, -0.8, 0.6, -0.4 and 0.2 times the
  // strength; with 0, every second swing stays at rest.
  float swings = std::max(1.f, std::floor(float(vibrato) * s->seconds));
  s->swing = [=](float share) {
    float number = std::floor(share * swings), within = share * swings - number;
    float side = std::fmod(number, 2.f) == 1 ? -elasticity : 1;
    return packed(strength * (side * (1 - number / swings) * std::sin(within * pi)));
  };
  return TweenMaker::start(std::move(s));
}

}  // namespace

Tween value(const Ref<Object>& target, float from, float to, float seconds,
            std::function<void(float)> set) {
  auto s = make(target, What::Number, seconds);
  // Without `read`, begin() keeps this start, even after a delay.
  s->first = packed({from, 0});
  s->last = packed({to, 0});
  s->write = [set = std::move(set)](Value v) { set(v.r); };
  guarded("tween", target.get(), [&] { s->write(s->first); });
  return TweenMaker::start(std::move(s));
}

Tween move(const Ref<SceneObject>& o, Vec2 there, float seconds) {
  return to(ofWorldPlace(o, seconds), packed(there));
}
Tween moveLocal(const Ref<SceneObject>& o, Vec2 there, float seconds) {
  return to(ofPlace(o, seconds), packed(there));
}
Tween scale(const Ref<SceneObject>& o, Vec2 size, float seconds) {
  return to(ofScale(o, seconds), packed(size));
}
Tween turn(const Ref<SceneObject>& o, float degrees, float seconds) {
  auto s = ofAngle(o, seconds);
  s->relative = true;
  return to(std::move(s), packed({degrees, 0}));
}

// Moves along a smooth curve through the points.
Tween path(const Ref<SceneObject>& o, std::vector<Vec2> points, float seconds) {
  auto s = ofWorldPlace(o, seconds);
  // A Catmull-Rom curve through the start, which counts as point 0, and the given points. Each
  // stretch takes an equal part of the share, however long it is. With 3 points, share 0.5 gives
  // 1.5: stretch 1, halfway between the first and second given points.
  s->way = [points = std::move(points)](Value first, float share) {
    int last = int(points.size());
    auto at = [&](int i) {
      // The end points are repeated beyond the ends, so that the formula has its four points. An
      // empty list leaves the object at its start.
      i = std::clamp(i, 0, last);
      return i == 0 ? vector(first) : points[std::size_t(i - 1)];
    };
    float along = share * float(last);
    // At share 1, `i` stays on the last stretch with t = 1. Eases that overshoot give a t outside
    // 0 to 1 and carry the curve on.
    int i = std::clamp(int(std::floor(along)), 0, std::max(last - 1, 0));
    float t = along - float(i);
    Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    return packed((2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) +
                   (3 * b - a - 3 * c + d) * (t * t * t)) *
                  0.5f);
  };
  return TweenMaker::start(std::move(s));
}

Tween punchScale(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato,
                 float elasticity) {
  return punch(ofScale(o, seconds), strength, vibrato, elasticity);
}
Tween punchPosition(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato,
                    float elasticity) {
  return punch(ofPlace(o, seconds), strength, vibrato, elasticity);
}
static Tween shake(std::shared_ptr<detail::TweenState> s, float strength, float seconds,
                   int vibrato, float randomness) {
  // 5 jolts make 6 points: rest, four random ones at 1, 0.8, 0.6 and 0.4 of the strength, and rest
  // again. With fewer than 2 there would be no random point.
  int jolts = std::max(2, int(float(vibrato) * seconds));
  std::vector<Vec2> points{{}};
  float angle = cosmeticRandom().range(0.f, 360.f);
  for (int i = 1; i < jolts; ++i) {  // each roughly to the opposite side
    points.push_back(Vec2::fromAngle(angle) * (strength * (1 - float(i - 1) / float(jolts))));
    angle += 180 + cosmeticRandom().range(-randomness, randomness);
  }
  points.push_back({});
  s->swing = [points](float share) {
    float along = share * float(points.size() - 1);
    // Capped so that point `i + 1` exists at share 1.
    std::size_t i = std::min(std::size_t(along), points.size() - 2);
    return packed(lerp(points[i], points[i + 1], along - float(i)));
  };
  return TweenMaker::start(std::move(s));
}

Tween shakePosition(const Ref<SceneObject>& o, float strength, float seconds, int vibrato,
                    float randomness) {
  return shake(ofPlace(o, seconds), strength, seconds, vibrato, randomness);
}
Tween shakeScale(const Ref<SceneObject>& o, float strength, float seconds, int vibrato,
                 float randomness) {
  return shake(ofScale(o, seconds), strength, seconds, vibrato, randomness);
}

Tween colour(const Ref<Component>& c, Colour last, float seconds) {
  auto s = make(c, What::Look, seconds);
  // Checked here so that the error reaches the caller and not a later frame. A null component
  // passes; its tween is dropped for lack of a target.
  if (c && !colourOf(*c)) throw std::invalid_argument("this component has no colour");
  s->read = [c] { return *colourOf(*c); };
  s->write = [c](Value v) { *colourOf(*c) = v; };
  return to(std::move(s), last);
}

Tween fade(const Ref<Component>& c, float alpha, float seconds) {
  auto s = make(c, What::Look, seconds);
  if (c && !alphaOf(*c)) throw std::invalid_argument("this component cannot fade");
  s->read = [c] { return packed({*alphaOf(*c), 0}); };
  s->write = [c](Value v) { *alphaOf(*c) = v.r; };
  return to(std::move(s), packed({alpha, 0}));
}

Tween fill(const Ref<Image>& image, float share, float seconds) {
  auto s = make(image, What::Number, seconds);
  s->read = [image] { return packed({image->fillAmount(), 0}); };
  s->write = [image](Value v) { image->fillAmount(v.r); };
  return to(std::move(s), packed({share, 0}));
}
Tween anchored(const Ref<RectTransform>& rect, Vec2 there, float seconds) {
  auto s = make(rect, What::Place, seconds);
  s->read = [rect] { return packed(rect->anchored); };
  s->write = [rect](Value v) { rect->anchored = vector(v); };
  return to(std::move(s), packed(there));
}
Tween sized(const Ref<RectTransform>& rect, Vec2 size, float seconds) {
  auto s = make(rect, What::Scale, seconds);
  s->read = [rect] { return packed(rect->size); };
  s->write = [rect](Value v) { rect->size = vector(v); };
  return to(std::move(s), packed(size));
}

// --- Sequences ---

Sequence::Sequence() : state_(std::make_shared<SequenceState>()) { all.push_back(state_); }

// The sequence's clock replaces the tween's own. The duration is measured here, so a delay or loop
// count set later does not change the sequence's length: 2 seconds placed at 1 make it at least 3.
// A sequence that has ended plays nothing more, so fill it before a frame reaches its length; an
// empty one ends in its first frame.
Sequence& Sequence::insert(float at, Tween t) {
  std::shared_ptr<TweenState> tween = TweenMaker::take(t);
  if (!tween) return *this;
  float length = tween->loops < 0 ? tween->delay + tween->seconds : tween->total();
  state_->lastAt = at;
  state_->length = std::max(state_->length, at + length);
  state_->parts.push_back({at, std::move(tween), {}});
  return *this;
}
Sequence& Sequence::append(Tween t) { return insert(state_->length, t); }
// Pauses and calls added since the last tween do not move this starting point.
Sequence& Sequence::join(Tween t) { return insert(state_->lastAt, t); }
Sequence& Sequence::pause(float seconds) {
  state_->length += std::max(seconds, 0.f);
  return *this;
}
Sequence& Sequence::call(std::function<void()> function) {
  // Placed at the present end, without making the sequence longer.
  state_->parts.push_back({state_->length, nullptr, std::move(function)});
  return *this;
}
Sequence& Sequence::clock(Clock c) {
  state_->clock = c;
  return *this;
}
Sequence& Sequence::onEnd(std::function<void()> function) {
  state_->onEnd = std::move(function);
  return *this;
}

float Sequence::elapsed() const { return std::min(state_->elapsed, state_->length); }
void Sequence::jumpTo(float seconds) {
  if (state_->killed) return;
  // A jump past the end does not end the sequence here. The next frame that advances it does, and
  // calls `onEnd`.
  state_->elapsed = seconds;
  state_->goTo(seconds);
}
void Sequence::kill(bool finish) {
  if (state_->killed) return;
  // Plays what is left, with its calls and the tweens' own `onEnd`, but not the `onEnd` of the
  // sequence.
  if (finish) state_->goTo(state_->length);
  state_->killTweensOf(nullptr, false);
}
bool Sequence::isActive() const { return !state_->killed; }

// Matches the exact target: a fade belongs to its component, so passing the scene object does not
// end it.
int kill(const Ref<Object>& target, bool finish) {
  int count = 0;
  // Needed because killTweensOf() takes null to mean all tweens.
  if (!target) return count;
  for (std::size_t i = 0; i < all.size(); ++i) {
    std::shared_ptr<Playing> t = all[i];
    count += t->killTweensOf(target.get(), finish);
  }
  return count;
}

void killAll() {
  for (std::size_t i = 0; i < all.size(); ++i) {
    std::shared_ptr<Playing> t = all[i];
    t->killTweensOf(nullptr, false);
  }
}

}  // namespace tween
}  // namespace engine
