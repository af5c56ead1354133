#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/editor/properties/edit_step.h"
#include "game/editor/spawns/variable_link.h"

class Container;
class EditorProperties_Container;
class InEditor_UI_ContainerLootPanel;
class InEditor_UI_EditorItemPickerWindow;
class QD_ScenarioZone;

// Edits an object. The rows come from providers, one for each aspect of an object: for example, a
// chest has a container and an appearance. Changes apply immediately.
class InEditor_UI_ObjectProperties : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using Thing = engine::Ref<engine::SceneObject>;
  using ContainerRef = engine::Ref<Container>;
  using LootProps = engine::Ref<EditorProperties_Container>;
  using SpawnEntry = std::shared_ptr<QD_SpawnObjectEntryData>;

  class IObjectPropertiesProvider {
   public:
    virtual ~IObjectPropertiesProvider() = default;
    virtual bool CanHandle(const Thing& target) const = 0;
    virtual void BuildForm(const Thing& target, InEditor_UI_ObjectProperties& window) const = 0;
  };

  // Authored
  Thing zoneColorPickerDialogTemplate;  // empty: colours of zones cannot be changed
  engine::Ref<InEditor_UI_ContainerLootPanel> _containerLootPanelTemplate;
  engine::Ref<InEditor_UI_EditorItemPickerWindow> _itemPickerPrefab;
  Thing _itemPickerParent;  // empty: this window
  engine::Ref<engine::Button> _btnCopyProperties, _btnPasteProperties;
  Thing _linkedObjectPickerRow;  // empty: the child "Properties_SelectGO" of the rows' parent

  void created() override;
  void frame() override;
  void disabled() override;

  void ShowProperties(const Thing& object);  // may be empty
  void RefreshSelectedObjectProperties();    // delayed while the author is using a control
  void RefreshIfOpen();
  void Changed();  // to be called after each change
  void Btn_SelectObject();
  void CopyPropertiesToClipboard();
  void PastePropertiesFromClipboard();
  engine::Ref<InEditor_UI_EditorItemPickerWindow> EnsureItemPickerWindow();

  // For providers (object_sections.cpp)
  void EmbedContainerLootPickModeRows(const ContainerRef& container, const LootProps& props);
  void EmbedContainerLootPanel(const ContainerRef& container, const LootProps& props);
  void MarkContainerLootDirtyAndRefresh(const ContainerRef& container, const LootProps& props);
  void OnContainerGuaranteedLootChanged();
  void OpenSpawnZoneColorPicker(const engine::Ref<QD_ScenarioZone>& zone);
  void OpenObjectSpriteColorPicker(const Thing& target);
  void OpenObjectLightColorPicker(const Thing& target);

 private:
  static std::string ResolvePropertiesHeader(const Thing& object);
  static bool RequiresLinkedObjectPicker(const Thing& object);
  void ConfigureLinkedObjectPickerRow(const Thing& object);

  // What can be copied from and pasted to an object
  struct Targets {
    ContainerRef container;
    LootProps loot;
    bool isTrap = false, hasLooks = false;
    bool any() const { return container || isTrap || hasLooks; }
  };
  Targets targets() const;
  bool CanPastePropertiesToSelection() const;
  void RefreshPropertiesClipboardButtons();

  // The object's name for events, and the variable that stores a spawned object (identity.cpp)
  void AppendScenarioIdentitySection(const Thing& selection);
  void AppendScenarioObjectDisplayNameRow(const Thing& root);
  void OnMakeUniqueForScenarioClicked(const Thing& root);
  void AppendSpawnObjectEntryIdentitySection(const SpawnEntry& entry);
  using Link = VariableLink<QD_SpawnObjectEntryData>;
  Link linkOf(const SpawnEntry& entry, const VariableOwners& owners);
  void TryApplySpawnEntryVariableLink(const SpawnEntry& entry, const VariableOwners& owners,
                                      const std::string& resolvedVariableId, bool createIfMissing,
                                      const Texts& existingIds);

  std::vector<std::unique_ptr<IObjectPropertiesProvider>> _providers;
  Thing _selectedObject;
  engine::Ref<InEditor_UI_ContainerLootPanel> _containerLootPanelInstance;
  engine::Ref<InEditor_UI_EditorItemPickerWindow> _itemPickerInstance;
  ContainerRef _activeContainerLootTarget;
  LootProps _activeContainerLootProps;
  // The author's choices for linking a spawned object to a variable. Only applied with the button.
  int _spawnEntryVariableTargetMode = 1;  // 0: existing variable, 1: new one
  std::string _spawnEntryDraftVariableId;
  QD_VariableScopes draftScope_ = QD_VariableScopes::Local;
  Thing draftOf_;  // the preview for which they were made
  PropertiesVisit visit_;
  engine::RoutineHandle refresh_;
};
