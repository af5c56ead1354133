/*
 * Registers GenerationManager with its listed fields, and MOD_GenerationManager with none. It also
 * defines the static members and the methods for generating, loading and placing, each of which
 * consists of one UNBUILT expression.
 */
#include "game/dungeon/generation_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(GenerationManager, _dungeonSaving, useCustomCP, useCustomCP_camera,
          customCharacterPosition, mapType, width, height, autoIncreaseSizeWithDeep, offset,
          DoubleResolution, caveGenerationChance, roomsCount, failsMax, roomsOffset, maxMobsDefault,
          maxMobsAtRoom, useSeed, customSeed, drawGizmos, backGroundGO, minPosition, maxPosition,
          ObstaclesMask, cameraAmbient, floorStartPoint)
COMPONENT(MOD_GenerationManager)

engine::Ref<GenerationManager> GenerationManager::Instance;
// Static, so all instances share it and it starts as false with each run of the program.
bool GenerationManager::_genFailsSanitizedThisSession = false;

void GenerationManager::created() { UNBUILT(); }

void GenerationManager::GenerateFunction() { UNBUILT(); }

void GenerationManager::LoadSavedDungeon() { UNBUILT(); }

void GenerationManager::CustomPosition() { UNBUILT(); }

void GenerationManager::SetStairsForced() { UNBUILT(); }

bool GenerationManager::HasExistingLocalPlayer(int playerID) { return UNBUILT(); }
