#pragma once

#include <optional>
#include <vector>

#include "engine/core/random.h"
#include "game/dungeon/generation/generation.h"

// Helpers for all steps that place things on a floor.
namespace placing {

using Templates = std::vector<engine::Ref<engine::SceneObject>>;

inline engine::Random& dice() { return engine::floorRandom(); }
float randomAngle();
const engine::Ref<engine::SceneObject>& pickTemplate(
    const Templates& list);  // the list must not be empty

engine::Int2 centreCell(const GenerationRoom& room);
bool isInOrBeside(const GenerationRoom& room, engine::Int2 cell);  // inside the room or next to it
bool isInHandMadeRoom(const Generation& floor, engine::Int2 cell);
// Heroes need time to look around before they meet anything.
bool isFarFromHeroes(const Generation& floor, engine::Int2 cell);
void occupyAround(Generation& floor, engine::Vec2 point);
// Returns the angle that turns a thing's left side to the first wall beside the cell, or nothing.
std::optional<float> wallAngle(const Floor& floor, engine::Int2 cell);
// Whether the cell can be blocked without separating the cells around it.
bool canBeWalkedRound(const Floor& floor, engine::Int2 cell);
// Returns free cells in front of walls, preferably walls without gaps. They are outside hand-made
// rooms, away from the start, and block no path. For caves, and for floors whose rooms have
// crumbled.
std::vector<Generation::WallPoint> freeWalls(const Generation& floor);
// The same for things that stand in the open: returns a small room around each free cell with space
// on all sides.
std::vector<GenerationRoom> clearings(const Generation& floor);
template <class T>
std::optional<T> pickFrom(const std::vector<T>& list) {
  return list.empty() ? std::optional<T>() : dice().pick(list);
}
// Whether something that shoots can hang there, with a wall behind it. It needs free space in
// front, which must not include the heroes' start.
bool mayShootFrom(const Generation& floor, engine::Vec2 point, float angle);
// Removes launchers from hand-made rooms if a corridor has opened the wall behind them.
void removeStrayLaunchers(const Generation& floor);
// Returns 0 to 1, in patches. The same for all floors with this depth and location.
float patchNoise(Generation& floor, engine::Int2 cell, int shift, int locationWeight = 2);
// Whether the cell has this surface. `number` is the index of the surface in the floor's list.
bool isInPatch(Generation& floor, const RandomGenTile& surface, engine::Int2 cell, int number,
               int locationWeight);
// Returns the tilemap on which this surface is drawn.
engine::Ref<engine::Tilemap> layerOf(Generation& floor, const RandomGenTile& surface);

// Spawns by template name, so that all players get the same. Null if no template has this name.
engine::Ref<engine::SceneObject> spawnByName(const engine::Ref<engine::SceneObject>& model,
                                             engine::Vec2 at, float angle = 0);

// Places a breakable thing of tier 1 to 3. The cell is occupied even if the lists are empty.
enum class InTheOpen { Stays, FallsWithWall };
void placeBreakable(Generation& floor, engine::Int2 cell, int tier, InTheOpen inTheOpen);

// Monsters
const Templates& monstersHere(Generation& floor);
enum class Wanderers { Never, Allowed };
struct PlacedMonster {
  engine::Ref<engine::SceneObject> object;  // has no level yet, and is not registered
  bool isWanderer = false;                  // a placeholder, which needs neither
};
PlacedMonster placeMonster(Generation& floor, engine::Int2 cell, Wanderers wanderers);
int fairLevel(Generation& floor, int level);  // limited on the story's first floor
void registerMonster(const engine::Ref<engine::SceneObject>& object);
// Replaces each placeholder by a monster of the location, or switches it off.
void resolve(const Generation& floor, const std::vector<engine::Ref<RandomMob>>& placeholders);

}  // namespace placing
