#include "game/editor/action_flow/flow_panel.h"

#include "engine/core/type.h"

COMPONENT(InEditor_ActionFlowPanel, actionFlowPanelRoot, tv_actionFlowTree, icon_flowLeaf,
          icon_flowComposite, Btn_ActionFlowAddLeaf, Btn_ActionFlowShowAddNodeForm,
          Btn_ActionFlowDeleteSelected, Btn_ActionFlowOpenLeafEditor, Btn_ActionFlowEditIfCondition)
