#pragma once

#include <functional>

#include "engine/core/component.h"

// Values that change over time by themselves. A tween ends quietly when its target dies.
namespace engine {

ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
     InOutCubic, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InBounce, OutBounce,
     InOutBounce, InElastic, OutElastic, InOutElastic)

// The amplitude is how far elastic curves swing, 1 or more, and how far back ones reach beyond.
float eased(Ease ease, float share, float amplitude = 1);

namespace detail {
struct TweenState;
struct SequenceState;
}  // namespace detail

// A handle with which a tween is set up and ended. Where nothing else is said, it slows down
// towards its end. It starts from the value that it finds when its delay is over.
class Tween {
 public:
  Tween& ease(Ease e, float amplitude = 1);
  Tween& delay(float seconds);
  Tween& loops(int count, bool backAndForth = false);  // -1: for ever
  Tween& clock(Clock c);                               // the default is real time
  Tween& onEnd(std::function<void()> function);        // not when it is killed
  Tween& onUpdate(std::function<void()> function);
  Tween& from();  // runs from the given value, which it takes at once, to the present one

  void kill(bool finish = false);  // finish: at its last value
  bool isActive() const;

 private:
  friend struct TweenMaker;
  std::weak_ptr<detail::TweenState> state_;
};

namespace tween {

// Any number: `set` gets each value, the first one at once; the target's death ends it.
Tween value(const Ref<Object>& target, float from, float to, float seconds,
            std::function<void(float)> set);

// Of objects
Tween move(const Ref<SceneObject>& o, Vec2 to, float seconds);  // in the world
Tween moveLocal(const Ref<SceneObject>& o, Vec2 to, float seconds);
Tween scale(const Ref<SceneObject>& o, Vec2 to, float seconds);
Tween turn(const Ref<SceneObject>& o, float degrees, float seconds);  // relative, past 360 as well
Tween path(const Ref<SceneObject>& o, std::vector<Vec2> points, float seconds);
// These end exactly where they began.
Tween punchScale(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato = 10,
                 float elasticity = 1);
Tween punchPosition(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato = 10,
                    float elasticity = 1);
Tween shakePosition(const Ref<SceneObject>& o, float strength, float seconds, int vibrato = 10,
                    float randomness = 90);
Tween shakeScale(const Ref<SceneObject>& o, float strength, float seconds, int vibrato = 10,
                 float randomness = 90);

// Of what is drawn: a sprite, image, label, or canvas group
Tween colour(const Ref<Component>& c, Colour to, float seconds);
Tween fade(const Ref<Component>& c, float alpha, float seconds);
// Of the interface
Tween fill(const Ref<Image>& image, float to, float seconds);
Tween anchored(const Ref<RectTransform>& rect, Vec2 to, float seconds);
Tween sized(const Ref<RectTransform>& rect, Vec2 to, float seconds);

// Several, one after the other or together. Those that go on for ever count as passing once.
class Sequence {
 public:
  Sequence();
  Sequence& append(Tween t);
  Sequence& join(Tween t);  // together with the last one
  Sequence& insert(float at, Tween t);
  Sequence& pause(float seconds);
  Sequence& call(std::function<void()> function);
  Sequence& clock(Clock c);
  Sequence& onEnd(std::function<void()> function);
  float elapsed() const;       // seconds
  void jumpTo(float seconds);  // calls what was passed
  void kill(bool finish = false);
  bool isActive() const;

 private:
  std::shared_ptr<detail::SequenceState> state_;
};

int kill(const Ref<Object>& target, bool finish = false);  // how many there were
void killAll();

}  // namespace tween
}  // namespace engine
