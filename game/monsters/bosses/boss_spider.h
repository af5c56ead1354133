#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Leaps about its lair and spins webs.
class BossAI_M_GiantSpider : public BossAI {
 public:
  void Attack360();
};
