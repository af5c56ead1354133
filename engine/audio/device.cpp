/*
 * Plays sounds through a pool of up to 32 OpenAL voices, held with the context and the volume by
 * one shared AudioDevice. steps::openSounds registers the sound files and starts opening speakers
 * in the background; the first start() or audio::open() waits for them, or falls back to a silent
 * device that renders into memory. After that, steps::playSounds runs frame(), which frees
 * finished voices, updates the others and renders the mix if there are no speakers. If the
 * speakers disconnect, the voices are kept until a new context replaces the old one.
 * steps::forgetAudio releases everything.
 */
#include <al.h>
#include <alc.h>
#include <alext.h>
#include <dlfcn.h>

#include <filesystem>
#include <future>

#include "engine/assets/resources.h"
#include "engine/audio/mix.h"
#include "engine/audio/voice.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"

namespace engine {

struct AudioDevice {
  static constexpr std::size_t mostVoices = 32;
  static constexpr int rate = audio::mixRate;  // samples per second if there are no speakers

  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool hasSpeakers = false;
  bool isLost = false;  // disconnected; sounds wait for other speakers
  std::chrono::steady_clock::time_point nextSearch;
  // Speakers open in the background, because that takes a while.
  std::future<ALCcontext*> speakers;
  std::deque<Voice> voices;
  // Sounds for which start() saw a buffer being made, so that close() can delete the buffers while
  // their device still exists. Weak, so that this list keeps no sound alive.
  std::vector<std::weak_ptr<SoundData>> loaded;
  std::uint64_t begunCount = 0;
  float volume = 1;

  // Carries the fraction of a sample from one render() to the next.
  double owedSamples = 0;
  std::vector<float> mix;
  // start() adds to begunNow; frame() moves that to begun, which audio::startedSounds() shows
  // until the next frame().
  std::vector<Ref<Sound>> begun, begunNow;

  static AudioDevice& get() {
    static AudioDevice* d = new AudioDevice;  // never deleted: sounds may outlive other statics
    return *d;
  }

  static void setData(Sound& sound, std::shared_ptr<SoundData> data) {
    sound.data_ = std::move(data);
  }

  void openSpeakers();
  bool open();
  void openSilent();
  void makeVoices();
  void close();
  void findNewSpeakers();

  Voice* freeVoice();
  void start(SoundSource& source, const Ref<Sound>& sound, float factor, bool isClip);
  Voice* clipOf(const SoundSource& source);
  template <class F>
  void forEach(const SoundSource& source, F&& function) {
    for (Voice& v : voices)
      if (v.owner == &source) function(v);
  }
  void frame();
  void render();
};

namespace {

// Renders into memory, for tests and computers without speakers, where sounds must last as long.
LPALCLOOPBACKOPENDEVICESOFT openLoopback;
LPALCRENDERSAMPLESSOFT renderSamples;

void ignore(const char*, int, const char*, int, const char*, ...) {}

// Without speakers, these libraries would print long messages. The game logs a single line instead.
void silenceLibraries() {
  // The final 0 keeps a level that the user has already set.
  setenv("ALSOFT_LOGLEVEL", "0", 0);
  void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
  // Looked up at run time, so the game also starts where ALSA is not installed.
  if (void* listen = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr)
    reinterpret_cast<int (*)(decltype(&ignore))>(listen)(ignore);
}

}  // namespace

void AudioDevice::openSpeakers() {
  // The future stays valid until its result is taken, so a second search cannot start before then.
  // A lost context does not count as open.
  if ((context && !isLost) || speakers.valid()) return;
  silenceLibraries();
  speakers = std::async(std::launch::async, []() -> ALCcontext* {
    ALCdevice* device = alcOpenDevice(nullptr);
    if (!device) return nullptr;
    // When many sounds overlap, a limiter lowers the volume for a moment instead of clipping.
    const ALCint limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    ALCcontext* made = alcCreateContext(device, limited);
    if (!made) alcCloseDevice(device);
    return made;
  });
}

bool AudioDevice::open() {
  if (context) return true;
  if (!Game::current()) return false;
  if (!Game::current()->options().headless) openSpeakers();
  // Blocks until the background opening is done; the earlier it began, the shorter the wait.
  if (speakers.valid()) context = speakers.get();
  // Set before the fallback, so it stays false for the silent device although that has a context
  // too.
  hasSpeakers = context;
  if (context)
    device = alcGetContextsDevice(context);
  else
    openSilent();
  if (context) makeVoices();
  return context;
}

void AudioDevice::makeVoices() {
  alcMakeContextCurrent(context);
  alListenerf(AL_GAIN, volume);
  for (std::size_t i = 0; i < mostVoices; ++i) {
    ALuint source = 0;
    alGenSources(1, &source);
    if (alGetError() != AL_NO_ERROR) break;  // some devices have fewer
    alSourcei(source, AL_SOURCE_RELATIVE, true);
    // The default maximum of 1 would cut off any gain above it.
    alSourcef(source, AL_MAX_GAIN, 4);
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, true);
    voices.emplace_back(source);
  }
}

