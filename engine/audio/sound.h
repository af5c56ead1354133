#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// A sound or a piece of music, found as "sounds/" and its name.
class Sound : public Asset {
 public:
  float length() const;  // seconds
};

// Plays sounds. There is no place in space: who plays decides how loud it is.
class SoundSource : public Component {
 public:
  Ref<Sound> clip;
  float volume = 1, pitch = 1;  // may change while it plays
  bool loop = false, playOnEnable = false;

  void play();
  void pause();
  void resume();
  void stop();
  bool isPlaying() const;
  float time() const;
  void time(float seconds);
  // Layered over the clip and over others; stops and replaces nothing.
  void playOnce(const Ref<Sound>& sound, float volumeFactor = 1);

  void enabled() override;
  void disabled() override;

 private:
  friend struct AudioDevice;
  int voice_ = -1;
};

namespace audio {
float volume();  // of everything
void volume(float v);
}  // namespace audio

}  // namespace engine
