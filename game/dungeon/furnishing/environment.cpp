// Part of Generation: the furniture of rooms, altars, things on walls, and the chests of dead ends.
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/lists.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/container.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/static_objects.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using placing::dice;
using placing::Templates;
using Room = GenerationRoom;
using RoomSecret = GenerationRoomSecret;

// --- Plain rooms ---

namespace {

// Below 400 the tier is always 1. From 400 on, half are tier 1 and the rest tier 2. From 1200 on,
// a quarter of that rest becomes tier 3, which makes 50%, 37.5% and 12.5%.
int tierFor(int danger) {
  if (danger < 400 || dice().shareChance(0.5f)) return 1;
  return danger >= 1200 && dice().unit() >= 0.75f ? 3 : 2;
}

void furnishPlainRoom(Generation& floor, Room& room) {
  using placing::InTheOpen;
  // x2 and y2 are the first cells outside the room. About 7 of 100 free cells get a breakable
  // thing.
  for (int x = room.x1; x < room.x2; ++x)
    for (int y = room.y1; y < room.y2; ++y) {
      if (floor.GetOccupied(x, y) || !dice().shareChance(0.07f)) continue;
      const int tier = tierFor(room.price);
      // Things of tier 3 are the exception that stays when a wall goes.
      placing::placeBreakable(floor, {x, y}, tier,
                              tier == 3 ? InTheOpen::Stays : InTheOpen::FallsWithWall);
      ++room.containersCount;
    }
}

// --- Hand-made rooms ---

// Objects that a room shows only if a side has no door, or only if it has one.
struct DoorObjects {
  // These refer to lists of the room itself, so they are valid only as long as the room is.
  const Templates &without, &with;
};
DoorObjects objectsAt(const PalaceRoom& room, RoomSides side) {
  switch (side) {
    case RoomSides::n:
      return {room.disable_IfDoorNorth, room.enable_IfDoorNorth};
    case RoomSides::e:
      return {room.disable_IfDoorEst, room.enable_IfDoorEst};
    case RoomSides::s:
      return {room.disable_IfDoorSouth, room.enable_IfDoorSouth};
    default:
      return {room.disable_IfDoorWest, room.enable_IfDoorWest};
  }
}

// The side with the dead-end chest isn't among the neighbours, so fitToDoors wouldn't open it.
// This hides what would block it, but doesn't show the objects of a real door.
void clearWayToChest(const Room& room) {
  if (room.chestDoor && room.manualRoom->disableObjectNearDeadEnd)
    setAllActive(objectsAt(*room.manualRoom, *room.chestDoor).without, false);
}

void fitToDoors(const Room& room) {
  clearWayToChest(room);
  for (RoomSides side : {RoomSides::n, RoomSides::s, RoomSides::w, RoomSides::e}) {
    // A side without a door keeps its objects as the template has them.
    if (!std::ranges::count(room.neighbourDirections, side)) continue;
    const auto [without, with] = objectsAt(*room.manualRoom, side);
    setAllActive(without, false);
    setAllActive(with, true);
  }
}

// Takes the hidden zone's content out of the room's copy, because it is shown separately.
void prepareHiddenZone(Generation& floor, const Room& room, PalaceRoom& copy) {
  if (!copy.hiddenZoneGo) return;
  // What replaces the zone is shown exactly when the zone isn't hidden.
  if (copy.zoneIfNotHidden) copy.zoneIfNotHidden->setActive(!room.hasHiddenZone);
  if (!room.hasHiddenZone) return engine::destroy(copy.hiddenZoneGo);
  // Looks for the secret room that was made from the same template and has no content yet. This
  // works only while `room.manualRoom` is still the template, so copyRoom replaces it afterwards.
  const auto zone = std::ranges::find_if(floor.secretRoomsArray, [&](const auto& other) {
    return other.get() != &room && other->manualRoom == room.manualRoom && !other->contentRoot;
  });
  if (zone != floor.secretRoomsArray.end()) (*zone)->contentRoot = copy.hiddenZoneGo;
  // Moved up to the holder, so that the zone can be switched apart from the rest of the room.
  copy.hiddenZoneGo->setParent(copy.object().parent());
  copy.hiddenZoneGo->setActive(false);
}

void rollObjects(const PalaceRoom& copy) {
  for (const auto& [item, percent, forChildren] : copy.ObjectsWithChance) {
    if (!item) continue;
    // Each child is rolled by itself, and may be switched on as well as off.
    if (forChildren)
      for (SceneObject* child : item->children())
        child->setActive(dice().percentChance(float(percent)));
    else if (item->isActive())
      item->setActive(dice().percentChance(float(percent)));
  }
}

template <class T>
std::vector<Ref<T>> allBelow(const SceneObject& root) {
  // Inactive objects have to be included, because the whole copy is inactive while it is prepared.
  return root.getAllInChildren<T>(SceneObject::Inactive::Include);
}

template <class... Shared>
void shareWithPeers(const SceneObject& copy) {
  // Marks the components while the copy is still inactive, so that the flags are set when copyRoom
  // activates it.
  const auto share = [](const auto& components) {
    for (const auto& component : components) component->instantiateOnAwake = true;
  };
  (share(allBelow<Shared>(copy)), ...);
  for (const auto& creature : allBelow<CreatureNetController>(copy))
    if (const auto ai = creature->get<AIController>()) ai->autoAddToGM = true;
}

// gatherMonsters runs later and doesn't ask for inactive objects, so the spots of a character room
// stay out of its lists.
void switchOffPlaceholders(const SceneObject& copy) {
  for (const auto& spot : allBelow<RandomMob>(copy)) spot->object().setActive(false);
  for (const auto& spot : allBelow<MobFloorPoint>(copy)) spot->object().setActive(false);
}

// Spots for monsters are collected for the whole floor and filled elsewhere. Monsters that already
// stand in the room are added to the game only if the room asks for it, and a character room also
// keeps its own list of them.
void gatherMonsters(Generation& floor, Room& room) {
  const SceneObject& copy = room.manualRoom->object();
  std::ranges::copy(copy.getAllInChildren<RandomMob>(),
                    std::back_inserter(floor.randomMobsTempList));
  std::ranges::copy(copy.getAllInChildren<MobFloorPoint>(),
                    std::back_inserter(floor.floorMobsTempList));
  if (!room.manualRoom->autoAddEnemies) return;
  for (const auto& mob : copy.getAllInChildren<Mob>()) {
    if (GameManager::Instance) GameManager::Instance->AddMob(mob->get<AIController>(), true);
    if (room.characterRoom) room.monstersList.push_back(&mob->object());
  }
}

void layGround(Generation& floor, const Room& room) {
  const PalaceRoom& model = *room.manualRoom;
  Ref<QD_Tile_Asset> fill;  // only offline: guests have already received the floor
  // A single tile is taken without using the dice.
  if (const auto& tiles = model.overlayTiles;
      model.overlayRandomFill && !tiles.empty() && !GameManager::isOnline())
    fill = tiles.size() == 1 ? tiles[0] : dice().pick(tiles);
  // Covers the room and one cell of wall around it: x1 = 5 and x2 = 9 run from 4 to 9, because x2
  // is already the wall.
  for (int x = room.x1 - 1; x <= room.x2; ++x)
    for (int y = room.y1 - 1; y <= room.y2; ++y) {
      // `own` counts from the room's corner, as the template's lists do.
      const Int2 cell{x, y}, own = cell - Int2{room.x1, room.y1};
      const bool inside = room.contains(cell);
      if (inside && !std::ranges::count(model.emptyTiles, own)) {
        if (model.GetHiddenZoneTile(own.x, own.y) == TileTypes::floor)
          floor.floor->SetTile(x, y, TileTypes::floor);
        // The cell is occupied even if it doesn't become floor, so that nothing random is put into
        // a hand-made room. The cells in `emptyTiles` stay free.
        floor.occupy(cell);
      }
      // Cells of the wall are filled only if the room wants it. The noise leaves gaps in the fill,
      // more of them with a lower fill chance.
      if (fill && (inside || model.roomOverlayInclude_walls) &&
          placing::patchNoise(floor, cell, 64) < model.roomOverlayInclude_fillChance)
        floor.DrawTile(x, y, fill, inside, true);
    }
}

// Copies the room's template. The copy stays inactive until it is complete. In a secret room, it
// stays inactive until the room is found, so that nothing in it is seen, heard or counted.
Ref<SceneObject> copyRoom(Generation& floor, Room& room) {
  const bool isSecret = dynamic_cast<RoomSecret*>(&room);
  // Whole coordinates are the centres of cells, and x2 and y2 lie outside the room, so its middle
  // is half a cell below that of its bounds.
  const Vec2 centre = room.Center() - Vec2{0.5f, 0.5f};
  const auto holder = engine::createObject("ManualRoom");
  holder->position(centre);
  holder->setActive(false);
  const Ref<PalaceRoom> copy = engine::spawn(room.manualRoom, {centre}, holder);
  prepareHiddenZone(floor, room, *copy);
  // From here on the room refers to its copy. The steps below switch objects on and off, which
  // must not touch the shared template.
  room.manualRoom = copy;
  fitToDoors(room);
  // Comes after fitToDoors, because it leaves alone what that has switched off.
  rollObjects(*copy);
  if (room.characterRoom) switchOffPlaceholders(copy->object());
  for (const auto& chest : allBelow<RandomChest>(copy->object()))
    if (chest) chest->Initialize();
  // Searches from the holder instead of the copy, because prepareHiddenZone may have moved the
  // hidden zone out of the copy, and its monsters need their level, too.
  if (copy->autoAddEnemies)
    for (const auto& mob : allBelow<Mob>(*holder)) Generation::ApplyManualRoomMobLevel(*mob, *copy);
  if (GameManager::isOnline())
    shareWithPeers<ContainerNetworkController, StaticNetworkObject, ArrowNetController,
                   CreatureNetController>(copy->object());
  // Switched off before the holder is switched on, or the secret room would be active for a
  // moment.
  if (isSecret) copy->object().setActive(false);
  holder->setActive(true);
  // A secret room gets no monsters, doors or ground at this point.
  if (isSecret) return &copy->object();

  gatherMonsters(floor, room);
  for (const auto& door : copy->object().getAllInChildren<DoorLeaf>()) {
    // A guarded room next to this one may already have a door here. Only one of them would open.
    for (const auto& other : engine::findAll<DoorLeaf>())
      if (other != door && other->cell() == door->cell()) engine::destroy(Ref(&other->object()));
    floor.occupy(door->cell());
  }
  using enum PalaceRoom::SecretTypes;
  // Ground is laid only for these two types of room.
  if (copy->_secretType == empty || copy->_secretType == chest_Part) layGround(floor, room);
  return &copy->object();
}

}  // namespace

