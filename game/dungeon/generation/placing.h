#pragma once

#include <optional>
#include <vector>

#include "engine/core/random.h"
#include "game/dungeon/generation/generation.h"

// What the steps share that put things on a floor.
namespace placing {

using Templates = std::vector<engine::Ref<engine::SceneObject>>;

inline engine::Random& dice() { return engine::floorRandom(); }
float anyAngle();
const engine::Ref<engine::SceneObject>& any(const Templates& list);  // of a list that is not empty

engine::Int2 centreCell(const GenerationRoom& room);
bool isAround(const GenerationRoom& room, engine::Int2 cell);  // inside it or beside it
bool isInHandMadeRoom(const Generation& floor, engine::Int2 cell);
// Heroes get time to look around before they meet anything.
bool isFarFromHeroes(const Generation& floor, engine::Int2 cell);
void occupyAround(Generation& floor, engine::Vec2 point);
// Turns a thing with its back, its left side, to the first wall beside the cell. None: no wall.
std::optional<float> wallAngle(const Floor& floor, engine::Int2 cell);
// Whoever comes from one side of the cell gets to all others without it.
bool canBeWalkedRound(const Floor& floor, engine::Int2 cell);
// Free cells before walls, whole ones if there are any, outside hand-made rooms and away from where
// heroes arrive. What is put there closes no way. For floors whose rooms have crumbled, or are
// caves.
std::vector<Generation::WallPoint> freeWalls(const Generation& floor);
// Likewise for what stands in the open: round each cell with space on all sides.
std::vector<GenerationRoom> clearings(const Generation& floor);
template <class T>
std::optional<T> anyOf(const std::vector<T>& list) {
  return list.empty() ? std::optional<T>() : dice().pick(list);
}
// Whether something that shoots can hang there, with a wall at its back: it needs a lane, which
// must not cross the place where heroes arrive.
bool mayShootFrom(const Generation& floor, engine::Vec2 point, float angle);
// From hand-made rooms, whose walls a way may have opened.
void removeStrayLaunchers(const Generation& floor);
// Patches that are the same on all floors of one depth and location; 0 to 1.
float patchNoise(Generation& floor, engine::Int2 cell, int shift, int locationWeight = 2);
// Whether the surface of this number in its list lies on the cell, and where it is painted.
bool isInPatch(Generation& floor, const RandomGenTile& surface, engine::Int2 cell, int number,
               int locationWeight);
engine::Ref<engine::Tilemap> layerOf(Generation& floor, const RandomGenTile& surface);

// By its name, so that peers make the same; none when no template has it.
engine::Ref<engine::SceneObject> byName(const engine::Ref<engine::SceneObject>& model,
                                        engine::Vec2 at, float angle = 0);

// A thing that blows break, of tier 1 to 3. The cell is taken even when the lists are empty.
enum class InTheOpen { Stays, FallsWithWall };
void breakable(Generation& floor, engine::Int2 cell, int tier, InTheOpen inTheOpen);

// Monsters
const Templates& monstersHere(Generation& floor);
enum class Wanderers { Never, Allowed };
struct PlacedMonster {
  engine::Ref<engine::SceneObject> object;  // it has no level yet and is not registered
  bool isWanderer = false;                  // a placeholder, which looks after itself
};
PlacedMonster monster(Generation& floor, engine::Int2 cell, Wanderers wanderers);
int fairLevel(Generation& floor, int level);  // the story's first floor has limits
void registerMonster(const engine::Ref<engine::SceneObject>& object);
// Each becomes a monster of the location, or is switched off.
void resolve(const Generation& floor, const std::vector<engine::Ref<RandomMob>>& placeholders);

}  // namespace placing
