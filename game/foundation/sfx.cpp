#include "game/foundation/sfx.h"

#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/slider.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"

using engine::Ref;
using engine::Sound;
using engine::Vec2;
using Sounds = std::vector<Ref<Sound>>;

RECORD(SFX_ContainerCreatures, dodgeSound)
RECORD(SfxInfo, sfx_clips, volume, ignorePosition, maxDistance)
COMPONENT(SFXController, DefMenuSound, creaturesSFX, pitchMin, pitchMax, pitchMaxClipLength,
          poolSize)
COMPONENT(SFXExtension, sfxInfo_roarInitialize, sfxInfo_roarAtFight, sfxInfo_hitSlashes,
          sfxInfo_hitSlashes_small, sfxInfo_hitOnGround, sfxInfo_hitPunch, sfxInfo_darkMagic,
          sfxInfo_swing, sfxInfo_sharp, sfxInfo_chainPrepare, sfxInfo_throwKnives,
          sfxInfo_firePrepare, sfxInfo_explosion, sfxInfo_magicPrepare, sfxInfo_magicCast,
          Play_Roar, Play_RoarAtFight, Play_Slash, Play_Slash_Small, Play_HitOnGround,
          Play_HitPunch, Play_DarkMagic, Play_Swing, Play_Sharp, Play_ChainPrepare,
          Play_ThrowKnives, Play_FirePreparation, Play_FireExplosion, Play_MagicPrepare,
          Play_MagicCast)
COMPONENT(AudioSourceSimple, playOnlyIfActive, sfx_array, volume, maxDist, PlaySFX,
          PlaySFX_withIndex)
COMPONENT(AudioVolume, volumeMod, maxDist)
COMPONENT(AudioSourceClipCombiner, audioClips, delayBetweenClips_min, delayBetweenClips_max,
          randomOrder)
COMPONENT(SoundManager, MC, SC, GM, soundSlider, musicSlider, sound, LoadSoundVolume,
          SaveSoundVolume, ChangeVolume)

Ref<SFXController> SFXController::Instance;

namespace {

// Returns the volume from the settings. Defaults differ between callers.
float storedVolume(int enabled, float volume) {
  return FileBasedPrefs::GetInt(keys::set_enblSound, enabled) == 1
             ? FileBasedPrefs::GetFloat(keys::sound, volume)
             : 0;
}

const Ref<Sound>& pick(const Sounds& clips) { return engine::cosmeticRandom().pick(clips); }

// Fields name a single variant, such as "hit_bone_1". This returns any of them.
Ref<Sound> randomTake(const Ref<Sound>& clip) {
  const std::string& path = clip->path();
  const std::size_t number = path.find_last_not_of("0123456789") + 1;
  if (number == path.size() || path[number - 1] != '_') return clip;
  Sounds takes;
  while (const auto take = engine::resources::find<Sound>(path.substr(0, number) +
                                                          std::to_string(takes.size() + 1)))
    takes.push_back(take);
  return takes.empty() ? clip : pick(takes);
}

}  // namespace

// --- Sources ---

void SFXController::created() {
  Instance = this;
  const float volume = storedVolume(1, 0.8f);
  const auto make = [&](engine::SceneObject& on) {
    engine::SoundSource& source = on.add<engine::SoundSource>();
    source.volume = volume;
    return Ref(&source);
  };
  AS = object().getAllInChildren<engine::SoundSource>(engine::SceneObject::Inactive::Include);
  for (const auto& source : AS) source->volume = volume;
  for (int i = 1; static_cast<int>(AS.size()) < std::max(poolSize, 1); ++i)
    AS.push_back(make(*engine::createObject("SFX_Source_" + std::to_string(i), Ref(&object()))));
  eventSource = make(object());
}

// The object follows the first player's camera, for sounds without a position.
void SFXController::lateFrame() {
  begunInView_.clear();
  if (const auto camera = engine::CameraView::main())
    object().position(camera->object().position());
}

// Returns a source with a slightly random pitch, preferably one that is silent.
engine::SoundSource& SFXController::acquire() {
  const auto count = static_cast<int>(AS.size());
  for (int i = 0; i < count; ++i) {
    const int turn = (nextSource + i) % count;
    engine::SoundSource& source = *AS[static_cast<std::size_t>(turn)];
    if (source.isPlaying()) continue;
    nextSource = (turn + 1) % count;
    source.pitch = pitchMin < pitchMax ? engine::cosmeticRandom().range(pitchMin, pitchMax) : 1;
    return source;
  }
  engine::SoundSource& source = *AS[static_cast<std::size_t>(nextSource)];
  nextSource = (nextSource + 1) % count;
  return source;
}

void SFXController::PlayOnPoolOrEvent(Ref<Sound> clip, float volume) {
  if (!clip) return;
  clip = randomTake(clip);
  if (clip->length() <= pitchMaxClipLength) return acquire().playOnce(clip, volume);
  eventSource->pitch = 1;
  eventSource->playOnce(clip, volume);
}

