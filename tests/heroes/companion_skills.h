#pragma once

#include "bout.h"

class MobPet;

// The skills of companions, tested with a dog beside its hero.
class CompanionSkills : public Bout {
 protected:
  struct Row {
    const char* skill;
    int number;  // index of the number on the card; negative: the card has none
    Says says;
    std::function<float(MobPet&)> measure;
    float scatter = 0.1f;
  };

  std::vector<Row> rows();
  void check(const Row& row, int lvl);

 private:
  MobPet& dog(const Row& row, int lvl);
  float bite(MobPet& dog, Mob& victim);
};
