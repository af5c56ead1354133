/*
 * Prepares a floor generator and answers small questions about its state, while the steps that
 * build the floor are defined elsewhere. Init publishes the generator as the shared instance and
 * finds the run's manager, on which the choice of tiles by difficulty depends. The weighted draw
 * of room templates filters them by depth, doors and hero first. The lookups for occupied cells
 * and breakable walls tolerate cells and caches that do not exist.
 */
#include "game/dungeon/generation/generation.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"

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
          generateBackground, wallLight, pillarLight, cornerLight, litter, ignoreStairs,
          storeDestrData, allWallsDestroyable, debugGeneration, compositeCollider, shadowsContainer,
          shadowsContainer2, shadowTemplate, destrWallTemplate, shadowTemplateVariations,
          DebugCorridors, CorridorColors, wideCorridors)
COMPONENT(MOD_Generate)

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Tile;

Ref<Generation> Generation::Instance;

namespace {

bool mayAppear(const ManualRoomChances& entry, int depth) {
  const PalaceRoom* room = entry.ManualRoom.get();
  if (!room || depth < entry.minFloor) return false;
  // A template whose four door offsets are all negative has no side where a corridor could start.
  if (std::max({room->DoorNorth, room->DoorEst, room->DoorSouth, room->DoorWest}) < 0) return false;
  if (!room->useCondition) return true;
  const auto hero = heroOfLeader();
  // The inequality flips the outcome when conditionInverse is set: a condition that holds then
  // bars the room. Without a hero, a conditional room is barred either way.
  return hero && room->condition.Check(hero) != room->conditionInverse;
}

Ref<Tile> tileForDifficulty(const Ref<Tile>& normal, const Ref<Tile>& nightmare,
                            const Ref<Tile>& inferno) {
  // The normal tile is also the fallback when a harder level has no tile of its own.
  if (!GameManager::Instance) return normal;
  const auto level = GameManager::Instance->ActualDifficulty();
  if (level == DifficultySettings::Levels::Nightmare && nightmare) return nightmare;
  if (level == DifficultySettings::Levels::Inferno && inferno) return inferno;
  return normal;
}

}  // namespace

Ref<PalaceRoom> ManualRoomChances::GetRandomItem(const std::vector<ManualRoomChances>& array,
                                                 bool& removeFromList, int& result) {
  removeFromList = false;
  result = -1;
  const int depth = FileBasedPrefs::GetInt(keys::curDeep, 1);
  std::vector<const ManualRoomChances*> eligible;
  int total = 0;
  for (const ManualRoomChances& entry : array)
    if (mayAppear(entry, depth)) {
      eligible.push_back(&entry);
      total += entry.value;
    }
  // Each weight is subtracted until the draw falls below zero. With weights 5, 3 and 2, a draw of
  // 6 leaves 1 after the first and -2 after the second, so the second is taken. An entry with
  // weight 0 is never chosen.
  int draw = engine::floorRandom().range(0, total);
  for (std::size_t i = 0; i < eligible.size(); ++i) {
    draw -= eligible[i]->value;
    if (draw >= 0) continue;
    removeFromList = eligible[i]->oncePerFloor;
    result = int(i);
    return eligible[i]->ManualRoom;
  }
  return {};
}

Generation::Generation() = default;

Generation::~Generation() = default;

void Generation::Init() {
  Instance = this;
  GenerManager = get<GenerationManager>();
  // Must come before GetTile_Floor below, which gives the normal tile as long as there is no
  // manager.
  if (!GameManager::Instance) GameManager::Instance = object().getInParents<GameManager>();
  // Drops empty entries, so that later picks from these lists do not meet a null template.
  for (LevelLists& level : monstersLevelLists)
    std::erase_if(level.mobsList, [](const Ref<SceneObject>& mob) { return !mob; });
  if (Ref<Tile> tile = GetTile_Floor(); tile && tile->land) engine::lighting::land(*tile->land);
}

Ref<Tile> Generation::GetTile_Walls() const {
  return tileForDifficulty(wallsTile, wallsTile_nightmare, wallsTile_inferno);
}

Ref<Tile> Generation::GetTile_Floor() const {
  return tileForDifficulty(floorTile, floorTile_nightmare, floorTile_inferno);
}

bool Generation::GetOccupied(int x, int y) const {
  // Cells outside the grid count as occupied, so a caller that looks for a free cell needs no
  // bounds check of its own.
  return !occupieds.contains(x, y) || occupieds(x, y);
}

void Generation::occupy(Int2 cell) {
  if (occupieds.contains(cell.x, cell.y)) occupieds(cell.x, cell.y) = true;
}

// Null means either that there is no cache or that the cell has no entry. The pointer leads into
// the map and is valid until that entry or the cache is removed.
std::vector<Ref<SceneObject>>* Generation::GetObjectsOnWallCache(Int2 cell) {
  if (!objectsOnWallCache) return nullptr;
  auto found = objectsOnWallCache->find(cell);
  return found == objectsOnWallCache->end() ? nullptr : &found->second;
}

Ref<SceneObject> Generation::GetDestroyableWallsCache(Int2 cell) const {
  if (!destroyableWallsCache) return {};
  auto found = destroyableWallsCache->find(cell);
  return found == destroyableWallsCache->end() ? Ref<SceneObject>() : found->second;
}

void Generation::RemoveDestroyableWallsCache(Int2 cell) {
  if (destroyableWallsCache) destroyableWallsCache->erase(cell);
}

int Generation::CurrentDeep() {
  // The depth is read once and then kept, so a later change of the stored value is not seen while
  // _curDeep is set.
  if (_curDeep == -1) _curDeep = FileBasedPrefs::GetInt(keys::curDeep, 1);
  return _curDeep;
}

void Generation::ClearTile(int x, int y) {
  // Clears the drawn layers alone; the plan in `floor` keeps its tile. All three tilemaps must be
  // set.
  for (auto& layer : {tilemap_Floor, tilemap_Minimap, tilemap_Walls}) layer->set({x, y}, {});
}
