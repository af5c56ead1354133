#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/forward.h"

class AudioVolume;
class MusicController;

struct SFX_ContainerCreatures {
  engine::Ref<engine::Sound> dodgeSound;
};

// Plays the short sounds of a scene. Distances are squared: 36 is 6 cells from the nearest camera.
// Empty clips and lists play nothing. A clip represents all variants that were baked of it.
class SFXController : public engine::Component {
 public:
  static constexpr int createdOrder = 1;

  static engine::Ref<SFXController> Instance;  // empty in scenes without sound

  engine::Ref<engine::Sound> DefMenuSound;
  SFX_ContainerCreatures creaturesSFX;

  // Short clips are played with a random pitch. Longer ones share `eventSource`.
  float pitchMin = 0.95f;
  float pitchMax = 1.05f;
  float pitchMaxClipLength = 0.6f;  // seconds
  int poolSize = 6;

  std::vector<engine::Ref<engine::SoundSource>> AS;  // used in turn
  engine::Ref<engine::SoundSource> eventSource;
  int nextSource = 0;
  std::vector<engine::Ref<AudioVolume>> audioVolumes;
  engine::RoutineHandle tempCoroutine;  // reduces the music's volume

  // At a place in the world. With a delay, the distance is always 36 and the volume 1.
  void PlaySFX(engine::Ref<engine::Sound> clip, float x, float y, float delay, float volume,
               float maxDist);
  void PlaySFX(const std::vector<engine::Ref<engine::Sound>>& clips, float x, float y, float delay,
               float volume, float maxDist);
  // At full volume, or not at all. If several identical ones are requested in a frame, one is
  // played, since together they would only be louder.
  void PlayInView(const std::vector<engine::Ref<engine::Sound>>& clips, engine::Vec2 at);

  // Regardless of position
  void PlaySFX(engine::Ref<engine::Sound> clip, bool usePitch);
  void PlaySFX(const std::vector<engine::Ref<engine::Sound>>& clips, float volume);
  void PlayOnPoolOrEvent(engine::Ref<engine::Sound> clip, float volume);
  void PlaySFX_Override(engine::Ref<engine::Sound> clip);  // with quieter music

  void ChangeVolumeSound(float value);
  void AddAudioVolume(engine::Ref<AudioVolume> component);
  const std::vector<engine::Ref<AudioVolume>>& GetAudioVolumes() const { return audioVolumes; }

  void created() override;
  void lateFrame() override;

 private:
  engine::SoundSource& acquire();
  engine::Routine playLater(std::vector<engine::Ref<engine::Sound>> clips, engine::Vec2 at,
                            float delay);
  engine::Routine announce(engine::Ref<engine::Sound> clip);
  std::vector<engine::Ref<engine::Sound>> begunInView_;  // in this frame
};

struct SfxInfo {
  std::vector<engine::Ref<engine::Sound>> sfx_clips;
  float volume = 1;
  bool ignorePosition = false;
  int maxDistance = 64;  // squared
};

// Sounds triggered by a creature's clips.
class SFXExtension : public engine::Component {
 public:
  SfxInfo sfxInfo_roarInitialize;
  SfxInfo sfxInfo_roarAtFight;
  SfxInfo sfxInfo_hitSlashes;
  SfxInfo sfxInfo_hitSlashes_small;
  SfxInfo sfxInfo_hitOnGround;
  SfxInfo sfxInfo_hitPunch;
  std::vector<SfxInfo> sfxInfo_darkMagic;
  SfxInfo sfxInfo_swing;
  SfxInfo sfxInfo_sharp;
  SfxInfo sfxInfo_chainPrepare;
  SfxInfo sfxInfo_throwKnives;
  SfxInfo sfxInfo_firePrepare;
  SfxInfo sfxInfo_explosion;
  SfxInfo sfxInfo_magicPrepare;
  SfxInfo sfxInfo_magicCast;

  void Play_Roar();
  void Play_RoarAtFight();
  void Play_Slash();
  void Play_Slash_Small();
  void Play_HitOnGround();
  void Play_HitPunch();
  void Play_DarkMagic(int index);
  void Play_Swing();
  void Play_Sharp();
  void Play_ChainPrepare();
  void Play_ThrowKnives();
  void Play_FirePreparation();
  void Play_FireExplosion();
  void Play_MagicPrepare();
  void Play_MagicCast();
  void PlaySFX(const std::vector<engine::Ref<engine::Sound>>& clips, float volume, int maxDistance);
};

// Sounds triggered by clips and buttons.
class AudioSourceSimple : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> playOnlyIfActive;  // empty: always
  std::vector<engine::Ref<engine::Sound>> sfx_array;
  float volume = 1;
  float maxDist = 36;  // squared

  void PlaySFX();
  void PlaySFX_withIndex(int index);
};

// Adapts the source on its object to the volume in the settings.
class AudioVolume : public engine::Component {
 public:
  float volumeMod = 1;
  float maxDist = 0;  // squared; 0: audible everywhere

  void ChangeVolume(float value);

  void enabled() override;
  void frame() override;

 private:
  float value_ = 0;  // from the settings
};

// Plays its clips in turn while it is active.
class AudioSourceClipCombiner : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Sound>> audioClips;
  float delayBetweenClips_min = 0.3f;  // seconds
  float delayBetweenClips_max = 0.6f;
  bool randomOrder = true;

  engine::Ref<engine::SoundSource> audioSource;
  int index = 0;  // of the current clip

  void started() override;

 private:
  engine::Routine playAll();
};

// Not used: the volume is set in ui/settings. A small panel for the volume.
class SoundManager : public engine::Component {
 public:
  engine::Ref<MusicController> MC;
  engine::Ref<SFXController> SC;
  engine::Ref<GameManager> GM;
  engine::Ref<engine::Slider> soundSlider;
  engine::Ref<engine::Slider> musicSlider;
  engine::Ref<engine::Sound> sound;  // to test the volume

  void LoadSoundVolume();
  void SaveSoundVolume();
  void ChangeVolume();
};
