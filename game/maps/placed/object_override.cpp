#include "game/maps/placed/object_override.h"

#include <algorithm>
#include <array>

#include "engine/core/colour32.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/maps/placed/loot_values.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/saveable.h"
#include "game/net/container.h"

using engine::Colour;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using Loot = QD_ContainerGuaranteedLootUtility;
using Tint = QD_ObjectSpriteColorEditorUtility;
using Glow = QD_ObjectLightColorEditorUtility;
using Damage = QD_TrapDamageEditorUtility;
using Motion = QD_TrapAnimationEditorUtility;
using Utility = QD_ObjectScenarioPropertiesSnapshotUtility;
using Root = Utility::Root;
using Props = Utility::Props;
using Snapshot = Utility::Snapshot;
using ContainerRef = Utility::ContainerRef;
using Channels = std::array<int, 4>;

namespace {

constexpr Channels unset{-1, -1, -1, -1};

ContainerRef firstContainer(const Root& root) {
  return root ? root->getInChildren<Container>(Inactive::Include) : ContainerRef();
}

void copyHp(const auto& from, auto& to) {
  to.containerHpConfigured = from.containerHpConfigured;
  to.containerHp = from.containerHp;
}

// Keeps the editor's settings of a preview the same as in its container.
void showLoot(const Root& previewRoot, const ContainerRef& container, const auto& from) {
  lootOf(*Loot::EnsureEditorProperties(previewRoot, container)) = lootOf(from);
}

void captureHp(const ContainerRef& container, auto& to, const Utility::AtOpen& atOpen) {
  const int hp = Utility::ReadContainerHp(container);
  to.containerHpConfigured =
      container && (atOpen.containerHpConfigured ||
                    (atOpen.propertyBaseline && atOpen.propertyBaseline->containerHp != hp));
  to.containerHp = to.containerHpConfigured ? hp : 0;
}

// --- Colours in the format of files ---

Channels channelsOf(Colour colour) {
  const engine::Colour32 c = engine::toEvenColour32(colour);
  return {c.r, c.g, c.b, c.a};
}

bool isSet(const Channels& channels) {
  return std::ranges::all_of(channels, [](int channel) { return channel >= 0; });
}

Colour colourOf(const Channels& c) {
  return {float(c[0]) / 255, float(c[1]) / 255, float(c[2]) / 255, float(c[3]) / 255};
}

void setTint(Snapshot& snapshot, bool configured, const Channels& channels) {
  snapshot.objectSpriteColorConfigured = configured;
  snapshot.objectSpriteColorR = channels[0];
  snapshot.objectSpriteColorG = channels[1];
  snapshot.objectSpriteColorB = channels[2];
  snapshot.objectSpriteColorA = channels[3];
}

void setLight(Snapshot& snapshot, bool configured, const Channels& channels) {
  snapshot.objectLightColorConfigured = configured;
  snapshot.objectLightColorR = channels[0];
  snapshot.objectLightColorG = channels[1];
  snapshot.objectLightColorB = channels[2];
  snapshot.objectLightColorA = channels[3];
}

}  // namespace

// --- Snapshots ---

bool Utility::HasAnyConfiguredTrapProperties(const Snapshot& snapshot) {
  return snapshot.trapDamageConfigured || snapshot.trapAnimationSpeedConfigured ||
         snapshot.trapRotationSpeedConfigured;
}

bool Utility::HasAnyConfiguredObjectVisualProperties(const Snapshot& snapshot) {
  return snapshot.objectSpriteColorConfigured || snapshot.objectLightColorConfigured;
}

bool Utility::SnapshotHasPasteableContentForTarget(const Snapshot& snapshot,
                                                   bool targetHasContainer,
                                                   bool targetHasTrapProperties,
                                                   bool targetHasVisualProperties) {
  return (targetHasContainer && (snapshot.hasLoot() || snapshot.containerHpConfigured)) ||
         (targetHasVisualProperties && HasAnyConfiguredObjectVisualProperties(snapshot)) ||
         (targetHasTrapProperties && HasAnyConfiguredTrapProperties(snapshot));
}

