#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/types/enums.h"
#include "engine/scene/scene_object.h"
#include "game/editor/forms/editor_window.h"
#include "game/editor/forms/form_values.h"
#include "game/editor/rows/choices.h"

class IInEditor_DynamicFormRow;
class InEditor_UI_DynamicFormButtonRow;
class InEditor_UI_DynamicFormColorRow;
class InEditor_UI_DynamicFormInfoBoxRow;
class InEditor_UI_DynamicFormNumberRow;
class InEditor_UI_DynamicFormSectionHeaderRow;
class InEditor_UI_DynamicFormSeparatorRow;
class InEditor_UI_DynamicFormSpacerRow;
class InEditor_UI_DynamicFormSummaryButtonRow;
class InEditor_UI_DynamicFormTextAreaRow;
class InEditor_UI_DynamicFormToggleGroupRow;
class InEditor_UI_DynamicFormToggleRow;
class InEditor_UI_DynamicSwitchBranchRow;
class InEditor_UI_ScenarioActionComboboxParamRow;
class InEditor_UI_ScenarioActionParamRow;

namespace engine {
class ComboBox;
}

// An editor window whose rows are recreated whenever its content changes:
//
//   window.SuppressFormCallbacks(true);
//   window.ClearDynamicRows();
//   window.AddDynamicInputRow("Name", creature->name, "", rename);
//   window.SuppressFormCallbacks(false);
//
// This is also possible in callbacks. The keyboard focus stays at the same place in the new form.
class InEditor_UI_DynamicEditorFormWindow : public InEditor_UI_Window {
 public:
  using Root = engine::Ref<engine::SceneObject>;
  using Icon = engine::Ref<engine::Picture>;
  using Action = std::function<void()>;
  using TextAction = std::function<void(const std::string&)>;
  using Texts = std::vector<std::string>;
  using ButtonSpec = InEditor_DynamicFormButtonSpec;
  template <class Row>
  using Made = engine::Ref<Row>;  // empty if the window has no template for the row

  // Authored
  Root _formRowsRoot;  // empty: contentRoot
  Made<InEditor_UI_ScenarioActionParamRow> _paramRowPrefab;
  Made<InEditor_UI_ScenarioActionComboboxParamRow> _comboboxRowPrefab;
  Made<InEditor_UI_DynamicFormButtonRow> _buttonRowPrefab;
  Made<InEditor_UI_DynamicFormToggleRow> _toggleRowPrefab;
  Made<InEditor_UI_DynamicFormColorRow> _colorRowPrefab;
  Made<InEditor_UI_DynamicFormSectionHeaderRow> _sectionHeaderRowPrefab;
  Made<InEditor_UI_DynamicFormInfoBoxRow> _infoBoxRowPrefab;
  Made<InEditor_UI_DynamicFormTextAreaRow> _textAreaRowPrefab;
  Made<InEditor_UI_DynamicFormNumberRow> _numberRowPrefab;
  Made<InEditor_UI_DynamicFormToggleGroupRow> _toggleGroupRowPrefab;
  Made<InEditor_UI_DynamicFormSummaryButtonRow> _summaryButtonRowPrefab;
  Made<InEditor_UI_DynamicFormSpacerRow> _spacerRowPrefab;
  Made<InEditor_UI_DynamicFormSeparatorRow> _separatorRowPrefab;
  Made<InEditor_UI_DynamicSwitchBranchRow> _switchBranchRowPrefab;
  engine::Ref<engine::Button> _btnSpecialAction;  // next to the title
  engine::Ref<engine::Image> _imgSpecialActionIcon;

