#include "game/dungeon/furnishing/scene_bits.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(SeasonsObject, active, chance, random, enableInMultiplayer, debugDate, startMonth,
          startDay, endMonth, endDay, test_ID)

void SeasonsObject::created() { UNBUILT(); }

bool SeasonsObject::ActualSeason() { return UNBUILT(); }

bool SeasonsObject::ChanceResult() { return UNBUILT(); }

COMPONENT(HiddenObjectAltSprite)

void HiddenObjectAltSprite::ChangeSpriteType(bool useCompass) { UNBUILT(); }