// --- Sounds in the world ---

void SFXController::PlaySFX(const Sounds& clips, float x, float y, float delay, float volume,
                            float maxDist) {
  if (clips.empty()) return;
  if (delay != 0) {
    start(playLater(clips, {x, y}, delay));
    return;
  }
  const float distance = CameraController::distanceToView({x, y});
  if (distance < maxDist) PlayOnPoolOrEvent(pick(clips), volume * (1 - distance / maxDist));
}

void SFXController::PlaySFX(Ref<Sound> clip, float x, float y, float delay, float volume,
                            float maxDist) {
  if (clip) PlaySFX(Sounds{clip}, x, y, delay, volume, maxDist);
}

void SFXController::PlayInView(const Sounds& clips, Vec2 at) {
  constexpr float view = 144;
  if (clips.empty() || CameraController::distanceToView(at) >= view) return;
  const Ref<Sound>& clip = pick(clips);
  if (std::ranges::find(begunInView_, clip) != begunInView_.end()) return;
  begunInView_.push_back(clip);
  PlayOnPoolOrEvent(clip, 1);
}

engine::Routine SFXController::playLater(Sounds clips, Vec2 at, float delay) {
  co_await engine::seconds(delay);
  PlaySFX(clips, at.x, at.y, 0, 1, 36);
}

// --- Sounds that are everywhere ---

void SFXController::PlaySFX(const Sounds& clips, float volume) {
  if (!clips.empty()) PlayOnPoolOrEvent(pick(clips), volume);
}

void SFXController::PlaySFX(Ref<Sound> clip, bool usePitch) {
  if (!clip) return;
  if (usePitch) return PlayOnPoolOrEvent(clip, 1);
  eventSource->pitch = 1;
  eventSource->playOnce(randomTake(clip));
}

namespace {

Ref<engine::SoundSource> musicSource() {
  return MusicController::Instance ? MusicController::Instance->get<engine::SoundSource>()
                                   : Ref<engine::SoundSource>();
}

float storedMusic() { return FileBasedPrefs::GetFloat(keys::music, 0.65f); }

}  // namespace

void SFXController::PlaySFX_Override(Ref<Sound> clip) {
  stop(tempCoroutine);
  if (const auto music = musicSource()) music->volume = storedMusic();
  tempCoroutine = start(announce(clip));
}

engine::Routine SFXController::announce(Ref<Sound> clip) {
  if (!clip) engine::log::info("> PlaySFX_OverrideCoroutine clip is empty");
  const auto music = musicSource();
  if (!clip || !music) co_return;
  const float usual = music->volume, low = 0.4f * usual;
  // Uses its own variable, because a track that is fading in would keep raising the volume.
  for (float volume = usual; music && volume > low;) {
    music->volume = volume = std::max(volume - 0.1f, 0.f);
    co_await engine::frameEnd();
  }
  PlaySFX(clip, false);
  co_await engine::realSeconds(0.4 * clip->length());
  while (music && music->volume < usual) {
    music->volume += 0.05f;
    co_await engine::frameEnd();
  }
  if (music) music->volume = storedMusic();  // may have been destroyed with its scene
}

// --- Volume ---

void SFXController::ChangeVolumeSound(float value) {
  for (const auto& source : AS) source->volume = value;
  eventSource->volume = value;
  std::erase_if(audioVolumes, [](const auto& each) { return !each; });
  for (const auto& each : audioVolumes) each->ChangeVolume(value);
}

void SFXController::AddAudioVolume(Ref<AudioVolume> component) {
  std::erase_if(audioVolumes, [](const auto& each) { return !each; });
  if (component && std::ranges::find(audioVolumes, component) == audioVolumes.end())
    audioVolumes.push_back(component);
}

void AudioVolume::enabled() {
  if (!object().getInChildren<engine::SoundSource>()) return;
  if (SFXController::Instance) SFXController::Instance->AddAudioVolume(this);
  ChangeVolume(storedVolume(0, 1));
}

void AudioVolume::ChangeVolume(float value) {
  value_ = value;
  const float near =
      maxDist > 0
          ? std::max(0.f, 1 - CameraController::distanceToView(object().position()) / maxDist)
          : 1;
  if (const auto source = object().getInChildren<engine::SoundSource>())
    source->volume = volumeMod * value * near;
}

// The listener may be moving.
void AudioVolume::frame() {
  if (maxDist > 0) ChangeVolume(value_);
}

// --- What clips ask for ---

