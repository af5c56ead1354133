/*
 * Creates the local players' cameras, ties them to their heroes and handles zoom, mouse lookups
 * and picture settings. The first camera exists as soon as the rig is created; InitializeInGame
 * adds the others once a GameManager exists, and runs again after a scene has loaded. Input in the
 * frame step changes zoomMod alone, and the size methods carry it to a camera through TargetZoom.
 * Mouse queries first choose a camera and then convert the position, which fails while the
 * application lacks the focus. Effects are found by their position on the camera object, so the
 * template's order matters.
 */
#include "game/dungeon/camera/camera_controller.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/layers.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/pointer.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/foundation/update_loop.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

RECORD(CameraCustomSettings, location, minPosition, maxPosition)
COMPONENT(CameraController, customTarget, controled, zoomMod, camOffset_Z, smooth, smartCamera,
          clampCamera, shake, dialogueOffset, inventoryOffset, useBossArenaOffset, shakePower,
          minPosition, maxPosition, targetPosition, clampFounded, CameraTemplate, overrideTarget,
          cameraDefaults, cursorTemplate, cursor, defaultCursorPosition, audioListener, invOffset,
          splitScreenZoom, targetZoomModifier, newTargetZoom, currentVelocity, assetsPPU,
          lastPosition, stickOffset, lastSplitScreenState, nextSplitScreenUpdate)

using engine::CameraEffects;
using engine::CameraView;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

Ref<CameraController> CameraController::Instance;

namespace {

// The effects of a player's camera, in the order of its template.
enum Effect : std::size_t { Vignette, Brightness, Contrast };

// Returns null if the camera is missing or has too few effects. Reordering the effects in the
// template would make the settings act on the wrong ones.
Ref<CameraEffects> effect(const Ref<CameraView>& camera, Effect which) {
  if (!camera) return {};
  const auto all = camera->object().getAll<CameraEffects>();
  return which < all.size() ? all[which] : Ref<CameraEffects>();
}

// Without HDR, the picture is brightened less, so that the ground near fires does not turn white.
float brightnessGain(bool hdr) { return hdr ? 1.72f : 1.45f; }

void applySettings(const Ref<CameraView>& camera) {
  // Cameras can be made before the settings exist. They then keep their own values until
  // ApplySettings runs, which the rig does when it starts.
  if (!SettingsManager::Instance || !camera) return;
  camera->shadows = SettingsManager::vid_light();
  camera->gain = brightnessGain(SettingsManager::vid_hdr());
  if (const auto vignette = effect(camera, Vignette))
    vignette->setEnabled(SettingsManager::vid_blur());
  if (const auto brightness = effect(camera, Brightness)) {
    constexpr float neutral = 3.2f;  // leaves the picture unchanged
    // A setting of 0 switches the effect off. Otherwise the strength is scaled, so that 1.6 gives
    // a brightness of 0.5.
    brightness->setEnabled(SettingsManager::vid_brightness() != 0);
    brightness->brightness = SettingsManager::BrightnessStrength() / neutral;
  }
}

Ref<CameraView> makeCamera(CameraController& rig, int player) {
  Ref<SceneObject> made =
      rig.CameraTemplate ? engine::spawn(rig.CameraTemplate) : engine::createObject("camera");
  made->setParent(&rig.object());
  made->localPosition({0, 0, rig.camOffset_Z});
  // A template may bring its own view. Adding one just where it is missing avoids a second, and
  // guarantees that the lookup below finds one.
  if (!made->get<CameraView>()) made->add<CameraView>();
  const auto camera = made->get<CameraView>();
  camera->order = player;
  applySettings(camera);
  return camera;
}

}  // namespace

float CameraFollowClass::GetSprintOffset(bool run) {
  // The offset builds up with the step time but drops to 0 at once when the hero stops. With steps
  // of 0.02 s, it takes 50 calls to reach 1, and a second call in the same step would double the
  // pace.
  _sprintOffset = run ? std::clamp(_sprintOffset + engine::time::step(), 0.f, 1.f) : 0;
  return _sprintOffset;
}

// --- Life ---

void CameraController::created() {
  // The first rig is kept across scenes, so later ones remove themselves.
  if (Instance && Instance != this) return engine::destroy(Ref<SceneObject>(&object()));
  Instance = this;
  if (!get<CameraScreenFxService>()) object().add<CameraScreenFxService>();
  if (!get<HitStopService>()) object().add<HitStopService>();
  if (cameraFollows.empty()) cameraFollows.emplace_back();
  // This comes before InitializeInGame, which returns early without a GameManager. So cam() has a
  // camera in menus too.
  cameraFollows[0].camera = makeCamera(*this, 0);
  InitializeInGame();
  engine::scenes::onLoaded.add(this, &CameraController::LevelWasLoaded);
  // A rig with a parent is not kept by itself, because it belongs to its parent's hierarchy.
  if (!object().parent()) engine::scenes::keep(&object());
}

