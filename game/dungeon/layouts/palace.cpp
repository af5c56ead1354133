/*
 * Builds a floor out of hand-made room templates joined at their doors. GeneratePalaceVoid sizes
 * the grids and starts the room loop, which places one room near the middle and then tries to
 * attach a template to the free doors of randomly picked rooms. An accepted template is copied,
 * carved into the floor map, linked with its source in both directions and joined to it by a short
 * strip of floor that may hold doors. Generate then normalises and builds the map, and last places
 * the hero and the stairs. The gap between two rooms travels from TryGenerateNeighbour to
 * GenerateRoom through GenerManager->roomsOffset.
 */
#include "game/dungeon/layouts/palace.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/usables/doors.h"

COMPONENT(GeneratePalace, palaceRooms, doorTemplate, debug)

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using placing::dice;
using Directions = GeneratePalace::Directions;

namespace {

constexpr Directions allSides[] = {Directions::North, Directions::Est, Directions::South,
                                   Directions::West};

// What a room has on one side. The array is in the order of allSides.
struct Side {
  // Offset of the door along its wall, counted from the room's corner; a negative value means that
  // the side has no door.
  int PalaceRoom::*door;
  Ref<PalaceRoom> PalaceRoom::*neighbour;
  std::vector<Ref<engine::SceneObject>> PalaceRoom::*disabledByDoor;
};
const Side sides[] = {
    {&PalaceRoom::DoorNorth, &PalaceRoom::neighbr_N, &PalaceRoom::disable_IfDoorNorth},
    {&PalaceRoom::DoorEst, &PalaceRoom::neighbr_E, &PalaceRoom::disable_IfDoorEst},
    {&PalaceRoom::DoorSouth, &PalaceRoom::neighbr_S, &PalaceRoom::disable_IfDoorSouth},
    {&PalaceRoom::DoorWest, &PalaceRoom::neighbr_W, &PalaceRoom::disable_IfDoorWest}};
// Directions start at 1, so North gives index 0. _None would give -1 and must not get here;
// TryGenerateNeighbour turns it away first.
const Side& sideOf(Directions side) { return sides[int(side) - 1]; }
// Two steps round the circle, less the 1 by which the enum is ahead of the array: North is (1 + 1)
// % 4 = 2, South, and West is (4 + 1) % 4 = 1, Est.
const Side& oppositeOf(Directions side) { return sides[(int(side) + 1) % 4]; }

// An own cell of {-1, -1} stands for "not set" and gives the centre of the room; other values are
// offsets from its corner.
Int2 cellInRoom(Int2 own, const GenerationRoom& room) {
  return own == Int2{-1, -1} ? placing::centreCell(room) : Int2{room.x1, room.y1} + own;
}

}  // namespace

void GeneratePalace::Generate() {
  if (!GenerManager) GenerManager = get<GenerationManager>();
  GeneratePalaceVoid();
  floor->NormalizeMap(allWallsDestroyable);
  // Taken after normalising and before BuildFloor, so asBuilt holds the normalised layout.
  floor->asBuilt = floor->map;
  BuildFloor(*floor, false);
  if (ClustersManager::Instance) ClustersManager::Instance->NormalizeClusters(*floor);
  BuildDecorations(false);

  // Switches off the things that would stand in a used doorway. This has to wait until the rooms
  // are placed, because the neighbour links are set as they are joined.
  for (const auto& room : tempPalaceRooms)
    for (const Side& side : sides)
      if (room->useDirectionDisabling && (*room).*side.neighbour)
        for (const auto& thing : (*room).*side.disabledByDoor)
          if (thing) thing->setActive(false);
  // The first fitting room in the order of placing, not a random one.
  const auto start =
      std::ranges::find_if(tempPalaceRooms, [](const auto& room) { return room->canBeStartRoom; });
  Ref<PalaceRoom> end;
  float farthest = 0;
  for (const auto& room : tempPalaceRooms) {
    // Without a start room each room is skipped here, so end stays empty and the check below
    // covers both failures.
    if (start == tempPalaceRooms.end() || room == *start || !room->canBeStairsRoom) continue;
    const float way = distance((*start)->room->Center(), room->room->Center());
    // On a tie the earlier room stays: for distances 10, 25 and 25 the second one is taken.
    if (way <= farthest) continue;
    end = room;
    farthest = way;
  }
  if (!end) throw std::runtime_error("the palace has no room for the heroes or the stairs");

  const Int2 hero = cellInRoom((*start)->StartPosition, *(*start)->room);
  CreateCharacter(float(hero.x), float(hero.y), true);
  const Int2 exit = cellInRoom(end->StairsPosition, *end->room);
  stairsOnThisFloor = engine::spawn(stairs, {engine::Vec2(exit)}, Ref(&object()));
  GenerManager->WasGenerated(true);
  StartDelayUpdateShadow();
}

// The order matters: the sizes come before the grids and the floor that use them, and rooms must
// be empty when GenerateRooms starts, since that is its sign to place the first room.
void GeneratePalace::GeneratePalaceVoid() {
  sizeX = int(GenerManager->width) + 8;
  sizeY = int(GenerManager->height) + 8;
  occupieds = {sizeX, sizeY};
  PrepareGrids();
  floor = std::make_shared<Floor>(sizeX, sizeY);
  rooms.clear();
  GenerateRooms();
}

