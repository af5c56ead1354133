/*
 * Runs the opening and closing of a window: its animation, its place among the open windows and
 * what closing means for the running game. Both directions set `show` first, because the animation
 * is chosen by it, and then tell the WindowLayer on the same object, if there is one.
 */
#include "game/ui/kit/window.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/time_offline.h"
#include "game/foundation/prefs.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(QDUI_Controller, changeTimeScale_Hide, saveOnClose, changeGameManagerState_Hide,
          hideGoldAndGems, Show, PlayShowAnimation, Hide)

namespace {

// If a window opens and closes in the same frame, the later call wins.
void animate(const QDUI_Controller& window) {
  const auto animator = window.get<engine::Animator>();
  if (!animator) return;
  // Real time lets the animation run while the game's time stands still.
  animator->timing = engine::Animator::Timing::Real;
  animator->resetTrigger(window.show ? "OnDisable" : "OnEnable");
  animator->trigger(window.show ? "OnEnable" : "OnDisable");
}

}  // namespace

void QDUI_Controller::created() {
  UI = object().child("UI");
  show = UI && UI->isActiveInHierarchy();
}

void QDUI_Controller::enabled() { PlayShowAnimation(); }

void QDUI_Controller::Show() {
  object().setActive(true);
  // Needed if the object was already active, as `enabled` does not run then. If both run,
  // WindowLayer does not enter the window twice.
  PlayShowAnimation();
}

void QDUI_Controller::PlayShowAnimation() {
  show = true;
  animate(*this);
  if (const auto layer = get<WindowLayer>()) layer->open();
}

void QDUI_Controller::Hide() {
  show = false;
  // A window that is not visible just gets `show` cleared. It must not resume the game or save.
  if (!object().isActiveInHierarchy()) return;
  animate(*this);
  if (const auto layer = get<WindowLayer>()) layer->close();

  const auto run = GameManager::Instance;
  if (run && (changeTimeScale_Hide || changeGameManagerState_Hide))
    run->ChangeState(GameManager::ScreenStates::GAME);
  if (changeTimeScale_Hide) setTimeOffline(1);
  if (run && run->showGems && hideGoldAndGems) run->ShowGoldAndGems(false);
  if (saveOnClose) FileBasedPrefs::ManualySave();
}

engine::Routine QDUI_Controller::SetTimeToNormal() {
  co_await engine::realSeconds(0.1);
  engine::time::scale(1);
}
