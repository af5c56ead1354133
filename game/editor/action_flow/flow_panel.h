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

// Shows the selected event's flow as a tree of actions and blocks in the scenario window. Part of
// the window's object. Each edit is one step of the history, and so are all changes made to an
// action while its editor is open.
//
// An undo replaces the records of a flow, so code that continues afterwards must find them by id.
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

  // --- For the scenario window ---

  // To be called after any change of the selected event or its flow. Updates the tree. Open editors
  // continue with their nodes, or close if these no longer exist.
  void RefreshActionFlowPanelVisibility();
  // To be called after a change of variables or pools. Otherwise, open editors would use the old
  // ones, and their next step in the history would restore an old name.
  void renewEditors();
  // To be called before selecting another event or showing another map.
  void EndActionEditSession();
  void forgetConditionEditor() { _activeConditionBlock = {}; }  // another condition is edited now
  void DismissActionFlowAddNodeFormIfAny();
  void DismissActionFlowSwitchFormIfAny();
  void ClearActionFlowTreeExpansionCache() { _actionFlowTreeExpandedByTriggerId.clear(); }
  // Returns the id of the event whose action is being edited, or an empty text.
  const std::string& activeActionTriggerId() const { return _activeActionTriggerId; }

  // --- Buttons ---

  void Btn_ActionFlowAddLeaf();
  void Btn_ActionFlowShowAddNodeForm();
  void Btn_ActionFlowDeleteSelected();
  void Btn_ActionFlowOpenLeafEditor();
  void Btn_ActionFlowEditIfCondition();

  // --- For the form of a Switch ---

  using SwitchMutator = std::function<bool(QD_ActionNode& switchNode)>;  // false: not possible
  using Status = std::function<std::string()>;  // evaluated after the change

  InEditor_UI_ScenarioWindow& window() const;
  Node findNode(const std::string& id) const;  // in the selected event; may be null
  // Like MutateActionFlowRoots, below.
  void MutateFlowSwitchCase(const std::string& switchId, const SwitchMutator& mutator,
                            const Status& successStatusMessage = {},
                            const std::string& failureStatusMessage = {});
  void RequestDeleteFlowSwitchCase(const std::string& switchId, int caseIndex,
                                   const std::string& successStatusMessage = {},
                                   const std::string& failureStatusMessage = {});
  // Opens and selects the row of a branch. Index -1 is Default.
  void OpenFlowSwitchBranchInTree(const std::string& switchId, int caseIndex);

 private:
  using Row = engine::TreeNode;
  using Tag = QD_ActionFlowTreeTag;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using Items = std::vector<engine::MenuItem>;
  using Mutator = std::function<bool(Nodes& roots)>;

  Trigger editableTrigger() const;  // null if there is no map or no selected event

  // Rows, menus and dragging (flow_panel.cpp)
  void RebuildActionFlowTreeUi();
  const Tag* selectedTag() const;  // null if no row is selected
  void OnActionFlowTreePointerClick(Row& row, const engine::PointerEvent& eventData);
  void OnActionFlowTreeBackgroundPointerClick(const engine::PointerEvent& eventData);
  void showMenu(const engine::PointerEvent& eventData, const std::function<void(Items&)>& populate);
  void PopulateActionFlowTreeContextMenu(Items& items, const Node& node);
  void PopulateSwitchCaseSlotContextMenu(Items& items, const Node& switchNode, int caseIndex);
  void PopulateSwitchDefaultSlotContextMenu(Items& items, const Node& switchNode);

  // Edits (flow_edits.cpp). If they fail or nest too deeply, nothing changes. Empty texts are not
  // shown.
  void MutateActionFlowRoots(const Mutator& mutator, const Status& successStatusMessage,
                             const std::string& failureStatusMessage);
  void CommitFlowTreeFromUi(const std::string& statusMessage);  // after a drag
  void restore(QD_TriggerData& trigger, const std::string& json, const std::string& status);
  void record(const QD_TriggerData& trigger, const std::string& beforeJson,
              const std::string& status);
  Action afterStep();  // callback for steps of the history
  void append(const Node& node, const std::string& status);
  void PasteFlowSubtreeAfterSibling(const Node& afterThis);
  void PasteFlowSubtreeAtRootEnd();
  void DuplicateFlowSubtree(const Node& node);
  void RequestDeleteFlowSubtree(const Node& target);  // only asks if this deletes actions
  void askToDelete(const QD_ActionNode& block);
  void deleteNode(const std::string& id, const std::string& successStatusMessage,
                  const std::string& failureStatusMessage);
  void ask(const std::string& question, const std::string& confirmText,
           const std::string& statusWithoutPopup, const Action& onConfirm);
  Form addForm();                 // empty if nothing can be added now; the status says why
  Form make(const Form& prefab);  // created hidden

  // Branches of a Switch, edited with menus (switch_edits.cpp)
  void DuplicateFlowSwitchCase(const std::string& switchId, int caseIndex);
  void PasteFlowSwitchCaseAfterCaseSlot(const std::string& switchId, int afterCaseIndex);
  void PasteFlowSwitchBranchAfterDefaultSlot(const std::string& switchId);
  void RequestClearFlowSwitchDefaultBranch(const std::string& switchId);
  bool pasteCase(QD_ActionNode& switchNode, int index, bool& valueWasCleared) const;

  // Editors of single nodes (flow_editors.cpp)
  void OpenFlowTreeNodeForEdit(Node node);
  void closeOtherEditors(const QD_ActionNode& node);
  void OpenFlowTreeLeafEditor(const Node& leaf);
  void OpenFlowTreeConditions(const Node& block);  // for an If or a While loop
  void OpenFlowTreeSwitchProperties(const Node& switchNode);
  void openLoopCount(const QD_ActionNode& loop);
  void TrackActionUpdateIfNeeded();
  void trackConditionUpdate(const std::string& blockId, const Condition& condition);
  void followEditors();

  // Expanded rows
  std::map<std::string, QD_ActionFlowTreeUi::ExpansionMap> _actionFlowTreeExpandedByTriggerId;

  // The flow as last recorded in the history. Any difference becomes the next step.
  std::string _flowEditBaselineRootsJson;
  std::string _activeActionTriggerId, _activeActionId;  // empty if none is being edited
  std::weak_ptr<ScenarioCmd_UpdateActionFlowSnapshot> _activeActionFlowUpdateCommand;
  Node _activeConditionBlock;  // null if no condition in the flow is being edited

  // Created when needed
  Form _actionFlowAddNodeFormInstance;
  std::string _actionFlowAddNodeFormContextTriggerId;
  std::unique_ptr<InEditor_FlowSwitchForm> _switchForm;
  Form _loopForm;
  std::string _loopId;
};

// Part of a tree. Handles right clicks beside the rows.
class InEditor_ActionFlowTreeBackgroundContextMenuTrigger : public engine::Component,
                                                            public engine::PointerListener {
 public:
  using Clicked = std::function<void(const engine::PointerEvent&)>;

  void Configure(const Clicked& onRightClick) { _onRightClick = onRightClick; }
  bool pointerClicked(const engine::PointerEvent& eventData) override;

 private:
  Clicked _onRightClick;
};
