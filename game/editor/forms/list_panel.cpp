/*
 * Connects the buttons and the hint label of a list panel to the code that manages the list. Each
 * part is optional, and a missing button or label is skipped.
 */
#include "game/editor/forms/list_panel.h"

#include "engine/core/types/type.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

COMPONENT(EditorListPanel, _listRoot, _rowPrefab, _btnAdd, _btnCopy, _btnPaste, _txtHint)

void EditorListPanel::bind(const Actions& actions) {
  const auto listen = [this](const engine::Ref<engine::Button>& button, const auto& action) {
    if (!button) return;
    // Clearing first lets a later bind replace the earlier action. Otherwise one click would run
    // both. It also removes listeners that other code added to the button.
    button->onClick.clear();
    button->onClick.add(this, action);
  };
  listen(_btnAdd, actions.add);
  listen(_btnCopy, actions.copy);
  listen(_btnPaste, actions.paste);
}

void EditorListPanel::allow(const Allowed& allowed) {
  if (_btnAdd) _btnAdd->interactable(allowed.add);
  if (_btnCopy) _btnCopy->interactable(allowed.copy);
  if (_btnPaste) _btnPaste->interactable(allowed.paste);
}

void EditorListPanel::hint(const std::string& text) {
  if (_txtHint) _txtHint->text(inPlayersLanguage(text));
}