// `rootObject` is the copy of a hand-made room. For a plain room it is empty, because its things
// have no common root.
void Generation::BuildEnvironment(Room& room, Ref<SceneObject>& rootObject) {
  rootObject = {};
  if (room.manualRoom)
    rootObject = copyRoom(*this, room);
  else
    furnishPlainRoom(*this, room);
}

// --- Altars and walls ---

namespace {

// Looks for a side of the room that is wall without gaps. Returns the cell in front of its middle,
// moved by `offset` towards the wall, and an angle that turns a thing's left side to the wall.
std::optional<Generation::WallPoint> findWall(const Generation& floor, const Room& room,
                                              float offset) {
  // Candidates are the middle cells along the four sides. The upper and right ones subtract 1,
  // because y2 and x2 already belong to the wall.
  const auto [cx, cy] = placing::centreCell(room);
  const struct {
    Int2 cell, outward;
    float angle;
  } sides[] = {{{cx, room.y2 - 1}, {0, 1}, 270},
               {{room.x2 - 1, cy}, {1, 0}, 180},
               {{cx, room.y1}, {0, -1}, 90},
               {{room.x1, cy}, {-1, 0}, 0}};
  const auto isWall = [&](Int2 cell) {
    return floor.floor->TileEquals(cell.x, cell.y, TileTypes::wall);
  };
  // Sides are drawn with repetition. If just one of the four fits, all 30 draws miss it with a
  // chance of 0.75^30, about 0.02%.
  for (int draw = 0; draw < 30; ++draw) {
    const auto& [cell, outward, angle] = sides[dice().range(0, 4)];
    // Swapping x and y gives the direction along the wall: (0, 1) becomes (1, 0). The wall cell
    // and both its neighbours along the wall must be wall.
    const Int2 wall = cell + outward, along{outward.y, outward.x};
    if (isWall(wall) && isWall(wall - along) && isWall(wall + along) &&
        !floor.GetOccupied(cell.x, cell.y))
      return Generation::WallPoint{Vec2(cell) + Vec2(outward) * offset, angle};
  }
  return {};
}

}  // namespace

