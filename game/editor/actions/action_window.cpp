#include "game/editor/actions/action_window.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/ui/control.h"
#include "engine/ui/widgets/combo_box.h"

COMPONENT(InEditor_UI_ScenarioActionWindow, cb_type, cb_scope, cb_variable, row_variable,
          btn_delete, _iconCreatureGroupKeyManualRow, _iconCreatureGroupKeyApply)

using Window = InEditor_UI_ScenarioActionWindow;

void Window::ShowEditor(const Data&, const std::function<Ids(QD_VariableScopes)>&,
                        const std::function<Variable(QD_VariableScopes, const std::string&)>&,
                        const std::function<Ids()>&, const Action&, const Action&,
                        const std::function<std::string()>&, const std::function<Ids()>&,
                        const std::function<Ids()>&, const std::function<Ids()>&,
                        const Field<InEditor_UI_ScenarioConditionWindow>&) {
  UNBUILT();
}
void Window::follow(const Data&) { UNBUILT(); }
