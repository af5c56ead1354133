/*
 * Runs a puzzle door that counts successes and mistakes until one of them reaches its limit.
 * AddIndicator takes each result, raises a counter and lights an indicator, then hands over to
 * Open or LockForever at the limit. The closed collider is active from creation, and Open is what
 * turns it off. The gate at the end is separate and just passes a player's entry on to an
 * animator.
 */
#include "game/dungeon/objects/door.h"

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(DoorPuzzle, go_closedCollider, go_activateOnOpen, go_lockForever, color_success,
          color_fail, color_doorOnFail, sr_door, sr_successIndicators, sr_failIndicators,
          sfx_onFail_stage, sfx_onFail_full, sfx_onOpened_stage, sfx_onOpened_full, successCounter,
          failCounter, maxSuccess, maxFails)
COMPONENT(CastleRain_OpenGateOnEnter, gates_anim)

using engine::Ref;

namespace {

constexpr engine::Colour unseen{0, 0, 0, 0};

void fade(const Ref<engine::Sprite>& sprite, engine::Colour colour, float seconds) {
  // Ends an earlier fade first, so that two do not write the same colour.
  engine::tween::kill(sprite);
  engine::tween::colour(sprite, colour, seconds).clock(engine::Clock::Game);
}

}  // namespace

void DoorPuzzle::created() {
  go_closedCollider->setActive(true);
  if (go_activateOnOpen) go_activateOnOpen->setActive(false);
  if (go_lockForever) go_lockForever->setActive(false);
}

void DoorPuzzle::AddIndicator(bool success) {
  // Ignores results after either limit, so an opened door cannot lock later and the indicator
  // indexes stop growing.
  if (successCounter >= maxSuccess || IsLockedForever()) return;
  if (success) {
    // With maxSuccess 5, the first four successes light indicators 0 to 3, and the fifth opens the
    // door instead.
    if (++successCounter >= maxSuccess) return Open();
    fade(sr_successIndicators.at(std::size_t(successCounter - 1)), color_success, 0.5f);
    return show::menuSound(sfx_onOpened_stage);
  }
  // The index is the count before this mistake, while the message below uses the count after it:
  // the first mistake lights indicator 0 and shows text 1.
  fade(sr_failIndicators.at(std::size_t(failCounter++)), color_fail, 0.5f);
  if (NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(
        NotificationsManager::PenMessages::other,
        engine::texts::translate("Quests/Messages/TreasuryPuzzle_fails_" +
                                 std::to_string(failCounter)),
        {1, 0, 0, 1}, {}, 3);
  // Checked after the message, so the last mistake shows its text too, but plays the full failure
  // sound instead of the stage one.
  if (IsLockedForever()) return LockForever();
  show::menuSound(sfx_onFail_stage);
}

void DoorPuzzle::Open() {
  for (const auto* row : {&sr_successIndicators, &sr_failIndicators})
    for (const auto& indicator : *row) {
      engine::tween::kill(indicator);  // otherwise, its fading in would continue
      indicator->colour = unseen;
    }
  if (const auto clips = get<engine::ClipPlayer>()) clips->play();
  go_closedCollider->setActive(false);
  if (go_activateOnOpen) go_activateOnOpen->setActive(true);
  if (go_lockForever) go_lockForever->setActive(false);
  show::shake(0.2f, 0.2f);
  show::menuSound(sfx_onOpened_full);
}

void DoorPuzzle::LockForever() {
  // Just the success indicators fade out; those of the mistakes stay lit.
  for (const auto& indicator : sr_successIndicators) fade(indicator, unseen, 0.1f);
  for (const auto& leaf : sr_door) fade(leaf, color_doorOnFail, 0.2f);
  if (go_lockForever) {
    go_lockForever->setActive(true);
    engine::tween::punchScale(go_lockForever, {0.35f, 0.35f}, 0.3f).clock(engine::Clock::Game);
    engine::tween::shakePosition(go_lockForever, 1, 0.4f, 25).clock(engine::Clock::Game);
  }
  show::shake(0.2f, 0.2f);
  show::menuSound(sfx_onFail_full);
}

void CastleRain_OpenGateOnEnter::triggerEntered(engine::Collider& other) {
  if (other.object().tag == "Player" && gates_anim) gates_anim->trigger("Switch");
}
