#pragma once

#include "bout.h"

// Tests what skills gain at their later levels, by using them against living monsters.
class SkillUpgrades : public Bout {
 protected:
  struct Row {
    const char *hero, *skill;
    int lvl;  // first level with the upgrade
    Says says;
    std::function<float()> measure;
    float promised = 0;
    float scatter = 0.1f;
  };

  std::vector<Row> rows();
  void check(const Row& row);
};
