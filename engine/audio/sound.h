#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace engine {

// A sound or piece of music, found as "sounds/NAME".
class Sound : public Asset {
 public:
  float length() const;  // seconds

 private:
  friend struct AudioDevice;
  std::shared_ptr<struct SoundData> data_;
};

// Creates a sound from samples with one channel.
Ref<Sound> makeSound(std::vector<std::int16_t> samples, int rate = 44100);

// Plays sounds. Sounds have no position: the caller decides how loud they are. Without a clip or on
// an inactive object, the source is silent.
class SoundSource : public Component {
 public:
  Ref<Sound> clip;
  float volume = 1, pitch = 1;  // may change while it plays
  bool loop = false, playOnEnable = false;

  void play();    // from the start
  void pause();   // including sounds from playOnce
  void resume();  // continues everything paused
  void stop();
  bool isPlaying() const;  // including sounds from playOnce
  float time() const;      // seconds into the clip
  void time(float seconds);
  // Plays a sound in addition to the clip and to others.
  void playOnce(const Ref<Sound>& sound, float volumeFactor = 1);

  void enabled() override;
  void disabled() override;
};

// Also works without speakers, but silently.
namespace audio {
void open();     // takes a while; if not called, a headless game's first sound has to wait
float volume();  // master volume
void volume(float v);

// For tests: what a headless game sounded like in its last frame.
float loudness();                                // 0 to 1
const std::vector<Ref<Sound>>& startedSounds();  // those started in that frame
}  // namespace audio

}  // namespace engine
