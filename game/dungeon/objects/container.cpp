#include "game/dungeon/objects/container.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/heroes/kinds.h"
#include "game/net/container.h"

RECORD(DamageSprites, hp, sprite)
COMPONENT(Container, hp, price, DestroyParent, hideUnderWaterSprites, damageSprites,
          activeIfMapHasWater, coinsDrop, itemsList, itemEffectCurses, curseChance,
          useGuaranteedLootOverride, guaranteedLootEntries, guaranteedLootPickMode,
          guaranteedLootFixedCount, eventOnDamage, useQualityModifiers, quality_legChance,
          quality_epicChance, quality_rareChance, quality_uncommonChance, minCoins, minGems,
          maxCoins, maxTrashDrop, maxOtherDrop, maxSumDrop, dropTowerMods, dropPetSkills, dropNotes,
          dropNotesChance, minDropItems, itemDropMod, itemDrop100persent, dropItemsOnDestroy,
          explRange, explDamage, containerType, altReactionTransform, DamageParticles,
          DestroyedParticles, DestroyedParticles2, DetachOnSpawn, DetachOnDestroy,
          DestroyObject_Sprites, OnDamageObject_Sprites, alt_destrSpriteTransformRoot,
          destrObjectSprites_customLayerOrder, DestroyedSpawnObjects, destrSpawnObj_chance,
          destrSpawnObj_count, destrSpawnObj_range, destrSpawnObj_autodestroy,
          particlesOnColliderPosition, destrSpritesOnColliderPosition, maxDebris, hide,
          AttackDebuff, canBarricadeArch, canAntiBarricadeArch, activateOnBarricadeArch,
          ignoreFaction, getDamageOnlyIfClose, coffin, canBeDestroyedByTrap, playDamageAnimation,
          childIndex, onDestroyEnabled, Master, ShowItemsSRs, sfx_OnHit, DestroySound,
          DestroySoundsArray, EDITOR_OBJECT, EventOnHit, hitCounter, hitCounterMax, EventOnDestroy,
          checkNearestHiddenZone, secretRoomIndex, secretRoomAltOverlay)
COMPONENT(ContainerTrap, _transform, parentFaction, curve, shakePower, container)

using engine::Ref;
using engine::Vec2;

Container::Container() = default;

Container::~Container() = default;

// --- Start ---

static void raiseLimitsByPerk(Container& chest) {
  const float factor =
      1 + 0.01f * float(chest.GM->PlayersGetPerkValue(PerkEffectTypes::drop_chestItems));
  if (factor <= 1) return;
  for (int* limit : {&chest.maxSumDrop, &chest.maxOtherDrop, &chest.maxTrashDrop})
    *limit = *limit <= 4 ? *limit + 1 : engine::toIntTowardZero(factor * float(*limit));
}

void Container::started() {
  GM = GameManager::Instance;
  if (EDITOR_OBJECT || isInEditor() || !GM) return;
  price =
      std::clamp(price * engine::random().range(0.5f, 1.5f) * float(GM->curDungLvl), 0.f, 25000.f);
  if (containerType == ContainerType::Chest) raiseLimitsByPerk(*this);
  if (DetachOnSpawn) DetachOnSpawn->setParent(object().parent());
  CNC = get<ContainerNetworkController>();
  if (!CNC && object().parent()) CNC = object().parent()->get<ContainerNetworkController>();
  GenerateLoot();
  if (checkNearestHiddenZone && secretRoomAltOverlay.empty()) start(findHiddenZone());
  if (hitCounterMax < 1) hitCounterMax = hitCounter;
  if (const auto floor = Generation::Instance;
      activeIfMapHasWater && floor &&
      !(floor->gridController && floor->gridController->HasWaterLayer()))
    activeIfMapHasWater->setActive(false);
  if (ClustersManager::Instance) ClustersManager::Instance->AddObject(&object());
  CornerLight::makeRoomFor(object().position());
}

bool Container::belongsToAnotherPeer() const {
  return GameManager::isOnline() && CNC && !engine::net::decides(CNC->object());
}

// --- The secret room behind ---

engine::Routine Container::findHiddenZone() {
  constexpr int hiddenZone = 1;
  co_await engine::nextPhysicsStep();
  for (const Vec2 step : {Vec2{}, {0.5f, 0}, {0, 0.5f}, {-0.5f, 0}, {0, -0.5f}}) {
    const auto zone = engine::physics::atPoint(Vec2(object().position()) + step,
                                               engine::LayerMask::of({hiddenZone}));
    if (!zone || !zone->get<engine::Sprite>()) continue;
    secretRoomAltOverlay = {zone->get<engine::Sprite>()};
    break;
  }
}

void Container::ShowSecretTiles(bool shakeCamera) {
  const auto manager = GenerationManager::Instance;  // exists even if nothing was generated
  const auto floor = manager ? manager->GEN : nullptr;
  if (_secretTilesWasShowed || !floor || (secretRoomAltOverlay.empty() && secretRoomIndex == -1))
    return;
  _secretTilesWasShowed = true;
  if (secretRoomAltOverlay.empty())
    floor->ShowSecretRoom(secretRoomIndex, shakeCamera);
  else
    floor->ShowSecretRoom(secretRoomAltOverlay, shakeCamera);
}

// --- Traps ---

void ContainerTrap::started() {
  if (isInEditor()) return;
  if (!container) container = get<::Container>();
  start(tremble());
}

static bool isFloorCleared() {
  return GameManager::Instance && GameManager::Instance->floorWasCleared;
}

// Trembles for one second in every four.
engine::Routine ContainerTrap::tremble() {
  for (auto t = float(engine::cosmeticRandom().range(-4, 0)); _transform && !isFloorCleared();) {
    t += engine::time::step();
    if (t > 1) t = -3;
    _transform->localPosition(
        t < 0 ? Vec2() : engine::cosmeticRandom().inDisc() * (shakePower * curve.at(t)));
    co_await engine::nextPhysicsStep();
  }
  if (_transform) _transform->localPosition({});
}

void ContainerTrap::triggerEntered(engine::Collider& other) {
  if (!isEnabled() || isInEditor() || isFloorCleared() || !container) return;
  if (const auto creature = other.get<Creature>(); creature && creature->faction != parentFaction)
    container->SetDamage(container->hp, false, false, {});
}
