#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// One value that changes along a clip, found by the path of an object below the animator's and
// what of it moves.
struct ClipTrack {
  NESTED_ENUM(What, X, Y, Angle, ScaleX, ScaleY, Alpha, Red, Green, Blue, Active, Field, UiX, UiY,
              UiWidth, UiHeight)
  std::string path;  // empty: the animator's own object
  What what = What::X;
  std::string field;  // Field: "Component.name" of a number
  Curve curve;
  bool added = false;  // to the value that the object had, instead of replacing it
};

// Pictures that follow each other.
struct ClipPictures {
  std::string path;
  float perSecond = 12;
  std::vector<Ref<Picture>> pictures;
};

struct ClipEvent {
  float time = 0;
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
  Curve forwardMotion, sideMotion;  // how far the body has moved itself, cells
};

// Watches a state of an animator. One lives as long as the animator, with its own fields.
class StateBehaviour : public Object {
 public:
  virtual void entered(Animator&) {}
  virtual void frame(Animator&) {}
  // Takes over the step's own movement; false: it is applied as it is.
  virtual bool moves(Animator&, Vec2 /*step*/) { return false; }
  virtual void left(Animator&) {}  // also when the state was interrupted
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
  std::string from;  // empty: from any state
  std::string to;
  std::vector<AnimatorCondition> conditions;
  float atEnd = -1;  // share of the clip that must have passed; below 0: at any time
  float blend = 0;   // seconds
};

struct AnimatorState {
  std::string name;
  Ref<Clip> clip;
  float speed = 1;
  std::string speedParameter;           // multiplies the speed
  std::vector<std::string> behaviours;  // classes of StateBehaviour; "MB_Staing" or "Name:{json}"
};

struct AnimatorLayer {
  std::string name = "Base";
  float weight = 1;
  std::vector<AnimatorState> states;  // the first one is where it begins
  std::vector<AnimatorTransition> transitions;
};

class AnimatorGraph : public Asset {
 public:
  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;
};

// Moves the parts of its object as its graph says. Parameters that the graph lacks, and calls of
// the wrong kind, are ignored: all creatures get the same calls.
class Animator : public Component {
 public:
  NESTED_ENUM(Timing, Game, Real, Physics)
  Ref<AnimatorGraph> graph;
  float speed = 1;  // 0 also holds events back
  Timing timing = Timing::Game;
  bool appliesMotion = false;  // moves its object by the clips' own motion

  void set(std::string_view name, bool value);
  void set(std::string_view name, int value);
  void set(std::string_view name, float value);
  // Comes nearer to the value, and arrives exactly.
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
  bool inTransition(int layer = 0) const;
  float stateTime(int layer = 0) const;  // 1: the clip has passed once
  void play(std::string_view state, int layer = 0, float atShare = 0);
  void rebind();  // back to the first states, and looks its objects up again

  void created() override;
  void enabled() override;
  void disabled() override;
  void destroyed() override;

 private:
  friend struct Animation;
  struct Running;
  std::shared_ptr<Running> running_;
};

// Plays clips by name, without states.
class ClipPlayer : public Component {
 public:
  std::vector<Ref<Clip>> clips;
  Ref<Clip> first;  // what play() plays
  bool playOnEnable = false;
  float speed = 1;
  bool realTime = false;

  void play(std::string_view name = {});
  void queue(std::string_view name);
  void stop();
  bool isPlaying(std::string_view name = {}) const;

  void enabled() override;
  void disabled() override;

 private:
  friend struct Animation;
  std::vector<Ref<Clip>> queue_;
  float time_ = 0;
};

}  // namespace engine
