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

// The part of the scenario window that shows events and folders as a tree. Changes made here affect
// the map immediately, but are not in the history. Events are checked in the order of the tree.
class InEditor_ScenarioEventsTree : public engine::Component {
 public:
  using Node = std::shared_ptr<QD_ScenarioTreeNode>;  // may be null
  using Nodes = QD_List<QD_ScenarioTreeNode>;

  // Authored
  engine::Ref<engine::TreeView> tv_eventsGlobalList;
  engine::Ref<engine::TextInput> if_eventsSearch;
  engine::Ref<engine::Picture> icon_eventNode, icon_folderNode;

  void created() override;
  // To be called after any change of events or variables. Also searches for mistakes.
  void RefreshEventsList();
  Node GetSelectedFolderDataNode() const;

  void Btn_CreateEvent();
  void Btn_CreateFolder();
  void Btn_DeleteSelectedEvent();  // also deletes folders; asks first
  void Btn_PickScenarioTreeListColor();

  // --- Titles and colours of events and folders ---

  static std::string NormalizeFolderTitle(const std::string& rawTitle);
  static std::string shownTitle(const std::string& title);  // translates titles given by the editor
  static engine::Colour NormalizeTreeLabelColorStored(engine::Colour colour);

 private:
  using Row = engine::TreeNode;

  QD_ScenarioData& scenario() const;  // only if there is a map
  void EnsureScenarioEventTreeData();
  void BuildRuntimeTreeNodesFromData(const Nodes& source, Row& target) const;
  void TrySelectTreeNodeAfterRefresh();
  void showSelectedRow();  // scrolls to the row
  void ApplyEventsSearchFilter();
  void OnEventsTreeNodeSelected(Row& row);
  void selectFolder(const QD_ScenarioTreeNode& folder);
  void refresh(const std::string& status);  // everything that depends on the selection
  void OnEventsTreeNodeDropped(Row& row);
  void SyncTriggerOrderFromTree();

  void ExecuteDeleteTriggerAtSnapshot(const std::string& triggerIdExpected, int indexWhenConfirmed);
  void ExecuteDeleteFolderById(const std::string& folderId);
  void ApplyTreeSelectionColor(engine::Colour picked);

  InEditor_UI_ScenarioWindow& window() const;

  std::string _selectedFolderId;  // only used if no event is selected
  double _nextCreateEventAllowedAtUnscaledTime = 0;
};
