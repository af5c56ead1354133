#pragma once

#include <string>

struct WorldPlace;

class AchievementsManager {
 public:
  static bool IsSignedIn();  // whether the player uses the platform's game services
  static void SendAchievement(const std::string& id);  // repeated until the platform confirms it
};

// Updates the hero's statistics and the records on the world map. `place` is null where there are
// no records.
void recordRun(int score, int depth, const WorldPlace* place);
// Sends a score to one of the platform's lists.
void reportScore(const std::string& list, int score);
