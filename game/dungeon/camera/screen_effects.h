#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/component.h"

ENUM(CameraScreenFxId, BerserkerAdrenaline = 0)

// Shows effects over a player's whole view.
class CameraScreenFxService : public engine::Component {
 public:
  static engine::Ref<CameraScreenFxService> Instance;

  // By player and effect. Effects that have faded out are kept here, inactive.
  std::map<std::pair<int, CameraScreenFxId>, engine::Ref<engine::SceneObject>> _instances;

  void created() override;
  void SetActive(int playerId, CameraScreenFxId id, bool active);
  void ClearPlayer(int playerId);
  void ClearAll();

 private:
  static void SetVisible(engine::SceneObject& instance, bool visible);
  static engine::Ref<engine::SceneObject> ResolveTemplate(CameraScreenFxId id);
  engine::Ref<engine::SceneObject> CreateInstance(int playerId, CameraScreenFxId id);
};

// Keeps an effect on the camera that shows its player.
class CameraScreenFxCameraBinder : public engine::Component {
 public:
  int playerId = 0;
  engine::Ref<engine::CameraView> _boundCamera;

  void lateFrame() override;
  void Bind(engine::Ref<engine::CameraView> camera);
  static engine::Ref<engine::CameraView> ResolveDisplayCamera(int playerId);
  // Returns false for a camera that is off the screen or nearly closed while two views merge.
  static bool IsRenderableGameplayCamera(const engine::Ref<engine::CameraView>& camera);
};

// Makes an effect visible to a single camera.
class CameraScreenFxVisibilityFilter : public engine::Component {
 public:
  engine::Ref<engine::CameraView> _ownerCamera;

  void enabled() override;
  void disabled() override;
  void SetOwnerCamera(engine::Ref<engine::CameraView> camera);

 private:
  void SetRenderersEnabled(bool on);
};

// Fades an effect and its sound in and out, also during a pause.
class CameraScreenFxPresenter : public engine::Component {
 public:
  float fadeInDuration = 0.45f, fadeOutDuration = 0.6f;
  engine::Ref<engine::Sound> loopClip;
  float volume = 1;
  engine::Ref<engine::SoundSource> loopSource;

  void enabled() override;
  void frame() override;
  void SetVisible(bool visible);
  bool IsVisible() const { return _wantVisible; }
  float Alpha() const { return _alpha; }
  void Volume(float value) { volume = std::clamp(value, 0.f, 2.f); }
  void EnsureCached();

 private:
  struct FadableMaterial {
    engine::Ref<engine::Material> material;  // the renderer's own copy
    std::vector<std::pair<std::string, engine::Colour>> baseColours;
  };

  void CacheTargets();
  void EnsureAudio();
  void ApplyAlpha();
  void SwitchOff();

  bool _wantVisible = false, _basesCached = false, _audioReady = false;
  float _alpha = 0, _sourceBaseVolume = 1;
  std::vector<FadableMaterial> _materials;
  std::vector<engine::Ref<engine::Particles>> _particleSystems;
};
