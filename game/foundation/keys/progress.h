/*
 * Declares store keys whose text equals the constant's name, so renaming one loses contact with
 * the values already stored. Names with an underscore at the end need a further part before they
 * form a key.
 */
#pragma once

#include "game/foundation/keys/key.h"

// Progress that lasts from run to run: gold, heroes, records and unlocks.
namespace keys {

STORE_KEY(FirstAwake);
STORE_KEY(LvlUp);
STORE_KEY(NewArts);
STORE_KEY(NewUsable);
STORE_KEY(besty_count_);
STORE_KEY(besty_max_);
STORE_KEY(besty_prey_);
STORE_KEY(besty_rankReward_);
STORE_KEY(blockWalkable);
STORE_KEY(catacombsBoss);
STORE_KEY(catacombsEndless);
STORE_KEY(constantPetBehTemp);
STORE_KEY(cryptEndless);
STORE_KEY(curChar);
STORE_KEY(curCharAlt);
STORE_KEY(curPoints);
STORE_KEY(gems);
STORE_KEY(guildLvl);
STORE_KEY(mapWasShown);
STORE_KEY(maxDeep);
STORE_KEY(maxLocationsInWM);
STORE_KEY(maxRaids);
STORE_KEY(money);
STORE_KEY(obsidianTowerEndless);
STORE_KEY(petSkillSystemActive);
// MusicController reads this, ruins and waterDung: a value other than 0 unlocks tracks in the
// menu.
STORE_KEY(prison);
STORE_KEY(prisonEndless);
STORE_KEY(realLvl_);
STORE_KEY(ruins);
STORE_KEY(ruinsEndless);
STORE_KEY(tombEndless);
STORE_KEY(towerBossLvlCounter);
STORE_KEY(tutorialCheck);
STORE_KEY(waterDung);
STORE_KEY(waterDungEndless);

}  // namespace keys
