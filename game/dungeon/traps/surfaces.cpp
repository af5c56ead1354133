#include "game/dungeon/traps/surfaces.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

COMPONENT(TilemapTrigger_CustomMoveSpeed, customStepSounds, surfaceType, customSpeed,
          useCustomSpeed, ignoreFaction)
COMPONENT(TilemapTrigger_CustomAppearance, showHeadOnly, customStepsParticles, stepsAfterExitTime,
          customStepsParticles_AfterExit)

using engine::Collider;
using engine::Ref;
using engine::SortingLayer;

namespace {

// Returns the creature that walks here, or null if the surface does not affect it.
Ref<Controller> walkerOn(const TilemapTrigger_CustomMoveSpeed& surface, const Collider& collider) {
  const auto walker = surface.useCustomSpeed ? collider.get<Controller>() : nullptr;
  if (!walker || !walker->_creature) return {};
  const bool isIgnored = surface.surfaceType != FloorSurfaceTypes::Ground &&
                         (int(surface.surfaceType) & ~int(walker->ignoreSurface)) == 0;
  return isIgnored ? nullptr : walker;
}

// On players' maps, plain ground can have its own speed, but it has no effect below water.
bool isCovered(const TilemapTrigger_CustomMoveSpeed& surface, const Creature& walker) {
  return surface.surfaceType == FloorSurfaceTypes::Ground &&
         walker.currentFloorType != FloorSurfaceTypes::Ground;
}

void releaseAll(engine::Component& surface, std::vector<Ref<Collider>> inside) {
  for (auto collider = inside.rbegin(); collider != inside.rend(); ++collider)
    if (*collider) surface.triggerLeft(**collider);
}

void setSorting(const Ref<engine::Renderer>& part, SortingLayer layer,
                std::optional<int> order = {}) {
  if (!part) return;
  part->sortingLayer = layer;
  part->order = order.value_or(part->order);
}

void submerge(Character& hero, bool under) {
  struct Part {
    Ref<engine::Renderer> renderer;
    int dry;
    std::optional<int> wet;  // empty: stays above the water
  };
  const Part parts[] = {{hero.BodySprite, 0, 98},        {hero.BodySprite_Armor, 1, 99},
                        {hero.UpperArm_L, -10, 88},      {hero.UpperArm_Equip_L, -8, 89},
                        {hero.UpperArm_R, -10, 88},      {hero.UpperArm_Equip_R, -8, 89},
                        {hero.ForeArm_L, -20, 79},       {hero.ForeArm_R, -20, 79},
                        {hero.Hand_L, -30, {}},          {hero.Hand_R, -30, {}},
                        {hero.RightHandSprite, -50, {}}, {hero.LeftHandSprite, -50, {}},
                        {hero.Leg_L, -100, 1},           {hero.Leg_R, -100, 1},
                        {hero.LegLine_L, -90, 10},       {hero.LegLine_R, -90, 10}};
  for (const Part& part : parts) {
    if (!under)
      setSorting(part.renderer, SortingLayer::Character, part.dry);
    else if (part.wet)
      setSorting(part.renderer, SortingLayer::Environment, part.wet);
  }
}

void submerge(const Collider& collider, bool under) {
  const SortingLayer layer = under ? SortingLayer::Environment : SortingLayer::Mob;
  if (const auto hero = collider.get<Character>()) {
    submerge(*hero, under);
  } else if (const auto creature = collider.get<Creature>()) {
    if (!creature->headSprite) return;
    if (creature->underWater_spritesHide.empty()) setSorting(creature->heroSprite(), layer);
    for (const auto& sprite : creature->underWater_spritesHide) setSorting(sprite, layer);
  } else if (const auto container = collider.get<Container>()) {
    for (const auto& sprite : container->hideUnderWaterSprites)
      setSorting(sprite, layer, under ? 98 : -35);
  }
}

}  // namespace

// --- Speed ---

void TilemapTrigger_CustomMoveSpeed::triggerEntered(Collider& other) {
  const auto walker = walkerOn(*this, other);
  if (!walker || walker->_creature->faction == ignoreFaction) return;
  inside_.push_back(&other);
  if (walker->_creature->faction == c::Factions::Human) collsInMe.push_back(&other);
  if (isCovered(*this, *walker->_creature)) return;
  walker->speed_modFloor = customSpeed;
  walker->_creature->currentFloorType = surfaceType;
  show::sound(other.object().position(), customStepSounds);
}

void TilemapTrigger_CustomMoveSpeed::triggerLeft(Collider& other) {
  std::erase(inside_, Ref(&other));
  const auto walker = walkerOn(*this, other);
  if (!walker || !other.object().isActiveInHierarchy()) return;
  std::erase(collsInMe, Ref(&other));
  if (isCovered(*this, *walker->_creature)) return;
  const auto next = surfaceUnder(other);
  walker->_creature->currentFloorType = next ? next->surfaceType : FloorSurfaceTypes::Ground;
  walker->speed_modFloor = next ? next->customSpeed : 1;
}

// Returns the uppermost surface that the walker has entered. Plain ground is only a last resort.
Ref<TilemapTrigger_CustomMoveSpeed> TilemapTrigger_CustomMoveSpeed::surfaceUnder(Collider& walker) {
  const engine::Rect place = walker.bounds();
  Ref<TilemapTrigger_CustomMoveSpeed> found;
  for (const auto& area :
       engine::physics::inBox(place.centre(), place.size(), 0, engine::LayerMask::all())) {
    const auto surface = area->get<TilemapTrigger_CustomMoveSpeed>();
    if (!surface || std::ranges::find(surface->inside_, Ref(&walker)) == surface->inside_.end())
      continue;
    if (!found || surface->surfaceType != FloorSurfaceTypes::Ground ||
        found->surfaceType == FloorSurfaceTypes::Ground)
      found = surface;  // upper layers come later
  }
  return found;
}

void TilemapTrigger_CustomMoveSpeed::destroyed() { releaseAll(*this, collsInMe); }

// --- Looks ---

void TilemapTrigger_CustomAppearance::triggerEntered(Collider& other) {
  const auto creature = other.get<Creature>();
  if (showHeadOnly) {
    submerge(other, true);
    if (engine::is<Character>(creature) || (creature && creature->faction == c::Factions::Human))
      collsInMe.push_back(&other);
  }
  if (customStepsParticles.empty() || !creature) return;
  creature->TempChangeFootstepsStop();
  creature->StepsParticles = customStepsParticles;
}

void TilemapTrigger_CustomAppearance::triggerLeft(Collider& other) {
  if (!other.object().isActiveInHierarchy()) return;
  if (showHeadOnly) {
    submerge(other, false);
    std::erase(collsInMe, Ref(&other));
  }
  const auto creature = other.get<Creature>();
  if (customStepsParticles.empty() || !creature) return;
  const auto mob = engine::as<Mob>(creature);
  if (!mob || mob->mobClass == MobClassess::humanoid)
    creature->TempChangeFootsteps(customStepsParticles_AfterExit, stepsAfterExitTime);
  else
    creature->StepsParticles.clear();
}

void TilemapTrigger_CustomAppearance::destroyed() { releaseAll(*this, collsInMe); }