void Utility::ClearLootFields(Snapshot& snapshot) {
  const Snapshot none;
  lootOf(snapshot) = lootOf(none);
}

void Utility::CopyFromEntry(const Entry& entry, Snapshot& snapshot) {
  lootOf(snapshot) = lootOf(entry);
  copyHp(entry, snapshot);
}

void Utility::CopyToEntry(const Snapshot& snapshot, Entry& entry) {
  lootOf(entry) = lootOf(snapshot);
  copyHp(snapshot, entry);
}

// --- Current values of an object ---

int Utility::ReadContainerHp(const ContainerRef& container) {
  return container ? engine::toIntNearest(container->hp) : 0;
}

Utility::ContainerPropertyBaseline Utility::ReadPropertyBaseline(const ContainerRef& container) {
  return {ReadContainerHp(container)};
}

bool Utility::PropertiesMatchBaseline(const ContainerRef& container,
                                      const ContainerPropertyBaseline& baseline) {
  return !container || ReadContainerHp(container) == baseline.containerHp;
}

Utility::VisualPropertyBaseline Utility::ReadVisualPropertyBaseline(const Root& root) {
  VisualPropertyBaseline baseline{.hasSpriteColor = Tint::HasEditableSpriteRenderers(root),
                                  .hasLightColor = Glow::HasEditableLightColor(root)};
  if (baseline.hasSpriteColor) baseline.spriteColor = Tint::ReadValues(root);
  if (baseline.hasLightColor) baseline.lightColor = Glow::ReadValues(root);
  return baseline;
}

bool Utility::LootMatchesBaseline(const Props& props, const Snapshot& baseline) {
  Loot::SanitizePickSettings(props);
  return props && hasSameLoot(*props, baseline);
}

bool Utility::LootMatchesBaseline(const ContainerRef& container, const Snapshot& baseline) {
  return container && hasSameLoot(*container, baseline);
}

// --- From the editor's objects ---

void Utility::CaptureLootFromEditorProperties(const Props& props, Snapshot& snapshot) {
  if (!props) return;
  Loot::SanitizePickSettings(props);
  lootOf(snapshot) = lootOf(*props);
}

void Utility::CaptureSnapshotFromEditorProperties(const Props& props, const ContainerRef& container,
                                                  Snapshot& snapshot) {
  CaptureLootFromEditorProperties(props, snapshot);
  captureHp(container, snapshot, {.containerHpConfigured = true});
}

void Utility::CaptureTrapDamageToSnapshot(const Root& root, Snapshot& snapshot) {
  const bool isTrap = Damage::HasEditableTrapDamage(root);
  const auto values = isTrap ? Damage::ReadValues(root) : Damage::TrapDamageValues();
  snapshot.trapDamageConfigured = isTrap;
  snapshot.trapDamage = values.damage;
  snapshot.trapDamageType = isTrap ? int(values.damageType) : 0;
}

void Utility::CaptureTrapAnimationToSnapshot(const Root& root, Snapshot& snapshot) {
  const auto values = Motion::ReadValues(root);
  snapshot.trapAnimationSpeedConfigured = Motion::HasEditableTrapAnimationSpeed(root);
  snapshot.trapAnimationSpeed = snapshot.trapAnimationSpeedConfigured ? values.playbackSpeed : 1;
  snapshot.trapRotationSpeedConfigured = Motion::HasEditableTrapRotationSpeed(root);
  snapshot.trapRotationSpeed = snapshot.trapRotationSpeedConfigured ? values.rotationSpeed : 0;
}

void Utility::CaptureObjectSpriteColorToSnapshot(const Root& root, Snapshot& snapshot) {
  const auto tint = Tint::ReadValues(root);
  const bool hasTint = Tint::HasEditableSpriteRenderers(root) && !tint.hasMixedColors;
  setTint(snapshot, hasTint, hasTint ? channelsOf(tint.color) : unset);
}

