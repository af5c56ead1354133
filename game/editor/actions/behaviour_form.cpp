#include "game/editor/actions/behaviour_form.h"

using Ui = QD_ScenarioSpawnBehaviorFormUi;

void Ui::ShowEditor(const Form&, const Behaviour&, const GetZones&, const GetVariables&,
                    const Action&, const Action&, const std::string&) {
  UNBUILT();
}

void Ui::OpenScenarioColorPickerDialog(const engine::Ref<InEditor_UI_Window>&, engine::Colour,
                                       const std::function<void(engine::Colour)>&) {
  UNBUILT();
}
