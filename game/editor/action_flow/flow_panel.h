#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/editor/action_flow/flow_rows.h"

class InEditor_FlowSwitchForm;
class InEditor_UI_DynamicEditorFormWindow;
class InEditor_UI_ScenarioWindow;
class ScenarioCmd_UpdateActionFlowSnapshot;

namespace engine {
class TreeView;
struct MenuItem;
}  // namespace engine

// What the selected event does, as a tree of actions and blocks in the scenario window, on whose
// object it stands. Each edit is one step of the history; so is all that is changed in an action
// while its editor is open.
//
// An undo replaces the records of a flow. So whoever goes on after it knows them by their ids.
class InEditor_ActionFlowPanel : public engine::Component {
 public:
  using Node = std::shared_ptr<QD_ActionNode>;
  using Nodes = QD_List<QD_ActionNode>;
  using Trigger = std::shared_ptr<QD_TriggerData>;
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  using Action = std::function<void()>;

  // Authored
  engine::Ref<engine::SceneObject> actionFlowPanelRoot;
  engine::Ref<engine::TreeView> tv_actionFlowTree;
  engine::Ref<engine::Picture> icon_flowLeaf, icon_flowComposite;
  Form _actionFlowAddNodeFormPrefab, _actionFlowSwitchFormPrefab;

  InEditor_ActionFlowPanel();
  ~InEditor_ActionFlowPanel() override;
  void created() override;

  // --- For the window ---

  // After any change of the selected event or of its flow: shows the flow as it is now. Editors
  // that are open go on with what they edit, or close when it is gone.
  void RefreshActionFlowPanelVisibility();
  // After a change of variables or pools: or open editors would go on with the former ones and, in
  // what they record for the history, bring an old name back.
  void renewEditors();
  // Due before another event is selected or another map is shown.
  void EndActionEditSession();
  void forgetConditionEditor() { _activeConditionBlock = {}; }  // it opens for something else
  void DismissActionFlowAddNodeFormIfAny();
  void DismissActionFlowSwitchFormIfAny();
  void ClearActionFlowTreeExpansionCache() { _actionFlowTreeExpandedByTriggerId.clear(); }
  // The event whose action is being edited; empty: none.
  const std::string& activeActionTriggerId() const { return _activeActionTriggerId; }

  // --- Buttons ---

  void Btn_ActionFlowAddLeaf();
  void Btn_ActionFlowShowAddNodeForm();
  void Btn_ActionFlowDeleteSelected();
  void Btn_ActionFlowOpenLeafEditor();
  void Btn_ActionFlowEditIfCondition();

  // --- For the form of a Switch ---

  using SwitchMutator = std::function<bool(QD_ActionNode& switchNode)>;  // false: it cannot be done
  using Status = std::function<std::string()>;                           // asked for afterwards

  InEditor_UI_ScenarioWindow& window() const;
  Node findNode(const std::string& id) const;  // in the selected event; or none
  // As MutateActionFlowRoots, below.
  void MutateFlowSwitchCase(const std::string& switchId, const SwitchMutator& mutator,
                            const Status& successStatusMessage = {},
                            const std::string& failureStatusMessage = {});
  void RequestDeleteFlowSwitchCase(const std::string& switchId, int caseIndex,
                                   const std::string& successStatusMessage = {},
                                   const std::string& failureStatusMessage = {});
  // Opens and selects the row of a branch. Index -1: the default.
  void OpenFlowSwitchBranchInTree(const std::string& switchId, int caseIndex);

 private:
  using Row = engine::TreeNode;
  using Tag = QD_ActionFlowTreeTag;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using Items = std::vector<engine::MenuItem>;
  using Mutator = std::function<bool(Nodes& roots)>;

  Trigger editableTrigger() const;  // none: there is no map, or no event is selected

