/*
 * Shows full-view effects for single players and fades them in and out. The service creates a copy
 * of an effect on its first activation, binds it to the player's camera and then leaves showing
 * and hiding to the presenter. The binder checks in each late frame whether another camera now
 * shows the player. The filter reveals the object just between the culling and the end of
 * rendering of that camera. After a fade-out the presenter deactivates the object, and the service
 * keeps it for the next activation.
 */
#include "game/dungeon/camera/screen_effects.h"

#include <fmt/format.h>

#include "engine/audio/sound.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/scenery/planes.h"

COMPONENT(CameraScreenFxService)
COMPONENT(CameraScreenFxCameraBinder, playerId)
COMPONENT(CameraScreenFxVisibilityFilter)
COMPONENT(CameraScreenFxPresenter, fadeInDuration, fadeOutDuration, loopClip, volume, loopSource)

using engine::CameraView;
using engine::Ref;
using engine::SceneObject;

namespace {

// New instances are inactive while their parts are collected, so searches have to include inactive
// objects.
constexpr auto alsoInactive = SceneObject::Inactive::Include;
// Durations, opacities and volumes up to this value are treated as zero.
constexpr float nothing = 0.001f;

// Reuses a component that the template already carries, with its settings, instead of adding a
// second one.
template <class T>
T& ensure(SceneObject& object) {
  const Ref<T> own = object.get<T>();
  return own ? *own : object.add<T>();
}

}  // namespace

// --- The service ---

Ref<CameraScreenFxService> CameraScreenFxService::Instance;

void CameraScreenFxService::created() {
  // The first service stays; a later one removes itself and leaves Instance alone.
  if (Instance && Instance != this) return engine::destroy(Ref<Component>(this));
  Instance = this;
}

void CameraScreenFxService::SetActive(int playerId, CameraScreenFxId id, bool active) {
  // The lookup adds an empty entry if there is none. A failed creation leaves it empty, so the
  // next activation tries again; deactivating creates no effect.
  Ref<SceneObject>& instance = _instances[{playerId, id}];
  if (active && !instance) instance = CreateInstance(playerId, id);
  if (instance) SetVisible(*instance, active);
}

void CameraScreenFxService::SetVisible(SceneObject& instance, bool visible) {
  const auto presenter = instance.get<CameraScreenFxPresenter>();
  // A presenter needs time to fade, so it deactivates the object itself later.
  presenter ? presenter->SetVisible(visible) : instance.setActive(visible);
}

Ref<SceneObject> CameraScreenFxService::ResolveTemplate(CameraScreenFxId id) {
  if (id != CameraScreenFxId::BerserkerAdrenaline) return {};
  return AssetsContainerManager::shared(&AssetsContainerManager::fx_camera_berserkerAdrenaline);
}

Ref<SceneObject> CameraScreenFxService::CreateInstance(int playerId, CameraScreenFxId id) {
  const auto model = ResolveTemplate(id);
  const auto rig = CameraController::Instance;
  // Checked before spawning, so a missing template, missing cameras or an unknown player leaves no
  // half-built object behind.
  if (!model || !rig || playerId < 0 || playerId >= rig->CamerasCount()) return {};
  const auto camera = CameraScreenFxCameraBinder::ResolveDisplayCamera(playerId);
  const auto instance = camera ? engine::spawn(model, Ref(&object())) : nullptr;
  if (!instance) return {};
  instance->name = fmt::format("{0}_P{1}", model->name, playerId);
  // Stays inactive during the setup below; the presenter activates it when it is shown.
  instance->setActive(false);
  auto& binder = ensure<CameraScreenFxCameraBinder>(*instance);
  binder.playerId = playerId;
  // Binding here gives the effect its camera before its first appearance, without waiting for a
  // late frame.
  binder.Bind(camera);
  ensure<CameraScreenFxPresenter>(*instance);
  return instance;
}

void CameraScreenFxService::ClearPlayer(int playerId) {
  // The predicate runs once per entry, so each matching instance is destroyed once, just before
  // its entry goes.
  std::erase_if(_instances, [&](const auto& entry) {
    if (entry.first.first == playerId) engine::destroy(entry.second);
    return entry.first.first == playerId;
  });
}

