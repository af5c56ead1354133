#pragma once

#include "bout.h"

// Tests whether potions, food, oils and charms do what they promise.
class Usables : public Bout {
 protected:
  struct Row {
    const char* item;
    Says says;
    std::function<float()> measure;  // must call use() once
    float promised = 0;              // 0: the first number on the card
    float scatter = 0.1f;
  };

  std::vector<Row> rows();
  void check(const Row& row);

 private:
  const char* item_ = nullptr;
  bool uses_ = false;

  void use();
  float wound(const DamageStruct& damage = 100);
};
