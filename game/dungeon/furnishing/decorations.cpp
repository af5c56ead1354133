/*
 * Scatters decorations over a built floor and paints its patches of special ground, water and wall
 * overlay. BuildDecorations first extends the list of cells to spare, then goes through the grid
 * once: Decorator may put a thing on a cell, and paintSurfaces lays its surfaces. PaintSurfaces
 * does just the painting, BuildDecorations_Editor just the placing. Things are drawn from the
 * shared dice, whereas patches depend on depth, surface number and cell, and can be painted again
 * with the same result. RandomObject stands apart and swaps itself for one weighted choice.
 */
#include "game/dungeon/furnishing/decorations.h"

#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/cell_at.h"
#include "game/net/custom_network.h"

RECORD(WeightedRandom_Object, item, value, weightOfChilds)
COMPONENT(RandomObject, objects, saveHierarchy, disableCurseEffect)
RECORD(RandomGenTile, chance, noise, customSpeed, surfaceType, tile, tile_minimap, showHeadOnly,
       customStepsParticles, stepsAfterExitTime, customStepsParticles_AfterExit, customStepSFX,
       overrideFloorTile)

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using placing::dice;
using placing::isInPatch;
using placing::layerOf;

// --- Choices by weight ---

std::optional<WeightedRandom_Object> WeightedRandom_Object::GetRandomItem(
    const std::vector<WeightedRandom_Object>& list) {
  // An entry that stands for its children is replaced by them, and each child gets the full
  // weight. An entry of 50 with three children counts 150 in the draw, three times as much as a
  // plain entry of 50.
  std::vector<WeightedRandom_Object> choices;
  for (const WeightedRandom_Object& entry : list)
    if (!entry.weightOfChilds) choices.push_back(entry);
  for (const WeightedRandom_Object& entry : list)
    if (entry.weightOfChilds && entry.item)
      for (SceneObject* child : entry.item->children())
        choices.push_back({Ref(child), entry.value});
  int total = 0;
  for (const WeightedRandom_Object& choice : choices) total += choice.value;
  // The upper end is excluded. With weights 50 and 30 the draw is 0 to 79; a draw of 60 becomes 10
  // after the first choice and -20 after the second, so the second wins. A weight of 0 can't turn
  // the draw negative, so such a choice is never taken.
  int draw = dice().range(0, total);
  for (const WeightedRandom_Object& choice : choices)
    if ((draw -= choice.value) < 0) return choice;
  // Reached with an empty list or with weights of 0 alone.
  return {};
}

// Puts the choice where the spot stands, at the same angle. An empty draw or a choice without an
// item leaves the place bare.
static void placeChoice(const RandomObject& spot) {
  const auto choice = WeightedRandom_Object::GetRandomItem(spot.objects);
  if (!choice || !choice->item) return;
  const SceneObject& own = spot.object();
  const auto placed = CustomNetwork::Instantiate(choice->item, own.position(), own.angle());
  if (!placed) return;
  // The new parent is that of the spot, not the spot itself, because created() destroys the spot
  // right afterwards and its children would go with it.
  if (spot.saveHierarchy) placed->setParent(own.parent());
  if (const auto curse = placed->get<UO_Component_CursedAltar>(); curse && spot.disableCurseEffect)
    curse->DisableCurse();
}

void RandomObject::created() {
  // Online, only the server draws, or each peer would get a different thing. Offline, the first
  // test already decides, so GameManager::Instance may be null.
  if (!GameManager::isOnline() || GameManager::Instance->IsServer()) placeChoice(*this);
  // The spot goes on guests too, and also when nothing was placed.
  engine::destroy(Ref(&object()));
}

// --- Things ---

namespace {

// Decorator finds its root by this name and ClearDecorations destroys it by the same name. With
// another spelling, a root that already exists would no longer be found.
constexpr const char* rootName = "Decortations Root";

// Places things for one pass over a floor. It holds a reference to the floor, so it must not
// outlive it.
class Decorator {
 public:
  // Takes over a root that is already there, so that repeated passes collect their things in one
  // place.
  explicit Decorator(Generation& floor) : floor_(floor), root_(floor.object().child(rootName)) {
    if (!root_) root_ = engine::createObject(rootName, &floor.object());
  }

