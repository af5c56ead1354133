#include "game/dungeon/cave.h"

#include "engine/core/unbuilt.h"

void GenerateCave::BuildSecretCorridor_Cave() { UNBUILT(); }

void GenerateCave::BuildCorridorFunction_Cave(Room& r1, engine::Int2 targetPoint, RoomSides dir,
                                              bool secretRoom) {
  UNBUILT();
}

void GenerateCave::BuildLockedCorridor_Cave() { UNBUILT(); }

void GenerateCave::BuildCorners_Cave() { UNBUILT(); }

bool GenerateCave::CheckCorner_LD(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool GenerateCave::CheckCorner_RD(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool GenerateCave::CheckCorner_LT(int x, int y, bool additionalCheck) { return UNBUILT(); }

bool GenerateCave::CheckCorner_RT(int x, int y, bool additionalCheck) { return UNBUILT(); }
