// Part of Generation: the shadows of walls, and walls that break.
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/floor/walk_grid.h"
#include "game/dungeon/furnishing/dry_spots.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/hud/minimap.h"

using c::TileTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;

// --- Shadows ---

void Generation::UpdateShadow() {
  // The first call also prepares the path grid, dries the places of things and loads the minimap,
  // each under its own conditions. Later calls only rebuild the shadow outlines, so
  // wasUpdateShadow must be set at both exits, after the steps that test it.
  const auto run = GameManager::Instance;
  if (ResacnPathOnStart && !wasUpdateShadow && sizeX > 0 && sizeY > 0 && run && run->WG)
    run->WG->GenerateFullGrid(sizeX, sizeY);
  // Only offline: guests do not know yet where things stand, so their water would differ.
  if (!wasUpdateShadow && !isDry && !GameManager::isOnline()) keepThingsDry(*this);

  if (!compositeCollider) {  // a place without generated walls
    wasUpdateShadow = true;
    return;
  }
  const auto paths = compositeCollider->paths();
  for (int i = 0; i < int(paths.size()); ++i) {
    // Each path of the collider gets one child, matched by index. Children that already cast
    // shadows are reused; after DelayUpdateShadow has emptied the container, all are made anew.
    auto child =
        i < shadowsContainer->childCount() ? shadowsContainer->child(i) : Ref<SceneObject>();
    if (!child || !child->get<engine::ShadowCaster>()) {
      child = engine::createObject("child " + std::to_string(i), shadowsContainer);
      child->add<engine::ShadowCaster>();
    }
    // This is a copy, since the paths are const. Its corners do not include the collider's offset:
    // a corner at 2, 3 with an offset of 0.5, 0.5 casts from 2.5, 3.5.
    auto outline = paths[std::size_t(i)];
    for (engine::Vec2& corner : outline) corner += compositeCollider->offset();
    child->get<engine::ShadowCaster>()->shapes({std::move(outline)});
  }
  if (!wasUpdateShadow && MinimapFowController::Instance && run &&
      run->locationType == LocationTypes::generatedDungeon)
    MinimapFowController::Instance->LoadMinimap();
  wasUpdateShadow = true;
}

void Generation::StartDelayUpdateShadow() {
  // A routine that still waits is dropped, so several walls broken in quick succession lead to one
  // rebuild.
  stop(delayedShadows);
  delayedShadows = start(DelayUpdateShadow());
}

// The old shadows stay until the new ones are ready.
engine::Routine Generation::DelayUpdateShadow() {
  // If an earlier run was stopped while waiting, shadowsContainer2 already holds the old shadows.
  // They stay there until a run gets to its end.
  if (shadowsContainer) {
    if (!shadowsContainer2)
      shadowsContainer2 = engine::createObject("shadowsContainer2", shadowsContainer->parent());
    // Goes backwards, because each setParent takes a child out of the list being walked.
    for (int i = shadowsContainer->childCount() - 1; i >= 0; --i)
      shadowsContainer->child(i)->setParent(shadowsContainer2);
  }
  const auto run = GameManager::Instance;
  if (run && run->location == Locations::tutorial) {
    co_await engine::realSeconds(0.1);
  } else {
    const bool isArena = run && run->locationType == LocationTypes::bossArena;
    // Waits for at least one frame end, and outside arenas until both sizes are known, since
    // UpdateShadow uses them for the path grid.
    do co_await engine::frameEnd();
    while (!isArena && (sizeX == 0 || sizeY == 0));
  }
  UpdateShadow();
  if (shadowsContainer2) engine::destroyChildren(*shadowsContainer2);
}

// --- The objects of walls that face the floor ---

namespace {

// Whether to mark this wall for heroes who see hidden things: any that breaks, or where all do,
// only those in front of secret rooms.
bool isLoose(const Generation& generator, Int2 cell) {
  if (!generator.floor->TileEquals(cell.x, cell.y, TileTypes::destr)) return false;
  return !generator.allWallsDestroyable ||
         std::ranges::any_of(generator.secretRoomsArray, [&](const auto& secret) {
           return std::ranges::count(secret->secretTiles, cell) ||
                  std::ranges::count(secret->secretTilesCorridor, cell);
         });
}

}  // namespace