  // With a wall beside the cell, 7 of 10 things go on the wall; all others go on the floor. A
  // usable object takes the place of a wall decoration, and only then is the cell marked as
  // occupied. With `decorsOnly`, the chance for a usable object isn't even rolled.
  void decorate(Int2 cell, bool decorsOnly) {
    if (std::ranges::count(floor_.ignoreDecorationsList, cell)) return;
    const bool prefersWall = dice().shareChance(0.7f);
    const auto wall = placing::wallAngle(*floor_.floor, cell);
    if (!prefersWall || !wall) return placeOnFloor(cell);
    if (decorsOnly || !rollUsable(cell)) return placeOnWall(floor_.decorOnWalls, cell, *wall);
    placeOnWall(floor_.UsableObjectsOnWalls, cell, *wall);
    floor_.occupy(cell);
  }
  // The index -1 makes CreateOnWall draw a template itself, and `true` makes it register the thing
  // under the wall cell behind it.
  void placeOnWall(const placing::Templates& list, Int2 cell, float angle) {
    keep(floor_.CreateOnWall(list, cell, angle, true, -1));
  }
  void placeOnFloor(Int2 cell) {
    if (floor_.decorations.empty()) return;
    const auto& model = placing::pickTemplate(floor_.decorations);
    // Whole coordinates are the centres of cells, so a shift of at most half a cell leaves the
    // thing in its own cell.
    const Vec2 aside{dice().range(-0.5f, 0.5f), dice().range(-0.5f, 0.5f)};
    keep(engine::spawn(model, {Vec2(cell) + aside}));
  }

 private:
  bool rollUsable(Int2 cell) const {
    if (floor_.UsableObjectsOnWalls.empty()) return false;
    const GenerationRoom* room = floor_.TileFromRoom(cell.x, cell.y);
    // The search through all doors comes last, so it runs only for cells that have passed every
    // cheaper test. Hand-made rooms get no usable objects here.
    return (!room || !room->manualRoom) &&
           dice().shareChance(floor_.ChanceOfUsableObjectsOnWalls) &&
           !floor_.GetOccupied(cell.x, cell.y) && !isBesideDoor(cell);
  }
  // The closed door would take most presses that are meant for a usable object there.
  static bool isBesideDoor(Int2 cell) {
    return std::ranges::any_of(engine::findAll<UO_Door>(), [&](const auto& door) {
      // Seen from a door at the centre of its cell, straight neighbours are 1 away, diagonal ones
      // about 1.41 and the next cells 2, so 1.5 takes in just the eight cells around it.
      return distance(Vec2(door->object().position()), Vec2(cell)) < 1.5f;
    });
  }
  void keep(const Ref<SceneObject>& thing) const {
    // `thing` is empty if the list had no templates. Online, things keep the parent they were
    // created with.
    if (thing && !GameManager::isOnline()) thing->setParent(root_);
  }

  Generation& floor_;
  Ref<SceneObject> root_;
};

// --- Surfaces ---

}  // namespace

// A cell belongs to a patch if it passes its own roll against `noise` and the patch noise there is
// below `chance`. Callers that pass the same number, weight and cell on the same depth get the
// same answer.
bool placing::isInPatch(Generation& floor, const RandomGenTile& surface, Int2 cell, int number,
                        int locationWeight) {
  // Each cell has its own dice, so that pools have the same edges on a resumed floor.
  const auto seed = std::uint64_t(floor.CurrentDeep()) << 48 | std::uint64_t(number) << 40;
  // Depth, number, x and y each have their own bits of the seed. The masks matter for negative
  // coordinates: -1 becomes 0xFFFF, while unmasked it would set all the higher bits and wipe out
  // depth and number.
  engine::Random own(seed | std::uint64_t(cell.x & 0xFFFF) << 16 | std::uint64_t(cell.y & 0xFFFF));
  // `noise` frays a patch: at 0.2, about a fifth of its cells are left out.
  return own.unit() > surface.noise &&
         placing::patchNoise(floor, cell, 5 * number, locationWeight) < surface.chance;
}

