#pragma once

#include <string>

#include "engine/core/ref.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/ui/result/death_screen.h"

class PlayerController;

// What a hero has gained in a single raid, as a run can have several. Stored in the preferences.
class RaidSessionTracker {
 public:
  static constexpr const char* PendingSuffix = "_raidBaselinePending";
  static constexpr const char* ActiveSuffix = "_raidBaselineActive";
  static constexpr const char* SkillGainedSuffix = "_raidSkillGained";
  static constexpr const char* SkillSpentSuffix = "_raidSkillSpent";

  struct Kills {
    int normal = 0, upper = 0, elite = 0, champions = 0, bosses = 0;

    int total() const { return normal + upper + elite + champions + bosses; }
    Kills& operator+=(const Kills& others);
  };

  static std::string Key(int charIndex, const std::string& field);
  // Returns the class under whose keys the hero's data is stored.
  static int GetCharPrefsIndex(engine::Ref<Character> character);

  // The baseline contains the hero's values from before the raid. It is stored when the hero first
  // appears after MarkNewRaidPending.
  static void MarkNewRaidPending(int charIndex);
  static bool IsPending(int charIndex);
  static bool HasActiveBaseline(int charIndex);
  static void TryCaptureFromCharacterSpawn(engine::Ref<Character> character);
  static void TryCaptureBaseline(engine::Ref<Character> character, int charIndex);
  static void ClearSession(int charIndex);
  static void ClearAllLocalSessions(engine::Ref<GameManager> run);

  static void AddSkillPointsGained(int charIndex, int amount);
  static void AddSkillPointsSpent(int charIndex, int amount);
  static int GetSkillPointsGained(int charIndex);
  static int GetSkillPointsSpent(int charIndex);

  // Values for the result screen. raidOnly: without the baseline, otherwise for the whole run.
  static int GetCoinsForResults(int charIndex, bool raidOnly);
  static int GetGemsForResults(int charIndex, bool raidOnly);
  static Kills GetKilledMobsForResults(const Character& character, int charIndex, bool raidOnly);
  // clearsMod returns the floors that count because the run began deeper.
  static int GetClearedFloorsForResults(const PlayerController& pc, int charIndex, bool raidOnly,
                                        int& clearsMod);
  static int GetScoreForResults(const PlayerController& pc, int charIndex, bool raidOnly);
  static int GetTowerScoreCarryForResults(int charIndex, bool raidOnly);
  static int GetRaidScorePopupValue(engine::Ref<PlayerController> pc, int charIndex,
                                    int scoreModPercent);

  static bool IsSurvivalGameOver(DeathScreenNew::GameOverType type);
  static int PositiveDelta(int current, const std::string& baselineKey);
};

// Items from home. After a raid that is not kept, they return to their shelves.
std::string broughtFromShelves(const Character& hero);  // such as "hood;bread;"
void putOntoShelves(const std::string& things);

// Adds the bonus for the tower's modifiers. Rounded down.
int scoreWithBonus(int score, int percent);
