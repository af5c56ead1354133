/*
 * Declares the store keys of a run, each with its own name as text, so a renamed constant no
 * longer finds older data. The entries that end with an underscore are prefixes to be completed by
 * the code that uses them.
 */
#pragma once

#include "game/foundation/keys/key.h"

// The current run and the scenes that it passes through.
namespace keys {

STORE_KEY(Endless);
STORE_KEY(NeedLoading_BossMod);
STORE_KEY(NewItem);
STORE_KEY(ObsidianTowerMode);
STORE_KEY(RTB_state);
STORE_KEY(addClearedFloors_);
STORE_KEY(clearsList);
STORE_KEY(counter_coins);
STORE_KEY(counter_gems);
STORE_KEY(counter_skillPoints);
STORE_KEY(crystallsCounter);
STORE_KEY(curDeep);
STORE_KEY(curGems);
STORE_KEY(difficulty);
STORE_KEY(ep_time);
STORE_KEY(genFails);
STORE_KEY(helloFromGates);
STORE_KEY(hunterPreyMax);
STORE_KEY(lastRecipeTime);
STORE_KEY(lastShopFloor);
STORE_KEY(leg_time);
STORE_KEY(loc);
STORE_KEY(locationStringBckp);
STORE_KEY(newDungeon);
STORE_KEY(oldCurDeep);
STORE_KEY(prevLoc_temp);
STORE_KEY(prevLocation);
STORE_KEY(realDeep);
STORE_KEY(reloadDung);
STORE_KEY(sceneName);
STORE_KEY(summonBehTemp);
STORE_KEY(thisIsClear);
STORE_KEY(towerMods_);
// For the second hero on a split screen, tower.h has towerScoreOnStart_2.
STORE_KEY(towerScoreOnStart);
STORE_KEY(tragerAngry);
STORE_KEY(trapperAngry);

}  // namespace keys
