#include "game/editor/rows/combobox_row.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/widgets/combo_box.h"

COMPONENT(InEditor_UI_ScenarioActionComboboxParamRow, _txtLabel, _combobox, _btnPickFromScene,
          _btnPingFromScene)

using engine::Ref;
using Row = InEditor_UI_ScenarioActionComboboxParamRow;

void Row::Setup(const std::string& label, const InEditor_Choices& options, int selectedIndex) {
  write(_txtLabel, label);
  fill(_combobox, options, engine::texts::translate("UI/Forms/NoValues"), selectedIndex);
  ConfigureSceneObjectButtons(false, false, {}, {});
}

void Row::fill(const Ref<engine::ComboBox>& combobox, const InEditor_Choices& options,
               const std::string& fallback, int selectedIndex) {
  if (!combobox) return;
  combobox->setOptions(options.texts.empty() ? InEditor_Choices{fallback}.texts : options.texts,
                       std::max(0, selectedIndex));
}

void Row::Bind(const std::function<void(int)>& onSelected, const Predicate& isSuppressed) {
  if (!_combobox) return;
  _combobox->onChosen.removeAll(this);
  _combobox->onChosen.add(this, [onSelected, isSuppressed](int index, const std::string&) {
    if (onSelected && !(isSuppressed && isSuppressed())) onSelected(index);
  });
}

void Row::ConfigureSceneObjectButtons(bool showPick, bool showPing, const Action& onPick,
                                      const Action& onPing, const Icon& pickButtonIcon,
                                      const Icon& pingButtonIcon) {
  constexpr float margin = 15, buttonWidth = 65;
  const bool picks = configureButton(_btnPickFromScene, showPick, onPick, pickButtonIcon);
  const bool pings = configureButton(_btnPingFromScene, showPing, onPing, pingButtonIcon);
  if (!_combobox || !_combobox->object().parent()) return;
  if (const auto area = _combobox->object().parent()->get<engine::RectTransform>())
    area->size.x = area->anchored.x = -margin - buttonWidth * float(int(picks) + int(pings));
}

bool Row::configureButton(const Ref<engine::Button>& button, bool show, const Action& onClick,
                          const Icon& icon) {
  if (!offer(button, show, onClick)) return false;
  if (const auto face = button->get<engine::Image>(); face && icon) face->picture = icon;
  return true;
}

void Row::ReleaseBindings() {
  if (_combobox) _combobox->onChosen.removeAll(this);
  listen(_btnPickFromScene, {});
  listen(_btnPingFromScene, {});
}
