#pragma once

#include <string>

#include "engine/core/component.h"

// Stays only in a part of the year, and with a chance.
class SeasonsObject : public engine::Component {
 public:
  bool active = true;
  float chance = 1;
  float random = -1;  // not rolled yet
  bool enableInMultiplayer = true;
  bool debugDate = false;  // not read
  int startMonth = 0;
  int startDay = 0;
  int endMonth = 0;
  int endDay = 0;
  std::string test_ID;  // key of the store that switches it on

  void created() override;
  bool ActualSeason();
  bool ChanceResult();
};

// The look of a hidden thing, which a compass gives away.
class HiddenObjectAltSprite : public engine::Component {
 public:
  void ChangeSpriteType(bool useCompass);
};
