#include "game/editor/rows/param_row.h"

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"

COMPONENT(InEditor_UI_ScenarioActionParamRow, txt_label, if_value, _optionalActionButton,
          _optionalSecondaryActionButton, _copyFlashSeconds)

using engine::Ref;
using Row = InEditor_UI_ScenarioActionParamRow;

void Row::Setup(const std::string& label, const std::string& value,
                const std::string& placeholder) {
  constexpr std::size_t longHint = 32;  // characters; longer hints need two lines
  if (engine::texts::characters(placeholder).size() > longHint)
    get<engine::LayoutElement>()->preferredSize.y = 100;
  _isEditing = false;
  _onCopy = {};
  _tryAcceptEdit = {};
  write(txt_label, label);
  if (if_value) if_value->text(value);
  SetInputEditable(true);
  writePlaceholder(if_value, placeholder);
  ConfigureOptionalActionButtons(false, {}, {}, false, {}, {});
}

void Row::BindEndEdit(const TextAction& onEndEdit, const Predicate& isSuppressed) {
  listen(if_value, [onEndEdit, isSuppressed](const std::string& text) {
    if (onEndEdit && !(isSuppressed && isSuppressed())) onEndEdit(text);
  });
}

void Row::SetInputEditable(bool editable) {
  if (!if_value) return;
  if_value->readOnly = !editable;
  if_value->interactable(editable);
}

void Row::beginTyping() {
  if (!if_value) return;
  engine::selection::set(&if_value->object());
  if_value->edit();
  const auto view = object().getInParents<engine::ScrollView>();
  if (!view) return;
  engine::layout::rebuild(view->content);
  view->show(*get<engine::RectTransform>());
}

// --- Buttons ---

void Row::ConfigureOptionalActionButton(bool visible, const Icon& icon, const Action& onClick) {
  ConfigureOptionalActionButtons(visible, onClick, icon, false, {}, {});
}

void Row::ConfigureOptionalActionButtons(bool showPrimary, const Action& onPrimaryClick,
                                         const Icon& primaryIcon, bool showSecondary,
                                         const Action& onSecondaryClick,
                                         const Icon& secondaryIcon) {
  const bool first =
      configureButton(_optionalActionButton, showPrimary, onPrimaryClick, primaryIcon);
  const bool second = configureButton(_optionalSecondaryActionButton, showSecondary,
                                      onSecondaryClick, secondaryIcon);
  ApplyInputAreaWidth(int(first) + int(second));
}

bool Row::configureButton(const Ref<engine::Button>& button, bool show, const Action& onClick,
                          const Icon& icon) {
  if (!offer(button, show, onClick)) return false;
  ApplyButtonIcon(button, icon, DefaultIconTint);
  return true;
}

// Returns the first child with a picture, never the button's own.
Ref<engine::Image> Row::GetButtonIconImage(const Ref<engine::Button>& button) {
  if (!button) return {};
  for (const engine::SceneObject* child : button->object().children())
    if (const auto image = child->get<engine::Image>()) return image;
  return {};
}

void Row::ApplyButtonIcon(const Ref<engine::Button>& button, const Icon& icon,
                          engine::Colour tint) {
  if (const auto image = GetButtonIconImage(button); image && icon) image->picture = icon;
  SetButtonIconTint(button, tint);
}

void Row::SetButtonIconTint(const Ref<engine::Button>& button, engine::Colour tint) {
  KillButtonIconTween(button);
  if (const auto image = GetButtonIconImage(button)) image->colour = tint;
}

void Row::ApplyActionButtonTints(engine::Colour acceptTint, engine::Colour cancelTint) {
  SetButtonIconTint(_optionalActionButton, acceptTint);
  SetButtonIconTint(_optionalSecondaryActionButton, cancelTint);
}

void Row::KillButtonIconTween(const Ref<engine::Button>& button) {
  if (const auto image = GetButtonIconImage(button)) engine::tween::kill(image);
}

void Row::KillIconTweens() {
  KillButtonIconTween(_optionalActionButton);
  KillButtonIconTween(_optionalSecondaryActionButton);
}

