#include "game/dungeon/objects/container.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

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

Container::Container() = default;

Container::~Container() = default;

void Container::started() { UNBUILT(); }

void Container::destroyed() { UNBUILT(); }

void Container::SetDamage(float damage, bool notPlayerDamage, bool containerDestrEffect,
                          engine::Ref<engine::SceneObject> source) {
  UNBUILT();
}

void Container::SetDamagePrivat(float damage, bool notPlayerDamage, bool containerDestrEffect) {
  UNBUILT();
}

void Container::DamageReaction(float damage, bool notPlayerDamage, engine::Vec2 sourcePoint) {
  UNBUILT();
}

void Container::ShowSecretTiles(bool shakeCamera) { UNBUILT(); }

void Container::DestroyWithDelay(float delay) { UNBUILT(); }

void Container::CreateDebrisOnDamage(engine::Vec2 collOffset) { UNBUILT(); }

void Container::CreateDestrObjectFromSprites(engine::Vec2 collOffset) { UNBUILT(); }

void Container::DestroyedSpawnObjectsFunction() { UNBUILT(); }

engine::Routine Container::Shake(float time, float strength) { return UNBUILT(); }

void Container::GenerateLoot() { UNBUILT(); }

void Container::RegenerateRuntimeLoot() { UNBUILT(); }

void Container::ActivateDrop(engine::Vec2 offset) { UNBUILT(); }

void Container::ClearDroplist(bool destroyObjects) { UNBUILT(); }

bool Container::CanGenerateLootItem(engine::Ref<SO_Item> item) { return UNBUILT(); }

void Container::DefInitDropWithQuality(engine::Ref<ItemDrop> drop) { UNBUILT(); }

void Container::TryApplyContainerQualityModifier(
    engine::Ref<ItemDrop> itemDrop, const QD_ContainerGuaranteedLootEntryData* guaranteedEntry) {
  UNBUILT();
}

Qualities Container::RollContainerQualityModifier() { return UNBUILT(); }

void Container::ApplyShowItemsSpritesFromDroped() { UNBUILT(); }

void Container::NormalizeLootRPC() { UNBUILT(); }

void ContainerTrap::started() { UNBUILT(); }

void ContainerTrap::triggerEntered(engine::Collider& other) { UNBUILT(); }
