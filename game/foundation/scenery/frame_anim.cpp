/*
 * Steps sprites through picture lists and chains such animations. SimpleSpriteAnimator registers
 * with CustomUpdateManager when started; its update gathers time, steps the frame index as the
 * mode demands and shows the picture. When a Once run ends, it performs its completion action, at
 * once or after a delay. SequencedSpriteAnimator drives one such animator: it loads a sequence
 * into it and installs itself as the completion event. That event, or a timer in its own update,
 * then starts the next sequence.
 */
#include "game/foundation/scenery/frame_anim.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/heroes/character.h"

COMPONENT(SimpleSpriteAnimator, frames, frameRate, mode, playReversed, randomShift,
          useWorldRotation, onCompleteAction, onCompleteDelay, onComplete, spriteRenderer,
          ResetAnimation, StartAnimation, StopAnimation, ExecuteOnCompleteAction)
RECORD(SequencedSpriteAnimator::AnimationSequence, frames, frameRate, mode, transitionDelay,
       waitForCompletion)
COMPONENT(SequencedSpriteAnimator, sequences, playOnStart, loopLastSequence, animator, PlaySequence,
          StopSequence, PlayNextSequence)

namespace {

constexpr auto everyFrame = CustomUpdateManager::UpdateTypes::Normal;

// Without a manager the component gets no updates, so its animation stands still until a later
// registration succeeds.
void joinUpdates(engine::Component& component, ICustomUpdate& updater) {
  if (const auto manager = CustomUpdateManager::Instance)
    return manager->Register(engine::Ref<engine::Component>(&component), updater, everyFrame, -1);
  engine::log::info(
      "<color=red>Custom Update Manager not found!</color> Obj: " + component.object().name,
      &component.object());
}

void leaveUpdates(engine::Component& component) {
  if (const auto manager = CustomUpdateManager::Instance)
    manager->RemoveRegistred(engine::Ref<engine::Component>(&component), everyFrame);
}

}  // namespace

// --- One animation ---

void SimpleSpriteAnimator::enabled() {
  // The reset must come first: StartAnimation may choose a random frame, which a later reset would
  // overwrite.
  ResetAnimation();
  StartAnimation();
}

void SimpleSpriteAnimator::disabled() { StopAnimation(); }

void SimpleSpriteAnimator::destroyed() {
  // The character's event was given a pointer to this object, so the subscription has to end with
  // it.
  if (registeredCharacter) registeredCharacter->OnSceneLoaded.removeAll(this);
}

void SimpleSpriteAnimator::Register() { joinUpdates(*this, *this); }

// Needs a valid character. Just the latest one is remembered, and destroyed unsubscribes from that
// one.
void SimpleSpriteAnimator::RegisterCharacter(engine::Ref<Character> character) {
  registeredCharacter = character;
  character->OnSceneLoaded.add(this, &SimpleSpriteAnimator::enabled);
}

void SimpleSpriteAnimator::ResetAnimation() {
  // Reversed play starts at the last frame. Without frames the index would be -1, so it is raised
  // to 0.
  currentFrame = playReversed ? std::max(0, int(frames.size()) - 1) : 0;
  isReversed = isCompleted = false;
  timer = 0;
  showFrame();
}

void SimpleSpriteAnimator::StartAnimation() {
  // On the first enabling, ResetAnimation may have run before the sprite was known, so its frame
  // is shown again here.
  if (!spriteRenderer) {
    spriteRenderer = get<engine::Sprite>();
    showFrame();
  }
  // Replaces the start frame set by the reset. The picture follows at the next step.
  if (randomShift && !frames.empty())
    currentFrame = engine::cosmeticRandom().range(0, int(frames.size()));
  Register();
}

// Frame, timer and completion state are kept, so StartAnimation without a reset carries on from
// here. A completion action that is already scheduled is not cancelled.
void SimpleSpriteAnimator::StopAnimation() { leaveUpdates(*this); }

void SimpleSpriteAnimator::UpdateFunction() {
  if (isCompleted || frames.empty() || !spriteRenderer) return;
  if (useWorldRotation) object().angle(0);
  timer += engine::time::delta();
  // At 8 frames per second a step is due after 0.125 s. The excess is dropped, so an update makes
  // at most one step: with 60 updates per second the step comes at the eighth, after 0.133 s. A
  // rate of 0 gives an infinite interval and holds the frame.
  if (timer < 1 / frameRate) return;
  timer = 0;
  step();
  showFrame();
  // Reached with isCompleted set just once per reset, because later updates return at the top.
  if (!isCompleted) return;
  if (onCompleteDelay > 0)
    later("ExecuteOnCompleteAction", onCompleteDelay, [this] { ExecuteOnCompleteAction(); });
  else
    ExecuteOnCompleteAction();
}