namespace {

void play(const engine::SceneObject& at, const SfxInfo& info) {
  const auto sounds = SFXController::Instance;
  if (!sounds || isInEditor()) return;
  const Vec2 place = at.position();
  if (info.ignorePosition)
    sounds->PlaySFX(info.sfx_clips, info.volume);
  else
    sounds->PlaySFX(info.sfx_clips, place.x, place.y, 0, info.volume,
                    static_cast<float>(info.maxDistance));
}

}  // namespace

void SFXExtension::Play_Roar() { play(object(), sfxInfo_roarInitialize); }
void SFXExtension::Play_RoarAtFight() { play(object(), sfxInfo_roarAtFight); }
void SFXExtension::Play_Slash() { play(object(), sfxInfo_hitSlashes); }
void SFXExtension::Play_Slash_Small() { play(object(), sfxInfo_hitSlashes_small); }
void SFXExtension::Play_HitOnGround() { play(object(), sfxInfo_hitOnGround); }
void SFXExtension::Play_HitPunch() { play(object(), sfxInfo_hitPunch); }
void SFXExtension::Play_DarkMagic(int index) {
  if (index >= 0 && index < static_cast<int>(sfxInfo_darkMagic.size()))
    play(object(), sfxInfo_darkMagic[static_cast<std::size_t>(index)]);
}
void SFXExtension::Play_Swing() { play(object(), sfxInfo_swing); }
void SFXExtension::Play_Sharp() { play(object(), sfxInfo_sharp); }
void SFXExtension::Play_ChainPrepare() { play(object(), sfxInfo_chainPrepare); }
void SFXExtension::Play_ThrowKnives() { play(object(), sfxInfo_throwKnives); }
void SFXExtension::Play_FirePreparation() { play(object(), sfxInfo_firePrepare); }
void SFXExtension::Play_FireExplosion() { play(object(), sfxInfo_explosion); }
void SFXExtension::Play_MagicPrepare() { play(object(), sfxInfo_magicPrepare); }
void SFXExtension::Play_MagicCast() { play(object(), sfxInfo_magicCast); }

void SFXExtension::PlaySFX(const Sounds& clips, float volume, int maxDistance) {
  play(object(), {.sfx_clips = clips, .volume = volume, .maxDistance = maxDistance});
}

// --- What clips and buttons start themselves ---

namespace {

// Nothing is played while a scene is loading, when many objects are activated.
void playWhenQuiet(const AudioSourceSimple& source, const Sounds& clips) {
  const auto sounds = SFXController::Instance;
  const auto scene = source.object().scene();
  if (!sounds || (source.playOnlyIfActive && !source.playOnlyIfActive->isActiveInHierarchy()) ||
      (scene && engine::time::now() - scene->loadedAt() <= 2))
    return;
  const Vec2 at = source.object().position();
  sounds->PlaySFX(clips, at.x, at.y, 0, source.volume, source.maxDist);
}

}  // namespace

void AudioSourceSimple::PlaySFX() { playWhenQuiet(*this, sfx_array); }

void AudioSourceSimple::PlaySFX_withIndex(int index) {
  if (index >= 0 && index < static_cast<int>(sfx_array.size()))
    playWhenQuiet(*this, {sfx_array[static_cast<std::size_t>(index)]});
}

void AudioSourceClipCombiner::started() {
  audioSource = get<engine::SoundSource>();
  if (audioSource && !audioClips.empty()) start(playAll());
}

engine::Routine AudioSourceClipCombiner::playAll() {
  engine::Random& random = engine::cosmeticRandom();
  const auto count = static_cast<int>(audioClips.size());
  for (;;) {
    index = randomOrder ? random.range(0, count) : index % count;
    audioSource->clip = audioClips[static_cast<std::size_t>(index)];
    audioSource->play();
    const float length = audioSource->clip ? audioSource->clip->length() : 0;
    co_await engine::seconds(length + random.range(delayBetweenClips_min, delayBetweenClips_max));
    if (!randomOrder) ++index;
  }
}

// --- The small volume panel ---

void SoundManager::LoadSoundVolume() {
  soundSlider->value(FileBasedPrefs::GetFloat(keys::sound, 1));
  musicSlider->value(storedMusic());
}

void SoundManager::SaveSoundVolume() {
  for (const auto& each : engine::findAll<AudioVolume>()) each->ChangeVolume(soundSlider->value());
}

void SoundManager::ChangeVolume() {
  if (!MC) MC = MusicController::Instance;
  if (!SC) SC = SFXController::Instance;
  if (!GM) GM = GameManager::Instance;
  cancel("test");  // once, after the slider has been moved
  later(
      "test", 0.05,
      [this] {
        if (!SC || engine::input::mouseHeld(0)) return;
        const Vec2 at = SC->object().position();
        SC->PlaySFX(sound, at.x, at.y, 0, 1, 36);
      },
      engine::Clock::Real);
  if (!MC) return;
  MC->ChangeVolumeMusic(musicSlider->value());
  if (SC) SC->ChangeVolumeSound(soundSlider->value());
}
