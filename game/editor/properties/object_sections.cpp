// InEditor_UI_ObjectProperties: rows for each kind of object.
#include "game/editor/properties/object_sections.h"

#include <algorithm>

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/forms/pick_colour.h"
#include "game/editor/loot/loot_table.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/trap_values.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using Properties = InEditor_UI_ObjectProperties;
using Thing = Properties::Thing;
using Provider = Properties::IObjectPropertiesProvider;
using Inactive = engine::SceneObject::Inactive;
using Loot = QD_ContainerGuaranteedLootUtility;
using Labels = QD_GuaranteedLootUiLabels;
using Snapshots = QD_ObjectScenarioPropertiesSnapshotUtility;
using Harm = QD_TrapDamageEditorUtility;
using Motion = QD_TrapAnimationEditorUtility;
using Tint = QD_ObjectSpriteColorEditorUtility;
using Glow = QD_ObjectLightColorEditorUtility;
using Numbers = InEditor_DynamicFormNumberSpec;

namespace {

// Returns a callback that ignores unchanged values.
template <class Value, class Apply>
auto onChange(Properties& window, Value shown, Apply apply) {
  return [&window, shown, apply](auto value) {
    if (Value(value) == shown) return;
    apply(Value(value));
    window.Changed();
    window.RefreshSelectedObjectProperties();
  };
}

// --- Areas ---

class NotMovementZonePropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override {
    return target->get<QD_NotMovementZone>() && !target->isIsolated();
  }

  void BuildForm(const Thing& target, Properties& window) const override {
    using Mode = QD_NotMovementObstacleMode;
    const auto zone = target->get<QD_NotMovementZone>();
    const int shown = std::clamp(int(zone->ObstacleMode()), 0, 1);
    window.AddDynamicComboboxRow("Obstacle Type",
                                 {QD_NotMovementZone::GetObstacleModeDisplayLabel(Mode(0)),
                                  QD_NotMovementZone::GetObstacleModeDisplayLabel(Mode(1))},
                                 shown, onChange(window, shown, [zone](int index) {
                                   zone->SetObstacleMode(Mode(std::clamp(index, 0, 1)));
                                 }));
    if (zone->ObstacleMode() == Mode::FullObstacle)
      window.AddDynamicToggleRow("Destroy Projectiles", zone->DestroyProjectiles(),
                                 onChange(window, zone->DestroyProjectiles(), [zone](bool destroy) {
                                   zone->SetDestroyProjectiles(destroy);
                                 }));
    const std::string layer = std::to_string(zone->GetRuntimeLayerIndex());
    window.AddDynamicPreviewRow("Runtime Layer", "Layer " + layer + " (mask: 1 << " + layer + ")");
  }
};

class SpawnZonePropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override {
    return target->get<QD_ScenarioZone>() && !target->isIsolated();
  }

  void BuildForm(const Thing& target, Properties& window) const override {
    const auto zone = target->get<QD_ScenarioZone>();
    const std::string id = zone->GetZoneId();
    window.AddDynamicInputRow("Zone ID", id, "zone_readable_id",
                              [&window, zone, id](const std::string& text) {
                                const std::string typed(engine::texts::trimmed(text));
                                if (typed.empty() || typed == id)
                                  return window.RefreshSelectedObjectProperties();
                                zone->SetZoneId(typed);
                                zone->EnsureZoneIdIsUniqueInScene();
                                QD_MapEditorZoneIds::follow(*zone, id);
                                window.Changed();
                                window.RefreshSelectedObjectProperties();
                              });
    window.AddDynamicPreviewRow("Zone Label", zone->GetZoneDisplayLabel());
    window.AddDynamicColorRow("Zone Color", zone->GetZoneColor(),
                              [&window, zone] { window.OpenSpawnZoneColorPicker(zone); });
    window.AddDynamicToggleRow("Trigger Collider", zone->IsTriggerColliderEnabled(),
                               onChange(window, zone->IsTriggerColliderEnabled(),
                                        [zone](bool on) { zone->SetTriggerColliderEnabled(on); }));
  }
};

// --- Containers ---

class ContainerPropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override {
    return bool(target->getInChildren<Container>(Inactive::Include));
  }

  void BuildForm(const Thing& target, Properties& window) const override {
    const auto container = target->getInChildren<Container>(Inactive::Include);
    const auto props = Loot::EnsureEditorProperties(target, container);
    window.AddDynamicSectionHeaderRow("Container");
    window.AddDynamicPreviewRow("Container", readableName(&container->object()));
    const int hp = Snapshots::ReadContainerHp(container);
    window.AddDynamicIntRow("Container HP", hp, 0, 999'999,
                            onChange(window, hp, [container](int typed) {
                              Snapshots::ApplyContainerHp(container, typed);
                            }));
    if (hp <= 0) return;  // the contents of unbreakable containers cannot be reached
    window.AddDynamicSectionHeaderRow(Labels::SectionContainerLoot);
    window.AddDynamicToggleRow(
        Labels::ManualGuaranteedLoot, props->useGuaranteedLootOverride,
        onChange(window, props->useGuaranteedLootOverride, [container, props](bool on) {
          props->useGuaranteedLootOverride = on;
          Loot::SyncEditorToContainer(container, props);
        }));
    if (!props->useGuaranteedLootOverride) {
      // Too long for a field.
      window.AddDynamicInfoBoxRow(std::string("Guaranteed loot list: ") +
                                  Labels::ContainerLootDisabledHint);
      return;
    }
    window.EmbedContainerLootPickModeRows(container, props);
    window.EmbedContainerLootPanel(container, props);
  }
};

// --- Items ---

class StackPropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override { return bool(stackOf(target)); }

  void BuildForm(const Thing& target, Properties& window) const override {
    const auto stack = stackOf(target);
    window.AddDynamicIntRow(
        engine::texts::translate("UI/MapEditor/StackCount"), stack->count, 1, 999,
        onChange(window, stack->count, [stack](int count) { stack->count = count; }));
  }

 private:
  static Ref<SO_ItemUsable> stackOf(const Thing& target) {
    const auto drop = target->get<ItemDrop>();
    return drop ? engine::as<SO_ItemUsable>(drop->item) : Ref<SO_ItemUsable>();
  }
};

// --- Traps ---

class TrapPropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override { return offersTrap(target); }

  void BuildForm(const Thing& target, Properties& window) const override {
    window.AddDynamicSectionHeaderRow("Trap");
    if (Harm::HasEditableTrapDamage(target)) EmbedTrapDamageRows(target, window);
    if (Motion::HasEditableTrapAnimationSpeed(target)) EmbedTrapAnimationSpeedRow(target, window);
    if (Motion::HasEditableTrapRotationSpeed(target)) EmbedTrapRotationSpeedRow(target, window);
  }

 private:
  static void EmbedTrapDamageRows(const Thing& target, Properties& window) {
    const auto values = Harm::ReadValues(target);
    if (values.sourceCount > 1)
      window.AddDynamicPreviewRow("Damage sources", std::to_string(values.sourceCount));
    if (values.hasMixedDamage || values.hasMixedDamageType)
      window.AddDynamicInfoBoxRow(
          "Several damage sources use different values. Editing below applies the same damage and "
          "type to all of them.");
    window.AddDynamicNumberRow("Damage", values.damage, Numbers::FloatOptionalRange(),
                               onChange(window, values.damage, [target](float damage) {
                                 Harm::ApplyValues(target, damage,
                                                   Harm::ReadValues(target).damageType);
                               }));
    // If the trap has mixed types, choosing the shown one applies it to all.
    const int type = std::max(0, Harm::DamageTypeToDropdownIndex(values.damageType));
    const bool isMixed = values.hasMixedDamage || values.hasMixedDamageType;
    window.AddDynamicComboboxRow("Damage type", Harm::GetDamageTypeDropdownLabels(), type,
                                 onChange(window, isMixed ? -1 : type, [target](int index) {
                                   Harm::ApplyValues(target, Harm::ReadValues(target).damage,
                                                     Harm::DamageTypeFromDropdownIndex(index));
                                 }));
  }

  static void EmbedTrapAnimationSpeedRow(const Thing& target, Properties& window) {
    const auto values = Motion::ReadValues(target);
    if (values.hasMixedPlaybackSpeed)
      window.AddDynamicInfoBoxRow(
          "Several animation sources use different playback speeds. Editing below applies the same "
          "speed to all of them.");
    window.AddDynamicNumberRow(
        "Animation speed", values.playbackSpeed, Numbers::FloatOptionalRange(" x"),
        onChange(window, values.playbackSpeed,
                 [target](float speed) { Motion::ApplyPlaybackSpeed(target, speed); }));
  }

  static void EmbedTrapRotationSpeedRow(const Thing& target, Properties& window) {
    const auto values = Motion::ReadValues(target);
    if (values.rotationSourceCount > 1 && values.hasMixedRotationSpeed)
      window.AddDynamicInfoBoxRow(
          "Several rotation sources use different speeds. Editing below applies the same speed to "
          "all of them.");
    window.AddDynamicNumberRow(
        "Rotation speed", values.rotationSpeed, Numbers::FloatOptionalRange(),
        onChange(window, values.rotationSpeed,
                 [target](float speed) { Motion::ApplyRotationSpeed(target, speed); }));
  }
};

