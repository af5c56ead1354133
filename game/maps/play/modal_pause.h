#pragma once

#include "engine/core/component.h"

// Pauses the game while a menu is open on a map. A second pause ends the first.
class QD_CustomMapModalUiPause {
 public:
  QD_CustomMapModalUiPause() = default;
  ~QD_CustomMapModalUiPause() { Restore(); }
  QD_CustomMapModalUiPause(const QD_CustomMapModalUiPause&) = delete;
  QD_CustomMapModalUiPause& operator=(const QD_CustomMapModalUiPause&) = delete;

  void Apply();
  void Keep();  // every frame, as another closing window may have resumed the game
  void ApplyForMapStartClassSelection();  // starts the game afterwards, whatever its state was
  void Restore();
  static void ForceRestoreActive();

 private:
  bool _applied = false;
  bool _forceGameplayOnRestore = false;
  float _previousTimeScale = 1;
  bool wasPlaying_ = false;  // without any other window
  bool _blockedPlayerMove = false;
  bool _hadCanMoveBefore = false;
};