void AudioDevice::openSilent() {
  silenceLibraries();
  if (!Game::current()->options().headless) log::warning("No speakers, the game runs in silence");
  openLoopback =
      LPALCLOOPBACKOPENDEVICESOFT(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
  renderSamples = LPALCRENDERSAMPLESSOFT(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
  if (openLoopback && renderSamples) device = openLoopback(nullptr);
  if (!device) return;
  // Without the limiter, the rendered samples keep the loudness at which they were mixed.
  const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                               ALC_FLOAT_SOFT,           ALC_FREQUENCY,   rate,
                               ALC_OUTPUT_LIMITER_SOFT,  ALC_FALSE,       0};
  context = alcCreateContext(device, attributes);
}

void AudioDevice::close() {
  if (isLost && speakers.valid()) {  // found too late to be used
    if (ALCcontext* found = speakers.get()) {
      ALCdevice* others = alcGetContextsDevice(found);
      alcDestroyContext(found);
      alcCloseDevice(others);
    }
  }
  // If nothing is open yet, this waits for speakers still being opened, so that the steps below
  // release them. It needs the game to be still current.
  if (speakers.valid()) open();
  if (context) {
    // Voices go before buffers, because OpenAL refuses to delete a buffer that a source still
    // uses. The context goes before its device for the same reason.
    voices.clear();
    for (const auto& data : loaded)
      if (auto lives = data.lock()) {
        alDeleteBuffers(1, &lives->buffer);
        // With 0, the next start() treats the sound as new and lists it in `loaded` again.
        lives->buffer = 0;
      }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
  }
  if (device) alcCloseDevice(device);
  device = nullptr;
  context = nullptr;
  loaded.clear();
}

// Looks for new speakers after the desktop's sound server has stopped. It may be restarted.
void AudioDevice::findNewSpeakers() {
  const auto now = std::chrono::steady_clock::now();
  if (!speakers.valid()) {
    if (now < nextSearch) return;
    nextSearch = now + std::chrono::seconds(1);
    return openSpeakers();
  }
  // Only polls, so that the frame does not wait for the speakers.
  if (speakers.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  // Taking the result also empties the future. Otherwise close() below would treat the new context
  // as one found too late and destroy it.
  ALCcontext* found = speakers.get();
  if (!found) return;

  struct Clip {
    Ref<SoundSource> source;
    Ref<Sound> sound;
    double time;
    bool paused;
  };
  // close() clears the voices, so clips are noted first and restarted afterwards at their old
  // position. Sounds from playOnce() are dropped.
  std::vector<Clip> clips;
  for (const Voice& v : voices)
    if (v.isClip && v.owner) clips.push_back({v.owner, v.sound, v.time(), v.paused});
  close();
  context = found;
  device = alcGetContextsDevice(context);
  isLost = false;
  makeVoices();
  for (const Clip& clip : clips) {
    start(*clip.source, clip.sound, 1, true);
    Voice* voice = clipOf(*clip.source);
    // start() may have refused, for instance because the source is no longer active.
    if (!voice) continue;
    voice->time(clip.time);
    if (clip.paused) voice->pause();
  }
}

// Returns a free voice, or the oldest that does not play a source's clip.
Voice* AudioDevice::freeVoice() {
  // If the voices not playing clips have ages 7 and 9, the one with 7 is stopped and reused. If
  // all are busy with clips, the result is null and start() drops the new sound. While the
  // speakers are lost, voices are not checked for being over, since their sounds are waiting.
  Voice* oldest = nullptr;
  for (Voice& v : voices) {
    if (v.sound && !isLost && v.isOver()) v.stop();
    if (!v.sound) return &v;
    if (!v.isClip && (!oldest || v.age < oldest->age)) oldest = &v;
  }
  if (oldest) oldest->stop();
  return oldest;
}

void AudioDevice::start(SoundSource& source, const Ref<Sound>& sound, float factor, bool isClip) {
  // open() comes last, so a call with nothing to play does not open a device.
  if (!sound || sound->length() <= 0 || !source.isActiveAndEnabled() || !open()) return;
  Voice* voice = freeVoice();
  if (!voice) return;
  voice->owner = &source;
  voice->sound = sound;
  voice->factor = factor;
  voice->isClip = isClip;
  voice->age = ++begunCount;
  const std::shared_ptr<SoundData>& data = sound->data_;
  // Must be read before play(), which may fill the buffer. This way a sound is listed once per
  // buffer, and not at all if it gets none.
  bool isNew = !data->buffer;
  voice->play(*data);
  if (isNew && data->buffer) loaded.push_back(data);
  begunNow.push_back(sound);
}

Voice* AudioDevice::clipOf(const SoundSource& source) {
  for (Voice& v : voices)
    if (v.isClip && v.sound && v.owner == &source) return &v;
  return nullptr;
}

void AudioDevice::frame() {
  begun = std::exchange(begunNow, {});
  if (hasSpeakers) {
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    isLost = !isConnected;
    if (isLost) return findNewSpeakers();
  }
  bool any = false;
  for (Voice& v : voices) {
    if (!v.sound) continue;
    if (!v.owner || v.isOver()) {
      v.stop();
      continue;
    }
    v.update();
    any = true;
  }
  mix.clear();
  if (any && !hasSpeakers) render();
}

void AudioDevice::render() {
  // If 735.5 samples are owed, 735 are rendered and 0.5 is kept. After a long pause at most one
  // second is rendered; whole samples beyond that are dropped.
  owedSamples += double(clockState.unscaledDelta) * rate;
  const int count = int(std::min(owedSamples, double(rate)));
  owedSamples -= std::floor(owedSamples);
  mix.resize(2 * std::size_t(count));
  if (count) renderSamples(device, mix.data(), count);
}

// --- Sounds ---

float Sound::length() const {
  if (!data_) return 0;
  // The file is opened for this once. A broken file gives 0, which is kept too, and start() then
  // ignores the sound.
  if (data_->length < 0) data_->length = OggReader(data_->file).length();
  return float(data_->length);
}

Ref<Sound> makeSound(std::vector<std::int16_t> samples, int rate) {
  Ref<Sound> sound = makeAsset<Sound>();
  auto data = std::make_shared<SoundData>();
  // Counts the samples as one channel: 22050 at a rate of 44100 last 0.5 seconds. The rate must
  // not be 0.
  data->length = double(samples.size()) / rate;
  data->samples = std::move(samples);
  data->rate = rate;
  AudioDevice::setData(*sound, data);
  return sound;
}

void steps::openSounds() {
  namespace fs = std::filesystem;
  const std::string& baked = Game::current()->options().baked;
  // Begins early, so that the first sound has less to wait for.
  if (!Game::current()->options().headless) AudioDevice::get().openSpeakers();
  if (baked.empty()) return;
  std::error_code error;
  std::vector<std::string> files;
  for (const char* folder : {"/sounds", "/music"})
    for (fs::recursive_directory_iterator f(baked + folder, error), end; !error && f != end;
         f.increment(error))
      if (f->path().extension() == ".ogg") files.push_back(f->path().generic_string());
  // Folders are listed in no particular order; sorting makes the order of registration the same
  // everywhere.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files) {
    // With `baked` as "out", "out/sounds/ui/click.ogg" is registered as "sounds/ui/click".
    std::string path = file.substr(baked.size() + 1);
    resources::registerAsset(path.substr(0, path.rfind('.')), "engine::Sound", [file]() -> Asset* {
      auto* sound = new Sound;
      AudioDevice::setData(*sound, std::make_shared<SoundData>(SoundData{.file = file}));
      return sound;
    });
  }
}

// --- Sources ---

void SoundSource::play() {
  // Keeps a source to one clip at a time; its sounds from playOnce() go on and may overlap.
  if (Voice* old = AudioDevice::get().clipOf(*this)) old->stop();
  AudioDevice::get().start(*this, clip, 1, true);
}

void SoundSource::playOnce(const Ref<Sound>& sound, float volumeFactor) {
  AudioDevice::get().start(*this, sound, volumeFactor, false);
}

void SoundSource::pause() {
  AudioDevice::get().forEach(*this, [](Voice& v) { v.pause(); });
}
void SoundSource::resume() {
  AudioDevice::get().forEach(*this, [](Voice& v) {
    if (v.paused) v.resume();
  });
}
void SoundSource::stop() {
  AudioDevice::get().forEach(*this, [](Voice& v) { v.stop(); });
}

bool SoundSource::isPlaying() const {
  bool any = false;
  // Counts sounds from playOnce() as well, whereas time() looks at the clip alone.
  AudioDevice::get().forEach(*this, [&any](Voice& v) { any = any || (!v.paused && !v.isOver()); });
  return any;
}

float SoundSource::time() const {
  Voice* v = AudioDevice::get().clipOf(*this);
  return v ? float(v->time()) : 0;
}
void SoundSource::time(float seconds) {
  if (Voice* v = AudioDevice::get().clipOf(*this)) v->time(seconds);
}

void SoundSource::enabled() {
  if (playOnEnable) play();
}
void SoundSource::disabled() { stop(); }

// --- Everything ---

void audio::open() { AudioDevice::get().open(); }
float audio::volume() { return AudioDevice::get().volume; }
void audio::volume(float v) {
  AudioDevice& d = AudioDevice::get();
  // Kept even without a context; makeVoices() applies it once there is one.
  d.volume = std::max(0.f, v);
  if (d.context) alListenerf(AL_GAIN, d.volume);
}
std::span<const float> audio::mix() { return AudioDevice::get().mix; }
// The root mean square of the mix: samples 0.6 and 0.8 give the root of 1.0 / 2, about 0.71. With
// speakers the mix is empty, so the result is 0.
float audio::loudness() {
  double squares = 0;
  for (const float sample : mix()) squares += double(sample) * sample;
  return mix().empty() ? 0 : float(std::sqrt(squares / double(mix().size())));
}
const std::vector<Ref<Sound>>& audio::startedSounds() { return AudioDevice::get().begun; }

void steps::playSounds() { AudioDevice::get().frame(); }

void steps::forgetAudio() {
  AudioDevice& d = AudioDevice::get();
  // Must come before the reset, which overwrites the handles that close() needs. The reset also
  // puts the volume back to 1.
  d.close();
  d = {};
}

}  // namespace engine

ASSET(engine::Sound)
COMPONENT(engine::SoundSource, clip, volume, pitch, loop, playOnEnable, play, pause, resume, stop)
