#include "game/monsters/bosses/boss_paladin.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/keys/progress.h"

COMPONENT(BossAI_Paladin)

BossAI_Paladin::BossAI_Paladin() = default;

BossAI_Paladin::~BossAI_Paladin() = default;

void BossAI_Paladin::defeated() {
  recordVictory("PaladinBoss", "boss_paladin", {keys::waterDung, keys::ruins});
  hideHammer();
  if (const auto cameras = CameraController::Instance) cameras->minPosition = {0, 8.5f};
}

void BossAI_Paladin::hideHammer() { UNBUILT(); }