void CameraScreenFxService::ClearAll() {
  // The map is emptied before the first destruction, so code that runs meanwhile finds no dying
  // instances in it.
  for (const auto& entry : std::exchange(_instances, {})) engine::destroy(entry.second);
}

// --- The camera of an effect ---

void CameraScreenFxCameraBinder::lateFrame() {
  // If no camera is found, Bind keeps the previous one and the next late frame tries again.
  if (const auto camera = ResolveDisplayCamera(playerId); camera != _boundCamera) Bind(camera);
}

Ref<CameraView> CameraScreenFxCameraBinder::ResolveDisplayCamera(int playerId) {
  const auto rig = CameraController::Instance;
  if (!rig || !rig->cam()) return {};
  // With a shared view, and for player 0 in either case, the main camera is the one that shows the
  // player.
  if (!rig->IsShowingTwoCameras() || playerId < 1 || playerId >= rig->CamerasCount())
    return rig->cam();
  const auto own = rig->cameraFollows[std::size_t(playerId)].camera;
  // Falls back to the main camera while the player's own one is hardly on the screen.
  return IsRenderableGameplayCamera(own) ? own : rig->cam();
}

bool CameraScreenFxCameraBinder::IsRenderableGameplayCamera(const Ref<CameraView>& camera) {
  // The viewport is in fractions of the screen. A right half (x 0.5, width 0.5) passes; a strip
  // 0.2 wide or one starting at 0.8 does not.
  return camera && camera->isActiveAndEnabled() && camera->viewport.width >= 0.25f &&
         camera->viewport.x <= 0.75f;
}

void CameraScreenFxCameraBinder::Bind(Ref<CameraView> camera) {
  if (!camera) return;
  _boundCamera = camera;
  if (const auto attachment = get<MainCameraAutoParent>()) attachment->Bind(camera);
  // Each plane is refitted at once, because its size was meant for the previous camera.
  for (const auto& plane : object().getAllInChildren<ScreenSpacePlaneAutoScale_FOV>(alsoInactive)) {
    plane->targetCamera = camera;
    plane->ForceApply();
  }
  ensure<CameraScreenFxVisibilityFilter>(object()).SetOwnerCamera(camera);
}

// Hides the object until its camera starts culling. Without an owner it is not isolated at all.
void CameraScreenFxVisibilityFilter::enabled() { SetRenderersEnabled(false); }

// Lifts the isolation, so that the object does not stay hidden once nothing toggles it.
void CameraScreenFxVisibilityFilter::disabled() { SetRenderersEnabled(true); }

void CameraScreenFxVisibilityFilter::SetOwnerCamera(Ref<CameraView> camera) {
  // The old camera's handlers have to go, or it would still reveal the effect. This also prevents
  // doubled handlers when the same camera is set again.
  if (_ownerCamera) {
    _ownerCamera->beforeCull.removeAll(this);
    _ownerCamera->afterRender.removeAll(this);
  }
  _ownerCamera = camera;
  // Comes after the assignment, since the isolation depends on whether there is an owner.
  SetRenderersEnabled(false);
  if (!camera) return;
  // These two handlers form a pair: cameras that render outside this span find the object
  // isolated.
  camera->beforeCull.add(this, [this] { SetRenderersEnabled(true); });
  camera->afterRender.add(this, [this] { SetRenderersEnabled(false); });
}

// Isolates the object instead of switching it off, which would remove its particles.
void CameraScreenFxVisibilityFilter::SetRenderersEnabled(bool on) {
  object().setIsolated(!on && _ownerCamera && isActiveAndEnabled());
}

// --- Fading ---

void CameraScreenFxPresenter::enabled() {
  EnsureCached();
  EnsureAudio();
}

void CameraScreenFxPresenter::EnsureCached() {
  // Must happen once: a second pass would take already faded colours as the base and list each
  // material twice.
  if (!std::exchange(_basesCached, true)) CacheTargets();
}