// --- Appearance ---

class ObjectVisualPropertiesProvider : public Provider {
 public:
  bool CanHandle(const Thing& target) const override { return offersLooks(target); }

  void BuildForm(const Thing& target, Properties& window) const override {
    window.AddDynamicSectionHeaderRow("Visual");
    if (Tint::HasEditableSpriteRenderers(target)) {
      const auto tint = Tint::ReadValues(target);
      if (tint.hasMixedColors)
        window.AddDynamicInfoBoxRow(
            "Sprite renderers use different colors. Picking a new color applies it to all of them "
            "(except _lightSprite).");
      window.AddDynamicColorRow("Sprite color", tint.color,
                                [&window, target] { window.OpenObjectSpriteColorPicker(target); });
    }
    if (!Glow::HasEditableLightColor(target)) return;
    const auto light = Glow::ReadValues(target);
    if (light.hasMixedColors)
      window.AddDynamicInfoBoxRow(engine::texts::translate("UI/MapEditor/LightsDiffer"));
    window.AddDynamicColorRow("Light color", light.color,
                              [&window, target] { window.OpenObjectLightColorPicker(target); });
  }
};

// Rows of spawn lists only store loot and health.
bool isSpawned() { return bool(QD_ScenarioSpawnObjectEntryPreviewSession::BoundEntry()); }

}  // namespace

bool offersTrap(const Thing& target) {
  return !isSpawned() &&
         (Harm::HasEditableTrapDamage(target) || Motion::HasAnyEditableTrapMotion(target));
}

bool offersLooks(const Thing& target) {
  return !isSpawned() &&
         (Tint::HasEditableSpriteRenderers(target) || Glow::HasEditableLightColor(target));
}

std::vector<std::unique_ptr<Provider>> allObjectPropertiesProviders() {
  std::vector<std::unique_ptr<Provider>> all;
  all.push_back(std::make_unique<NotMovementZonePropertiesProvider>());
  all.push_back(std::make_unique<SpawnZonePropertiesProvider>());
  all.push_back(std::make_unique<ContainerPropertiesProvider>());
  all.push_back(std::make_unique<StackPropertiesProvider>());
  all.push_back(std::make_unique<TrapPropertiesProvider>());
  all.push_back(std::make_unique<ObjectVisualPropertiesProvider>());
  return all;
}

// --- Loot of containers ---

