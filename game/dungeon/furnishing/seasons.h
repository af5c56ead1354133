#pragma once

#include <string>

#include "engine/core/component.h"

// Keeps its object only in a certain season, and with a chance. In a session with other players,
// the object is always removed.
class SeasonsObject : public engine::Component {
 public:
  bool active = true;
  float chance = 1;
  float random = -1;                // -1: not rolled yet
  bool enableInMultiplayer = true;  // false: a session also removes what its children share
  bool debugDate = false;           // not read
  int startMonth = 0;
  int startDay = 0;
  int endMonth = 0;
  int endDay = 0;
  std::string test_ID;  // in debug builds, storing 1 under this key turns the season on

  void created() override;
  bool ActualSeason();
  bool ChanceResult();
  static bool allows(const engine::Component& child);  // true without a seasonal parent
};

// Gives the floor another title. Below a seasonal object, this only happens in its season.
class LocationCustomTitle : public engine::Component {
 public:
  std::string customTitleID;

  void created() override;
};