// Places one altar at most, standing in the middle or on a wall, by a coin toss if there are
// templates for both. If the toss asks for a wall altar while the game is online or the floor is
// not deep enough, the room gets none.
void Generation::BuildAltars(Room& room) {
  if (!Altars.empty() && (AltarsOnWall.empty() || dice().shareChance(0.5f))) {
    // Held by value, because the entry is removed from the list below.
    const Ref<SceneObject> model = placing::pickTemplate(Altars);
    const Int2 cell{engine::toIntNearest(room.centerX()), engine::toIntNearest(room.centerY())};
    placing::spawnByName(model, cell);
    placing::occupyAround(*this, cell);
    // Each template of a standing altar is used once.
    Altars.erase(std::ranges::find(Altars, model));
    return;
  }
  if (GameManager::isOnline() || AltarsOnWall.empty() || CurrentDeep() < minAltarOnWallFloor)
    return;
  const Ref<SceneObject> model = placing::pickTemplate(AltarsOnWall);
  // Prefers a wall of this room, and otherwise takes any free wall of the floor.
  auto point = findWall(*this, room, 0);
  if (!point) point = placing::pickFrom(placing::freeWalls(*this));
  if (!point) return;
  placing::spawnByName(model, point->position, point->angle);
  // Removes all templates of that name. `model` must not refer into the list, because its name is
  // compared while entries move.
  std::erase_if(AltarsOnWall,
                [&](const auto& other) { return other->templateName() == model->templateName(); });
  placing::occupyAround(*this, point->position);
}