void Generation::AddShadowsData(int x, int y, Ref<SceneObject> wall) {
  // The entry in shadowsList makes TryCreateShadowInPoint skip this cell, so it gets no second
  // wall object.
  if (!storeDestrData) return;
  shadowsList.push_back({x, y});
  if (!destroyableWallsCache) destroyableWallsCache.emplace();
  destroyableWallsCache->emplace(Int2{x, y}, wall);
}

Ref<SceneObject> Generation::GetShadowTemplate(int x, int y, bool useRandomShadow,
                                               engine::Vec3& rotation) {
  // Cleared first, so that every return before the choice of an angle leaves the wall unturned.
  rotation = {};
  if (!useRandomShadow) return shadowTemplate;
  if (shadowTemplateVariations.empty())
    return isLoose(*this, {x, y}) ? destrWallTemplate : shadowTemplate;
  // With a sizeX of 40, the columns 0 to 5 and 35 to 39 are the edge.
  const bool isAtEdge = x < 6 || y < 6 || x >= sizeX - 5 || y >= sizeY - 5;
  if (!allWallsDestroyable || isAtEdge) return shadowTemplate;

  constexpr float angles[] = {180, 90, 0, -90};  // by side
  const auto sides = GetNeighbourFloor(x, y);
  // The value of the side is the index into angles, so the order there must follow RoomSides. With
  // no floor around, any of the four angles may come up; with several sides, one of them is
  // picked.
  rotation.z = angles[sides.empty()       ? placing::dice().range(0, 4)
                      : sides.size() == 1 ? int(sides[0])
                                          : int(placing::dice().pick(sides))];
  const auto variant = WeightedRandom_Object::GetRandomItem(shadowTemplateVariations);
  return variant ? variant->item : shadowTemplate;
}

std::vector<RoomSides> Generation::GetNeighbourFloor(int x, int y) const {
  constexpr struct {
    RoomSides side;
    Int2 step;
  } ways[] = {{RoomSides::e, {1, 0}},
              {RoomSides::s, {0, -1}},
              {RoomSides::w, {-1, 0}},
              {RoomSides::n, {0, 1}}};
  std::vector<RoomSides> sides;
  // Looks at the four straight neighbours only, and hidden cells do not count as floor. The result
  // keeps the order of ways.
  for (const auto& [side, step] : ways)
    if (floor->TileEquals(x + step.x, y + step.y, TileTypes::floor)) sides.push_back(side);
  return sides;
}

void Generation::TryCreateShadowInPoint(int x, int y) {
  const Int2 cell{x, y};
  // Only a cell that touches floor in a straight line, is neither floor nor hidden itself, and is
  // not yet listed gets a wall object.
  if (!floor->HasLineNeighbour(x, y, TileTypes::floor) ||
      floor->TileEqualsOrHidden(x, y, TileTypes::floor) || std::ranges::count(shadowsList, cell))
    return;
  if (floor->GetTile(x, y) == TileTypes::empty) {
    floor->SetTile(x, y, TileTypes::wall);
    tilemap_Walls->set(cell, GetTile_Walls());  // some floors have no rock in the background
  }
  tilemap_Minimap->set(cell, wallsMinimap);
  // Listed before the model is chosen, so a cell without a model is not tried again.
  shadowsList.push_back(cell);
  engine::Vec3 rotation;
  // Only breakable walls ask for a variation; all others get shadowTemplate without rotation.
  const auto model = GetShadowTemplate(x, y, floor->TileEquals(x, y, TileTypes::destr), rotation);
  if (!model) return;
  const auto wall = engine::spawn(model, {engine::Vec2(cell), rotation.z}, Ref(&object()));
  if (storeDestrData && destroyableWallsCache) destroyableWallsCache->emplace(cell, wall);
}

// --- Breaking ---

