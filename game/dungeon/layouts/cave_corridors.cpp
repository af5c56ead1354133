#include "game/dungeon/generation/generation.h"

#include "engine/core/unbuilt.h"

void Generation::BuildSecretCorridor_Cave() { UNBUILT(); }

void Generation::BuildCorridorFunction_Cave(Room& r1, engine::Int2 targetPoint, RoomSides dir,
                                            bool secretRoom) {
  UNBUILT();
}

void Generation::BuildLockedCorridor_Cave() { UNBUILT(); }

void Generation::BuildCorners_Cave() { UNBUILT(); }

bool Generation::CheckCorner_LD(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool Generation::CheckCorner_RD(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool Generation::CheckCorner_LT(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool Generation::CheckCorner_RT(int x, int y, bool additionalCheck) { return UNBUILT(); }
