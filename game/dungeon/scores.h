#pragma once

#include <string>

class AchievementsManager {
 public:
  static void SendAchievement(const std::string& id);  // until the platform has confirmed it
};
