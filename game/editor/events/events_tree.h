#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/scenario/model/records.h"

class InEditor_UI_ScenarioWindow;

namespace engine {
class TreeNode;
class TreeView;
}  // namespace engine

// The part of the scenario window that shows its events as a tree, in folders. What an author does
// here is in the map at once, but never in the history. The order of the tree is also the order in
// which the events are tried.
class InEditor_ScenarioEventsTree : public engine::Component {
 public:
  using Node = std::shared_ptr<QD_ScenarioTreeNode>;  // or none
  using Nodes = QD_List<QD_ScenarioTreeNode>;

  // Authored
  engine::Ref<engine::TreeView> tv_eventsGlobalList;
  engine::Ref<engine::TextInput> if_eventsSearch;
  engine::Ref<engine::Picture> icon_eventNode, icon_folderNode;

  void created() override;
  // After any change of events or variables: looks for mistakes, too.
  void RefreshEventsList();
  Node GetSelectedFolderDataNode() const;

  void Btn_CreateEvent();
  void Btn_CreateFolder();
  void Btn_DeleteSelectedEvent();  // or folder; asks first
  void Btn_PickScenarioTreeListColor();

  // --- Titles and colours of events and folders ---

  static std::string NormalizeFolderTitle(const std::string& rawTitle);
  static std::string shownTitle(const std::string& title);  // an author's own words stay
  static engine::Colour NormalizeTreeLabelColorStored(engine::Colour colour);

 private:
  using Row = engine::TreeNode;

  QD_ScenarioData& scenario() const;  // of the map, which must be there
  void EnsureScenarioEventTreeData();
  void BuildRuntimeTreeNodesFromData(const Nodes& source, Row& target) const;
  void TrySelectTreeNodeAfterRefresh();
  void showSelectedRow();  // scrolls there
  void ApplyEventsSearchFilter();
  void OnEventsTreeNodeSelected(Row& row);
  void selectFolder(const QD_ScenarioTreeNode& folder);
  void refresh(const std::string& status);  // all that depends on the selection
  void OnEventsTreeNodeDropped(Row& row);
  void SyncTriggerOrderFromTree();

  void ExecuteDeleteTriggerAtSnapshot(const std::string& triggerIdExpected, int indexWhenConfirmed);
  void ExecuteDeleteFolderById(const std::string& folderId);
  void ApplyTreeSelectionColor(engine::Colour picked);

  InEditor_UI_ScenarioWindow& window() const;

  std::string _selectedFolderId;  // means something while no event is selected
  double _nextCreateEventAllowedAtUnscaledTime = 0;
};