void Row::EnsureInputAreaBaseline() {
  if (_inputAreaBaselineCaptured || !if_value) return;
  _inputAreaRect = if_value->get<engine::RectTransform>();
  if (!_inputAreaRect) return;
  _inputAreaBaseSizeDelta = _inputAreaRect->size;
  _inputAreaBaseAnchoredPosition = _inputAreaRect->anchored;
  _inputAreaBaselineCaptured = true;
}

void Row::ApplyInputAreaWidth(int activeButtons) {
  EnsureInputAreaBaseline();
  if (!_inputAreaBaselineCaptured) return;
  const float taken = InputShrinkPerButton * float(activeButtons);
  _inputAreaRect->size = _inputAreaBaseSizeDelta - engine::Vec2{taken, 0};
  _inputAreaRect->anchored = _inputAreaBaseAnchoredPosition - engine::Vec2{taken / 2, 0};
  InEditor_DynamicFormLayoutUtil::RefreshRowLayout(*this);
}

// --- Fields with an edit button ---

void Row::ConfigureEditableTextField(const std::string& committedValue, const Action& onCopy,
                                     const AcceptEditPredicate& tryAcceptEdit, const Icons& icons) {
  _committedValue = committedValue;
  _onCopy = onCopy;
  _tryAcceptEdit = tryAcceptEdit;
  _editableIcons = icons;
  if (if_value) {
    if_value->onSubmit.removeAll(this);
    if_value->onSubmit.add(this, [this](const std::string&) {
      if (_isEditing) AcceptEdit();
    });
  }
  ExitEditMode();
}

void Row::RefreshEditableActionButtons() {
  const Icons& icons = _editableIcons;
  if (_isEditing) {
    ConfigureOptionalActionButtons(
        true, [this] { AcceptEdit(); }, icons.accept, true, [this] { CancelEdit(); }, icons.cancel);
    return ApplyActionButtonTints(AcceptIconTint, CancelIconTint);
  }
  const auto copyBy = [this](const Ref<engine::Button>& button) {
    return [this, button] { InvokeCopy(button); };
  };
  if (_tryAcceptEdit)
    ConfigureOptionalActionButtons(
        true, [this] { EnterEdit(); }, icons.edit, bool(_onCopy),
        copyBy(_optionalSecondaryActionButton), icons.copy);
  else
    ConfigureOptionalActionButton(bool(_onCopy), icons.copy, copyBy(_optionalActionButton));
}

void Row::EnterEdit() {
  if (!_tryAcceptEdit) return;
  _isEditing = true;
  SetInputEditable(true);
  beginTyping();
  RefreshEditableActionButtons();
}

void Row::AcceptEdit() {
  const std::string typed(if_value ? engine::texts::trimmed(if_value->text()) : "");
  if (typed != _committedValue) {
    const AcceptEditPredicate tryAcceptEdit = _tryAcceptEdit;  // copied: it may clear this row
    if (tryAcceptEdit && !tryAcceptEdit(typed)) return;
    _committedValue = typed;
  }
  ExitEditMode();
}

void Row::ExitEditMode() {
  _isEditing = false;
  if (if_value) if_value->text(_committedValue);
  SetInputEditable(false);
  RefreshEditableActionButtons();
}

void Row::InvokeCopy(const Ref<engine::Button>& copyButton) {
  PlayCopyIconFlash(copyButton);
  const Action onCopy = _onCopy;
  if (onCopy) onCopy();
}

void Row::PlayCopyIconFlash(const Ref<engine::Button>& button) {
  const auto icon = GetButtonIconImage(button);
  if (!icon) return;
  SetButtonIconTint(button, CopyFlashTint);
  engine::tween::colour(icon, DefaultIconTint, std::max(_copyFlashSeconds, 0.05f))
      .ease(engine::Ease::OutQuad);
}

void Row::ReleaseBindings() {
  _isEditing = false;
  _onCopy = {};
  _tryAcceptEdit = {};
  _inputAreaBaselineCaptured = false;
  KillIconTweens();
  listen(if_value, {});
  listen(_optionalActionButton, {});
  listen(_optionalSecondaryActionButton, {});
}
