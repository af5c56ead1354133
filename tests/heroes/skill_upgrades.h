#pragma once

#include "bout.h"

// What skills gain at their later levels, pressed by a hero against a living monster.
class SkillUpgrades : public Bout {
 protected:
  struct Row {
    const char *hero, *skill;
    int lvl;  // the first one with the upgrade
    Says says;
    std::function<float()> measure;
    float promised = 0;
    float scatter = 0.1f;
  };

  std::vector<Row> rows();
  void check(const Row& row);
};