void CameraController::started() {
  ApplySettings();
  // The wait uses real time, so a paused game does not hold it up. Until inited is set,
  // physicsStep computes no limits for the cameras.
  start([](CameraController* rig) -> engine::Routine {
    while (!GameManager::Instance) co_await engine::realSeconds(0.1);
    rig->inited = true;
  }(this));
}

void CameraController::destroyed() {
  // The event must not call a rig that is gone.
  engine::scenes::onLoaded.remove(this, &CameraController::LevelWasLoaded);
  FileBasedPrefs::SaveOnExit();
}

// TryScreenMouseToWorld reads this flag, so the view does not follow the mouse while another
// application is in use.
void CameraController::focusChanged(bool hasFocus) { isFocused = hasFocus; }

void CameraController::LevelWasLoaded(Ref<engine::Scene>) {
  // Undo what the last scene changed.
  dialogueOffset = inventoryOffset = false;
  useBossArenaOffset = true;
  for (const CameraFollowClass& follow : cameraFollows) {
    if (!follow.camera) continue;
    // The scene starts without ambient light until UpdateLightingAmbient sets a colour.
    follow.camera->ambient = {0, 0, 0, 0};
    // Outside a run, scenes have their own cameras.
    follow.camera->setEnabled(bool(GameManager::Instance));
  }
  // The entries still refer to the heroes of the last scene, so they are assigned anew.
  InitializeInGame();
}

// Can be called repeatedly: existing cameras are reused, and entries are added for new players but
// not removed. Does nothing outside a run.
void CameraController::InitializeInGame() {
  const auto run = GameManager::Instance;
  if (!run) return;
  const bool harder = run->ActualDifficulty() != DifficultySettings::Levels::Normal;
  for (int i = 0; i < KeyBinding::localPlayerCount(); ++i) {
    if (CamerasCount() <= i) cameraFollows.emplace_back();
    if (!cameraFollows[i].camera) cameraFollows[i].camera = makeCamera(*this, i);
    const auto camera = cameraFollows[i].camera;
    // A hero may not exist yet. In that case the physics step looks for it again through findHero.
    if (const auto hero = run->Player_Mine(i)) {
      cameraFollows[i].targetTransform = &hero->object();
      cameraFollows[i].targetPlayerController = hero->get<PlayerController>();
      const auto generator = GenerationManager::Instance;
      if (!generator || generator->useCustomCP_camera) {
        const Vec2 at = hero->object().position();
        camera->object().position({at.x, at.y, camOffset_Z});
      }
      hero->OnSceneLoaded();
    }
    // A negative number means that there is no such layer, and shifting by it would be undefined.
    if (const int fog = engine::layers::number("Minimap_Fog"); fog >= 0) {
      auto& bits = camera->layers.bits;
      // The bit is cleared first, so that a camera reused after a change of difficulty does not
      // keep the old choice. On Normal, the camera leaves the fog layer out.
      bits &= ~(1u << fog);
      if (harder) bits |= 1u << fog;  // unexplored areas stay hidden
    }
    if (CustomUpdateManager::Instance)
      CustomUpdateManager::Instance->RegisterCamera(&camera->object());
  }
  // Pretends that the view is split, because UpdateSplitScreen ignores a request that matches the
  // present state. The call at the end then really merges the views.
  lastSplitScreenState = true;
  if (CamerasCount() < 2 || KeyBinding::localPlayerCount() != 2) {
    cam()->viewport = {0, 0, 1, 1};
    if (CamerasCount() > 1) display::show(cameraFollows[1].camera, false);
    return;
  }
  // The left edge lies at the right border of the screen, so the second view starts out of sight.
  cameraFollows[1].camera->viewport = {1, 0, 1, 1};
  // Merging is refused until this time has passed, so it is set to a second ago.
  nextSplitScreenUpdate = engine::time::nowSeconds() - 1;
  UpdateSplitScreen(false);
}

bool CameraController::IsShowingTwoCameras() const { return lastSplitScreenState; }

int CameraController::CamerasCount() const { return static_cast<int>(cameraFollows.size()); }

Ref<CameraView> CameraController::cam() const {
  return cameraFollows.empty() ? Ref<CameraView>() : cameraFollows[0].camera;
}

std::vector<CameraFollowClass>& CameraController::GetAllCameras() { return cameraFollows; }

// --- Zoom ---

