#pragma once

#include <string>

#include "engine/core/ref.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/ui/result/death_screen.h"

class PlayerController;

// What one raid alone brought a hero whose run can last several. All of it lies in the preferences.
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
  // The class whose keys hold what is known of this hero.
  static int GetCharPrefsIndex(engine::Ref<Character> character);

  // The baseline is what he brings along. It is noted at his first spawn after the mark.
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

  // Of the whole run; raidOnly: what has come to the baseline.
  static int GetCoinsForResults(int charIndex, bool raidOnly);
  static int GetGemsForResults(int charIndex, bool raidOnly);
  static Kills GetKilledMobsForResults(const Character& character, int charIndex, bool raidOnly);
  // clearsMod: floors that count because the run began deeper.
  static int GetClearedFloorsForResults(const PlayerController& pc, int charIndex, bool raidOnly,
                                        int& clearsMod);
  static int GetScoreForResults(const PlayerController& pc, int charIndex, bool raidOnly);
  static int GetTowerScoreCarryForResults(int charIndex, bool raidOnly);
  static int GetRaidScorePopupValue(engine::Ref<PlayerController> pc, int charIndex,
                                    int scoreModPercent);

  static bool IsSurvivalGameOver(DeathScreenNew::GameOverType type);
  static int PositiveDelta(int current, const std::string& baselineKey);
};

// While his own raid stays home, what he took along goes back onto its shelf as he returns.
std::string broughtFromShelves(const Character& hero);  // "hood;bread;"
void putOntoShelves(const std::string& things);

// With the bonus of the tower's modifiers, rounded down.
int scoreWithBonus(int score, int percent);
