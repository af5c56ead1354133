#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/maps/play/modal_pause.h"
#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

class QD_ScenarioCustomMenuButtonView;
class QD_ScenarioCustomMenuPanelView;
class QD_ScenarioRuntime;

// A menu's copy of the variables, from when it was opened. Prices paid in the menu are subtracted.
struct QD_ScenarioCustomMenuVariableSnapshot {
  QD_ScenarioValues GlobalVariables, LocalVariables;
  // The source of the event that started the menu's trigger; may be empty.
  std::string SourceZoneId, SourceObjectId;
  std::string SourceTriggerId;

  void CopyFrom(const engine::Ref<QD_ScenarioRuntime>& runtime,
                const std::shared_ptr<QD_TriggerData>& sourceTrigger);
};

// Shows the menus of a scenario, one at a time, and pauses the game meanwhile. Only a choice closes
// a menu, unless it has no choice or a close button.
class QD_ScenarioCustomMenuController : public engine::Component {
 public:
  using Trigger = std::shared_ptr<QD_TriggerData>;
  using Action = std::shared_ptr<QD_ActionData>;
  using Object = engine::Ref<engine::SceneObject>;

  static engine::Ref<QD_ScenarioCustomMenuController> Instance;

  Object _menuPanelPrefab, _buttonPrefab;

  void created() override;
  void frame() override;
  void destroyed() override;

  void ConfigurePrefabs(const Object& panel, const Object& button);  // empty: unchanged
  void BindRuntime(const engine::Ref<QD_ScenarioRuntime>& runtime) { _runtime = runtime; }
  void BindPanelReferences(const Object& panelRoot, const engine::Ref<engine::Label>& titleText,
                           const engine::Ref<engine::Label>& descriptionText,
                           const Object& buttonsContent,
                           const engine::Ref<engine::ScrollView>& scrollRect);

  bool IsOpen() const;  // also during the closing animation
  void Show(const Trigger& sourceTrigger, const Action& action);
  void OnButtonClicked(int authorIndex);

 private:
  bool EnsurePanelInstance();
  Object ResolveUiParentTransform() const;
  int RebuildButtons();  // returns the number of buttons
  void addButton(int authorIndex, const QD_CustomMenuButtonData& entry);
  void ClearSpawnedButtons();
  std::string BuildDisabledReason(const QD_CustomMenuButtonData& entry,
                                  const std::string& costFailReason,
                                  const std::string& enableFailSummary) const;
  bool hasChoice() const;
  void leave();
  void CloseInternal(bool restorePause, bool animateBackground);

  Object _panelRoot, _buttonsContent;
  engine::Ref<engine::Label> _titleText, _descriptionText;
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<QD_ScenarioCustomMenuPanelView> _panelInstance;
  std::vector<engine::Ref<QD_ScenarioCustomMenuButtonView>> _spawnedButtons;
  engine::Ref<QD_ScenarioRuntime> _runtime;

  // The open menu
  Trigger _sourceTrigger;
  Action _actionData;
  QD_ScenarioCustomMenuVariableSnapshot _snapshot;
  QD_CustomMapModalUiPause _pause;

  // A menu that waits until the hero is revived
  Trigger awaitingTrigger_;
  Action awaitingAction_;
};
