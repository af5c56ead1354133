#include "game/heroes/control/animate_even_when_paused.h"

#include "engine/animation/property.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(AnimateEvenWhenPaused, _playOnAwake_ifNotNull, _playbackSpeed)

void AnimateEvenWhenPaused::created() {
  if (_playOnAwake_ifNotNull) {
    clip = _playOnAwake_ifNotNull;
    SetToFirstFrame();
    _isAnimating = _skipNextUpdate = true;
  }
  if (const auto other = get<engine::ClipPlayer>())
    engine::destroy(engine::Ref<engine::Component>(other));
}

void AnimateEvenWhenPaused::SetToFirstFrame() {
  if (!clip) return;
  _animationTime = 0;
  _nextEvent_ix = 0;
  pose(0);
}

void AnimateEvenWhenPaused::Play() {
  if (!clip) return;
  _animationTime = 0;
  _nextEvent_ix = 0;
  _isAnimating = true;
}

void AnimateEvenWhenPaused::OnUpdate() {
  if (std::exchange(_skipNextUpdate, false)) return;
  if (!clip || !_isAnimating) {
    if (_on_noAnimPlaying) _on_noAnimPlaying();
    return;
  }
  if (_animationTime < clip->length) {
    pose(_animationTime);
    _animationTime += engine::time::unscaledDelta() * _playbackSpeed;
    return;
  }
  pose(clip->length);
  if (clip->loop)
    _animationTime = std::fmod(_animationTime, clip->length);
  else
    _isAnimating = false;
  complete();
}

void AnimateEvenWhenPaused::ToLastFrame_thenComplete(bool force) {
  if (!clip || (!_isAnimating && !force)) return;
  _animationTime = clip->length;
  pose(clip->length);
  _isAnimating = false;
  complete();
}

void AnimateEvenWhenPaused::pose(float seconds) {
  for (const engine::ClipTrack& track : clip->tracks) {
    const engine::Property property = engine::Property::find(object(), track);
    if (property.isBound()) property.set(track.curve.at(seconds));
  }
  const std::vector<engine::ClipEvent>& events = clip->events;
  while (_nextEvent_ix < int(events.size()) && events[std::size_t(_nextEvent_ix)].time <= seconds) {
    const engine::ClipEvent& event = events[std::size_t(_nextEvent_ix++)];
    object().send(event.operation, event.argument);
  }
}

void AnimateEvenWhenPaused::complete() { std::exchange(_on_animComplete, {})(); }