  // Texts
  Made<InEditor_UI_ScenarioActionParamRow> AddDynamicInputRow(const std::string& label,
                                                              const std::string& value,
                                                              const std::string& placeholder,
                                                              const TextAction& onEndEdit);
  // Must be edited with its own button. tryAcceptEdit gets the trimmed text and can reject it.
  Made<InEditor_UI_ScenarioActionParamRow> AddDynamicEditableTextRow(
      const std::string& label, const std::string& value, const std::string& placeholder,
      const Action& onCopy, const std::function<bool(const std::string&)>& tryAcceptEdit,
      const InEditor_EditableTextFieldIcons& icons);
  Made<InEditor_UI_ScenarioActionParamRow> AddDynamicPreviewRow(const std::string& label,
                                                                const std::string& text);
  Made<InEditor_UI_DynamicFormTextAreaRow> AddDynamicTextAreaRow(const std::string& label,
                                                                 const std::string& value,
                                                                 const std::string& placeholder,
                                                                 const TextAction& onEndEdit,
                                                                 int minLines = 3);

  // Values
  Made<InEditor_UI_ScenarioActionComboboxParamRow> AddDynamicComboboxRow(
      const std::string& label, const InEditor_Choices& options, int selectedIndex,
      const std::function<void(int)>& onSelected, bool showScenePickButton = false,
      bool showScenePingButton = false, const Action& onScenePick = {},
      const Action& onScenePing = {}, const Icon& pickButtonIcon = {},
      const Icon& pingButtonIcon = {});
  Made<InEditor_UI_DynamicFormNumberRow> AddDynamicNumberRow(
      const std::string& label, double value, const InEditor_DynamicFormNumberSpec& spec,
      const std::function<void(double)>& onValueChanged);
  Made<InEditor_UI_DynamicFormNumberRow> AddDynamicIntRow(
      const std::string& label, int value, int min, int max,
      const std::function<void(int)>& onValueChanged, const std::string& suffix = {});
  Made<InEditor_UI_DynamicFormToggleRow> AddDynamicToggleRow(
      const std::string& label, bool isOn, const std::function<void(bool)>& onChanged);
  Made<InEditor_UI_DynamicFormToggleGroupRow> AddDynamicToggleGroupRow(
      const std::vector<InEditor_DynamicFormToggleGroupItem>& items);
  Made<InEditor_UI_DynamicFormColorRow> AddDynamicColorRow(const std::string& label,
                                                           engine::Colour color,
                                                           const Action& onClick);

  // Buttons
  Made<InEditor_UI_DynamicFormButtonRow> AddDynamicButtonRow(const std::string& buttonText,
                                                             const Action& onClick);
  Made<InEditor_UI_DynamicFormButtonRow> AddDynamicButtonRow(
      const std::vector<ButtonSpec>& buttons);
  void AddDynamicButtonGroupRow(const std::vector<ButtonSpec>& buttons);  // three per row
  Made<InEditor_UI_DynamicFormButtonRow> AddDynamicDestructiveButtonRow(
      const std::string& buttonText, const Action& onClick);
  Made<InEditor_UI_DynamicFormSummaryButtonRow> AddDynamicSummaryButtonRow(
      const std::string& title, const std::string& summary, const std::string& buttonText,
      const Action& onClick, bool buttonInteractable = true);

  // Structure
  Made<InEditor_UI_DynamicFormSectionHeaderRow> AddDynamicSectionHeaderRow(
      const std::string& title);
  Made<InEditor_UI_DynamicFormInfoBoxRow> AddDynamicInfoBoxRow(
      const std::string& message,
      InEditor_DynamicFormInfoBoxType type = InEditor_DynamicFormInfoBoxType::Info);
  Made<InEditor_UI_DynamicFormSpacerRow> AddDynamicSpacerRow(float height = 16);
  Made<InEditor_UI_DynamicFormSeparatorRow> AddDynamicSeparatorRow(float height = 12);

  // Branches of a "Switch"
  Made<InEditor_UI_DynamicSwitchBranchRow> AddDynamicSwitchBranchCaseRow(
      const InEditor_DynamicSwitchBranchCase& branch);
  Made<InEditor_UI_DynamicSwitchBranchRow> AddDynamicSwitchBranchDefaultRow(
      const std::string& title, const std::string& actionCountText, const Action& onOpen);

  // The rows' parent
  Root FormRowsRoot() const { return _formRowsRoot ? _formRowsRoot : contentRoot; }
  void SetFormRowsRootOverride(const Root& root) { _formRowsRoot = root; }

