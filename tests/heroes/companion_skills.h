#pragma once

#include "bout.h"

class MobPet;

// What companions learn, shown by a dog beside its hero.
class CompanionSkills : public Bout {
 protected:
  struct Row {
    const char* skill;
    int number;  // of those on its card, from 0; below 0: the card names none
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
