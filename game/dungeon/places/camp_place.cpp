#include "game/dungeon/places/camp_place.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"

COMPONENT(LocationManager_Camp, TraderObjs, Trader_ifDisabled, ReturnToTheFortress)

namespace {

// Mentor and mystic, cauldron and chests, the forge, the trapper and his fence.
void setUpOthers(LocationManager_Camp& camp) { UNBUILT(); }

}  // namespace

void LocationManager_Camp::created() {
  ScriptManager::created();
  constexpr int killed = -1;
  CheckTrader(FileBasedPrefs::GetInt(keys::bld_trader) != 0 &&
              FileBasedPrefs::GetInt(keys::tragerAngry) != killed);
  setUpOthers(*this);
}

void LocationManager_Camp::CheckTrader(bool enable) {
  for (const auto& thing : TraderObjs) display::show(thing, enable);
  display::show(Trader_ifDisabled, !enable);
}

void LocationManager_Camp::ReturnToTheFortress() { GameManager::Instance->ReturnToTheFortress(); }
