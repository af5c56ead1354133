/*
 * Restarts the clip when it has ended, then advances it once per frame.
 */
#include "game/sandbox/old_controls.h"

#include "engine/core/types/type.h"
#include "game/heroes/control/animate_even_when_paused.h"

COMPONENT(ClipByHand)

void ClipByHand::frame() {
  AnimateEvenWhenPaused& clip = *get<AnimateEvenWhenPaused>();
  if (!clip.isPlaying()) clip.Play();
  clip.OnUpdate();
}
