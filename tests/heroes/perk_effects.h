#pragma once

#include "perk_gauges.h"

// Compares each line of a perk with what it does.
class PerkEffects : public PerkGauges {
 protected:
  void check(const PassiveSkill& perk, int lvl);
  void check(const PassiveSkill& perk, int lvl, std::size_t line);

 private:
  float measure(const Gauge& gauge, const PassiveSkill& perk, int lvl, std::size_t lines);
};

const char* heroFor(const std::string& perk);