  // For rows in other places
  const auto& ToggleRowPrefab() const { return _toggleRowPrefab; }
  const auto& ColorRowPrefab() const { return _colorRowPrefab; }
  const auto& SectionHeaderRowPrefab() const { return _sectionHeaderRowPrefab; }
  const auto& ButtonRowPrefab() const { return _buttonRowPrefab; }
  bool HasSwitchBranchRowPrefab() const { return bool(_switchBranchRowPrefab); }
  void CopyRowPrefabRefsFrom(const engine::Ref<InEditor_UI_DynamicEditorFormWindow>& source);

  // While true, callbacks of rows are not called.
  bool SuppressFormCallbacks() const { return _suppressFormCallbacks; }
  void SuppressFormCallbacks(bool on) { _suppressFormCallbacks = on; }

  // Also finds templates for rows if the window has none.
  void ClearDynamicRows();
  // Makes ClearDynamicRows remove this row too, although it was created elsewhere.
  void RegisterDynamicRowRoot(const Root& rowRoot);
  void RegisterDynamicRow(const IInEditor_DynamicFormRow* row);
  // Creates all rows. `prefabFieldName` is only used for the log.
  template <class Row>
  Made<Row> SpawnDynamicRow(const Made<Row>& prefab, const char* prefabFieldName,
                            const std::function<void(Row&)>& configure = {}) {
    const Root root = spawnRow(prefab ? Root(&prefab->object()) : Root(), prefabFieldName);
    if (!root) return {};
    const Made<Row> row = root->get<Row>();
    if (configure) configure(*row);
    return row;
  }

  // `tryClose` is called before the window closes, and returns false to keep it open.
  void SetCloseInterceptor(const std::function<bool()>& tryClose) { _closeInterceptor = tryClose; }
  void ClearCloseInterceptor() { _closeInterceptor = {}; }
  const std::function<bool()>& CloseInterceptor() const { return _closeInterceptor; }
  void Btn_Close() override;
  void CloseUnconditionally();
  void ApplyInitialHiddenStateAfterSpawn() override {}  // keeps the state from the scene

  // The button next to the title. Hidden if there is no callback.
  void ConfigureSpecialButton(const Icon& icon, engine::Colour backgroundColor,
                              const Action& onClick);
  void ClearSpecialButton() { ConfigureSpecialButton({}, {0, 0, 0, 0}, {}); }

  // For combo boxes in other windows
  template <class Enum>
  static Texts GetEnumNames() {
    return namesOf(engine::enumTable<Enum>());
  }
  static void PopulateStringSelector(const engine::Ref<engine::ComboBox>& combobox,
                                     const InEditor_Choices& values, const std::string& fallback);
  static void SetSelectorValueSilently(const engine::Ref<engine::ComboBox>& combobox, int value);

  // Shows nearly all kinds of rows, for designing them.
  void PopulateDynamicFormRowGallery(const std::string& headerOverride = "Dynamic Form Gallery");

  static constexpr int frameOrder = 1;  // before window layers search for their focus
  void lateFrame() override;

 protected:
  static Texts namesOf(const engine::EnumTable& table);  // ordered by value

 private:
  Root spawnRow(const Root& prefab, const char* prefabFieldName);
  void pressSpecialButton();
  void rememberFocus();
  std::function<bool()> suppressionTest() const;
  template <class... Arguments>
  std::function<void(Arguments...)> wrapped(
      const std::function<void(Arguments...)>& callback) const {
    return [this, callback](Arguments... arguments) {
      if (!_suppressFormCallbacks && callback) callback(arguments...);
    };
  }

  std::vector<Root> _spawnedDynamicRowRoots;
  Action _specialButtonHandler;
  engine::Ref<engine::Image> _specialButtonTargetGraphic;
  bool _specialButtonClickBound = false;
  std::function<bool()> _closeInterceptor;
  bool _suppressFormCallbacks = false;

  // What was selected in a form that was cleared, or the field that was just being clicked
  struct Focus {
    int row = -1, control = 0;
    int fieldOf = 0;  // number of rows in the form; 0: not clicked
  } focus_;
};
