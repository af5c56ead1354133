#pragma once

#include "game/foundation/keys/key.h"

// The player's options.
namespace keys {

STORE_KEY(Bindings);
STORE_KEY(autoLootCoins);
STORE_KEY(autoLootGems);
STORE_KEY(autoTarget);
STORE_KEY(cursorSelection);
STORE_KEY(gamepadStyle);
STORE_KEY(gamepadStyle_forced);
STORE_KEY(gamepadVibration);
STORE_KEY(gamepadVibrationUI);
STORE_KEY(inp_autoSwitch);
STORE_KEY(input);
STORE_KEY(lang);
STORE_KEY(music);
STORE_KEY(set_enblMusic);
STORE_KEY(set_enblSound);
STORE_KEY(sound);
STORE_KEY(uiMin);
STORE_KEY(vibration);

}  // namespace keys
