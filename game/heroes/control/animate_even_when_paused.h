#pragma once

#include <functional>
#include <vector>

#include "engine/animation/animator.h"

// Plays a clip in real time. Its owner must call OnUpdate every frame.
class AnimateEvenWhenPaused : public engine::Component {
 public:
  engine::Ref<engine::Clip> _playOnAwake_ifNotNull;
  engine::Ref<engine::Clip> clip;
  float _animationTime = 0;  // seconds
  float _playbackSpeed = 1;
  int _nextEvent_ix = 0;
  bool _isAnimating = false;
  bool _skipNextUpdate = false;
  engine::Event<> _on_animComplete;  // handlers are called once
  std::function<void()> _on_noAnimPlaying;

  bool _playAutomatically() const { return bool(_playOnAwake_ifNotNull); }
  bool isPlaying() const { return _isAnimating; }
  void setPlaybackSpeed(float factor) { _playbackSpeed = factor; }

  void created() override;
  void SetToFirstFrame();
  void Play();
  template <class Listener>
  void Play(Listener* listener, void (Listener::*onComplete)()) {
    if (!clip) return;
    _on_animComplete.remove(listener, onComplete);
    _on_animComplete.add(listener, onComplete);
    SetToFirstFrame();
    Play();
  }
  void ToLastFrame_thenComplete(bool force);
  void OnUpdate();

 private:
  void pose(float seconds);
  void complete();
};
