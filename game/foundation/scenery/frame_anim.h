#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "game/foundation/update_loop.h"
#include "game/heroes/forward.h"

// Shows a series of pictures one after the other, in game time.
class SimpleSpriteAnimator : public engine::Component, public ICustomUpdate {
 public:
  NESTED_ENUM(AnimationMode, Once, PingPong, Loop)
  NESTED_ENUM(OnCompleteAction, None, Destroy, Disable, Custom)
  using Frames = std::vector<engine::Ref<engine::Picture>>;

  Frames frames;
  float frameRate = 8;  // per second
  AnimationMode mode = AnimationMode::Loop;
  bool playReversed = false;
  bool randomShift = false;       // starts with a random frame, so that neighbours differ
  bool useWorldRotation = false;  // stays upright
  OnCompleteAction onCompleteAction = OnCompleteAction::None;  // done to its object after Once
  float onCompleteDelay = 0;
  engine::Event<> onComplete;                  // for Custom
  engine::Ref<engine::Sprite> spriteRenderer;  // empty: its object's own

  float timer = 0;  // seconds since the last step
  int currentFrame = 0;
  bool isReversed = false;  // PingPong is running backwards
  bool isCompleted = false;
  engine::Ref<Character> registeredCharacter;

  void ResetAnimation();
  void StartAnimation();
  void StopAnimation();
  void ExecuteOnCompleteAction();
  // Restarts the animation whenever the hero enters another scene.
  void RegisterCharacter(engine::Ref<Character> character);

  // These do not restart the animation.
  void SetFrames(Frames newFrames) { frames = std::move(newFrames); }
  void SetFrameRate(float newFrameRate) { frameRate = newFrameRate; }
  void SetMode(AnimationMode newMode) { mode = newMode; }
  void SetOnCompleteAction(OnCompleteAction newAction) { onCompleteAction = newAction; }
  void SetOnCompleteEvent(engine::Event<> newEvent) { onComplete = std::move(newEvent); }
  void SetPlayReversed(bool reversed) { playReversed = reversed; }

  void Register() override;
  void UpdateFunction() override;
  void enabled() override;
  void disabled() override;
  void destroyed() override;

 private:
  void step();
  void showFrame();
};

// Plays several animations in turn on a SimpleSpriteAnimator.
class SequencedSpriteAnimator : public engine::Component, public ICustomUpdate {
 public:
  struct AnimationSequence {
    SimpleSpriteAnimator::Frames frames;
    float frameRate = 8;
    SimpleSpriteAnimator::AnimationMode mode = SimpleSpriteAnimator::AnimationMode::Once;
    float transitionDelay = 0;      // seconds until the next one
    bool waitForCompletion = true;  // false: the delay counts from its start
  };

  std::vector<AnimationSequence> sequences;
  bool playOnStart = true;
  bool loopLastSequence = false;
  engine::Ref<SimpleSpriteAnimator> animator;  // empty: its object's own

  int currentSequenceIndex = -1;  // -1: stopped
  float transitionTimer = 0;
  bool isTransitioning = false;

  void PlaySequence();
  void StopSequence();
  void PlayNextSequence();
  void OnAnimationComplete();

  void Register() override;
  void UpdateFunction() override;
  void created() override;
  void enabled() override;
  void started() override;
  void disabled() override;
};
