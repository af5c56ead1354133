#include "game/dungeon/furnishing/placeholders.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(RandomMob, location, chance, catacombsMobs, cryptMobs, prisonMobs, tombMobs,
          waterDungMobs, ruinsMobs, grottoMobs, disableWalking, disableMeleeCombat,
          speedMovement_mod, speedAttack_mod, range_mod, lvl_mod, autoFindPlayer, next, ai)
COMPONENT(MobFloorPoint, chance)
COMPONENT(RandomChest)
COMPONENT(RandomTile, location, tileType, catacombsBg, catacombsWall, catacombsFloor, cryptBg,
          cryptWall, cryptFloor, prisonBg, prisonWall, prisonFloor, tombBg, tombWall, tombFloor,
          waterDungBg, waterDungWall, waterDungFloor, ruinsBg, ruinsWall, ruinsFloor, grottoWall,
          grottoFloor, next, fails)

void RandomMob::started() { UNBUILT(); }

void RandomMob::Init() { UNBUILT(); }

void RandomMob::Replace() { UNBUILT(); }

void RandomChest::Initialize() { UNBUILT(); }

void RandomTile::Init() { UNBUILT(); }

void RandomTile::Replace() { UNBUILT(); }
