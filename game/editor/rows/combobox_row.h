#pragma once

#include "game/editor/rows/choices.h"
#include "game/editor/rows/form_row.h"

namespace engine {
class ComboBox;
}

// A choice. Two buttons can pick it on the map, and show there what is chosen.
class InEditor_UI_ScenarioActionComboboxParamRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Icon = engine::Ref<engine::Picture>;

  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::ComboBox> _combobox;
  engine::Ref<engine::Button> _btnPickFromScene, _btnPingFromScene;

  void Setup(const std::string& label, const InEditor_Choices& options, int selectedIndex);
  void Bind(const std::function<void(int)>& onSelected, const Predicate& isSuppressed);
  // A button without a handler is not shown.
  void ConfigureSceneObjectButtons(bool showPick, bool showPing, const Action& onPick,
                                   const Action& onPing, const Icon& pickButtonIcon = {},
                                   const Icon& pingButtonIcon = {});
  void ReleaseBindings() override;

  // For any combo box. An empty one offers the fallback; neither tells anybody.
  static void fill(const engine::Ref<engine::ComboBox>& combobox, const InEditor_Choices& options,
                   const std::string& fallback, int selectedIndex);

 private:
  bool configureButton(const engine::Ref<engine::Button>& button, bool show, const Action& onClick,
                       const Icon& icon);
};