void Utility::CaptureObjectLightColorToSnapshot(const Root& root, Snapshot& snapshot) {
  const auto light = Glow::ReadValues(root);
  const bool hasLight = Glow::HasEditableLightColor(root) && !light.hasMixedColors;
  setLight(snapshot, hasLight, hasLight ? channelsOf(light.color) : unset);
}

void Utility::CopyFromMapHost(const Root& mapHost, Snapshot& snapshot) {
  snapshot = {};
  if (const auto container = firstContainer(mapHost))
    CaptureSnapshotFromEditorProperties(Loot::EnsureEditorProperties(mapHost, container), container,
                                        snapshot);
  CaptureTrapDamageToSnapshot(mapHost, snapshot);
  CaptureTrapAnimationToSnapshot(mapHost, snapshot);
}

// --- To the editor's objects ---

void Utility::ApplyContainerHp(const ContainerRef& container, int hp) {
  if (!container) return;
  container->hp = float(hp);
  auto shared = container->get<ContainerNetworkController>();
  if (const auto parent = container->object().parent(); !shared && parent)
    shared = parent->get<ContainerNetworkController>();
  if (shared) shared->UpdateStateHP();
}

void Utility::ApplyLootToEditorProperties(const Props& props, const ContainerRef& container,
                                          const Snapshot& snapshot) {
  if (!props) return;
  lootOf(*props) = lootOf(snapshot);
  Loot::SanitizePickSettings(props);
  Loot::SyncEditorToContainer(container, props);
}

void Utility::ApplySnapshotToEditorProperties(const Props& props, const ContainerRef& container,
                                              const Snapshot& snapshot) {
  ApplyLootToEditorProperties(props, container, snapshot);
  if (snapshot.containerHpConfigured) ApplyContainerHp(container, snapshot.containerHp);
}

void Utility::ApplySnapshotTrapDamageToEditor(const Root& root, const Snapshot& snapshot) {
  Damage::ApplyMapSaveData(root, snapshot.trapDamageConfigured, snapshot.trapDamage,
                           snapshot.trapDamageType);
}

void Utility::ApplySnapshotTrapAnimationToEditor(const Root& root, const Snapshot& snapshot) {
  Motion::ApplyMapSaveData(root, snapshot.trapAnimationSpeedConfigured, snapshot.trapAnimationSpeed,
                           snapshot.trapRotationSpeedConfigured, snapshot.trapRotationSpeed);
}

void Utility::ApplySnapshotObjectSpriteColorToEditor(const Root& root, const Snapshot& snapshot) {
  const Channels channels{snapshot.objectSpriteColorR, snapshot.objectSpriteColorG,
                          snapshot.objectSpriteColorB, snapshot.objectSpriteColorA};
  if (snapshot.objectSpriteColorConfigured && isSet(channels))
    Tint::ApplyColor(root, colourOf(channels));
}

void Utility::ApplySnapshotObjectLightColorToEditor(const Root& root, const Snapshot& snapshot) {
  const Channels channels{snapshot.objectLightColorR, snapshot.objectLightColorG,
                          snapshot.objectLightColorB, snapshot.objectLightColorA};
  if (snapshot.objectLightColorConfigured && isSet(channels))
    Glow::ApplyColor(root, colourOf(channels));
}

void Utility::ApplySnapshotObjectVisualColorsToEditor(const Root& root, const Snapshot& snapshot) {
  QD_ObjectVisualColorEditorUtility::ClearSession(root);
  ApplySnapshotObjectSpriteColorToEditor(root, snapshot);
  ApplySnapshotObjectLightColorToEditor(root, snapshot);
}

// --- Previews ---

void Utility::ApplyLootToPreview(const Root& previewRoot, const Snapshot& snapshot) {
  const auto container = firstContainer(previewRoot);
  if (!container) return;
  if (snapshot.hasLoot()) ApplyLootToContainer(container, snapshot);
  showLoot(previewRoot, container, snapshot);
}

