#include "game/monsters/bosses/boss_ghost.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/keys/progress.h"

COMPONENT(BossAI_Ghost)

void BossAI_Ghost::hideOrbs() { UNBUILT(); }

void BossAI_Ghost::defeated() {
  recordVictory("GhostBoss", "boss_ghost", {keys::tombEndless, keys::waterDung});
}
