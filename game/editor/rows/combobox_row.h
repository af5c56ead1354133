#pragma once

#include "game/editor/rows/choices.h"
#include "game/editor/rows/form_row.h"

namespace engine {
class ComboBox;
}

// A dropdown. Two optional buttons choose something on the map, or show where it is.
class InEditor_UI_ScenarioActionComboboxParamRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Icon = engine::Ref<engine::Picture>;

  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::ComboBox> _combobox;
  engine::Ref<engine::Button> _btnPickFromScene, _btnPingFromScene;

  void Setup(const std::string& label, const InEditor_Choices& options, int selectedIndex);
  void Bind(const std::function<void(int)>& onSelected, const Predicate& isSuppressed);
  // Buttons without a callback are hidden.
  void ConfigureSceneObjectButtons(bool showPick, bool showPing, const Action& onPick,
                                   const Action& onPing, const Icon& pickButtonIcon = {},
                                   const Icon& pingButtonIcon = {});
  void ReleaseBindings() override;

  // Fills any combo box without calling callbacks. If there are no options, it shows the fallback.
  static void fill(const engine::Ref<engine::ComboBox>& combobox, const InEditor_Choices& options,
                   const std::string& fallback, int selectedIndex);

 private:
  bool configureButton(const engine::Ref<engine::Button>& button, bool show, const Action& onClick,
                       const Icon& icon);
};
