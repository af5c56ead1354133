/*
 * Fills the rows that structure a form: message boxes, separators, spacers and summaries with a
 * button. Their Setup methods write texts, colours and heights straight into the controls of the
 * row and skip most controls that are not assigned. Only the summary row has a callback, which it
 * connects again on each setup.
 */
#include "game/editor/rows/text_rows.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_DynamicFormSectionHeaderRow, _txtTitle)
COMPONENT(InEditor_UI_DynamicFormInfoBoxRow, _background, _txtMessage)
COMPONENT(InEditor_UI_DynamicFormSeparatorRow, _line, _layout)
COMPONENT(InEditor_UI_DynamicFormSpacerRow, _layout)
COMPONENT(InEditor_UI_DynamicFormSummaryButtonRow, _txtTitle, _txtSummary, _btnAction,
          _txtButtonLabel)

namespace {

// Keeps a separator or spacer from vanishing: a height of 0 or below becomes 4.
constexpr float leastHeight = 4;

void setHeight(const engine::Ref<engine::LayoutElement>& element, float height) {
  // Minimum and preferred height are set together, so that the layout has no range in which to
  // shrink the row.
  if (element) element->minSize.y = element->preferredSize.y = std::max(height, leastHeight);
}

}  // namespace

void InEditor_UI_DynamicFormInfoBoxRow::Setup(const std::string& message,
                                              InEditor_DynamicFormInfoBoxType type) {
  using Type = InEditor_DynamicFormInfoBoxType;
  if (_txtMessage) {
    _txtMessage->wrap = true;
    _txtMessage->overflow = engine::Label::Overflow::Show;
    _txtMessage->text(inPlayersLanguage(message));
  }
  // Info is the fallback: a type that is not named here gets its background as well.
  if (_background)
    _background->colour = type == Type::Success   ? SuccessBg
                          : type == Type::Error   ? ErrorBg
                          : type == Type::Warning ? WarningBg
                                                  : InfoBg;
  // Must come after the text and wrapping are set, because the height depends on both.
  InEditor_DynamicFormLayoutUtil::RefreshRowLayout(*this);
}

void InEditor_UI_DynamicFormSeparatorRow::Setup(float height,
                                                const std::optional<engine::Colour>& lineColor) {
  setHeight(_layout, height);
  // Without a colour, the line keeps the one it has, which may come from an earlier setup.
  if (_line && lineColor) _line->colour = *lineColor;
}

void InEditor_UI_DynamicFormSpacerRow::Setup(float height) {
  setHeight(_layout, height);
  // The assigned element can sit on a child, so the row's own element, if any, gets the same
  // height.
  setHeight(get<engine::LayoutElement>(), height);
}

void InEditor_UI_DynamicFormSummaryButtonRow::Setup(const std::string& title,
                                                    const std::string& summary,
                                                    const std::string& buttonText,
                                                    const Action& onClick,
                                                    bool buttonInteractable) {
  write(_txtTitle, title);
  write(_txtSummary, summary);
  write(_txtButtonLabel, buttonText);
  // The button found is stored, so that ReleaseBindings can reach it later.
  if (!_btnAction)
    _btnAction = object().getInChildren<engine::Button>(engine::SceneObject::Inactive::Include);
  if (!_btnAction)
    return engine::log::warning(
        "[DynamicForm] SummaryButtonRow: assign _btnAction on the row prefab.", this);
  // A button without an action can't be pressed, even if the caller asked for it.
  _btnAction->interactable(buttonInteractable && onClick);
  // The state is checked twice. A button disabled now gets no action, so enabling it later is not
  // enough and needs another Setup. A button enabled now is asked again at each click, because it
  // may have been disabled since.
  listen(
      _btnAction, !_btnAction->interactable() ? Action() : [button = _btnAction, onClick] {
        if (button->interactable()) onClick();
      });
}
