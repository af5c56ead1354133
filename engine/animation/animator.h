#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// One value that changes along a clip.
struct ClipTrack {
  NESTED_ENUM(What, X, Y, Angle, ScaleX, ScaleY, Alpha, Red, Green, Blue, Active, UiX, UiY, UiWidth,
              UiHeight)
  std::string path;  // of an object below the animator's; its name is enough. Empty: its own
  What what = What::X;
  std::string field;   // in place of `what`: "Class.field", a number of a component there or below
  Curve curve;         // over seconds
  bool added = false;  // to the value that the object or a lower layer had, not in its place
};

// Pictures that follow each other.
struct ClipPictures {
  std::string path;
  float perSecond = 12;
  std::vector<Ref<Picture>> pictures;
};

// Calls an operation by name on every component of the animator's object.
struct ClipEvent {
  float time = 0;  // seconds
  std::string operation;
  Argument argument;
};

// A movement: values over time, and operations that are called at its moments.
class Clip : public Asset {
 public:
  float length = 1;  // seconds
  bool loop = false;
  std::vector<ClipTrack> tracks;
  std::vector<ClipPictures> pictures;
  std::vector<ClipEvent> events;
  Curve forwardMotion, sideMotion;  // how far the body has moved itself: cells ahead, to the left
};

// Watches a state of an animator. One lives as long as the animator, with its own fields, which
// `RECORD(Class, fields…)` describes.
class StateBehaviour : public Object {
 public:
  int layer = 0;  // of its state

  virtual void entered(Animator&) {}
  virtual void frame(Animator&) {}
  // Takes over the body's own movement in the world, which can be none; false: it is applied.
  virtual bool moves(Animator&, Vec2 /*step*/) { return false; }
  virtual void left(Animator&) {}  // also when the state was interrupted
};

// In files "Class", or {"is": "Class", its fields…}.
struct StateBehaviourSetup {
  std::string className, fields;

  std::string toJson() const;
  void fromJson(std::string_view json);
  void apply(const Type& type, void* behaviour) const;
};

struct AnimatorParameter {
  NESTED_ENUM(Kind, Bool, Int, Float, Trigger)
  std::string name;
  Kind kind = Kind::Trigger;
  float value = 0;  // at the beginning
};

struct AnimatorCondition {
  NESTED_ENUM(Test, Is, IsNot, Above, Below, Equals, Differs)
  std::string parameter;
  Test test = Test::Is;
  float value = 0;
};

struct AnimatorTransition {
  std::string from;  // empty: from any state, into the same one only by a trigger
  std::string to;
  std::vector<AnimatorCondition> conditions;
  float atEnd = -1;         // share of the clip that must have passed; below 0: at any time
  float blend = 0;          // seconds
  bool interrupts = false;  // from any state: also one that still holds
};

struct AnimatorState {
  std::string name;
  Ref<Clip> clip;
  float length = 0;               // seconds, without a clip
  std::vector<ClipEvent> events;  // besides the clip's own
  float speed = 1;
  std::vector<std::string> speedParameters;  // multiply the speed
  std::vector<StateBehaviourSetup> behaviours;
  // Share of the clip in which transitions from any state wait; below 0: always.
  float holds = 0;

  // The usual way in and out, in place of transitions. A trigger: from any state, and to `then` at
  // the clip's end. A bool: while it is set.
  std::string on;
  std::string then;
  float blend = 0;          // seconds, both ways
  bool interrupts = false;  // on the way in
};

struct AnimatorLayer {
  std::string name = "Base";
  float weight = 1;                   // 0: the layer rests
  std::vector<AnimatorState> states;  // the first one is where it begins
  std::vector<AnimatorTransition> transitions;
};

// What a state's clip does not move goes back to where it was before. Higher layers cover lower
// ones by their weight.
class AnimatorGraph : public Asset {
 public:
  Ref<AnimatorGraph> builtOn;  // what has the same name there is replaced, the rest is added
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;

 private:
  friend struct AnimatorPlan;
  std::shared_ptr<const struct AnimatorPlan> plan_;
};

// Moves the parts of its object as its graph says. Parameters that the graph lacks, and calls of
// the wrong kind, are ignored: all creatures get the same calls.
class Animator : public Component {
 public:
  static constexpr int createdOrder = 0;  // what others trigger when they are switched on counts

  NESTED_ENUM(Timing, Game, Real, Physics)
  Ref<AnimatorGraph> graph;
  float speed = 1;  // 0 also holds events and transitions back
  Timing timing = Timing::Game;
  bool appliesMotion = true;  // moves its object by the clips' own motion

  void set(std::string_view name, bool value);
  void set(std::string_view name, int value);
  void set(std::string_view name, float value);
  // Comes nearer to the value, by two thirds in `damping` seconds, and arrives exactly.
  void ease(std::string_view name, float value, float damping, float delta);
  bool getBool(std::string_view name) const;
  int getInt(std::string_view name) const;
  float getFloat(std::string_view name) const;
  // Stays set until a transition takes it.
  void trigger(std::string_view name);
  void resetTrigger(std::string_view name);
  bool has(std::string_view name) const;
  Event<std::string> onTrigger;  // hears every trigger that is set, to send it to other players

  float layerWeight(int layer) const;
  void layerWeight(int layer, float weight);
  const std::string& state(int layer = 0) const;
  float stateTime(int layer = 0) const;  // 1: the clip has passed once
  void play(std::string_view state, int layer = 0, float atShare = 0);
  // Back to the first states and parameters; looks its objects up again.
  void rebind();

  void enabled() override;
  void disabled() override;

 private:
  friend struct Animation;
  struct Running;
  Running* running() const;  // none: without a graph
  float* parameter(std::string_view name, AnimatorParameter::Kind kind) const;  // or none
  int place_ = -1;  // among all that run
  mutable std::shared_ptr<Running> running_;
};

// Plays clips by name, without states. What they moved stays there.
class ClipPlayer : public Component {
 public:
  std::vector<Ref<Clip>> clips;
  Ref<Clip> first;  // what play() plays; none: the first of the clips
  bool playOnEnable = false;
  float speed = 1;
  bool realTime = false;

  void play(std::string_view name = {});   // from its beginning
  void queue(std::string_view name = {});  // when the present one and those before it have ended
  void stop();
  bool isPlaying(std::string_view name = {}) const;

  void enabled() override;
  void disabled() override;

 private:
  friend struct Animation;
  struct Running;
  int numberOf(std::string_view name);
  void begin();
  int place_ = -1;
  std::shared_ptr<Running> running_;
};

}  // namespace engine
