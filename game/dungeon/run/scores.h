#pragma once

#include <string>

struct WorldPlace;

class AchievementsManager {
 public:
  static bool IsSignedIn();                            // to the game services of the platform
  static void SendAchievement(const std::string& id);  // until the platform has confirmed it
};

// What a run has reached, in the hero's statistics and on the world map. None: not in a place that
// has records.
void recordRun(int score, int depth, const WorldPlace* place);
// To one of the platform's own lists.
void reportScore(const std::string& list, int score);
