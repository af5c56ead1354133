#include "game/dungeon/objects/spawners.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(Spawner, mobs, timer, firstSpawnTimer, next, range, spawnChance, ignoreMobsCountOnFloor,
          addToGameManager, autoFindPlayer, setAsShadow, maxCreatures_OneTime, maxCreatures_All,
          killAllOnDestroy, obstacles, maxDistance, targetLvl, mobsList, mobsFriendly, spawnedCount,
          player, particles_onSpawnActivate, sfx_onSpawn, activateOnFinish, sfx_onFinish,
          shakeOnFinish)
COMPONENT(SpawnerByLocation)

void Spawner::enabled() { UNBUILT(); }

void Spawner::physicsStep() { UNBUILT(); }

void Spawner::destroyed() { UNBUILT(); }

bool Spawner::IsFinished() const { return UNBUILT(); }

bool Spawner::IsFinishedAndCompleted() const { return UNBUILT(); }

void Spawner::ClearList() { UNBUILT(); }

void SpawnerByLocation::enabled() { UNBUILT(); }