// --- Adding rooms ---

void GeneratePalace::GenerateRooms() {
  constexpr int mostFails = 150;
  tempPalaceRooms.clear();
  // The count is checked only between picks, and one pick tries all free sides. With a target of
  // 10 and 9 rooms placed, a room with three free doors can raise the count to 12.
  for (int fails = 0;
       fails < mostFails && int(tempPalaceRooms.size()) < GenerManager->roomsCount;) {
    int index = dice().range(0, int(tempPalaceRooms.size()));
    log(fmt::format("index: {}, rooms count: {}", index, tempPalaceRooms.size()));
    if (rooms.empty()) {
      const auto& model = dice().pick(palaceRooms);
      const int a = dice().range(-5, 5), b = dice().range(-5, 5);
      // The middle of the floor, shifted a little, becomes the room's corner and not its centre.
      add(model, {sizeX / 2 - a, sizeY / 2 - b});
      index = 0;
    }
    bool success = false;  // for the last side that was tried
    // A copy of the Ref, not a reference into the vector: a successful try appends to
    // tempPalaceRooms and may move its elements.
    const Ref<PalaceRoom> room = tempPalaceRooms[std::size_t(index)];
    for (Directions side : allSides)
      if ((*room).*sideOf(side).door >= 0 && !((*room).*sideOf(side).neighbour))
        success = TryGenerateNeighbour(room, side);
    log(fmt::format("rooms count: {}(max: {}), fails: {}", tempPalaceRooms.size(),
                    GenerManager->roomsCount, fails));
    // A picked room without a free door leaves success false and counts as a fail too, so the loop
    // also ends when there is nothing left to attach to.
    fails += !success;
  }
}

// Copies the template and enters the copy in both tempPalaceRooms and rooms, which therefore grow
// together. The Room and the copy point at each other, and the area becomes floor at once so that
// later fitting tests see it.
Ref<PalaceRoom> GeneratePalace::add(Ref<PalaceRoom> model, Int2 corner) {
  const auto copy = engine::spawn(model, {}, Ref(&object()));
  tempPalaceRooms.push_back(copy);
  copy->room = std::make_shared<Room>(corner.x, model->sizeX, corner.y, model->sizeY);
  copy->room->manualRoom = copy;
  rooms.push_back(copy->room);
  PlaceRoom(copy->object(), *copy->room);
  floor->FillArea(corner.x, model->sizeX, corner.y, model->sizeY, TileTypes::floor);
  return copy;
}

void GeneratePalace::PlaceRoom(engine::SceneObject& go, const Room& room) {
  go.position(room.Center() - engine::Vec2{0.5f, 0.5f});
}

// Looks for a template that fits at the given side and attaches it. False means that no template
// was taken within the allowed passes, which can happen by chance even where one would fit.
bool GeneratePalace::TryGenerateNeighbour(Ref<PalaceRoom> sourceRoom, Directions targetDirection) {
  constexpr int fullPasses = 15;
  if (targetDirection == Directions::_None) return false;
  const PalaceRoom& source = *sourceRoom;
  const Room& place = *source.room;
  // Drawn once for all templates of this call: 0 in 30% of cases, 2 in 56% (0.7 * 0.8) and 3 in
  // the other 14%.
  const int gap = dice().unit() < 0.3f ? 0 : dice().unit() < 0.8f ? 2 : 3;
  GenerManager->roomsOffset = gap;

  // Finds the corner at which the new room's door faces the source's door, with gap + 1 cells
  // between the rooms. Going north from x1 = 20, y2 = 30 with DoorNorth 4, DoorSouth 2 and gap 2
  // gives {22, 33}: both doors are at x = 24, and rows 30 to 32 lie between.
  const auto cornerOf = [&](const PalaceRoom& room) -> Int2 {
    switch (targetDirection) {
      case Directions::North:
        return {place.x1 + source.DoorNorth - room.DoorSouth, place.y2 + gap + 1};
      case Directions::Est:
        return {place.x2 + gap + 1, place.y1 + source.DoorEst - room.DoorWest};
      case Directions::South:
        return {place.x1 + source.DoorSouth - room.DoorNorth, place.y1 - room.sizeY - 1 - gap};
      default:
        return {place.x1 - room.sizeX - 1 - gap, place.y1 + source.DoorWest - room.DoorEst};
    }
  };
  // The loop has no end condition of its own; it ends by a hit or at the first miss of pass 15.
  // With 4 templates that is at most 61 tries.
  for (int pass = 0;; ++pass)
    for (const auto& model : palaceRooms) {
      const std::string names = source.object().name + " with " + model->object().name;
      log("try connect " + names + "...");
      const Int2 corner = cornerOf(*model);
      const bool isInside = targetDirection == Directions::Est ? place.x2 + model->sizeX < sizeX - 1
                            : targetDirection == Directions::South
                                ? place.y2 + model->sizeY < sizeY - 1
                                : true;
      // The draw comes last, so it is made only for a template that fits. Taking it with a chance
      // of 0.1 lets later templates win although the list is walked in order.
      if (!floor->CheckFieldFloor(corner.x, corner.y, model->sizeX, model->sizeY, 1) && isInside &&
          (*model).*oppositeOf(targetDirection).door >= 0 && dice().unit() < 0.1f) {
        GenerateRoom(corner, sourceRoom, model, targetDirection);
        log(fmt::format("Is {}:{} a floor?.", corner.x + model->sizeX, corner.y + model->sizeY));
        return true;
      }
      if (pass >= fullPasses) return false;
      log("Connecting " + names + " was failed.");
    }
}

