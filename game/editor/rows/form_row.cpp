#include "game/editor/rows/form_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_DynamicFormRowBase)

using engine::Ref;
using Base = InEditor_UI_DynamicFormRowBase;

Ref<engine::SceneObject> Base::RowRoot() const { return &object(); }

void Base::write(const Ref<engine::Label>& label, const std::string& text) {
  if (label) label->text(inPlayersLanguage(text));
}

void Base::writePlaceholder(const Ref<engine::TextInput>& input, const std::string& text) {
  if (input) write(input->placeholder, text);
}

void Base::listen(const Ref<engine::Button>& button, const Action& onClick) {
  if (!button) return;
  button->onClick.clear();
  if (onClick) button->onClick.add(this, onClick);
}

void Base::listen(const Ref<engine::TextInput>& input, const TextAction& onEndEdit) {
  if (!input) return;
  input->onEndEdit.clear();
  if (onEndEdit) input->onEndEdit.add(this, onEndEdit);
}

bool Base::offer(const Ref<engine::Button>& button, bool show, const Action& onClick) {
  if (!button) return false;
  const bool isShown = show && onClick;
  listen(button, isShown ? onClick : Action());
  button->object().setActive(isShown);
  return isShown;
}

void InEditor_DynamicFormLayoutUtil::RefreshRowLayout(const engine::Component& row) {
  if (const auto rect = row.get<engine::RectTransform>()) engine::layout::rebuild(rect);
}