namespace {

std::vector<int> hiddenCellsBySecret(const Generation& generator) {
  // The counts follow the order of secretRoomsArray, so two results can be compared by index.
  std::vector<int> counts;
  for (const auto& secret : generator.secretRoomsArray)
    counts.push_back(int(std::ranges::count_if(secret->secretTiles, [&](Int2 cell) {
      return generator.floor->TileEquals(cell.x, cell.y, TileTypes::hidden);
    })));
  return counts;
}

// Shows the secret room whose entrance was broken, and all others that have lost hidden cells, for
// example because someone dug into them from the side.
void showSecretsBehind(Generation& floor, Int2 broken, const std::vector<int>& hiddenBefore) {
  const auto& secrets = floor.secretRoomsArray;
  const auto nextOpened = [&] {
    // Counted afresh on each call. With 4 and 6 hidden cells before and 4 and 5 now, the answer is
    // 1, provided that room is still marked secret.
    const auto hidden = hiddenCellsBySecret(floor);
    for (std::size_t i = 0; i < secrets.size(); ++i)
      if (secrets[i]->isSecret && hidden[i] < hiddenBefore[i]) return int(i);
    return -1;
  };
  const auto entered = std::ranges::find_if(secrets, [&](const auto& secret) {
    return std::ranges::count(secret->secretTilesCorridor, broken) > 0;
  });
  // The room whose corridor holds the broken cell goes first, then the first one that lost cells.
  // The max turns -1 into room 0.
  floor.ShowSecretRoom(
      entered != secrets.end() ? int(entered - secrets.begin()) : std::max(nextOpened(), 0), true);
  // Runs once for each further room, and passes -1 whenever no opened room is left.
  for (std::size_t more = 1; more < secrets.size(); ++more)
    floor.ShowSecretRoom(nextOpened(), false);
}

}  // namespace

void Generation::DestroyTile(int x, int y) {
  // Must be counted before the tiles change, because DestroyTileFunction turns hidden cells into
  // floor.
  const auto hiddenBefore = hiddenCellsBySecret(*this);
  bool secretRoom;
  DestroyTileFunction(x, y, secretRoom);
  // Only the cell that was hit drops its mounted things, not the hidden cells opened along with
  // it.
  DestroyTile_Shadow(x, y);
  if (secretRoom) showSecretsBehind(*this, {x, y}, hiddenBefore);
  if (const auto shared = DungeonNetworkManager::Instance) shared->noteOpenWall();
  StartDelayUpdateShadow();
}

void Generation::DestroyTileFunction(int x, int y, bool& secretRoom) {
  secretRoom = false;
  const Int2 cell{x, y};
  const auto under = tilesUnderWallsCache.find(cell);
  tilemap_Walls->set(cell, {});
  if (tilemap_Minimap)
    tilemap_Minimap->set(cell, under == tilesUnderWallsCache.end() ? floorMinimap : under->second);
  // Without floor data only the two tilemaps above change.
  if (!floor || floor->GetWidth() == 0) return;

  // Set before the neighbours are visited: the recursion then never returns to this cell, and
  // TryCreateShadowInPoint finds floor beside the cells it checks.
  floor->SetTile(x, y, TileTypes::floor);
  CreateTile(x, y, TileTypes::floor);
  if (gridController && gridController->wallsOverlayTemplate)
    gridController->tilemap_wallsOverlay()->set(cell, {});
  // Diagonal cells get only their mark on the minimap; the straight ones are handled by
  // TryCreateShadowInPoint below.
  for (Int2 corner : {Int2{-1, -1}, {-1, 1}, {1, -1}, {1, 1}})
    if (const Int2 at = cell + corner;
        tilemap_Minimap && floor->TileEquals(at.x, at.y, TileTypes::empty))
      tilemap_Minimap->set(at, wallsMinimap);
  for (Int2 step : {Int2{-1, 0}, {0, -1}, {0, 1}, {1, 0}}) {
    const Int2 next = cell + step;
    if (floor->TileEquals(next.x, next.y, TileTypes::hidden)) {
      // Opens connected hidden cells one after another: breaking 5, 5 next to hidden 6, 5 and 7, 5
      // opens both. The flag is set after the call, because the call begins by clearing the same
      // variable.
      DestroyTileFunction(next.x, next.y, secretRoom);
      secretRoom = true;
    }
    tilemap_Floor->set(next, GetTile_Floor());
    TryCreateShadowInPoint(next.x, next.y);
  }
  if (const auto run = GameManager::Instance; run && run->WG) run->WG->OnWallDestroyed(x, y);
}

void Generation::DestroyTile_Shadow(int x, int y) {
  if (!objectsOnWallCache) return;
  // Removed from the list first, because a falling thing may break more walls.
  const auto mounted = objectsOnWallCache->extract({x, y});
  if (!mounted) return;
  for (auto thing = mounted.mapped().rbegin(); thing != mounted.mapped().rend(); ++thing) {
    const auto container = *thing ? (*thing)->get<Container>() : nullptr;
    if (!container)
      engine::destroy(*thing);
    else if (engine::net::decides(**thing))
      container->SetDamage(container->hp + 1, true, false, {});
  }
}