void Utility::ApplyToPreview(const Root& previewRoot, const Snapshot& snapshot) {
  ApplyLootToPreview(previewRoot, snapshot);
  if (snapshot.containerHpConfigured)
    ApplyContainerHp(firstContainer(previewRoot), snapshot.containerHp);
  ApplySnapshotTrapDamageToEditor(previewRoot, snapshot);
  ApplySnapshotTrapAnimationToEditor(previewRoot, snapshot);
  ApplySnapshotObjectVisualColorsToEditor(previewRoot, snapshot);
}

void Utility::ApplyMapHostVisualStateToPreview(const Root& previewRoot, const Root& mapHost) {
  QD_ObjectVisualColorEditorUtility::ClearSession(previewRoot);
  const VisualPropertyBaseline host = ReadVisualPropertyBaseline(mapHost);
  if (host.hasSpriteColor && !host.spriteColor.hasMixedColors)
    Tint::ApplyColor(previewRoot, host.spriteColor.color);
  if (host.hasLightColor && !host.lightColor.hasMixedColors)
    Glow::ApplyColor(previewRoot, host.lightColor.color);
}

void Utility::ApplyMapHostBaselineToPreview(const Root& previewRoot, const Root& mapHost) {
  if (!previewRoot || !mapHost) return;
  Snapshot snapshot;
  CopyFromMapHost(mapHost, snapshot);
  ApplyToPreview(previewRoot, snapshot);
  ApplyMapHostVisualStateToPreview(previewRoot, mapHost);
}

void Utility::ApplyEntryToPreview(const Root& previewRoot, const Entry& entry) {
  const auto container = firstContainer(previewRoot);
  if (!container) return;
  ApplyEntryToContainer(container, entry);
  showLoot(previewRoot, container, entry);
}

void Utility::CaptureLootFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen) {
  if (!previewRoot) return;
  const auto capture = [&](const auto& owner) {
    if (atOpen.mapBaseline && !atOpen.lootConfigured &&
        LootMatchesBaseline(owner, *atOpen.mapBaseline))
      ClearLootFields(snapshot);
    else
      lootOf(snapshot) = lootOf(*owner);
  };
  const Props props = previewRoot->get<EditorProperties_Container>();
  Loot::SanitizePickSettings(props);
  if (props)
    capture(props);
  else if (const auto container = firstContainer(previewRoot))
    capture(container);
}

void Utility::CaptureContainerHpFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                            const AtOpen& atOpen) {
  captureHp(firstContainer(previewRoot), snapshot, atOpen);
}

void Utility::CaptureObjectVisualColorsFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                                   const AtOpen& atOpen) {
  const VisualPropertyBaseline now = ReadVisualPropertyBaseline(previewRoot);
  const VisualPropertyBaseline before = atOpen.visualBaseline.value_or(VisualPropertyBaseline());
  const bool hasNewTint =
      before.hasSpriteColor && !Tint::ValuesMatchBaseline(now.spriteColor, before.spriteColor);
  if (atOpen.spriteColorConfigured || hasNewTint)
    CaptureObjectSpriteColorToSnapshot(previewRoot, snapshot);
  else
    setTint(snapshot, false, unset);
  const bool hasNewLight =
      before.hasLightColor && !Glow::ValuesMatchBaseline(now.lightColor, before.lightColor);
  if (atOpen.lightColorConfigured || hasNewLight)
    CaptureObjectLightColorToSnapshot(previewRoot, snapshot);
  else
    setLight(snapshot, false, unset);
}

