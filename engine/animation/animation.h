#pragma once

#include "engine/animation/plan.h"
#include "engine/animation/property.h"
#include "engine/animation/roster.h"

// Shared by the files of this folder.
namespace engine {

// A number or picture that clips animate, with the value it had before.
struct MovedNumber {
  Property property;
  float rest = 0, from = 0, now = 0, next = 0;
  bool owned = false, touched = false;
};
struct MovedPicture {
  Property property;
  Ref<Picture> rest;
  bool owned = false, touched = false;
};

// Everything that the clips of one component animate.
struct Moved {
  std::vector<MovedNumber> numbers;
  std::vector<MovedPicture> pictures;

  void bind(SceneObject& root, const MovedValues& values);
  void blendFromHere();
  void release();              // restores all original values
  void acceptCurrentValues();  // makes the current values the original ones
  void pose(const Motion& motion, float seconds, float weight);
  // Writes the posed values; those that are no longer animated return to their original ones. While
  // blending, `share` (0 to 1) shows how far. Stops and returns false as soon as canContinue()
  // does.
  template <class GoesOn>
  bool write(float share, GoesOn&& canContinue);
};

// Converts the time in a state to the position in its clip, in seconds.
float clipTime(const Motion& motion, double passed);
void callOperation(const Component& from, const Object& source, const ClipEvent& event);

struct Animator::Running {
  struct Trigger {
    bool set = false;
    std::uint32_t takenBy = 0;  // bits of the layers that used it in this update
  };
  struct Layer {
    int state = 0;
    double passed = 0, began = 0;  // seconds in the state; start of the clip's current loop
    std::size_t nextEvent = 0;
    float weight = 1;
    bool entered = false;                                                  // entered() was called
    std::vector<std::vector<std::unique_ptr<StateBehaviour>>> behaviours;  // by state

    void begin() { state = 0, passed = began = 0, nextEvent = 0; }
  };

  std::shared_ptr<const AnimatorPlan> plan;
  std::vector<float> parameters;
  std::vector<Trigger> triggers;  // indexed by parameter
  std::vector<Layer> layers;
  Moved moved;
  bool isBound = false;
  float blended = 0, blend = 0;  // seconds: so far, and in total
  std::uint32_t changes = 0;     // by code; they end a running update
  int stepFrame = -1;            // frame in which it was last updated by a physics step

  void resetParameters();
  bool has(int layer) const { return layer >= 0 && layer < int(layers.size()); }
  const AnimatorPlan::State& stateOf(const Layer& l) const {
    return plan->layers[std::size_t(&l - layers.data())].states[std::size_t(l.state)];
  }
};

struct ClipPlayer::Running {
  MovedValues values;
  std::vector<Motion> motions;  // of the clips, then of `first`
  Moved moved;
  std::vector<std::size_t> queue;  // the front one is playing
  double passed = 0, began = 0;
  std::size_t nextEvent = 0;
  std::uint32_t changes = 0;
};

struct Animation {
  static Roster<Animator, &Animator::place_> animators;
  static Roster<ClipPlayer, &ClipPlayer::place_> players;

  static void advance(Animator& animator, float delta, int stepFrame = -1);
  // Whether a physics step has already updated the animator in this frame. It may have left physics
  // timing since.
  static bool ranInStep(const Animator& animator, int frame) {
    return animator.running_ && animator.running_->stepFrame == frame;
  }
  static void begin(Animator& animator);  // enters its first states and poses them
  static void leave(Animator& animator);  // leaves its states
  // Leaves the current state for another. Returns false if code has changed the animator meanwhile.
  static bool enter(Animator& animator, int layer, int state, float blend, double passed = 0);
  static void advance(ClipPlayer& player, float delta);

 private:
  using Running = Animator::Running;
  using Layer = Running::Layer;
  using Transition = AnimatorPlan::Transition;

  static bool isMet(const Running& r, const Transition& t, int layer);
  static const Transition* dueTransition(const Running& r, int layer);
  static bool advance(Animator& animator, Running& r, int layer, float delta);
  static bool run(Animator& animator, Running& r, int layer, double to);
  static void moveBody(Animator& animator, Running& r, int layer, double from, double to);
  static void leaveState(Animator& animator, int layer);
  static float speedOf(const Running& r, const AnimatorPlan::State& s);
  static void pose(Animator& animator, Running& r, float delta);
  template <class F>
  static void tell(Animator& animator, int layer, const char* callback, F&& call);
  static bool canContinue(const Animator& animator, const Running& r, std::uint32_t changes) {
    return r.changes == changes && Lifecycle::getsCallbacks(animator);
  }
};

template <class GoesOn>
bool Moved::write(float share, GoesOn&& canContinue) {
  for (MovedPicture& p : pictures) {
    if (p.owned && !p.touched) {
      if (p.property.isBound()) p.property.picture(p.rest);
      p.owned = false;
    }
    p.touched = false;
  }
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    MovedNumber& n = numbers[i];
    if (!n.owned) continue;
    float aim = n.touched ? n.next : n.rest;
    n.now = share < 1 && !n.property.isDiscrete() ? lerpUnclamped(n.from, aim, share) : aim;
    if (!n.touched && share >= 1) n.owned = false;
    n.touched = false;
    if (n.property.isBound()) n.property.set(n.now);
    if (!canContinue()) return false;
  }
  return true;
}

}  // namespace engine
