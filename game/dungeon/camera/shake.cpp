#include "game/dungeon/camera/shake.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/base_screen_unlock.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/sfx.h"
#include "game/input/key_binding.h"
#include "game/ui/forge/crafting_forge_ui.h"

COMPONENT(ScreenShake, ScreenUI, defPos, img_pushEffect, punchSFX, StartShake, StartShake_2)
COMPONENT(ZoomScale, scaleMin, scaleMax, returnIfActive, parentScrollRect, maxPointerPosition)

using engine::Ref;
using engine::Vec2;

namespace {

Vec2 randomDirection() {
  engine::Random& random = engine::cosmeticRandom();
  return Vec2{random.inDisc().x, random.inDisc().y}.unit();
}

// --- Cameras ---

// The curve is read at the seconds passed times the duration. So short shakes stay strong to their
// end, while long ones fade.
engine::Routine shakeCamera(CameraController* rig, int index, float seconds, float strength) {
  const engine::OnExit release([rig] { rig->controled = true; });
  rig->controled = false;
  const Ref<engine::CameraView> camera = rig->cameraFollows[std::size_t(index)].camera;
  const Vec2 rest = camera->object().localPosition();
  strength *= rig->cam()->size / 10 + 1;  // so that it looks as strong in a wider view
  const double begin = engine::time::now();
  for (double passed = 0; passed < seconds; passed = engine::time::now() - begin) {
    const float power =
        rig->shakePower.keys.empty() ? 1 : rig->shakePower.at(float(passed) * seconds);
    const Vec2 at = rest + randomDirection() * strength * power;
    camera->object().localPosition({at.x, at.y, rig->camOffset_Z});
    if (engine::time::scale() == 0) co_return;
    co_await engine::frameEnd();
  }
}

}  // namespace

void CameraController::Shake(int playerID, float time, float str, bool) {
  if (!shake || !controled) return;
  const int index = lastSplitScreenState ? playerID : 0;
  if (index < 0 || index >= CamerasCount() || !cameraFollows[index].camera) return;
  stop(tempRoutineShake);
  tempRoutineShake = start(shakeCamera(this, index, 0.8f * time, 0.6f * str));
}

void CameraController::ShakeAll(float time, float str, bool ignoreController) {
  Shake(0, time, str, ignoreController);
}

void CameraController::ShakeAll(float time, float str, Ref<engine::SceneObject> source,
                                float maxDistanceSqr, bool ignoreController) {
  for (int i = 0; i < CamerasCount(); ++i) {
    const auto camera = cameraFollows[std::size_t(i)].camera;
    // Hidden cameras stay where they were, which has nothing to do with what players see.
    if (camera && source && camera->object().isActiveInHierarchy() &&
        (Vec2(source->position()) - Vec2(camera->object().position())).squaredLength() <
            maxDistanceSqr)
      Shake(i, time, str, ignoreController);
  }
}

// --- Screens of the menu ---

