/*
 * Gives the shadow and tile methods of Generation bodies that consist of the UNBUILT() marker, as
 * a statement or as the returned value.
 */
#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

void Generation::UpdateShadow() { UNBUILT(); }

void Generation::StartDelayUpdateShadow() { UNBUILT(); }

engine::Routine Generation::DelayUpdateShadow() { return UNBUILT(); }

void Generation::AddShadowsData(int x, int y, engine::Ref<engine::SceneObject> wall) { UNBUILT(); }

// Has two outputs: the returned reference and rotation, a non-const reference for which the caller
// must supply a variable.
engine::Ref<engine::SceneObject> Generation::GetShadowTemplate(int x, int y, bool useRandomShadow,
                                                               engine::Vec3& rotation) {
  return UNBUILT();
}

std::vector<RoomSides> Generation::GetNeighbourFloor(int x, int y) const { return UNBUILT(); }

void Generation::TryCreateShadowInPoint(int x, int y) { UNBUILT(); }

void Generation::DestroyTile(int x, int y) { UNBUILT(); }

void Generation::DestroyTileFunction(int x, int y, bool& secretRoom) { UNBUILT(); }

void Generation::DestroyTile_Shadow(int x, int y) { UNBUILT(); }
