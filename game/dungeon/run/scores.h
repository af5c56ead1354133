#pragma once

#include <string>

class AchievementsManager {
 public:
  static bool IsSignedIn();                            // to the game services of the platform
  static void SendAchievement(const std::string& id);  // until the platform has confirmed it
};

// To one of the platform's own lists.
void reportScore(const std::string& list, int score);
