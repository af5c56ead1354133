#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/editor/action_flow/flow_rows.h"

class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_ScenarioWindow;

namespace engine {
class TreeView;
}

// What the selected event does, as a tree of actions and blocks in the scenario window, on whose
// object it stands. Whatever changes a flow is one step of the history.
class InEditor_ActionFlowPanel : public engine::Component {
 public:
  using Node = std::shared_ptr<QD_ActionNode>;
  using Nodes = QD_List<QD_ActionNode>;
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;
  using Trigger = std::shared_ptr<QD_TriggerData>;
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;

  // Authored
  engine::Ref<engine::SceneObject> actionFlowPanelRoot;
  engine::Ref<engine::TreeView> tv_actionFlowTree;
  engine::Ref<engine::Picture> icon_flowLeaf, icon_flowComposite;

  // --- For the window ---

  // After any change of the selected event or of its flow: shows the flow as it is now. Editors
  // that are open go on with what they edit, or close when it is gone.
  void RefreshActionFlowPanelVisibility() { UNBUILT(); }
  // Due before another event is selected or another map is shown.
  void EndActionEditSession() { UNBUILT(); }
  void DismissActionFlowAddNodeFormIfAny() { UNBUILT(); }
  void DismissActionFlowSwitchFormIfAny() { UNBUILT(); }
  void ClearActionFlowTreeExpansionCache() { UNBUILT(); }  // which rows are open
  // The event whose action is being edited; empty: none.
  const std::string& activeActionTriggerId() const { return _activeActionTriggerId; }

  // --- Buttons ---

  void Btn_ActionFlowAddLeaf() { UNBUILT(); }
  void Btn_ActionFlowShowAddNodeForm() { UNBUILT(); }
  void Btn_ActionFlowDeleteSelected() { UNBUILT(); }
  void Btn_ActionFlowOpenLeafEditor() { UNBUILT(); }
  void Btn_ActionFlowEditIfCondition() { UNBUILT(); }

 private:
  std::string _activeActionTriggerId;
};
