#include "game/foundation/sfx.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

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
COMPONENT(AudioVolume, volumeMod)
COMPONENT(AudioSourceClipCombiner, audioClips, delayBetweenClips_min, delayBetweenClips_max,
          randomOrder)
COMPONENT(SoundManager, MC, SC, GM, soundSlider, musicSlider, sound, LoadSoundVolume,
          SaveSoundVolume, ChangeVolume)

engine::Ref<SFXController> SFXController::Instance;

void SFXController::PlaySFX(engine::Ref<engine::Sound>, float, float, float, float, float) {
  UNBUILT();
}
void SFXController::PlaySFX(const std::vector<engine::Ref<engine::Sound>>&, float, float, float,
                            float, float) {
  UNBUILT();
}
void SFXController::PlaySFX(engine::Ref<engine::Sound>, bool) { UNBUILT(); }
void SFXController::PlaySFX(const std::vector<engine::Ref<engine::Sound>>&, float) { UNBUILT(); }
void SFXController::PlayOnPoolOrEvent(engine::Ref<engine::Sound>, float) { UNBUILT(); }
void SFXController::PlaySFX_Override(engine::Ref<engine::Sound>) { UNBUILT(); }
void SFXController::ChangeVolumeSound(float) { UNBUILT(); }
void SFXController::AddAudioVolume(engine::Ref<AudioVolume>) { UNBUILT(); }
void SFXController::created() { UNBUILT(); }
void SFXExtension::Play_Roar() { UNBUILT(); }
void SFXExtension::Play_RoarAtFight() { UNBUILT(); }
void SFXExtension::Play_Slash() { UNBUILT(); }
void SFXExtension::Play_Slash_Small() { UNBUILT(); }
void SFXExtension::Play_HitOnGround() { UNBUILT(); }
void SFXExtension::Play_HitPunch() { UNBUILT(); }
void SFXExtension::Play_DarkMagic(int) { UNBUILT(); }
void SFXExtension::Play_Swing() { UNBUILT(); }
void SFXExtension::Play_Sharp() { UNBUILT(); }
void SFXExtension::Play_ChainPrepare() { UNBUILT(); }
void SFXExtension::Play_ThrowKnives() { UNBUILT(); }
void SFXExtension::Play_FirePreparation() { UNBUILT(); }
void SFXExtension::Play_FireExplosion() { UNBUILT(); }
void SFXExtension::Play_MagicPrepare() { UNBUILT(); }
void SFXExtension::Play_MagicCast() { UNBUILT(); }
void SFXExtension::PlaySFX(const std::vector<engine::Ref<engine::Sound>>&, float, int) {
  UNBUILT();
}
void AudioSourceSimple::PlaySFX() { UNBUILT(); }
void AudioSourceSimple::PlaySFX_withIndex(int) { UNBUILT(); }
void AudioVolume::ChangeVolume(float) { UNBUILT(); }
void AudioVolume::enabled() { UNBUILT(); }
void AudioSourceClipCombiner::started() { UNBUILT(); }
void SoundManager::LoadSoundVolume() { UNBUILT(); }
void SoundManager::SaveSoundVolume() { UNBUILT(); }
void SoundManager::ChangeVolume() { UNBUILT(); }
