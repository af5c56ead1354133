#pragma once

#include <memory>
#include <string>

#include "engine/core/component.h"
#include "game/scenario/model/condition_data.h"

class InEditor_UI_ScenarioWindow;
class ScenarioCmd_UpdateCondition;

namespace engine {
class TreeView;
}

// The part of the scenario window that lists the conditions of the selected event, which only runs
// if all are met. Adding or deleting one is a step of the history, and so are all changes made to a
// condition while its editor is open.
class InEditor_ScenarioConditionsList : public engine::Component {
 public:
  // Authored
  engine::Ref<engine::SceneObject> conditionsRoot;
  engine::Ref<engine::TreeView> lv_conditionsList;

  void created() override;
  // Updates the list for the selected event, and an open editor too.
  void RefreshLogicListUi();
  void Btn_AddCondition();
  // To be called before selecting another event, or opening the editor for something else.
  void EndConditionEditSession();
  // Returns the id of the event whose condition is being edited, or an empty text.
  const std::string& activeConditionTriggerId() const { return _activeConditionTriggerId; }

 private:
  using Condition = std::shared_ptr<QD_ConditionData>;

  void OpenConditionEditor(int conditionIndex);
  void deleteCondition(const std::string& triggerId, const std::string& conditionId);
  void ReorderConditionsByWidgetDataSource();
  void TrackConditionUpdateIfNeeded();
  void followEditor();
  std::string BuildConditionSummaryWithValidationMarker(const Condition& data,
                                                        int conditionIndex) const;

  InEditor_UI_ScenarioWindow& window() const;

  std::string _activeConditionTriggerId;
  Condition _activeCondition;                       // null if none is being edited
  QD_ConditionData _activeConditionBeforeSnapshot;  // as last recorded in the history
  std::weak_ptr<ScenarioCmd_UpdateCondition> _activeConditionUpdateCommand;
};
