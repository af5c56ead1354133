#pragma once

#include "engine/core/component.h"

// Holds the game still while a menu lies over a map. There is one pause at a time: a second one
// ends the first.
class QD_CustomMapModalUiPause {
 public:
  QD_CustomMapModalUiPause() = default;
  ~QD_CustomMapModalUiPause() { Restore(); }
  QD_CustomMapModalUiPause(const QD_CustomMapModalUiPause&) = delete;
  QD_CustomMapModalUiPause& operator=(const QD_CustomMapModalUiPause&) = delete;

  void Apply();
  void Keep();  // every frame: another screen that ended meanwhile let the game go on
  void ApplyForMapStartClassSelection();  // play begins when it ends, whatever was before
  void Restore();
  static void ForceRestoreActive();

 private:
  bool _applied = false;
  bool _forceGameplayOnRestore = false;
  float _previousTimeScale = 1;
  bool wasPlaying_ = false;  // and in no other screen
  bool _blockedPlayerMove = false;
  bool _hadCanMoveBefore = false;
};
