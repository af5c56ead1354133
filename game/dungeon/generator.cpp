/*
 * Lists the fields of the generation records and of the `Generation` component, and defines the
 * static `Instance`. The methods besides the constructor and destructor consist of a call to the
 * `UNBUILT` macro.
 */
#include "game/dungeon/generation.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(ManualRoomChances, value, ManualRoom, minFloor, oncePerFloor)
RECORD(LevelLists, mobsList)
RECORD(StoryModeRooms, startRoom_firstVisit, startRoom_otherVisits, finishRoom_firstVisit,
       finishRoom_otherVisits)
COMPONENT(Generation, ResacnPathOnStart, tilemap_Floor, tilemap_Walls, tilemap_Minimap,
          gridController, characters, monstersLevelLists, randomMob, enableStoryRooms,
          storyModRooms, priorityRooms_Enter, changeOfAltGeneration, GenerateOnAnyFloor,
          allManualRoomsUnique, AllManualRooms, changeOfManualRoom, chanceOfEnemy, SecretRooms,
          wallsTile, wallsTile_nightmare, wallsTile_inferno, floorTile, floorTile_nightmare,
          floorTile_inferno, generateFloorUnderWalls, wallBorderTemplate, wallsMinimap,
          floorMinimap, bgMinimap, wallsObj, floorObj, bgObj, stairs, doors, MonsterHeroes,
          MonsterHeroes_OnWall, Altars, minAltarOnWallFloor, AltarsOnWall, Gates, deadBodyTemplates,
          ChanceOfUsableObjectsOnWalls, UsableObjectsOnWalls, destrObjects1, destrObjects2,
          destrObjects3, destrObjectsOnWall_1, destrObjectsOnWall_2, destrObjectsOnWall_3,
          destrObjectRandomRotation90, destrCorners, trapsObjects1, trapsObjects2, trapsOnWalls,
          trapsOnWalls_x3, randomTile, randomTile_wallsLayer, decorations, decorOnWalls,
          generateBackground, ignoreStairs, storeDestrData, allWallsDestroyable, debugGeneration,
          compositeCollider, shadowsContainer, shadowsContainer2, shadowTemplate, destrWallTemplate,
          shadowTemplateVariations, DebugCorridors, CorridorColors, wideCorridors)

engine::Ref<Generation> Generation::Instance;

// The list is const, so a drawn entry cannot be taken out here. `removeFromList` and `result` are
// references through which a caller can receive values beside the returned bool.
bool ManualRoomChances::GetRandomItem(const std::vector<ManualRoomChances>& array,
                                      bool& removeFromList, ManualRoomChances& result) {
  return UNBUILT();
}

// Defaulted here and not in the class, so the members' types must be complete in this file.
Generation::Generation() = default;

Generation::~Generation() = default;

void Generation::Init() { UNBUILT(); }

engine::Ref<engine::Tile> Generation::GetTile_Walls() const { return UNBUILT(); }

engine::Ref<engine::Tile> Generation::GetTile_Floor() const { return UNBUILT(); }

// Placing code asks this before it uses a cell, and marks the cell as occupied afterwards.
bool Generation::GetOccupied(int x, int y) const { return UNBUILT(); }

// Returns a pointer to the list and not a copy, so changes through it reach the list itself, and
// the result can be null.
std::vector<engine::Ref<engine::SceneObject>>* Generation::GetObjectsOnWallCache(
    engine::Int2 cell) {
  return UNBUILT();
}

engine::Ref<engine::SceneObject> Generation::GetDestroyableWallsCache(engine::Int2 cell) const {
  return UNBUILT();
}

void Generation::RemoveDestroyableWallsCache(engine::Int2 cell) { UNBUILT(); }

// Not const, which is why helpers that need the depth, such as `patchNoise` and `monstersHere`,
// take a non-const `Generation`.
int Generation::CurrentDeep() { return UNBUILT(1); }

void Generation::ClearTile(int x, int y) { UNBUILT(); }
