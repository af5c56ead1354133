/*
 * Passes requests for texts, sounds, shaking and effects on to the scene's services. The services
 * are looked up anew at each call, and nothing is stored here. Objects from effect and pooled get
 * their lifetime on creation, so the caller need not remove them.
 */
#include "game/foundation/show.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/hit/lightning_combat_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/sfx.h"
#include "game/net/run_events.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/settings/settings_manager.h"

namespace show {

namespace {
// 6 * 6, since SFXController expects squared distances; a range of 8 cells would be 64.
constexpr float hearingDistance = 36;  // squared
}

void text(engine::Vec2 at, const std::string& text, engine::Colour colour, float size) {
  if (PopupTextManager::Instance) PopupTextManager::Instance->Show(at, text, colour, size);
}

void answer(engine::Vec2 at, const std::string& text, engine::Colour colour, float size) {
  if (PopupTextManager::Instance) PopupTextManager::Instance->ShowAlways(at, text, colour, size);
}

void wound(engine::Vec2 at, const std::string& text, engine::Colour colour, float size) {
  if (PopupTextManager::Instance)
    PopupTextManager::Instance->Show(at, text, colour, size, PopupTextManager::Way::Down);
}

// Uses text and not answer, so the word goes through Show with the default size, not through
// ShowAlways.
void dodge(engine::Vec2 at) {
  text(at, engine::texts::translate("UI/Words/Dodge"), {0.5f, 0.5f, 0.5f, 1});
}

void textForPeers(engine::Vec2 at, const std::string& text, engine::Colour colour) {
  GlobalEventListener_Dungeon::SendEvent_ShowPopup(at, text, "", colour);
}

void notice(const std::string& text, engine::Colour colour, const engine::Ref<engine::Sound>& clip,
            float seconds) {
  if (const auto notices = NotificationsManager::Instance)
    notices->ShowMessage(NotificationsManager::PenMessages::other, text, colour, clip, seconds);
}

void menuSound(const engine::Ref<engine::Sound>& clip) {
  if (clip && SFXController::Instance) SFXController::Instance->PlaySFX(clip, true);
}

void click() {
  // Checked here as well, because DefMenuSound is read from the controller before menuSound makes
  // its own check.
  if (SFXController::Instance) menuSound(SFXController::Instance->DefMenuSound);
}

void sound(engine::Vec2 at, const engine::Ref<engine::Sound>& clip, float volume) {
  if (clip && SFXController::Instance)
    SFXController::Instance->PlaySFX(clip, at.x, at.y, 0, volume, hearingDistance);
}

// With a delay, the controller plays at volume 1, so `volume` only counts if `delay` is 0.
void sound(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips, float volume,
           float delay) {
  if (!clips.empty() && SFXController::Instance)
    SFXController::Instance->PlaySFX(clips, at.x, at.y, delay, volume, hearingDistance);
}

void soundInView(engine::Vec2 at, const std::vector<engine::Ref<engine::Sound>>& clips) {
  if (SFXController::Instance) SFXController::Instance->PlayInView(clips, at);
}

void soundEverywhere(const std::vector<engine::Ref<engine::Sound>>& clips, float volume) {
  if (SFXController::Instance) SFXController::Instance->PlaySFX(clips, volume);
}

void shake(float seconds, float strength) {
  if (CameraController::Instance) CameraController::Instance->ShakeAll(seconds, strength);
}

// The copy is due for removal as soon as it exists, so a caller that keeps the result for longer
// than `seconds` must check it before use.
engine::Ref<engine::SceneObject> effect(const engine::Ref<engine::SceneObject>& model,
                                        engine::Vec3 at, double seconds, float angle) {
  if (!model) return {};
  const auto copy = engine::spawn(model, {at, angle});
  if (copy) engine::destroy(copy, seconds);
  return copy;
}

// The pool is given as a pointer to a member, so callers such as blood can name it before it is
// known whether the container exists.
engine::Ref<engine::SceneObject> pooled(InstancePool AssetsContainerManager::*pool,
                                        engine::Component& runner, engine::Vec3 at, float seconds,
                                        float angle) {
  const auto assets = AssetsContainerManager::Instance();
  if (!assets || !((*assets).*pool).template_) return {};
  return ((*assets).*pool).Spawn(&runner, at, angle, seconds);
}

// Without a settings manager the answer is no, and blood then takes nothing from the pool.
bool showsBlood() { return SettingsManager::Instance && SettingsManager::main_blood(); }

void blood(engine::Component& runner, engine::Vec3 at, float seconds) {
  if (showsBlood()) pooled(&AssetsContainerManager::pool_fx_blood_onDie, runner, at, seconds);
}

void lightning(engine::Vec2 from, engine::Vec2 to, const Bolts& bolts) {
  if (!CameraController::Instance) return;
  // The drawer sits on the same object as the camera controller; without one, no lightning is
  // drawn.
  if (const auto drawer = CameraController::Instance->get<LightningCombatController>())
    drawer->CreateBolt(bolts.count, from, to, bolts.scale, bolts.colour);
}

}  // namespace show
