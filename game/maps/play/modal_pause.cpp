/*
 * Pauses a map by changing the state of the run, or by stopping time if no run is being played,
 * and takes movement away from the local hero. Apply records what it found and Restore puts it
 * back, so they work as a pair, with Keep renewing the pause in between. A file-wide pointer names
 * the one pause in force.
 */
#include "game/maps/play/modal_pause.h"

#include "engine/core/time.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"

using Pause = QD_CustomMapModalUiPause;
using States = GameManager::ScreenStates;

static Pause* active = nullptr;

static engine::Ref<Controller> ownController() {
  const auto hero = soleHero();
  return hero ? hero->ctrl : nullptr;
}

void Pause::Apply() {
  if (_applied) return;
  // Must come before the values below are read. Otherwise this pause would record the stopped time
  // and blocked movement of the other one as the normal state.
  ForceRestoreActive();
  _previousTimeScale = engine::time::scale();
  _applied = true;
  active = this;
  const auto run = GameManager::Instance;
  wasPlaying_ = GameManager::isInGame();
  if (wasPlaying_)
    run->ChangeState(States::OTHER);
  else if (!GameManager::isOnline())
    engine::time::scale(0);
  if (const auto hero = ownController()) {
    _hadCanMoveBefore = hero->canMove;
    hero->canMove = false;
    _blockedPlayerMove = true;
  }
}

void Pause::Keep() {
  if (!_applied) return;
  if (GameManager::isInGame()) {
    wasPlaying_ = true;
    // The game was resumed in the meantime, so the scale recorded by Apply is out of date.
    _previousTimeScale = 1;
    GameManager::Instance->ChangeState(States::OTHER);
  } else if (!GameManager::isOnline()) {
    engine::time::scale(0);
  }
  if (const auto hero = ownController(); hero && _blockedPlayerMove && hero->canMove) {
    _hadCanMoveBefore = true;  // he can move again, for instance after a respawn
    hero->canMove = false;
  }
}

void Pause::ApplyForMapStartClassSelection() {
  _forceGameplayOnRestore = true;
  Apply();
}

void Pause::Restore() {
  if (!_applied) return;
  // Cleared first, so another call, such as the one in the destructor, does nothing.
  _applied = false;
  if (active == this) active = nullptr;
  engine::time::scale(_forceGameplayOnRestore ? 1 : _previousTimeScale);
  if ((_forceGameplayOnRestore || wasPlaying_) && GameManager::Instance)
    GameManager::Instance->ChangeState(States::GAME);
  const auto hero = ownController();
  if (_blockedPlayerMove && hero) hero->canMove = _hadCanMoveBefore;
  wasPlaying_ = _forceGameplayOnRestore = _blockedPlayerMove = false;
}

void Pause::ForceRestoreActive() {
  if (active) active->Restore();
}
