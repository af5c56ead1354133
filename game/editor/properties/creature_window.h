/*
 * Declares the creature window: its authored controls, the callbacks wired to them and the state
 * kept between calls. Show replaces creatureProperties and fills the controls. The callbacks write
 * to that same group and report through changed(), from which visit_ makes undo steps.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/editor/properties/edit_step.h"
#include "game/editor/spawns/spawn_identity.h"

class EditorProperties_Creature;
class InEditor_UI_ContainerLootPanel;
class InEditor_UI_EditorItemPickerWindow;
class Mob;

// Edits the settings of one or several creatures. Where they differ, it shows "---". A new value
// applies to all of them.
class InEditor_UI_CreatureProperties : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using Thing = engine::Ref<engine::SceneObject>;
  using Settings = engine::Ref<EditorProperties_Creature>;
  using Group = std::vector<Settings>;
  using Choice = engine::Ref<engine::ComboBox>;
  using Field = engine::Ref<engine::TextInput>;

  // Authored
  engine::Ref<engine::Label> _lbl_WindowTitle, _lbl_CreatureNamePreview;
  Choice dd_faction, dd_levelType;
  // The index is the number of the level type, so the order must follow LevelingTypes.
  std::vector<Thing> go_lvls;  // rows for each level type
  // The first takes a percentage, the others plain levels.
  Field input_lvl_autoMod, input_lvl_fixed, input_lvl_range_1, input_lvl_range_2;
  Field input_creatureGroupKey;
  engine::Ref<InEditor_UI_DynamicFormColorRow> _customColorRow;
  Thing _customColorMixedHintRoot;
  Thing go_priorityType, go_upperType;  // rows of the next two members
  Choice dd_priorityType, dd_upperType;
  engine::Ref<engine::Toggle> toggle_autoSize;
  // Enabled while the creatures differ, as the toggle itself has just two states.
  engine::Ref<engine::Image> img_toggleUnknown_autoSize;
  std::vector<Thing> _deathLootMobOnlyRowRoots;
  engine::Ref<InEditor_UI_DynamicFormToggleRow> _deathLootOverrideRow;
  engine::Ref<InEditor_UI_ScenarioActionComboboxParamRow> _deathLootPickModeRow;
  engine::Ref<InEditor_UI_ScenarioActionParamRow> _deathLootFixedCountRow;
  engine::Ref<InEditor_UI_ContainerLootPanel> _deathLootPanel;
  engine::Ref<InEditor_UI_EditorItemPickerWindow> _itemPickerPrefab;
  Thing _itemPickerParent;            // empty: this window
  Thing _spawnEntryIdentityRowsRoot;  // empty: contentRoot
  engine::Ref<engine::Button> _btnCopyProperties, _btnPasteProperties;

  void created() override;
  void frame() override;
  void disabled() override;

  using InEditor_UI_Window::Show;
  // These overloads would hide the base Show without the using line above.
  void Show(const Group& group);
  void Show(const Settings& creature);
  // Called after undo and redo, which change the values without going through the window.
  void RefreshIfOpen();

  // Callbacks of its controls
  void DD_UpdateFaction(int option);
  void DD_UpdateLevelType(int option);
  void DD_UpdateMobPriority(int option);
  void DD_UpdateUpperType(int option);
  void Toggle_UpdateAutoSize(bool on);
  void CopyPropertiesToClipboard();
  void PastePropertiesFromClipboard();
  engine::Ref<InEditor_UI_EditorItemPickerWindow> EnsureItemPickerWindow();

 private:
  void listen();
  void changed() { visit_.changed(); }
  // Defined in the .cpp, so a source file that sees just this header cannot instantiate it.
  template <class Value>
  void set(Value EditorProperties_Creature::*field, Value value);

  // Showing
  bool areMobs() const;
  void showHead();
  void showPriority();
  void showAffix();
  void showAutoSize();
  void UpdateInputFields();
  void OnUpdateInputField(const Field& field, const std::string& text);
  void OnUpdateCreatureGroupKey(std::string text);
  void RefreshSpawnEntryIdentitySection();
  void EmbedCustomColorRow();
  void OpenCustomColorPicker();
  void RefreshPropertiesClipboardButtons();

  // Loot of a single monster (creature_loot.cpp)
  void RefreshDeathLootUi();
  void RefreshDeathLootFixedCountField();
  void BindDeathLootPanel(bool overrideOn);
  void SetDeathLootOverrideRowsActive(bool overrideOn);
  void OnDeathLootOverrideToggled(bool isOn);
  void OnDeathLootPickModeChanged(int index);
  void OnDeathLootFixedCountEndEdit(const std::string& text);
  void OnDeathLootChanged();
  void MarkDeathLootDirtyAndRefresh();

  // Written by Show. It is empty after a creature could not be resolved, and set then does
  // nothing.
  Group creatureProperties;
  // Survives a refresh of the same open group and is reset for another one.
  QD_ScenarioSpawnCreatureEntryIdentityFormState _spawnEntryIdentityFormState;
  engine::Ref<InEditor_UI_EditorItemPickerWindow> _itemPickerInstance;
  engine::Ref<Mob> _activeDeathLootMob;
  Settings _activeDeathLootProps;
  // Also the colour with which the picker opens.
  engine::Colour _displayCustomColor;
  bool _displayCustomColorMixed = false;
  // Raw text last shown or handled, not the trimmed key. Equal text is ignored as no edit.
  std::string shownGroupKey_;
  PropertiesVisit visit_;
  // The one rebuild of the variable rows that may be waiting for the window to be unused.
  engine::RoutineHandle refresh_;
};
