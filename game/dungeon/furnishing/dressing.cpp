/*
 * Dresses places when they are created or started: exchanges the tiles of a map for those of a
 * land, lays shadows, sets up a border, and scatters things around a point. The components don't
 * call each other and work from their own settings. The last one also needs the current generator,
 * whose floor tells it which cells are free, and it paints patches by the same rules as the
 * floor's own decoration.
 */
#include "game/dungeon/furnishing/dressing.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/ai/ai_controller.h"

COMPONENT(GenerateContextTilemap, tile_Catacombs, tile_Crypt, tile_Prison, tile_Garden, tile_Hill,
          tile_Borderlands, next)
COMPONENT(GenerateShadowsUnderTilemap, shadowTemplate, _updateShadow, _onlyBorder)
COMPONENT(TilemapBorderGenerator, wallBorderTemplate, generateOnStart, targetTilemap,
          bordersGenerated)
COMPONENT(SpawnObjectsAround, range, containerTemplates, containerChance, decorationTemplates,
          decorationChance, creaturesTemplates, creatures_keepPositionBeh, creaturesChance,
          overrideTiles, overrideTilesMaxRange)

using c::MapTypes;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Tilemap;
using engine::Vec2;
using placing::dice;

namespace {

// Gives a square with the centre included: a reach of 3 makes 7 by 7, that is 49 cells. A negative
// reach gives none.
std::vector<Int2> cellsAround(Int2 centre, int reach) {
  std::vector<Int2> cells;
  for (int x = -reach; x <= reach; ++x)
    for (int y = -reach; y <= reach; ++y) cells.push_back(centre + Int2{x, y});
  return cells;
}

}  // namespace

// --- Tiles of the land ---

void GenerateContextTilemap::started() {
  // A name that was set beforehand wins. Otherwise the keys are tried in this order, and the
  // second is read only if the first gives nothing.
  for (const char* key : {keys::loc, keys::prevLocation})
    if (next.empty()) next = FileBasedPrefs::GetString(key, "");
  engine::log::info("next: " + next, this);
  // A name that belongs to no land falls back to the crypt, and so does DIRT_DUNG, which has no
  // tile of its own here.
  const MapTypes land = landOfScene(next).value_or(MapTypes::CRYPT);
  Replace(land == MapTypes::DIRT_DUNG ? MapTypes::CRYPT : land);
}

void GenerateContextTilemap::Replace(MapTypes location) {
  // The tiles are matched by their position in this list. It differs from the order of
  // declaration: Prison comes before Crypt.
  const auto tile = valueForLand<Ref<engine::Tile>>(
      location == MapTypes::PALACE ? MapTypes::RUINs : location,
      {tile_Catacombs, tile_Prison, tile_Crypt, tile_Hill, tile_Garden, tile_Borderlands});
  // A land without a tile leaves the map as it is.
  if (!tile) return;
  Tilemap& map = *get<Tilemap>();
  for (Int2 cell : cellsOf(map)) map.set(cell, tile);
  // Only a floor tile changes the light of the land, so a map of walls on the same scene doesn't
  // interfere.
  if (tile->land && tile->kind == engine::Tile::Kind::Floor) engine::lighting::land(*tile->land);
}

// --- Shadows ---

void GenerateShadowsUnderTilemap::created() {
  const Tilemap& map = *get<Tilemap>();
  Ref<SceneObject> root = &object();
  while (root->parent()) root = root->parent();
  // Moves the shadows by the way from this object to its topmost parent. With the root at x = 10
  // and the map at x = 12, each shadow is placed 2 to the left. The shift is zero if the map has
  // no parent.
  const Vec2 shift = root->position() - object().position();
  for (Int2 cell : cellsOf(map)) {
    // A cell is inner if it and its eight neighbours all have tiles. With `_onlyBorder`, it gets
    // no shadow.
    const bool isInner =
        std::ranges::all_of(cellsAround(cell, 1), [&](Int2 near) { return map.has(near); });
    if (shadowTemplate && !(isInner && _onlyBorder))
      engine::spawn(shadowTemplate, {object().pointToWorld(cell) + shift}, &object());
  }
  if (_updateShadow) UpdateShadow();
}

void GenerateShadowsUnderTilemap::UpdateShadow() {
  // The outlines are read from the collider below, so it must first match the present tiles.
  const auto walls = get<engine::CompositeCollider>();
  walls->rebuild();
  // Makes repeated calls possible: the old casters would otherwise go on blocking light along
  // former walls.
  engine::destroy(object().child("ShadowContainer"));  // outdated
  const auto container = engine::createObject("ShadowContainer", &object());
  for (std::vector<Vec2>& outline : walls->paths()) {
    // The outlines don't include the collider's offset, so it is added to each corner.
    for (Vec2& corner : outline) corner += walls->offset();
    engine::createObject("child " + std::to_string(container->childCount()), container)
        ->add<engine::ShadowCaster>()
        .shapes({outline});
  }
}

// --- Borders ---

void TilemapBorderGenerator::started() {
  if (generateOnStart) GenerateBorders();
}