Ref<engine::Tilemap> placing::layerOf(Generation& floor, const RandomGenTile& surface) {
  // The order of the tests decides: water goes to its own layer even with `overrideFloorTile`, and
  // that flag in turn goes before the surface type.
  if (surface.surfaceType == FloorSurfaceTypes::Water)
    return floor.gridController->tilemap_waterLayer();
  if (surface.overrideFloorTile) return floor.tilemap_Floor;
  return surface.surfaceType == FloorSurfaceTypes::Ground
             ? floor.gridController->tilemap_floorOverlay()
             : floor.gridController->tilemap_speedModifier();
}

namespace {

// Doesn't stop at the first match. Where patches overlap on one layer, the later surface in the
// list replaces the earlier one.
void paintGround(Generation& floor, Int2 cell) {
  for (int i = 0; i < int(floor.randomTile.size()); ++i) {
    const RandomGenTile& surface = floor.randomTile[std::size_t(i)];
    if (!isInPatch(floor, surface, cell, i, 2)) continue;
    layerOf(floor, surface)->set(cell, surface.tile);
    // Bridges keep their own look on the minimap, although the surface below them is painted.
    if (!surface.tile_minimap || std::ranges::count(floor.bridgeTiles, cell)) continue;
    // The cell may be a wall beside the floor. Its minimap tile is then put aside instead of
    // shown.
    if (floor.floor->TileEquals(cell.x, cell.y, TileTypes::floor))
      floor.tilemap_Minimap->set(cell, surface.tile_minimap);
    else
      floor.tilesUnderWallsCache[cell] = surface.tile_minimap;
  }
}

// Works as paintGround does, but with location weight 3, on the overlay of the walls, and without
// the minimap.
void paintWall(Generation& floor, Int2 cell) {
  for (int i = 0; i < int(floor.randomTile_wallsLayer.size()); ++i) {
    const RandomGenTile& surface = floor.randomTile_wallsLayer[std::size_t(i)];
    if (isInPatch(floor, surface, cell, i, 3))
      floor.gridController->tilemap_wallsOverlay()->set(cell, surface.tile);
  }
}

// Paints a cell as it was when the floor was built, so that a restored floor looks as it was left.
void paintSurfaces(Generation& generator, const Floor& built, Int2 cell) {
  const TileTypes kind = built.GetTile(cell.x, cell.y);
  if (!generator.randomTile.empty() &&
      (kind == TileTypes::floor || built.HasNeighbour(cell.x, cell.y, TileTypes::floor))) {
    // Leaves the cell altogether, so a reserved cell gets no wall overlay either.
    if (generator.IsReservedManualOverlayCell(cell.x, cell.y)) return;
    paintGround(generator, cell);
  }
  const bool isWall = kind == TileTypes::wall || kind == TileTypes::empty;
  // Asks the present floor as well as the built one. A wall that has been dug away since then was
  // a wall when built but is floor now, so it gets its ground and no wall overlay.
  if (isWall && !generator.floor->TileEquals(cell.x, cell.y, TileTypes::floor))
    paintWall(generator, cell);
}

// A floor has only one speed layer. Its first special surface sets how the layer acts.
void setUpSpeedLayer(Generation& floor) {
  const auto surface = std::ranges::find_if(floor.randomTile, [](const RandomGenTile& tile) {
    return tile.surfaceType != FloorSurfaceTypes::Ground;
  });
  // Without a special surface the layer keeps the settings it has.
  if (surface == floor.randomTile.end()) return;
  const auto layer = floor.gridController->tilemap_speedModifier();
  if (const auto speed = layer->object().get<TilemapTrigger_CustomMoveSpeed>()) {
    // A factor of 1 means normal speed, so the custom speed stays off.
    speed->useCustomSpeed = surface->customSpeed != 1;
    speed->customSpeed = surface->customSpeed;
    speed->surfaceType = surface->surfaceType;
    speed->customStepSounds = surface->customStepSFX;
  }
  if (const auto look = layer->object().get<TilemapTrigger_CustomAppearance>()) {
    look->showHeadOnly = surface->showHeadOnly;
    look->customStepsParticles = surface->customStepsParticles;
    look->stepsAfterExitTime = surface->stepsAfterExitTime;
    look->customStepsParticles_AfterExit = surface->customStepsParticles_AfterExit;
  }
}

// Keeps decorations in hand-made rooms off the furniture, and off pools, which are painted later.
void spareHandMadeRooms(Generation& floor) {
  for (const auto& room : floor.rooms) {
    if (!room->manualRoom) continue;
    for (const auto& thing : room->manualRoom->object().getAllInChildren<Container>()) {
      const Vec2 at = thing->object().position();
      // Decorator merely asks whether a cell is in the list, so a cell that is added twice does no
      // harm there.
      floor.ignoreDecorationsList.push_back(cellAt(at));
    }
    // An overlay tile holds x and y counted from the room's corner, and in z an index into
    // `overlayTiles`. In a room with x1 = 10, x = 2 means cell 12. An index outside the list is
    // passed over.
    const auto& tiles = room->manualRoom->overlayTiles;
    for (const auto& [x, y, z] : room->manualRoom->customOverlayTiles)
      if (z >= 0 && z < int(tiles.size()) &&
          tiles[std::size_t(z)]->type == QD_Tile::QD_TileType::movementObstacle)
        floor.ignoreDecorationsList.push_back({room->x1 + x, room->y1 + y});
  }
}

}  // namespace