void SimpleSpriteAnimator::step() {
  const int count = int(frames.size()), last = count - 1;
  switch (mode) {
    case AnimationMode::Loop:
      // Adding last modulo count goes back by one without a negative index: with 4 frames, 0
      // becomes (0 + 3) % 4 = 3.
      currentFrame = (currentFrame + (playReversed ? last : 1)) % count;
      break;
    case AnimationMode::PingPong:
      // Turns around at either end without repeating the end frame: 4 frames give 0, 1, 2, 3, 2,
      // 1, 0, 1. With a single frame the clamp keeps the index at 0.
      isReversed = isReversed ? currentFrame > 0 : currentFrame >= last;
      currentFrame = std::clamp(currentFrame + (isReversed ? -1 : 1), 0, last);
      break;
    case AnimationMode::Once:
      // Completion is noticed one step after the final frame appeared, so that frame gets its full
      // time: 4 frames at 8 per second last about 0.5 s.
      isCompleted = playReversed ? currentFrame <= 0 : currentFrame >= last;
      if (!isCompleted) currentFrame += playReversed ? -1 : 1;
      break;
  }
}

void SimpleSpriteAnimator::showFrame() {
  // SetFrames can leave currentFrame beyond the end of a shorter list; the old picture then stays
  // until a reset.
  if (spriteRenderer && std::size_t(currentFrame) < frames.size())
    spriteRenderer->picture = frames[std::size_t(currentFrame)];
}

void SimpleSpriteAnimator::ExecuteOnCompleteAction() {
  switch (onCompleteAction) {
    case OnCompleteAction::None:
      break;
    case OnCompleteAction::Destroy:
      engine::destroy(engine::Ref<engine::SceneObject>(&object()));
      break;
    case OnCompleteAction::Disable:
      object().setActive(false);
      break;
    case OnCompleteAction::Custom:
      onComplete();
      break;
  }
}

// --- Several in a row ---

void SequencedSpriteAnimator::created() {
  if (!animator) animator = get<SimpleSpriteAnimator>();
  if (animator) return;
  engine::log::error("SimpleSpriteAnimator component is required!", this);
  setEnabled(false);
}

void SequencedSpriteAnimator::enabled() {
  Register();
  StopSequence();
  PlaySequence();
}

void SequencedSpriteAnimator::started() {
  if (playOnStart) PlaySequence();
}

void SequencedSpriteAnimator::disabled() {
  leaveUpdates(*this);
  StopSequence();
}

void SequencedSpriteAnimator::Register() { joinUpdates(*this, *this); }

// Does not clear a running transition, which could cut the first animation short; enabled
// therefore calls StopSequence before it.
void SequencedSpriteAnimator::PlaySequence() {
  if (sequences.empty()) return engine::log::warning("No sequences defined!", this);
  // PlayNextSequence increments before use, so -1 leads to the first entry.
  currentSequenceIndex = -1;
  PlayNextSequence();
}

void SequencedSpriteAnimator::StopSequence() {
  if (animator) animator->StopAnimation();
  isTransitioning = false;
  // Converted to an unsigned index, -1 exceeds any list size, which is how OnAnimationComplete
  // recognises a stopped sequence.
  currentSequenceIndex = -1;
}

void SequencedSpriteAnimator::PlayNextSequence() {
  if (!animator || sequences.empty()) return;
  // Behind the end, loopLastSequence repeats the last entry: with 3 entries, index 3 goes back to
  // 2. Otherwise the index stays out of range and the last picture remains.
  if (const int count = int(sequences.size()); ++currentSequenceIndex >= count) {
    if (!loopLastSequence) return;
    currentSequenceIndex = count - 1;
  }
  const AnimationSequence& sequence = sequences[std::size_t(currentSequenceIndex)];
  engine::Event<> ended;
  ended.add(this, &SequencedSpriteAnimator::OnAnimationComplete);

  // Replaces the animator's own settings, including its completion action. Its onCompleteDelay is
  // untouched and passes before transitionDelay begins. The reset must follow SetFrames, as it
  // shows a frame of the new list and clears isCompleted.
  animator->StopAnimation();
  animator->SetFrames(sequence.frames);
  animator->SetFrameRate(sequence.frameRate);
  animator->SetMode(sequence.mode);
  animator->SetOnCompleteAction(SimpleSpriteAnimator::OnCompleteAction::Custom);
  animator->SetOnCompleteEvent(std::move(ended));
  animator->ResetAnimation();
  animator->StartAnimation();
  // Loop and PingPong do not complete, so a sequence with such a mode needs waitForCompletion to
  // be false to move on.
  if (sequence.waitForCompletion) return;
  isTransitioning = true;
  transitionTimer = sequence.transitionDelay;
}

void SequencedSpriteAnimator::OnAnimationComplete() {
  // The last animation can end after the sequence was stopped.
  if (std::size_t(currentSequenceIndex) >= sequences.size()) return;
  const float delay = sequences[std::size_t(currentSequenceIndex)].transitionDelay;
  if (delay <= 0) return PlayNextSequence();
  isTransitioning = true;
  transitionTimer = delay;
}

void SequencedSpriteAnimator::UpdateFunction() {
  if (!isTransitioning) return;
  transitionTimer -= engine::time::delta();
  if (transitionTimer > 0) return;
  // Cleared before the call, because PlayNextSequence may begin a new transition at once.
  isTransitioning = false;
  PlayNextSequence();
}
