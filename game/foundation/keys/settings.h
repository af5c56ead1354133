/*
 * Declares the store keys for options. Except for the last one, the text of each key is the
 * constant's name, so the mixed prefixes and spellings must stay as they are for stored options to
 * be found again.
 */
#pragma once

#include "game/foundation/keys/key.h"

// The player's options, and some notes of the program.
namespace keys {

STORE_KEY(Autosave);
STORE_KEY(BETAVERSION);
STORE_KEY(Bindings);
STORE_KEY(CamSmooth);
STORE_KEY(ItemsShopManager_selectedTabMain);
STORE_KEY(arrows);
STORE_KEY(autoEquip);
STORE_KEY(autoLootCoins);
STORE_KEY(autoLootGems);
STORE_KEY(autoTarget);
STORE_KEY(autoloot);
STORE_KEY(blood);
STORE_KEY(camShake);
STORE_KEY(camSmart);
STORE_KEY(camSmartSprint);
STORE_KEY(controlTips);
STORE_KEY(cursorSelection);
STORE_KEY(destrUnusedArts);
STORE_KEY(destrUnusedGems);
STORE_KEY(destrUnusedIngots);
STORE_KEY(destrWithoutWarning);
STORE_KEY(destr_equipRings);
STORE_KEY(destr_filtEquipIfBad);
STORE_KEY(destr_filtEquipIfNotDuplicate);
STORE_KEY(fps);
STORE_KEY(gamepadStyle);
STORE_KEY(gamepadStyle_forced);
STORE_KEY(gamepadVibrIntens);
STORE_KEY(gamepadVibration);
STORE_KEY(gamepadVibrationUI);
STORE_KEY(hidePassEffs);
STORE_KEY(inp_altStickMod);
STORE_KEY(inp_autoSwitch);
STORE_KEY(inp_cursorSize);
STORE_KEY(inp_forcedLockOn);
STORE_KEY(inp_gamepadManualSprint);
STORE_KEY(inp_sensType);
STORE_KEY(inp_viewWithStick);
STORE_KEY(input);
STORE_KEY(lang);
// Volume of the music as a float; music.cpp uses 0.75 if it is missing. Whether music plays at all
// is stored separately in set_enblMusic.
STORE_KEY(music);
STORE_KEY(needSync);
STORE_KEY(playedOnDevice);
STORE_KEY(sens);
STORE_KEY(set_CloudGameServices);
STORE_KEY(set_CloudSync);
STORE_KEY(set_autosaveCloud);
STORE_KEY(set_blur);
STORE_KEY(set_brightness);
STORE_KEY(set_cursorMod);
STORE_KEY(set_cursorSystem);
STORE_KEY(set_deadBodies);
STORE_KEY(set_destrContainer);
STORE_KEY(set_destrFiltEquip);
STORE_KEY(set_destrFiltEquip_price);
STORE_KEY(set_destrFiltEquip_quality);
STORE_KEY(set_destrFiltUnused);
STORE_KEY(set_destrFilters);
STORE_KEY(set_efDmg);
STORE_KEY(set_efPoisn);
// 1 means that music is on, and music.cpp also assumes 1 if the key is missing. While the settings
// have a switch for it, the switch counts instead.
STORE_KEY(set_enblMusic);
STORE_KEY(set_enblSound);
STORE_KEY(set_fps);
STORE_KEY(set_fullscreen);
STORE_KEY(set_halfInventory);
STORE_KEY(set_hdr);
STORE_KEY(set_light);
STORE_KEY(set_otherEffs);
STORE_KEY(set_otherLight);
STORE_KEY(set_pixelPerfect);
STORE_KEY(set_popups);
STORE_KEY(set_resX);
STORE_KEY(set_resY);
STORE_KEY(set_shadows);
STORE_KEY(set_showLegs);
STORE_KEY(set_showMapAndPets);
STORE_KEY(set_vsync);
STORE_KEY(showInpTips);
STORE_KEY(sound);
STORE_KEY(specialHasKey);
STORE_KEY(stick);
STORE_KEY(stickRun);
STORE_KEY(test_april);
STORE_KEY(uiMin);
STORE_KEY(vibration);

// Written out because the dots in the key cannot be part of a C++ name. As it does not go through
// STORE_KEY, redefining that macro does not affect it.
inline constexpr char bindingsWereReset[] = "resetKeys_1.23.1b";

}  // namespace keys
