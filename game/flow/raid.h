#pragma once

#include "engine/core/ref.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"

// What one raid alone brought a hero whose run can last several. All of it lies in the preferences.
class RaidSessionTracker {
 public:
  // The class whose keys hold what is known of this hero.
  static int GetCharPrefsIndex(engine::Ref<Character> character);

  // At the first spawn after a raid began: notes what he brings along.
  static void TryCaptureFromCharacterSpawn(engine::Ref<Character> character);

  // The heroes have left, or their result was seen.
  static void ClearAllLocalSessions(engine::Ref<GameManager> run);

  static void AddSkillPointsGained(int charIndex, int amount);
};