void Generation::GetGoodWall(const Room& room, Vec2& position, float& angle, float offset) {
  // Without a suitable wall, the caller receives the values of an empty WallPoint.
  const WallPoint point = findWall(*this, room, offset).value_or(WallPoint{});
  position = point.position;
  angle = point.angle;
}

// A negative index draws a template by weightless or weighted choice as pickTemplate does it, and
// an index past the end throws. The result is empty if there are no templates or nothing could be
// created.
Ref<SceneObject> Generation::CreateOnWall(const Templates& array, Vec2 position, float angle,
                                          bool onWallObject, int arrayIndex) {
  if (array.empty()) return {};
  const auto& model =
      arrayIndex < 0 ? placing::pickTemplate(array) : array.at(std::size_t(arrayIndex));
  const auto placed = CustomNetwork::Instantiate(model, position, angle);
  if (!placed || !onWallObject) return placed;
  // Brings the angle into the range from 0 to 360: -90 becomes 270, and 450 becomes 90.
  const float turn = angle - 360 * std::floor(angle / 360);
  const Vec2 behind = turn == 90    ? Vec2{0, -1}
                      : turn == 180 ? Vec2{1, 0}
                      : turn == 270 ? Vec2{0, 1}
                                    : Vec2{-1, 0};
  // The thing stands in front of the wall but is registered under the wall's cell. At 270 the wall
  // is above, so a thing at (4, 7) is listed under (4, 8).
  TryAddObjectToPosCache(position + behind, placed);
  return placed;
}

void Generation::TryAddObjectToPosCache(Vec2 position, Ref<SceneObject> object) {
  // The cache is optional, and without it nothing is recorded.
  if (!objectsOnWallCache) return;
  const Int2 cell{engine::toIntFloor(position.x), engine::toIntFloor(position.y)};
  (*objectsOnWallCache)[cell].push_back(object);
}

// --- Dead ends. A chest's direction is where it looks, away from its door. ---

