/*
 * Answers clicks either with a clip and delayed sounds, or with a separate event for each kind of
 * mouse button. Each sound waits in its own routine, so all delays count from the click.
 */
#include "game/ui/kit/clicks.h"

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/sfx.h"

RECORD(AudioWithDelay, randomClip, delay)
COMPONENT(UI_AnimationOnClick, _newAnimationID, playSFX, volumeModifier, _anim)
COMPONENT(RightClick, leftClick, middleClick, rightClick)

bool UI_AnimationOnClick::pointerClicked(const engine::PointerEvent&) {
  if (!_anim) _anim = get<engine::ClipPlayer>();
  // A click while the clip plays is taken but restarts nothing.
  if (_anim->isPlaying(_newAnimationID)) return true;
  _anim->play(_newAnimationID);
  _anim->queue();
  // Drops sounds still waiting from an earlier click.
  stopAllRoutines();
  for (const AudioWithDelay& sound : playSFX) start(playLater(sound));
  return true;
}

engine::Routine UI_AnimationOnClick::playLater(AudioWithDelay sound) {
  co_await engine::realSeconds(sound.delay);
  if (SFXController::Instance) SFXController::Instance->PlaySFX(sound.randomClip, volumeModifier);
}

// Button 0 is left, 1 is right, and any other number counts as middle.
bool RightClick::pointerClicked(const engine::PointerEvent& event) {
  (event.button == 0 ? leftClick : event.button == 1 ? rightClick : middleClick).raise();
  return true;
}
