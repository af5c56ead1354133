#pragma once

#include <string>
#include <vector>

struct MultiplayerHistoryPlayer {
  std::string playerID;  // of the account
  std::string playerNickname;
  int charIndex = 0;  // hero class
  int charLvl = 0;
  int guildLvl = 0;
};

// A session that this player has hosted.
struct MultiplayerHistoryItem {
  std::vector<MultiplayerHistoryPlayer> players;
  int startDeep = 0;
  std::string location;
  int date_year = 0, date_month = 0, date_day = 0, date_hour = 0, date_minute = 0;  // local time
};

struct MultiplayerHistory {
  std::vector<MultiplayerHistoryItem> history;  // newest first
};
