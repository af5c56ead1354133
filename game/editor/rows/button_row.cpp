#include "game/editor/rows/button_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

COMPONENT(InEditor_UI_DynamicFormButtonRow, _btn, _txtButtonLabel, paintedFace)

using engine::Ref;
using Row = InEditor_UI_DynamicFormButtonRow;
constexpr auto hiddenToo = engine::SceneObject::Inactive::Include;

void Row::Setup(const std::string& buttonText, const Action& onClick) {
  Setup(buttonText, onClick, {}, {});
}

void Row::Setup(const std::string& buttonText, const Action& onClick,
                const std::optional<engine::Colour>& buttonBackgroundColor,
                const std::optional<engine::Colour>& labelColor) {
  Setup({Spec::Create(buttonText, onClick, buttonBackgroundColor, labelColor)});
}

void Row::Setup(const std::vector<Spec>& buttons) {
  const auto isShown = [](const Spec& spec) { return spec.visible && spec.onClick; };
  ResolvePrimarySlotFromLegacyFields();
  const auto end = buttons.begin() + std::min<std::ptrdiff_t>(MaxButtons, std::ssize(buttons));
  const int count = int(std::count_if(buttons.begin(), end, isShown));
  if (count > 1) EnsureExtraButtonSlots();
  int shown = 0;
  for (std::size_t i = 0; i < MaxButtons; ++i) {
    const ButtonSlot& slot = _buttonSlots[i];
    const Spec spec = i < buttons.size() ? buttons[i] : Spec::Hidden();
    const bool isUsed = isShown(spec) && slot.button;
    isUsed ? ApplySlot(slot, spec) : ClearSlot(slot);
    SetSlotVisible(slot, isUsed);
    if (isUsed) ApplySlotLayout(slot, shown++, count);
  }
}

void Row::ReleaseBindings() {
  for (const ButtonSlot& slot : _buttonSlots) listen(slot.button, {});
}

void Row::ResolvePrimarySlotFromLegacyFields() {
  ButtonSlot& first = _buttonSlots[0];
  if (!first.button && _btn) first = {&_btn->object(), _btn, _txtButtonLabel};
  for (ButtonSlot& slot : _buttonSlots) {
    if (!slot.button && slot.root) slot.button = slot.root->get<engine::Button>();
    if (!slot.label && slot.root) slot.label = slot.root->getInChildren<engine::Label>(hiddenToo);
    if (!slot.root && slot.button) slot.root = &slot.button->object();
  }
}

void Row::EnsureExtraButtonSlots() {
  if (_extraSlotsEnsured) return;
  const ButtonSlot& first = _buttonSlots[0];
  if (!first.button || !first.root) return;
  const Ref<engine::SceneObject> parent = first.root->parent();
  for (std::size_t i = 1; i < MaxButtons; ++i) {
    if (_buttonSlots[i].button) continue;
    const std::string name = "Button" + std::to_string(i + 1);
    Ref<engine::SceneObject> root = parent->child(name);
    if (!root) {
      root = engine::spawn(first.root, parent);
      root->name = name;
    }
    _buttonSlots[i] = {root, root->get<engine::Button>(),
                       root->getInChildren<engine::Label>(hiddenToo)};
  }
  _extraSlotsEnsured = true;
}

void Row::ApplySlot(const ButtonSlot& slot, const Spec& spec) {
  listen(slot.button, [button = slot.button, onClick = spec.onClick] {
    if (button->interactable()) onClick();
  });
  slot.button->interactable(bool(spec.onClick));
  const auto& graphic = slot.button->graphic;
  if (const auto face =
          graphic ? engine::as<engine::Image>(graphic) : slot.button->get<engine::Image>()) {
    if (!plainFace_) plainFace_ = face->picture;
    face->picture = spec.buttonBackgroundColor && paintedFace ? paintedFace : plainFace_;
    face->colour = spec.buttonBackgroundColor.value_or(s_defaultButtonColor);
  }
  if (!slot.label) return;
  slot.label->text(inPlayersLanguage(spec.text));
  slot.label->colour = spec.labelColor.value_or(s_defaultLabelColor);
}

void Row::ClearSlot(const ButtonSlot& slot) {
  if (slot.button) {
    slot.button->onClick.clear();
    slot.button->interactable(false);
  }
  write(slot.label, "");
}

void Row::SetSlotVisible(const ButtonSlot& slot, bool visible) {
  if (slot.root) slot.root->setActive(visible);
}

void Row::ApplySlotLayout(const ButtonSlot& slot, int visibleIndex, int visibleCount) {
  const auto rect = slot.root ? slot.root->get<engine::RectTransform>() : nullptr;
  if (!rect || visibleCount < 1) return;
  const bool isAlone = visibleCount == 1;
  const float width = isAlone ? SingleButtonMaxWidth : MultiButtonMaxWidth;
  const float step = width + ButtonHorizontalGap;
  rect->pivot = {0.5f, 0.5f};
  rect->anchorMin = {0.5f, 0};
  rect->anchorMax = {0.5f, 1};
  rect->anchored = {step * (float(visibleIndex) - float(visibleCount - 1) / 2), 0};
  rect->size = {width, -2 * ButtonVerticalPadding};
}