  // Rows, menus and drags (flow_panel.cpp)
  void RebuildActionFlowTreeUi();
  const Tag* selectedTag() const;  // none: no row is selected
  void OnActionFlowTreePointerClick(Row& row, const engine::PointerEvent& eventData);
  void OnActionFlowTreeBackgroundPointerClick(const engine::PointerEvent& eventData);
  void showMenu(const engine::PointerEvent& eventData, const std::function<void(Items&)>& populate);
  void PopulateActionFlowTreeContextMenu(Items& items, const Node& node);
  void PopulateSwitchCaseSlotContextMenu(Items& items, const Node& switchNode, int caseIndex);
  void PopulateSwitchDefaultSlotContextMenu(Items& items, const Node& switchNode);

  // Edits (flow_edits.cpp). One that fails, or nests too deep, changes nothing. An empty status is
  // not shown.
  void MutateActionFlowRoots(const Mutator& mutator, const Status& successStatusMessage,
                             const std::string& failureStatusMessage);
  void CommitFlowTreeFromUi(const std::string& statusMessage);  // after a drag
  void restore(QD_TriggerData& trigger, const std::string& json, const std::string& status);
  void record(const QD_TriggerData& trigger, const std::string& beforeJson,
              const std::string& status);
  Action afterStep();  // for the steps of the history
  void append(const Node& node, const std::string& status);
  void PasteFlowSubtreeAfterSibling(const Node& afterThis);
  void PasteFlowSubtreeAtRootEnd();
  void DuplicateFlowSubtree(const Node& node);
  void RequestDeleteFlowSubtree(const Node& target);  // asks only if actions would go with it
  void askToDelete(const QD_ActionNode& block);
  void deleteNode(const std::string& id, const std::string& successStatusMessage,
                  const std::string& failureStatusMessage);
  void ask(const std::string& question, const std::string& confirmText,
           const std::string& statusWithoutPopup, const Action& onConfirm);
  Form addForm();                 // none, with a status: nothing can be added now
  Form make(const Form& prefab);  // hidden

  // Branches of a Switch, from the menus (switch_edits.cpp)
  void DuplicateFlowSwitchCase(const std::string& switchId, int caseIndex);
  void PasteFlowSwitchCaseAfterCaseSlot(const std::string& switchId, int afterCaseIndex);
  void PasteFlowSwitchBranchAfterDefaultSlot(const std::string& switchId);
  void RequestClearFlowSwitchDefaultBranch(const std::string& switchId);
  bool pasteCase(QD_ActionNode& switchNode, int index, bool& valueWasCleared) const;

  // Editors of single nodes (flow_editors.cpp)
  void OpenFlowTreeNodeForEdit(Node node);
  void closeOtherEditors(const QD_ActionNode& node);
  void OpenFlowTreeLeafEditor(const Node& leaf);
  void OpenFlowTreeConditions(const Node& block);  // of an If, or a While loop
  void OpenFlowTreeSwitchProperties(const Node& switchNode);
  void openLoopCount(const QD_ActionNode& loop);
  void TrackActionUpdateIfNeeded();
  void trackConditionUpdate(const std::string& blockId, const Condition& condition);
  void followEditors();

  // Which rows are open
  std::map<std::string, QD_ActionFlowTreeUi::ExpansionMap> _actionFlowTreeExpandedByTriggerId;

  // The selected event's flow as the history knows it: what differs from it becomes the next step
  std::string _flowEditBaselineRootsJson;
  std::string _activeActionTriggerId, _activeActionId;  // empty: none is edited
  std::weak_ptr<ScenarioCmd_UpdateActionFlowSnapshot> _activeActionFlowUpdateCommand;
  Node _activeConditionBlock;  // none: no condition of the flow is edited

  // Made when they are first needed
  Form _actionFlowAddNodeFormInstance;
  std::string _actionFlowAddNodeFormContextTriggerId;
  std::unique_ptr<InEditor_FlowSwitchForm> _switchForm;
  Form _loopForm;
  std::string _loopId;
};

// On a tree: hears of right clicks beside its rows.
class InEditor_ActionFlowTreeBackgroundContextMenuTrigger : public engine::Component,
                                                            public engine::PointerListener {
 public:
  using Clicked = std::function<void(const engine::PointerEvent&)>;

  void Configure(const Clicked& onRightClick) { _onRightClick = onRightClick; }
  bool pointerClicked(const engine::PointerEvent& eventData) override;

 private:
  Clicked _onRightClick;
};