namespace {

// The item just forged, which shakes and flashes too. Null outside the forge.
Ref<engine::Image> forgedItem() {
  return CraftingForgeUI::Instance ? CraftingForgeUI::Instance->img_resultPreview : nullptr;
}

engine::Routine shakeScreen(ScreenShake* screen, float seconds, float power, float step) {
  const engine::OnExit rest([screen] {
    if (screen->ScreenUI) screen->ScreenUI->localPosition(screen->defPos);
    if (const auto item = forgedItem()) item->object().localPosition({});
  });
  for (; seconds > 0; seconds -= step) {
    if (const auto item = forgedItem()) item->object().localPosition(randomDirection() * 1.7f);
    screen->ScreenUI->localPosition(screen->defPos + randomDirection() * power);
    co_await engine::realSeconds(step);
  }
}

void flash(const Ref<engine::Image>& image, float power) {
  if (image) image->colour = {1, 1, 1, power};
  if (const auto item = forgedItem()) {
    item->object().localScale(1 + power);
    item->colour = {0.75f + power, 0.75f + power, 0.75f + power, 1};
  }
}

engine::Routine flashScreen(ScreenShake* screen, float seconds, float most) {
  for (float a = 0; a < most; a += engine::time::unscaledDelta() / seconds) {
    flash(screen->img_pushEffect, a);
    co_await engine::nextFrame();
  }
  co_await engine::realSeconds(0.2);
  for (float a = most; a > 0; a -= 0.5f * engine::time::unscaledDelta()) {
    flash(screen->img_pushEffect, a);
    co_await engine::nextFrame();
  }
  flash(screen->img_pushEffect, 0);
}

struct Blow {
  float shakeTime, shakePower, punchTime, punchPower;
};

void strike(ScreenShake& screen, const Blow& blow) {
  screen.stop(screen.temp_ShakeRoutine);  // also moves the screen back to its place
  screen.defPos = screen.ScreenUI->localPosition();
  screen.StartShakeFunction(blow.shakeTime, blow.shakePower, 0.03f);
  screen.StartPunchFunction(blow.punchTime, blow.punchPower);
  if (SFXController::Instance) SFXController::Instance->PlaySFX(screen.punchSFX, 1);
}

}  // namespace

void ScreenShake::StartShake() { strike(*this, {0.1f, 1.5f, 0.2f, 0.15f}); }
void ScreenShake::StartShake_2() { strike(*this, {0.15f, 2.5f, 0.3f, 0.3f}); }

void ScreenShake::StartShakeFunction(float shakeTime, float shakePower, float timestep) {
  ScreenUI->localPosition(defPos);
  stop(temp_ShakeRoutine);
  temp_ShakeRoutine = start(shakeScreen(this, shakeTime, shakePower, timestep));
}

void ScreenShake::StartPunchFunction(float effectTime, float effectMax) {
  ScreenUI->localPosition(defPos);
  stop(temp_PunchEffectRoutine);
  temp_PunchEffectRoutine = start(flashScreen(this, effectTime, effectMax));
}

// --- Panels that zoom ---

namespace {

// Returns how far two fingers moved apart in this frame, as a share of the screen.
float pinch() {
  const auto& touches = engine::input::touches();
  if (touches.size() != 2) return 0;
  const engine::Int2 screen = engine::window::size();
  const auto apart = [&](Vec2 a, Vec2 b) {
    return Vec2{(a.x - b.x) / float(screen.x), (a.y - b.y) / float(screen.y)}.length();
  };
  return apart(touches[0].position, touches[1].position) -
         apart(touches[0].position - touches[0].moved, touches[1].position - touches[1].moved);
}

// Whether the fortress shows what a building has unlocked. This screen covers its panels.
bool isUnlockScreenShown() {
  const auto camp = BaseManager::Instance;
  return camp && camp->UnlocksScreen && camp->UnlocksScreen->object().isActiveInHierarchy();
}

bool isPointerBeyond(Vec2 limit) {
  if (limit.x >= 1 && limit.y >= 1) return false;
  const Vec2 mouse = KeyBinding::MousePosition();
  const engine::Int2 screen = engine::window::size();
  return mouse.x / float(screen.x) > limit.x || mouse.y / float(screen.y) > limit.y;
}

float wheelOrStick(const InputData& in) {
  const float stick = std::abs(in.rotateDirection.x) > 0.16f ? in.rotateDirection.x : 0;
  return 0.05f * in.mouseScrollWheel - 0.6f * stick * engine::time::unscaledDelta();
}

}  // namespace

void ZoomScale::frame() {
  if (!KeyBinding::Instance || isUnlockScreenShown() || isPointerBeyond(maxPointerPosition) ||
      std::ranges::any_of(returnIfActive, [](const Ref<engine::SceneObject>& other) {
        return other && other->isActiveInHierarchy();
      }))
    return;
  for (const float change : {wheelOrStick(KeyBinding::Instance->InputData()), pinch()})
    if (change != 0)
      object().localScale(std::clamp(object().localScale().x + change, scaleMin, scaleMax));
}