// --- The whole floor ---

void Generation::BuildDecorations(bool decorsOnly) {
  // Has to come before the loop, because Decorator skips the cells that this adds.
  spareHandMadeRooms(*this);
  Decorator decorator(*this);
  const Floor built = floor->beforeDigging();
  for (int x = 0; x < sizeX; ++x)
    for (int y = 0; y < sizeY; ++y) {
      // Things go by the floor as it is now, about 21 on 100 floor cells, while surfaces go by the
      // floor as built.
      if (floor->TileEquals(x, y, TileTypes::floor) && dice().shareChance(0.21f))
        decorator.decorate({x, y}, decorsOnly);
      paintSurfaces(*this, built, {x, y});
    }
  setUpSpeedLayer(*this);
}

// The surfaces depend only on the place and its depth, so guests get those of the host without
// being sent any.
void Generation::PaintSurfaces() {
  // Set before any painting, because the depth is part of the seed in isInPatch. A wrong depth
  // would give other patches than the host has.
  if (GameManager::Instance) _curDeep = GameManager::Instance->curDungLvl;
  // Cells in this list already have a tile of their own, which painting would cover.
  const std::vector<PaintedTile>& told = floor->customTilesList;
  const Floor built = floor->beforeDigging();
  for (int x = 0; x < sizeX; ++x)
    for (int y = 0; y < sizeY; ++y)
      if (std::ranges::none_of(told, [&](const auto& tile) { return tile.x == x && tile.y == y; }))
        paintSurfaces(*this, built, {x, y});
  setUpSpeedLayer(*this);
}

// Goes by the painted tiles, because a place made in the editor has no cells.
void Generation::BuildDecorations_Editor(float chance) {
  // The order gives the angle: the index times 90 is the angle at which CreateOnWall has the wall
  // on that side, so left is 0, below 90, right 180 and above 270.
  constexpr Int2 sides[] = {{-1, 0}, {0, -1}, {1, 0}, {0, 1}};
  Decorator decorator(*this);
  const auto [min, size] = tilemap_Floor->usedCells();
  for (int x = min.x; x < min.x + size.x; ++x)
    for (int y = min.y; y < min.y + size.y; ++y) {
      const Int2 cell{x, y};
      if (!tilemap_Floor->has(cell) || !dice().shareChance(chance)) continue;
      // The first side without a tile counts as the wall. A corner cell that is open to the left
      // and below gets angle 0.
      const auto wall =
          std::ranges::find_if(sides, [&](Int2 side) { return !tilemap_Floor->has(cell + side); });
      if (wall == std::end(sides))
        decorator.placeOnFloor(cell);
      else
        decorator.placeOnWall(decorOnWalls, cell, float(90 * (wall - sides)));
    }
}

// Takes everything under the root with it. The next Decorator creates a new root.
void Generation::ClearDecorations() { engine::destroy(object().child(rootName)); }

// Counts a margin of one cell as part of the room: x1 = 5 and x2 = 9 accept x from 4 to 10. Where
// margins overlap, the first room in the list wins. The result still belongs to `rooms`, and is
// null outside all rooms.
Generation::Room* Generation::TileFromRoom(int x, int y) {
  for (const auto& room : rooms)
    if (x >= room->x1 - 1 && x <= room->x2 + 1 && y >= room->y1 - 1 && y <= room->y2 + 1)
      return room.get();
  return nullptr;
}
