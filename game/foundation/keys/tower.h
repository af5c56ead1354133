#pragma once

#include "game/foundation/keys/key.h"

// A run in the tower: its settings and progress. Old saves have these misspelled names.
namespace keys {

STORE_KEY(ObisidianTower_BossMod);
STORE_KEY(ObsidianTowerMode_NextDeep);
STORE_KEY(ObsidianTower_TimeToBossfight);
STORE_KEY(towerLocs_);
STORE_KEY(towerLocs_temp_);
STORE_KEY(towerMods_temp_);
STORE_KEY(towerOldBoss);
STORE_KEY(towerOldBoss_prev);
STORE_KEY(towerScoreOnStart_2);  // of the second hero on a split screen
STORE_KEY(tower_locationSize);
STORE_KEY(tower_locationStartFloor);
STORE_KEY(tower_oldLocation);
STORE_KEY(tower_queueNumber);
STORE_KEY(tower_randomQueue);

}  // namespace keys
