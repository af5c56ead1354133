// CharacterStatsUI: overlays of the whole screen, and the charge of a skill.
#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/kinds.h"
#include "game/input/key_binding.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

using engine::Colour;
using engine::Ref;
using engine::Vec2;
namespace tween = engine::tween;

// --- Charge ---

void CharacterStatsUI::UpdateChargeIndicator(float progress, Ref<engine::Picture> skillPreview,
                                             int maxChargeSegments) {
  if (!chargeIndicator) return;
  display::show(chargeIndicator, progress > 0);
  // At a progress of 0 the indicator is only hidden; its fill, pictures and prevChargeSegments
  // keep their values until the next charge.
  if (progress <= 0) return;
  const Ref<engine::Picture>* const pictures[] = {&charge_1, &charge_2, &charge_3};
  // Changes the picture only when the number of segments does: 2 picks pictures[1], which is
  // charge_2. A number outside 1 to 3 has no picture, so the previous one stays.
  if (maxChargeSegments != prevChargeSegments && maxChargeSegments >= 1 && maxChargeSegments <= 3) {
    const Ref<engine::Picture>& segments = *pictures[maxChargeSegments - 1];
    // The indicator and its fill share one picture, so the filled part lines up with the segments
    // behind it.
    chargeIndicator->get<engine::Image>()->picture = chargeFill->picture = segments;
  }
  prevChargeSegments = maxChargeSegments;
  chargeFill->fillAmount(progress);
  chargePreview->picture = skillPreview;
}

// UpdateChargePosition and ShakeChargeIndicator both ask this, so they agree on whether the mouse
// decides the position. With two local players the indicator stays at its fixed place.
bool CharacterStatsUI::needMoveChargePosition() {
  return SettingsManager::input_type() == InputTypes::PC && !SettingsManager::AutoLockOn() &&
         KeyBinding::localPlayerCount() < 2;
}

void CharacterStatsUI::UpdateChargePosition() {
  if (!chargeIndicator) return;
  const auto screen = chargeIndicator->parent()->get<engine::RectTransform>();
  // The mouse is given in screen coordinates but localPosition counts from the parent, so the
  // parent's rectangle converts it first. The 50 keeps the indicator above the pointer.
  if (needMoveChargePosition())
    return chargeIndicator->localPosition(screen->fromScreen(KeyBinding::MousePosition()) +
                                          Vec2{0, 50});
  chargeIndicator->get<engine::RectTransform>()->anchored = {offsetCached, 56};
}

void CharacterStatsUI::ShakeChargeIndicator(float power, bool shakeIcon) {
  if (!chargeIndicator) return;
  // Length and swelling both grow with power: 1 gives 0.3 and 0.15, 2 gives 0.6 and 0.3.
  const float length = 0.3f * power;
  const float swelling = 0.15f * power;
  tween::kill(chargeIndicator, true);
  // While the indicator follows the mouse, UpdateChargePosition sets its position, so only its
  // scale may shake.
  if (!needMoveChargePosition()) tween::shakePosition(chargeIndicator, 5 * power, length);
  tween::shakeScale(chargeIndicator, swelling, length);

  const Ref<engine::SceneObject> preview = &chargePreview->object();
  // The preview goes back to its centre and normal scale by hand, so nothing is left over from the
  // last shake. This also runs without shakeIcon, which is how a call ends the long shake below.
  tween::kill(preview, true);
  preview->localPosition({});
  preview->localScale(1);
  if (!shakeIcon) return;
  tween::shakePosition(preview, 3 * power, 15);  // long enough for holding a full charge
  tween::shakeScale(preview, swelling, length);
  tween::punchScale(preview, {0.2f, 0.2f}, 0.2f);
}

// --- Red screen ---

// Only shows serious damage: nothing below 5 % of all health, and the full effect from 25 %.
void CharacterStatsUI::ActivateRedScreen(float lostShare) {
  // Losing 0.1 of all health gives a strength of 0.4; 0.25 or more gives 1.
  const float strength = std::min(4 * lostShare, 1.f);
  // A weaker hit doesn't interrupt a stronger flash: while alpha is 0.6, a loss of 0.1 with its
  // strength of 0.4 is ignored.
  if (lostShare < 0.05f || !img_redScreen || img_redScreen->colour.a > strength) return;
  // Only one pulse may run at a time, as two would pull the same alpha towards different goals.
  stop(redScreen);
  redScreen = start(pulse(strength, strength < 1 ? 0.07f : 0.12f));
}