void Generation::CreateDeadEndChestFunction(Room& room, bool secret) {
  const PalaceRoom* model = room.manualRoom.get();
  // A dead end has exactly one neighbour. Rooms with more, or without a chest in their template,
  // get none.
  if (!model || room.neighbourDirections.size() != 1 || !model->chestIfDeadEnd) return;
  const RoomSides entrance = room.neighbourDirections[0];
  // A negative offset means that the template has no door on that side. The side opposite the
  // entrance is preferred, and the chest there looks towards the entrance.
  if (model->doorOffset(GetOppositeDirection(entrance)) >= 0)
    return CreateChestFromWall(room, entrance, secret);
  // Holds directions of view, not sides: a possible door in the west is stored as east.
  std::vector<RoomSides> others;
  for (RoomSides door : {RoomSides::n, RoomSides::e, RoomSides::s, RoomSides::w})
    if (door != entrance && model->doorOffset(door) >= 0)
      others.push_back(GetOppositeDirection(door));
  if (!others.empty())
    CreateChestFromWall(room, others.size() == 1 ? others[0] : dice().pick(others), secret);
}

void Generation::CreateChestFromWall(Room& room, RoomSides dir, bool secret) {
  // Must keep the order of RoomSides, because the side serves as the index.
  constexpr Int2 outwards[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};  // by side
  const PalaceRoom& model = *room.manualRoom;
  const RoomSides side = GetOppositeDirection(dir);
  const Int2 out = outwards[int(side)], door = GetDoorPoint(room, side), outer = door + out;
  // The niche needs solid ground. If the door cell or the one behind it is already open or hidden,
  // the chest would stand in another passage, so none is placed.
  if (floor->TileEqualsOrHidden(door.x, door.y, TileTypes::floor) ||
      floor->TileEqualsOrHidden(outer.x, outer.y, TileTypes::floor) ||
      floor->TileEquals(door.x, door.y, TileTypes::destr))
    return;

  CreateChestFromWall(door.x, door.y, model.chestIfDeadEnd, dir, secret);
  RoomSecret* record = secret ? dynamic_cast<RoomSecret*>(&room) : nullptr;
  if (record) {
    // The call above has just added the chest as the last instanced object. Anything added in
    // between would be moved in its place.
    if (record->contentRoot) _instancedObjects.back()->setParent(record->contentRoot);
    // The cells of the niche belong to the secret room, like those that `widen` adds.
    record->secretTiles.push_back(door);
  }
  if (model.deadEndWideMod) {
    const auto widen = [&](Int2 cell) {
      floor->SetTile(cell.x, cell.y, secret ? TileTypes::hidden : TileTypes::floor);
      if (record) record->secretTiles.push_back(cell);
    };
    // For a door in the upper or lower wall, this is (1, 0); for one at the sides, (0, 1).
    const Int2 along{std::abs(out.y), std::abs(out.x)};
    const int offset = model.doorOffset(side);
    // At offset 0 the door is at the end of the wall, with no cell of the room before it.
    if (offset > 0) widen(door - along);
    if (offset < (along.x ? model.sizeX : model.sizeY - 1)) widen(door + along);
  }
  // A template is shared by all floors. It stays unchanged, and the room's copy is changed later.
  room.chestDoor = side;
  // If the room is still a template, fitToDoors does this later on its copy, by means of
  // `chestDoor`.
  if (!model.object().isTemplate()) clearWayToChest(room);
}

void Generation::CreateChestFromWall(int x, int y, Ref<SceneObject> chest, RoomSides dir,
                                     bool secret) {
  // Follows the order of RoomSides, like `outwards` in the other overload.
  constexpr float angles[] = {270, 180, 90, 0};  // by direction
  floor->SetTile(x, y, secret ? TileTypes::hidden : TileTypes::floor);
  // Marks the niche as taken, so that nothing else is placed on the chest.
  occupy({x, y});
  const auto placed = engine::spawn(chest, {Vec2(Int2{x, y}), angles[int(dir)]});
  // Has to stay the last entry until the other overload has read it back.
  _instancedObjects.push_back(placed);
  const auto script = GameManager::Instance ? GameManager::Instance->locationManager : nullptr;
  // A chest in a secret room is already hidden, so heroes get it by finding the room.
  if (script && !secret &&
      script->secretChestType == LocationManager::SecretChestTypes::InDeadEnd &&
      placed->getInChildren<Container>())
    script->secretChest = placed;
}
