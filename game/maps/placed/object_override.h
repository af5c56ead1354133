#pragma once

#include <optional>

#include "game/maps/placed/colours.h"
#include "game/scenario/actions/action_data.h"

class Container;
class EditorProperties_Container;

// Changes to an object by a map or its scenario, in the editor and when playing.
struct QD_ObjectScenarioPropertiesSnapshotUtility {
  using Snapshot = QD_ObjectScenarioPropertiesSnapshot;
  using Entry = QD_SpawnObjectEntryData;
  using Root = engine::Ref<engine::SceneObject>;
  using Props = engine::Ref<EditorProperties_Container>;
  using ContainerRef = engine::Ref<Container>;
  using SpriteColorValues = QD_ObjectSpriteColorEditorUtility::SpriteColorValues;
  using LightColorValues = QD_ObjectLightColorEditorUtility::LightColorValues;

  // Values at a certain time, to detect later changes by the author.
  struct ContainerPropertyBaseline {
    int containerHp = 0;
  };
  struct VisualPropertyBaseline {
    bool hasSpriteColor = false;
    SpriteColorValues spriteColor;
    bool hasLightColor = false;
    LightColorValues lightColor;
  };
  // The state when a preview was opened.
  struct AtOpen {
    bool containerHpConfigured = false;
    std::optional<ContainerPropertyBaseline> propertyBaseline;
    std::optional<Snapshot> mapBaseline;  // of the placed object, if it shows one
    bool lootConfigured = false;
    bool spriteColorConfigured = false;
    bool lightColorConfigured = false;
    std::optional<VisualPropertyBaseline> visualBaseline;
    Snapshot trap;  // with all values of the trap
  };

  // Snapshots
  static bool HasAnyConfiguredTrapProperties(const Snapshot& snapshot);
  static bool HasAnyConfiguredObjectVisualProperties(const Snapshot& snapshot);
  static bool SnapshotHasPasteableContentForTarget(const Snapshot& snapshot,
                                                   bool targetHasContainer,
                                                   bool targetHasTrapProperties,
                                                   bool targetHasVisualProperties);
  static void ClearLootFields(Snapshot& snapshot);
  static void CopyFromEntry(const Entry& entry, Snapshot& snapshot);  // without traps and colours
  static void CopyToEntry(const Snapshot& snapshot, Entry& entry);

  // Current values of an object
  static int ReadContainerHp(const ContainerRef& container);  // 0 without a container
  static ContainerPropertyBaseline ReadPropertyBaseline(const ContainerRef& container);
  static bool PropertiesMatchBaseline(const ContainerRef& container,
                                      const ContainerPropertyBaseline& baseline);
  static VisualPropertyBaseline ReadVisualPropertyBaseline(const Root& root);
  static bool LootMatchesBaseline(const Props& props, const Snapshot& baseline);
  static bool LootMatchesBaseline(const ContainerRef& container, const Snapshot& baseline);

  // From the editor's objects to a snapshot
  static void CaptureLootFromEditorProperties(const Props& props, Snapshot& snapshot);
  static void CaptureSnapshotFromEditorProperties(const Props& props, const ContainerRef& container,
                                                  Snapshot& snapshot);
  static void CaptureTrapDamageToSnapshot(const Root& root, Snapshot& snapshot);
  static void CaptureTrapAnimationToSnapshot(const Root& root, Snapshot& snapshot);
  static void CaptureObjectSpriteColorToSnapshot(const Root& root, Snapshot& snapshot);
  static void CaptureObjectLightColorToSnapshot(const Root& root, Snapshot& snapshot);
  static void CopyFromMapHost(const Root& mapHost, Snapshot& snapshot);

  // From a snapshot to the editor's objects
  static void ApplyContainerHp(const ContainerRef& container, int hp);
  static void ApplyLootToEditorProperties(const Props& props, const ContainerRef& container,
                                          const Snapshot& snapshot);
  static void ApplySnapshotToEditorProperties(const Props& props, const ContainerRef& container,
                                              const Snapshot& snapshot);
  static void ApplySnapshotTrapDamageToEditor(const Root& root, const Snapshot& snapshot);
  static void ApplySnapshotTrapAnimationToEditor(const Root& root, const Snapshot& snapshot);
  static void ApplySnapshotObjectSpriteColorToEditor(const Root& root, const Snapshot& snapshot);
  static void ApplySnapshotObjectLightColorToEditor(const Root& root, const Snapshot& snapshot);
  static void ApplySnapshotObjectVisualColorsToEditor(const Root& root, const Snapshot& snapshot);

  // Previews: objects that only exist to show their settings in the editor
  static void ApplyLootToPreview(const Root& previewRoot, const Snapshot& snapshot);
  static void ApplyToPreview(const Root& previewRoot, const Snapshot& snapshot);
  static void ApplyMapHostVisualStateToPreview(const Root& previewRoot, const Root& mapHost);
  static void ApplyMapHostBaselineToPreview(const Root& previewRoot, const Root& mapHost);
  static void ApplyEntryToPreview(const Root& previewRoot, const Entry& entry);
  // Settings that the author did not change remain unconfigured.
  static void CaptureLootFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen);
  static void CaptureContainerHpFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                            const AtOpen& atOpen);
  static void CaptureObjectVisualColorsFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                                   const AtOpen& atOpen);
  static void CaptureTrapFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen);
  static void CaptureFromPreview(const Root& previewRoot, Snapshot& snapshot, const AtOpen& atOpen);
  static void CaptureEntryFromPreview(const Root& previewRoot, Entry& entry, const AtOpen& atOpen);

  static void ApplyAtRuntime(const Root& root, const Snapshot& snapshot);  // all settings
  static void ApplyEntryToContainer(const ContainerRef& container, const Entry& entry);
  static void ApplyToContainer(const ContainerRef& container, const Snapshot& snapshot);
  static void ApplyLootToContainer(const ContainerRef& container, const Snapshot& snapshot);
  static void ApplyToContainerAtRuntime(const ContainerRef& container, const Snapshot& snapshot);
  static void ApplyLootToContainerAtRuntime(const ContainerRef& container,
                                            const Snapshot& snapshot);
  static Root ResolveScenarioObjectRoot(const ContainerRef& container);
};
