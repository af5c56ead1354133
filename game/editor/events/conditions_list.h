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

// The part of the scenario window that lists the conditions of the selected event: all must hold
// before it runs. Adding and deleting one is a step of the history; so is all that is changed in it
// while its editor is open.
class InEditor_ScenarioConditionsList : public engine::Component {
 public:
  // Authored
  engine::Ref<engine::SceneObject> conditionsRoot;
  engine::Ref<engine::TreeView> lv_conditionsList;

  void created() override;
  // For the selected event as it is now. An editor that is open follows.
  void RefreshLogicListUi();
  void Btn_AddCondition();
  // Due before another event is selected, or the editor opens for something else.
  void EndConditionEditSession();
  // The event whose condition is being edited; empty: none.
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
  Condition _activeCondition;                       // none: nobody edits one
  QD_ConditionData _activeConditionBeforeSnapshot;  // as the history knows it
  std::weak_ptr<ScenarioCmd_UpdateCondition> _activeConditionUpdateCommand;
};
