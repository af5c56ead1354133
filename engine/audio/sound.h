#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// A sound or a piece of music, found as "sounds/" and its name.
class Sound : public Asset {
 public:
  float length() const;  // seconds

 private:
  friend struct AudioDevice;
  std::shared_ptr<struct SoundData> data_;
};

// One that code makes, with a single channel.
Ref<Sound> makeSound(std::vector<std::int16_t> samples, int rate = 44100);

// Plays sounds. There is no place in space: who plays decides how loud it is. Without a clip, or
// while its object is switched off, there is silence.
class SoundSource : public Component {
 public:
  Ref<Sound> clip;
  float volume = 1, pitch = 1;  // may change while it plays
  bool loop = false, playOnEnable = false;

  void play();    // from the start
  void pause();   // also what was layered over the clip
  void resume();  // what was paused
  void stop();
  bool isPlaying() const;  // anything
  float time() const;      // of the clip
  void time(float seconds);
  // Layered over the clip and over others; stops and replaces nothing.
  void playOnce(const Ref<Sound>& sound, float volumeFactor = 1);

  void enabled() override;
  void disabled() override;
};

// Works without speakers too: then nobody hears it.
namespace audio {
void open();     // Takes a while; without it, the first sound of a headless game has to wait.
float volume();  // of everything
void volume(float v);

// For tests: what a headless game sounded like in its last frame.
float loudness();                        // 0 to 1
const std::vector<Ref<Sound>>& begun();  // since the frame before
}  // namespace audio

}  // namespace engine
