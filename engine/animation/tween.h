#pragma once

#include <functional>

#include "engine/core/component.h"

// Values that change over time on their own. A tween ends silently when its target is destroyed.
namespace engine {

ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
     InOutCubic, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InBounce, OutBounce,
     InOutBounce, InElastic, OutElastic, InOutElastic)

// The amplitude is how far Elastic curves swing (1 or more), and how far Back curves overshoot.
float eased(Ease ease, float share, float amplitude = 1);

namespace detail {
struct TweenState;
struct SequenceState;
}  // namespace detail

// A handle for setting up and ending a tween. By default, a tween slows down towards its end. It
// starts from the value that it finds after its delay.
class Tween {
 public:
  Tween& ease(Ease e, float amplitude = 1);
  Tween& delay(float seconds);
  Tween& loops(int count, bool backAndForth = false);  // -1: forever
  Tween& clock(Clock c);                               // the default is real time
  Tween& onEnd(std::function<void()> function);        // not called if it is killed
  Tween& onUpdate(std::function<void()> function);
  Tween& from();  // swaps the ends: jumps to the given value and runs to the current one

  void kill(bool finish = false);  // finish: jump to its final value
  bool isActive() const;

 private:
  friend struct TweenMaker;
  std::weak_ptr<detail::TweenState> state_;
};

namespace tween {

// For any number: `set` gets every value, the first one at once. The tween ends with the target.
Tween value(const Ref<Object>& target, float from, float to, float seconds,
            std::function<void(float)> set);

// For objects
Tween move(const Ref<SceneObject>& o, Vec2 to, float seconds);  // in world coordinates
Tween moveLocal(const Ref<SceneObject>& o, Vec2 to, float seconds);
Tween scale(const Ref<SceneObject>& o, Vec2 to, float seconds);
Tween turn(const Ref<SceneObject>& o, float degrees, float seconds);  // relative; may exceed 360
Tween path(const Ref<SceneObject>& o, std::vector<Vec2> points, float seconds);
// These return exactly to the start.
Tween punchScale(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato = 10,
                 float elasticity = 1);
Tween punchPosition(const Ref<SceneObject>& o, Vec2 strength, float seconds, int vibrato = 10,
                    float elasticity = 1);
Tween shakePosition(const Ref<SceneObject>& o, float strength, float seconds, int vibrato = 10,
                    float randomness = 90);
Tween shakeScale(const Ref<SceneObject>& o, float strength, float seconds, int vibrato = 10,
                 float randomness = 90);

// For sprites, images, labels and canvas groups
Tween colour(const Ref<Component>& c, Colour to, float seconds);
Tween fade(const Ref<Component>& c, float alpha, float seconds);
// For the interface
Tween fill(const Ref<Image>& image, float to, float seconds);
Tween anchored(const Ref<RectTransform>& rect, Vec2 to, float seconds);
Tween sized(const Ref<RectTransform>& rect, Vec2 to, float seconds);

// Several tweens, one after the other or together. Endless ones count as lasting for a single loop.
class Sequence {
 public:
  Sequence();
  Sequence& append(Tween t);
  Sequence& join(Tween t);  // at the same time as the last one
  Sequence& insert(float at, Tween t);
  Sequence& pause(float seconds);
  Sequence& call(std::function<void()> function);
  Sequence& clock(Clock c);
  Sequence& onEnd(std::function<void()> function);
  float elapsed() const;       // seconds
  void jumpTo(float seconds);  // also makes the calls before that time
  void kill(bool finish = false);
  bool isActive() const;

 private:
  std::shared_ptr<detail::SequenceState> state_;
};

int kill(const Ref<Object>& target, bool finish = false);  // returns their number
void killAll();

}  // namespace tween
}  // namespace engine