void Properties::EmbedContainerLootPickModeRows(const ContainerRef& container,
                                                const LootProps& props) {
  Loot::SanitizePickSettings(props);
  const int mode = Loot::PickModeToDropdownIndex(props->guaranteedLootPickMode);
  AddDynamicComboboxRow(Labels::LootPickMode, Loot::GetPickModeDropdownLabels(), mode,
                        [this, container, props, mode](int index) {
                          if (index == mode) return;
                          props->guaranteedLootPickMode = Loot::PickModeFromDropdownIndex(index);
                          MarkContainerLootDirtyAndRefresh(container, props);
                        });
  Loot::EnsureEntriesList(props);
  const int count = int(props->guaranteedLootEntries.size());
  if (props->guaranteedLootPickMode == GuaranteedLootPickMode::RandomCount)
    AddDynamicPreviewRow(Labels::RandomItemCount,
                         count == 0 ? Labels::AddItemsToListFirst
                                    : Labels::RandomCountRuntimeHintPrefix + std::to_string(count) +
                                          Labels::RandomCountRuntimeHintSuffix);
  if (props->guaranteedLootPickMode == GuaranteedLootPickMode::FixedRandomCount) {
    const int most = std::max(count, 1);
    AddDynamicIntRow(Labels::RandomItemCount, std::clamp(props->guaranteedLootFixedCount, 1, most),
                     1, most, [this, container, props](int typed) {
                       if (typed == props->guaranteedLootFixedCount) return;
                       props->guaranteedLootFixedCount = typed;
                       MarkContainerLootDirtyAndRefresh(container, props);
                     });
  }
}

void Properties::MarkContainerLootDirtyAndRefresh(const ContainerRef& container,
                                                  const LootProps& props) {
  Loot::SanitizePickSettings(props);
  Loot::SyncEditorToContainer(container, props);
  Changed();
  RefreshSelectedObjectProperties();
}

void Properties::EmbedContainerLootPanel(const ContainerRef& container, const LootProps& props) {
  _activeContainerLootTarget = container;
  _activeContainerLootProps = props;
  if (!_containerLootPanelTemplate || !FormRowsRoot()) {
    AddDynamicPreviewRow("Guaranteed loot UI",
                         "Назначьте _containerLootPanelTemplate на окне Object Properties.");
    return;
  }
  const Thing panel = engine::spawn(Thing(&_containerLootPanelTemplate->object()), FormRowsRoot());
  panel->setActive(true);
  RegisterDynamicRowRoot(panel);
  _containerLootPanelInstance = panel->get<InEditor_UI_ContainerLootPanel>();
  _containerLootPanelInstance->BindLootList(
      {props, &props->guaranteedLootEntries}, props->guaranteedLootPickMode,
      {[this] { return EnsureItemPickerWindow(); },
       [this](const Ref<InEditor_UI_Window>& window) { OpenSubWindow(window); },
       [this] { OnContainerGuaranteedLootChanged(); }},
      true);
}

void Properties::OnContainerGuaranteedLootChanged() {
  if (!_activeContainerLootTarget || !_activeContainerLootProps) return;
  Loot::SanitizePickSettings(_activeContainerLootProps);
  Loot::SyncEditorToContainer(_activeContainerLootTarget, _activeContainerLootProps);
  Changed();
}

// --- Colours ---

void Properties::OpenSpawnZoneColorPicker(const Ref<QD_ScenarioZone>& zone) {
  const auto canvas = object().getInParents<engine::Canvas>();
  if (!zone || !zoneColorPickerDialogTemplate || !canvas) return;
  engine::ColourDialog::open(zoneColorPickerDialogTemplate, &canvas->object(), zone->GetZoneColor(),
                             [this, zone](engine::Colour colour) {
                               if (!zone) return;
                               zone->SetZoneColor(colour);
                               Changed();
                               RefreshSelectedObjectProperties();
                             });
}

void Properties::OpenObjectSpriteColorPicker(const Thing& target) {
  QD_MapPropertiesColorPickerUi::OpenRgbaColorPicker(
      *this, Tint::ReadValues(target).color, [this, target](engine::Colour colour) {
        if (!target) return;
        QD_ObjectVisualColorEditorUtility::ApplySpriteColor(target, colour);
        Changed();
        RefreshSelectedObjectProperties();
      });
}

void Properties::OpenObjectLightColorPicker(const Thing& target) {
  QD_MapPropertiesColorPickerUi::OpenRgbaColorPicker(
      *this, Glow::ReadValues(target).color, [this, target](engine::Colour colour) {
        if (!target) return;
        QD_ObjectVisualColorEditorUtility::ApplyLightColor(target, colour);
        Changed();
        RefreshSelectedObjectProperties();
      });
}
