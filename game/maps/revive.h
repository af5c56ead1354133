#pragma once

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"

// Revives a dead hero.
class QD_CharacterReviveUtility {
 public:
  // With `useCrossPresentation`, he vanishes in slow motion and returns with an explosion. He can
  // be played again even if the routine is stopped.
  static engine::Routine ReviveCoroutine(engine::Ref<GameManager> gameManager,
                                         engine::Ref<Character> character,
                                         bool useCrossPresentation, bool countCrossStatistic);
  static void CompleteReviveState(engine::Ref<GameManager> gameManager,
                                  engine::Ref<Character> character,
                                  engine::Ref<engine::Animator> animator, bool countCrossStatistic);
  static void SpawnResurrectionParticles(engine::Ref<Character> character);
  static void ApplyCrossReviveMobBurst(engine::Ref<Character> character);
  static void RestoreGameplayTime();
};