void CameraScreenFxPresenter::CacheTargets() {
  for (const auto& renderer : object().getAllInChildren<engine::Renderer>(alsoInactive)) {
    if (!renderer->material) {  // cannot fade
      renderer->setEnabled(false);
      continue;
    }
    engine::Material& own = renderer->ownMaterial();
    // The reference is used up within this pass, as the next emplace_back may move the elements.
    FadableMaterial& fading = _materials.emplace_back(FadableMaterial{&own, {}});
    // "_TintColor" takes the place of "_Color" where both exist; the other names are optional
    // extras.
    for (const char* name : {own.has("_TintColor") ? "_TintColor" : "_Color", "_WhiteColor",
                             "_MidColor", "_LastColor"})
      if (own.has(name)) fading.baseColours.emplace_back(name, own.colour(name));
  }
  _particleSystems = object().getAllInChildren<engine::Particles>(alsoInactive);
  for (const auto& particles : _particleSystems) {
    // SetVisible starts the particles itself, after clearing them, so activation must not.
    particles->playOnEnable = false;
    particles->stop();
    particles->clear();
  }
}

void CameraScreenFxPresenter::EnsureAudio() {
  // Runs again at later calls until there is a source with a clip.
  if (_audioReady && loopSource) return;
  if (!loopSource) loopSource = object().getInChildren<engine::SoundSource>(alsoInactive);
  if (!loopSource && loopClip) loopSource = &object().add<engine::SoundSource>();
  if (!loopSource) return;
  // Taken before ApplyAlpha first overwrites the volume. A source set to silence counts as 1,
  // because a base of 0 would mute the effect for good.
  _sourceBaseVolume = loopSource->volume > nothing ? loopSource->volume : 1;
  loopSource->playOnEnable = false;
  loopSource->loop = true;
  if (loopClip) loopSource->clip = loopClip;
  _audioReady = bool(loopSource->clip);
}

void CameraScreenFxPresenter::SetVisible(bool visible) {
  // Repeating the current state changes nothing, so a running effect does not restart.
  if (visible == std::exchange(_wantVisible, visible)) return;
  // Needed here as well as in enabled(), which an instance that was created inactive may not have
  // reached yet.
  EnsureCached();
  EnsureAudio();
  if (!visible) {
    // Emission ends now, while the clearing waits for SwitchOff, so remaining particles fade with
    // the material.
    for (const auto& particles : _particleSystems) particles->stop();
    return;
  }
  object().setActive(true);
  // Each showing starts from nothing, even when it interrupts a fade-out. Applying this before
  // playing makes the loop start silently.
  _alpha = 0;
  ApplyAlpha();
  for (const auto& particles : _particleSystems) {
    particles->clear();
    particles->play();
  }
  if (_audioReady) loopSource->play();
}

void CameraScreenFxPresenter::frame() {
  const float duration = _wantVisible ? fadeInDuration : fadeOutDuration;
  // The step is a share of the whole fade: 0.015 s of 0.45 s is 1/30, so the fade takes 30 such
  // frames. A duration near zero completes it in one frame and avoids the division.
  const float step = duration <= nothing ? 1 : engine::time::unscaledDelta() / duration;
  _alpha = engine::moveToward(_alpha, _wantVisible ? 1.f : 0.f, step);
  ApplyAlpha();  // every frame, as the settings may have changed
  if (!_wantVisible && _alpha <= nothing) SwitchOff();
}

void CameraScreenFxPresenter::ApplyAlpha() {
  // Scales the stored base colours, not the current ones, so nothing accumulates: a red of 0.8 at
  // half opacity is 0.4 each time.
  for (const auto& [material, baseColours] : _materials)
    for (const auto& [name, c] : baseColours)
      material->colour(name, {c.r * _alpha, c.g * _alpha, c.b * _alpha, c.a * _alpha});
  if (!_audioReady) return;
  // Switching sound off in the settings mutes the loop but lets it run on, so it returns when
  // sound is switched on again.
  const bool isOn = FileBasedPrefs::GetInt(keys::set_enblSound, 1) == 1;
  const float master = isOn ? FileBasedPrefs::GetFloat(keys::sound, 0.8f) : 0;
  // Half faded in, with volume and base at 1 and a setting of 0.8, this gives 0.4.
  loopSource->volume = volume * _alpha * _sourceBaseVolume * master;
}

void CameraScreenFxPresenter::SwitchOff() {
  // Removes the small remainder below the threshold, so the materials and the volume end at
  // exactly zero.
  _alpha = 0;
  ApplyAlpha();
  for (const auto& particles : _particleSystems) particles->clear();
  if (_audioReady) loopSource->stop();
  // Comes last, after the particles and the loop have been ended, and leaves the instance ready
  // for reuse.
  object().setActive(false);
}