float CameraController::TargetZoom(float value) const {
  return zoomMod + value + splitScreenZoom + targetZoomModifier;
}

void CameraController::SetOrthographicSize(int index, float value) {
  // An unknown index or a missing camera is ignored, so callers need not check the number of
  // players.
  if (index >= 0 && index < CamerasCount() && cameraFollows[index].camera)
    cameraFollows[index].camera->size = TargetZoom(value);
}

void CameraController::LerpOrthographicSize(int playerID, float value, float time) {
  if (playerID < 0 || playerID >= CamerasCount() || !cameraFollows[playerID].camera) return;
  float& size = cameraFollows[playerID].camera->size;
  const float missing = TargetZoom(value) - size;
  // Close enough: without this, the size would creep towards its goal endlessly.
  if (std::abs(missing) <= 0.03f) return;
  // `time` is the share of the way per frame at 60 frames a second.
  const float left = std::pow(1 - std::clamp(time, 0.f, 1.f), 60 * engine::time::unscaledDelta());
  // With a time of 0.1 at 30 frames a second, the exponent is 2 and 0.81 of the way is left. The
  // size moves by 19 %, just as in two frames at 60. Unscaled time keeps the zoom working in slow
  // motion.
  size += missing * (1 - left);
}

void CameraController::ScrollAdd(float value) {
  zoomMod = std::clamp(zoomMod + 50 * value, -1.f, 1.f);
}

void CameraController::ScrollSet(float value) { zoomMod = std::clamp(value, -1.f, 1.f); }

float CameraController::ScrollGet() const { return zoomMod; }

void CameraController::frame() {
  const auto run = GameManager::Instance;
  const auto keys = KeyBinding::Instance;
  // Scrolling belongs to the open inventory or to the interface under the pointer, and a paused
  // game keeps its zoom.
  if (!run || !keys || display::isShown(run->InventoryGO) || engine::time::scale() == 0 ||
      engine::pointer::isOverInterface())
    return;
  for (int i = 0; i < std::min(CamerasCount(), keys->playersCount()); ++i) {
    const InputData& in = keys->InputData(i);
    // The wheel takes precedence over the stick. A fully tilted stick changes the zoom by 3 a
    // second, so the whole range takes two thirds of a second. The same buttons make
    // withViewOffset stop looking around, so the stick does not do both.
    if (const float wheel = keys->InputData().mouseScrollWheel; wheel != 0)
      zoomMod -= 0.1f * wheel;
    else if (in.RS_pressed && !in.RT_pressed)
      zoomMod -= 0.05f * 60 * engine::time::delta() *
                 std::clamp(in.rotateDirection.y + 0.5f * in.rotateDirection.x, -1.f, 1.f);
    zoomMod = std::clamp(zoomMod, -1.f, 1.f);
  }
}

// --- World and screen ---

float CameraController::NearestCamDistanceSqr(Vec2 position) const {
  // Distances above this are reported as 999 too. Inactive cameras are skipped, such as the second
  // one while the views are merged.
  float nearest = 999;
  for (const CameraFollowClass& follow : cameraFollows)
    if (follow.camera && follow.camera->object().isActiveInHierarchy())
      nearest =
          std::min(nearest, (Vec2(follow.camera->object().position()) - position).squaredLength());
  return nearest;
}

float CameraController::distanceToView(Vec2 at) {
  // Between runs, the rig stays where the last run ended.
  if (Instance && GameManager::Instance) return Instance->NearestCamDistanceSqr(at);
  // Unlike the result for a rig, a distance to this camera is not capped at 999.
  const auto camera = engine::CameraView::main();
  return camera ? (Vec2(camera->object().position()) - at).squaredLength() : 999;
}

Vec2 CameraController::GetScreenPoint(engine::Vec3 worldPosition) const {
  const Vec2 point = cam()->toScreen(worldPosition);
  // The flag alone is not enough, since InitializeInGame leaves it true for a single camera.
  const bool split = lastSplitScreenState && CamerasCount() > 1 && cameraFollows[1].camera &&
                     cameraFollows[1].camera->object().isActiveInHierarchy();
  const engine::Int2 screen = engine::window::size();
  // On a screen of 1920 by 1080, the first half ends at x = 960. While the view is split, a point
  // that the first camera puts at 1200, or left of 0, is taken from the second camera.
  const bool inFirstHalf =
      point.x >= 0 && point.x <= float(screen.x) / 2 && point.y >= 0 && point.y <= float(screen.y);
  return split && !inFirstHalf ? cameraFollows[1].camera->toScreen(worldPosition) : point;
}