void GeneratePalace::GenerateRoom(Int2 pos, Ref<PalaceRoom> sourceRoom, Ref<PalaceRoom> targetRoom,
                                  Directions targetDirection) {
  const PalaceRoom& source = *sourceRoom;
  const Room& from = *source.room;
  const int gap = GenerManager->roomsOffset;
  // Read before add() enlarges rooms, so the first four joins get 1 and later ones 0.3.
  const float chanceToClosed = rooms.size() < 5 ? 1 : 0.3f;
  const auto added = add(targetRoom, pos);
  (*sourceRoom).*sideOf(targetDirection).neighbour = added;
  (*added).*oppositeOf(targetDirection).neighbour = sourceRoom;

  log(targetRoom->object().name + " " + added->object().name);
  if (targetDirection == Directions::North)
    log(fmt::format("source: {}, pos: ({}, {}), souce room - {}:{}; sourceRoom.DoorSouth: {}",
                    source.sizeX, pos.x, pos.y, from.x1, from.y1, source.DoorSouth));

  const bool horizontal =
      targetDirection == Directions::North || targetDirection == Directions::South;
  // The first cell outside the source room, in front of its door. x2 and y2 already lie outside,
  // hence the -1 only for south and west.
  const Int2 start =
      targetDirection == Directions::North   ? Int2{from.x1 + source.DoorNorth, from.y2}
      : targetDirection == Directions::Est   ? Int2{from.x2, from.y1 + source.DoorEst}
      : targetDirection == Directions::South ? Int2{from.x1 + source.DoorSouth, from.y1 - 1}
                                             : Int2{from.x1 - 1, from.y1 + source.DoorWest};
  // South and west run towards smaller coordinates. Either way the end is the last cell before the
  // new room, and a gap of 0 makes start and end the same cell.
  const int way =
      targetDirection == Directions::North || targetDirection == Directions::Est ? gap : -gap;
  CreateDoor(start, start + (horizontal ? Int2{0, way} : Int2{way, 0}), chanceToClosed, horizontal);
}

// --- The ways between them ---

void GeneratePalace::CreateDoor(Int2 start, Int2 end, float chanceToClosed, bool horizontal) {
  // Written whether or not debug is set, unlike the messages that go through log().
  engine::log::info(fmt::format("horizontal: {}, start: ({}, {}), end: ({}, {})",
                                horizontal ? "True" : "False", start.x, start.y, end.x, end.y),
                    this);
  // The ends are sorted because a way to the south or west has its end below its start.
  for (int x = std::min(start.x, end.x); x <= std::max(start.x, end.x); ++x)
    for (int y = std::min(start.y, end.y); y <= std::max(start.y, end.y); ++y)
      floor->SetTile(x, y, TileTypes::floor);

  // The first rooms always have a door between them.
  const bool isEarly = tempPalaceRooms.size() < 6;
  // Later joins may stay open. A single cell gets a door in 80% of cases. A longer way has a 40%
  // chance of using its ends, the start with 0.7 and the end with 0.4 independently; otherwise its
  // middle gets one with 0.8. From 30 to 33 the middle is 31, as the division rounds down.
  const auto door = [&](Int2 cell) { placeDoor(cell, chanceToClosed, horizontal); };
  if (start == end) {
    if (isEarly || dice().unit() < 0.8f) door(start);
  } else if (dice().unit() < 0.4f) {
    if (isEarly || dice().unit() < 0.7f) door(start);
    if (dice().unit() < 0.4f) door(end);
  } else if (isEarly || dice().unit() < 0.8f) {
    door({(start.x + end.x) / 2, (start.y + end.y) / 2});
  }
}

// Spawns one door turned to fit the way and marks its cell as occupied. A chanceToClosed of 1
// leaves it as spawned; at 0.3 about 70% of the doors are used once right away.
void GeneratePalace::placeDoor(Int2 cell, float chanceToClosed, bool horizontal) {
  const auto placed =
      engine::spawn(doorTemplate, {engine::Vec2(cell), horizontal ? -90.f : 0.f}, Ref(&object()));
  occupy(cell);
  const auto door = placed->get<UO_Door>();
  door->needKey = false;
  if (dice().unit() > chanceToClosed) door->OnUse();
}

// The text is put together by the caller even when debug is off.
void GeneratePalace::log(const std::string& text) const {
  if (debug) engine::log::info(text, this);
}