void Utility::CaptureTrapFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen) {
  Snapshot now;
  CaptureTrapDamageToSnapshot(previewRoot, now);
  CaptureTrapAnimationToSnapshot(previewRoot, now);
  const auto take = [&](bool Snapshot::*isSet, auto... fields) {
    const bool isNew = ((now.*fields != atOpen.trap.*fields) || ...);
    if (!(snapshot.*isSet || isNew)) return;
    snapshot.*isSet = now.*isSet;
    ((snapshot.*fields = now.*fields), ...);
  };
  take(&Snapshot::trapDamageConfigured, &Snapshot::trapDamage, &Snapshot::trapDamageType);
  take(&Snapshot::trapAnimationSpeedConfigured, &Snapshot::trapAnimationSpeed);
  take(&Snapshot::trapRotationSpeedConfigured, &Snapshot::trapRotationSpeed);
}

void Utility::CaptureFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                 const AtOpen& atOpen) {
  if (!previewRoot) return;
  CaptureLootFromPreview(previewRoot, snapshot, atOpen);
  CaptureContainerHpFromPreview(previewRoot, snapshot, atOpen);
  CaptureObjectVisualColorsFromPreview(previewRoot, snapshot, atOpen);
  CaptureTrapFromPreview(previewRoot, snapshot, atOpen);
}

void Utility::CaptureEntryFromPreview(const Root& previewRoot, Entry& entry, const AtOpen& atOpen) {
  if (!previewRoot) return;
  const auto container = firstContainer(previewRoot);
  const Props props = previewRoot->get<EditorProperties_Container>();
  if (!props && !container) return;
  Loot::SanitizePickSettings(props);
  lootOf(entry) = props ? lootOf(*props) : lootOf(*container);
  captureHp(container, entry, atOpen);
}

// --- In the game ---

void Utility::ApplyEntryToContainer(const ContainerRef& container, const Entry& entry) {
  QD_ScenarioSpawnObjectEntryLootUtility::ApplyLootEntryToContainer(container, entry);
  if (entry.containerHpConfigured) ApplyContainerHp(container, entry.containerHp);
}

void Utility::ApplyToContainer(const ContainerRef& container, const Snapshot& snapshot) {
  if (snapshot.hasLoot()) ApplyLootToContainer(container, snapshot);
  if (snapshot.containerHpConfigured) ApplyContainerHp(container, snapshot.containerHp);
}

void Utility::ApplyLootToContainer(const ContainerRef& container, const Snapshot& snapshot) {
  Loot::ApplyMapSaveData(
      container, snapshot.containerGuaranteedLootEnabled, snapshot.containerGuaranteedLootEntries,
      snapshot.containerGuaranteedLootPickMode, snapshot.containerGuaranteedLootFixedCount);
}

void Utility::ApplyAtRuntime(const Root& root, const Snapshot& snapshot) {
  ApplySnapshotTrapDamageToEditor(root, snapshot);
  ApplySnapshotTrapAnimationToEditor(root, snapshot);
  if (const auto container = firstContainer(root))
    ApplyToContainerAtRuntime(container, snapshot);
  else if (HasAnyConfiguredObjectVisualProperties(snapshot))
    ApplySnapshotObjectVisualColorsToEditor(root, snapshot);
}

void Utility::ApplyToContainerAtRuntime(const ContainerRef& container, const Snapshot& snapshot) {
  if (!container) return;
  if (snapshot.hasLoot()) ApplyLootToContainerAtRuntime(container, snapshot);
  if (snapshot.containerHpConfigured) ApplyContainerHp(container, snapshot.containerHp);
  if (HasAnyConfiguredObjectVisualProperties(snapshot))
    ApplySnapshotObjectVisualColorsToEditor(ResolveScenarioObjectRoot(container), snapshot);
}

void Utility::ApplyLootToContainerAtRuntime(const ContainerRef& container,
                                            const Snapshot& snapshot) {
  if (!container) return;
  ApplyLootToContainer(container, snapshot);
  container->RegenerateRuntimeLoot();
}

Root Utility::ResolveScenarioObjectRoot(const ContainerRef& container) {
  if (!container) return {};
  if (const auto identity = container->object().getInParents<UniqueObjOnScene>())
    return &identity->object();
  if (const auto saved = container->object().getInParents<SavingObject>()) return &saved->object();
  return &container->object();
}