Vec2 CameraController::MouseOffset(int playerID, float maxOffset) const {
  if (playerID < 0 || playerID >= CamerasCount() || !cameraFollows[playerID].targetTransform)
    return {};
  const Vec2 hero = cameraFollows[playerID].targetTransform->position();
  const auto mouse = TryScreenMouseToWorld(playerID);
  // Returning the hero's place makes callers that take the middle between hero and mouse look
  // straight at the hero.
  if (!mouse) return hero;
  // The result is a place in the world, not a difference. Each axis is limited on its own: with
  // the hero at (10, 5), a limit of 2 and the mouse at (20, 4), it is (12, 4).
  return {std::clamp(mouse->x, hero.x - maxOffset, hero.x + maxOffset),
          std::clamp(mouse->y, hero.y - maxOffset, hero.y + maxOffset)};
}

std::optional<engine::Vec3> CameraController::TryScreenMouseToWorld(int playerID) const {
  const auto camera = GetCameraForMouse(playerID);
  const Vec2 mouse = KeyBinding::MousePosition();
  // GetCameraForMouse falls back to the first camera even if the mouse is outside it, so the
  // position is tested again. The test also rejects a null camera before it is used below.
  if (!isFocused || !IsScreenPointInsideCamera(mouse, camera)) return {};
  const Vec2 at = camera->toWorld(mouse);
  return engine::Vec3{at.x, at.y, 0};
}

engine::Vec3 CameraController::ScreenMouseToWorld() const {
  // No result becomes the origin. Callers who must tell the two apart need TryScreenMouseToWorld.
  return TryScreenMouseToWorld().value_or(engine::Vec3{});
}

Ref<CameraView> CameraController::GetCameraForMouse(int preferredPlayerID) const {
  const Vec2 mouse = KeyBinding::MousePosition();
  const auto sees = [&](const Ref<CameraView>& camera) {
    return camera && camera->object().isActiveInHierarchy() &&
           IsScreenPointInsideCamera(mouse, camera);
  };
  // The preferred player's camera is tried first, so it wins if several contain the mouse.
  if (preferredPlayerID >= 0 && preferredPlayerID < CamerasCount() &&
      sees(cameraFollows[preferredPlayerID].camera))
    return cameraFollows[preferredPlayerID].camera;
  for (const CameraFollowClass& follow : cameraFollows)
    if (sees(follow.camera)) return follow.camera;
  return cam();
}

bool CameraController::IsScreenPointInsideCamera(Vec2 screenPos, Ref<CameraView> camera) {
  return camera && camera->onScreen().contains(screenPos);
}

// --- Light and picture ---

void CameraController::UpdateLightingAmbient(engine::Colour colour) {
  const auto run = GameManager::Instance;
  // Harder levels are darker: a channel of 0.8 becomes 0.36. The colour is a copy, so the caller's
  // own stays as it was.
  if (run && run->ActualDifficulty() != DifficultySettings::Levels::Normal) colour = colour * 0.45f;
  for (const CameraFollowClass& follow : cameraFollows)
    if (follow.camera) follow.camera->ambient = colour;
}

// Changes the cameras but not the stored setting, so the next ApplySettings overrides it. The same
// holds for SetHDR.
void CameraController::UpdateGlobalLight(bool active) {
  for (const CameraFollowClass& follow : cameraFollows)
    if (follow.camera) follow.camera->shadows = active;
}

void CameraController::SetHDR(bool hdr) {
  for (const CameraFollowClass& follow : cameraFollows)
    if (follow.camera) follow.camera->gain = brightnessGain(hdr);
}

void CameraController::ApplySettings() {
  for (const CameraFollowClass& follow : cameraFollows) applySettings(follow.camera);
}

namespace {

Ref<CameraEffects> effectOf(const CameraController& rig, int player, Effect which) {
  // The range check lets callers pass any player number and simply get null.
  return player >= 0 && player < rig.CamerasCount()
             ? effect(rig.cameraFollows[std::size_t(player)].camera, which)
             : nullptr;
}

}  // namespace

Ref<CameraEffects> CameraController::GetBlur(int playerID) const {
  // This is the effect that the vid_blur setting switches on and off.
  return effectOf(*this, playerID, Vignette);
}

Ref<CameraEffects> CameraController::GetBrigtness(int playerID) const {
  return effectOf(*this, playerID, Brightness);
}

Ref<CameraEffects> CameraController::GetContrastStretch(int playerID) const {
  return effectOf(*this, playerID, Contrast);
}

void CameraController::FX_VignetteAndChromaticAberration(int playerID, float value) {
  // A value of 0.5 is written as 0.9. Without the effect, nothing happens.
  if (const auto vignette = GetBlur(playerID)) vignette->vignette = value * vignetteScale;
}
