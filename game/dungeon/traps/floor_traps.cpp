#include "game/dungeon/traps/floor_traps.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(TrapDamageContinus, timeCD, damage, currentTime, obstacles, faction, _damageType,
          myFactionDamageMod, parent, pushPower)
COMPONENT(TrapSpikesTrigger, damage, ignoreTrapsPowerMod)

void TrapDamageContinus::triggerStayed(engine::Collider&) { UNBUILT(); }

void TrapSpikesTrigger::triggerEntered(engine::Collider& other) { UNBUILT(); }