// Replaces a running pulse whatever its strength, unlike ActivateRedScreen, which gives way to a
// stronger one.
void CharacterStatsUI::ActivateRedScreenAnimation(bool powerMod) {
  stop(redScreen);
  redScreen = start(powerMod ? pulse(0.95f, 0.16f) : pulse(0.82f, 0.22f));
}

// Covers the view that shows the hero: one half of the screen, or all of it while both players
// share one view. The picture of the first player is as wide as the left half.
static void coverView(const engine::Image& red, int player) {
  const auto cameras = CameraController::Instance;
  const bool isOne =
      KeyBinding::localPlayerCount() > 1 && cameras && !cameras->IsShowingTwoCameras();
  engine::RectTransform& rect = *red.get<engine::RectTransform>();
  // Anchors are shares of the parent's width. The first player's picture doubles its width to
  // reach across the screen, while the second player's moves its left edge from the middle to 0.
  if (player == 0) rect.anchorMax.x = isOne ? 2 : 1;
  if (player == 1) rect.anchorMin.x = isOne ? 0 : 0.5f;
}

// Raises alpha to strength, holds it there for time, then lowers it to 0. Nothing happens if the
// player has switched off the damage effect.
engine::Routine CharacterStatsUI::pulse(float strength, float time) {
  if (!img_redScreen || !SettingsManager::Instance || !SettingsManager::vid_efDmg()) co_return;
  for (const float goal : {strength, 0.f}) {
    while (std::abs(img_redScreen->colour.a - goal) > 0.02f) {
      // Repeated in each frame, because the cameras can split or join during a pulse.
      coverView(*img_redScreen, playerID);
      // Each frame closes a share of the remaining gap, so the change slows down near the goal.
      // With a time of 0.1 and a frame of 0.02 the share is 0.2: alpha goes from 0 to 0.2 and then
      // 0.36 for a goal of 1. The limit of 1 keeps a long frame from overshooting.
      const float share = std::min(1.f, engine::time::delta() / time);
      img_redScreen->colour.a += share * (goal - img_redScreen->colour.a);
      co_await engine::nextFrame();
    }
    img_redScreen->colour.a = goal;  // exactly 0 at the end, as a faint overlay costs as much
    if (goal > 0) co_await engine::seconds(time);
  }
}

// No picture means no red screen: the object is switched off, and a later picture doesn't switch
// it on again.
void CharacterStatsUI::SetRedScreenSprite(Ref<engine::Picture> sprite) {
  if (!img_redScreen) return;
  if (sprite)
    img_redScreen->picture = sprite;
  else
    img_redScreen->object().setActive(false);
}

// --- Overlays ---

namespace {

struct Fade {
  float alpha, in, inDelay, out, outDelay;
};

// Starts the image from nothing, even in the middle of an earlier fade. The fall is created only
// when the rise ends, so its delay counts from the peak; the lambda copies image and f because
// this function has returned by then.
void fadeThrough(const Ref<engine::Image>& image, const Ref<engine::Picture>& picture, Fade f) {
  tween::kill(image);
  image->picture = picture;
  image->colour = {0, 0, 0, 0};
  tween::colour(image, {1, 1, 1, f.alpha}, f.in)
      .ease(engine::Ease::InOutSine)
      .delay(f.inDelay)
      .onEnd([image, f] {
        tween::colour(image, {0, 0, 0, 0}, f.out).ease(engine::Ease::InOutSine).delay(f.outDelay);
      });
}

}  // namespace

void CharacterStatsUI::ShowScreenOverlay(Ref<engine::Picture> overlay_1,
                                         Ref<engine::Picture> overlay_2, float inDuration,
                                         float outDuration, float alpha_1, float alpha_2) {
  if (!img_screenOverlay_1 || !img_screenOverlay_2) return;
  // With an inDuration of 0.5 and an outDuration of 1, the first overlay rises in 0.5, stays for 1
  // and falls in 0.4.
  fadeThrough(img_screenOverlay_1, overlay_1,
              {alpha_1, inDuration, 0, 0.4f * outDuration, outDuration});
  // With the same numbers the second waits 0.5, rises in 1, stays for 0.25 and falls in 2, so it
  // outlasts the first.
  fadeThrough(img_screenOverlay_2, overlay_2,
              {alpha_2, 2 * inDuration, 0.5f * outDuration, 2 * outDuration, 0.25f * outDuration});
}
