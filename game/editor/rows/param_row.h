/*
 * Declares a form row with a label, a text input and two optional buttons. Setup and BindEndEdit
 * serve a plain text field, while ConfigureEditableTextField turns the row into a field with
 * separate reading and editing states. The edit state, the committed value and the callbacks are
 * kept as members, so EnterEdit, AcceptEdit and CancelEdit take no arguments and rely on that
 * configuration having been made first.
 */
#pragma once

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

// A single-line text field with up to two small buttons. After ConfigureEditableTextField, it can
// only be edited after pressing its edit button, and changes must be confirmed.
class InEditor_UI_ScenarioActionParamRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Icon = engine::Ref<engine::Picture>;
  using Icons = InEditor_EditableTextFieldIcons;
  using AcceptEditPredicate = std::function<bool(const std::string&)>;
  // Taken from the field's width for each button in use, so two buttons cost 2 * 65 = 130.
  static constexpr float InputShrinkPerButton = 65;
  // White, so that a tinted icon keeps its own colours.
  static constexpr engine::Colour DefaultIconTint{1, 1, 1, 1};
  static constexpr engine::Colour AcceptIconTint{0.35f, 0.9f, 0.45f, 1};
  static constexpr engine::Colour CancelIconTint{0.95f, 0.35f, 0.35f, 1};
  static constexpr engine::Colour CopyFlashTint{1, 0.92f, 0.2f, 1};

  engine::Ref<engine::Label> txt_label;
  engine::Ref<engine::TextInput> if_value;
  engine::Ref<engine::Button> _optionalActionButton, _optionalSecondaryActionButton;
  float _copyFlashSeconds = 0.35f;

  engine::Ref<engine::TextInput> Input() const { return if_value; }
  void Setup(const std::string& label, const std::string& value, const std::string& placeholder);
  // The predicate is optional: an empty one is a valid argument and is the default.
  void BindEndEdit(const TextAction& onEndEdit, const Predicate& isSuppressed = {});
  void SetInputEditable(bool editable);
  void beginTyping();  // also scrolls to the row

  // Buttons without a callback are hidden.
  void ConfigureOptionalActionButton(bool visible, const Icon& icon, const Action& onClick);
  void ConfigureOptionalActionButtons(bool showPrimary, const Action& onPrimaryClick,
                                      const Icon& primaryIcon, bool showSecondary,
                                      const Action& onSecondaryClick, const Icon& secondaryIcon);

  // Without tryAcceptEdit, the value can only be copied.
  void ConfigureEditableTextField(const std::string& committedValue, const Action& onCopy,
                                  const AcceptEditPredicate& tryAcceptEdit, const Icons& icons);
  void EnterEdit();
  void AcceptEdit();
  // Cancelling has no step of its own. Whatever leaving the edit state needs belongs in
  // ExitEditMode.
  void CancelEdit() { ExitEditMode(); }

  void ReleaseBindings() override;

 private:
  void ExitEditMode();
  void RefreshEditableActionButtons();
  void ApplyActionButtonTints(engine::Colour acceptTint, engine::Colour cancelTint);
  void InvokeCopy(const engine::Ref<engine::Button>& copyButton);
  void PlayCopyIconFlash(const engine::Ref<engine::Button>& button);
  static engine::Ref<engine::Image> GetButtonIconImage(const engine::Ref<engine::Button>& button);
  static void ApplyButtonIcon(const engine::Ref<engine::Button>& button, const Icon& icon,
                              engine::Colour tint);
  static void SetButtonIconTint(const engine::Ref<engine::Button>& button, engine::Colour tint);
  static void KillButtonIconTween(const engine::Ref<engine::Button>& button);
  void KillIconTweens();
  bool configureButton(const engine::Ref<engine::Button>& button, bool show, const Action& onClick,
                       const Icon& icon);
  void EnsureInputAreaBaseline();
  void ApplyInputAreaWidth(int activeButtons);

  bool _isEditing = false;
  // Kept apart from the text in the input, which can differ from it during an edit.
  std::string _committedValue;
  Action _onCopy;
  AcceptEditPredicate _tryAcceptEdit;
  Icons _editableIcons;

  // Position of the field without buttons
  engine::Ref<engine::RectTransform> _inputAreaRect;
  engine::Vec2 _inputAreaBaseSizeDelta, _inputAreaBaseAnchoredPosition;
  // Says whether the two vectors above hold a measured position, because zero vectors could be
  // real values. Widths must be derived from this baseline and not from the current size:
  // otherwise, configuring two buttons twice would take away 260 instead of 130.
  bool _inputAreaBaselineCaptured = false;
};