void TilemapBorderGenerator::GenerateBorders() {
  // Keeps a second call from putting another frame on top of the first.
  if (bordersGenerated) return engine::log::warning("Границы уже были созданы!", this);
  if (!wallBorderTemplate) return engine::log::error("wallBorderTemplate не назначен!", this);
  if (!targetTilemap) targetTilemap = get<Tilemap>();
  if (!targetTilemap)
    return engine::log::error(
        "Tilemap не найден! Назначьте targetTilemap или добавьте компонент Tilemap на этот объект.",
        this);
  CreateBorders(CalculateTilemapBounds());
  // Set only at the end, so a call that failed for want of a template or tilemap can be repeated.
  bordersGenerated = true;
}

void TilemapBorderGenerator::ForceGenerateBorders() {
  // Without this, GenerateBorders would stop at its warning.
  ResetBordersFlag();
  GenerateBorders();
}

engine::Rect TilemapBorderGenerator::CalculateTilemapBounds() const {
  const auto [min, size] = targetTilemap->usedCells();
  // Cells are centred on whole coordinates, so the outer edge lies half a cell further out. For a
  // map at the origin with min (0, 0) and size (10, 6), the bounds run from (-0.5, -0.5) to (9.5,
  // 5.5).
  const Vec2 corner = Vec2(targetTilemap->object().position()) + Vec2(min) - Vec2{0.5f, 0.5f};
  return engine::Rect::between(corner, corner + Vec2(size));
}

void TilemapBorderGenerator::CreateBorders(engine::Rect bounds) {
  // The template is two cells high, so scaling it by half the side covers the whole side. Bounds
  // of 10 by 6 give half = (5, 3): the left piece is stretched by 3 to a height of 6, and stands
  // 3.5 left of the centre, 1.5 inside the edge.
  const Vec2 half = bounds.size() / 2, out = half - Vec2{1.5f, 1.5f};
  const struct {
    Vec2 offset;
    float length, angle;
  } sides[] = {{{-out.x, 0}, half.y, 0},
               {{0, out.y}, half.x, -90},
               {{out.x, 0}, half.y, 180},
               {{0, -out.y}, half.x, 90}};
  for (const auto& [offset, length, angle] : sides) {
    const Vec2 at = bounds.centre() + offset;
    engine::spawn(wallBorderTemplate, {{at.x, at.y, 1}, angle})->localScale({1.2f, length});
  }
}

// --- Around a point ---

namespace {

// Returns nothing if the list is empty, the chance fails, or the draw gives no item. dress() then
// goes on to its next kind of thing.
Ref<SceneObject> tryPut(const std::vector<WeightedRandom_Object>& list, float chance, Int2 cell,
                        bool turned = false) {
  if (list.empty() || !dice().shareChance(chance)) return {};
  const auto choice = WeightedRandom_Object::GetRandomItem(list);
  if (!choice || !choice->item) return {};
  return engine::spawn(choice->item, {Vec2(cell), turned ? placing::randomAngle() : 0});
}

void dress(const SpawnObjectsAround& around, Int2 cell) {
  auto made = tryPut(around.containerTemplates, around.containerChance, cell);
  if (!made && tryPut(around.decorationTemplates, around.decorationChance, cell)) return;
  if (!made) made = tryPut(around.creaturesTemplates, around.creaturesChance, cell, true);
  // Containers pass through here as well, and one with an AIController is set up like a creature.
  const auto ai = made ? made->get<AIController>() : nullptr;
  if (!ai) return;
  ai->SetAutoAdd(true);
  ai->get<Creature>()->lvl = Generation::GetRandomMobLvl(true);
  if (around.creatures_keepPositionBeh && ai->AddBehavior(BEHAVIORS::RETURN_HOME))
    ai->b_returnHome = true;
}

}  // namespace

void SpawnObjectsAround::started() {
  const auto generator = GenerationManager::Instance ? GenerationManager::Instance->GEN : nullptr;
  // Without a generated floor there are no cells to ask, so nothing is placed.
  if (!generator || !generator->floor || generator->floor->GetWidth() <= 1) return;
  const Floor& floor = *generator->floor;
  const auto isFloor = [&](Int2 cell) {
    return floor.TileEquals(cell.x, cell.y, c::TileTypes::floor);
  };
  const Int2 centre{int(object().position().x), int(object().position().y)};
  for (Int2 cell : cellsAround(centre, range))
    if (isFloor(cell) && !generator->GetOccupied(cell.x, cell.y)) dress(*this, cell);

  if (overrideTilesMaxRange < 1) return;
  for (Int2 cell : cellsAround(centre, overrideTilesMaxRange)) {
    // Cells that border on floor are painted too, as paintSurfaces does.
    if (!isFloor(cell) && !floor.HasNeighbour(cell.x, cell.y, c::TileTypes::floor)) continue;
    // The index is the surface's number in isInPatch, so reordering the list moves the patches.
    for (int i = 0; i < int(overrideTiles.size()); ++i)
      if (const RandomGenTile& surface = overrideTiles[std::size_t(i)];
          placing::isInPatch(*generator, surface, cell, i, 2))
        placing::layerOf(*generator, surface)->set(cell, surface.tile);
  }
}
