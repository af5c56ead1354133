#pragma once

#include "perk_gauges.h"

// Holds each line of a perk against its gauge.
class PerkEffects : public PerkGauges {
 protected:
  void check(const PassiveSkill& perk, int lvl);

 private:
  float measure(const Gauge& gauge, const PassiveSkill& perk, int lvl, std::size_t lines);
  void check(const PassiveSkill& perk, int lvl, std::size_t line);
};

const char* heroFor(const std::string& perk);
