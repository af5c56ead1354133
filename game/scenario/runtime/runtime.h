#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/monsters/forward.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/flow_tree.h"

class IQD_ScenarioDebugSink;
class QD_ScenarioZone;
class QuarrydeepMap;
class UniqueObjOnScene;

// A button that was pressed in a scenario's menu.
struct QD_CustomMenuChoiceEmitContext {
  std::string PanelId;
  std::string ButtonId;
  int ButtonIndex = 0;
  std::string ButtonText;
  std::string SourceZoneId;
  std::string SourceObjectId;
};

// Runs the scenario of the map that is played: hears what happens there, and starts the flow of
// each trigger that waits for it. A run goes on inside the call that started it, up to its first
// wait; what it does can raise further events, which start their runs at once.
class QD_ScenarioRuntime : public engine::Component {
 public:
  using Trigger = std::shared_ptr<QD_TriggerData>;
  using Action = std::shared_ptr<QD_ActionData>;
  using Node = std::shared_ptr<QD_ActionNode>;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using EventTypes = QD_EventData::EventTypes;
  using RespawnSnapshot = QD_CustomMapRulesRespawnEventValues::Snapshot;
  using CreatureRef = engine::Ref<Creature>;
  using Ids = std::set<std::string, std::less<>>;

  // Something that has happened on the map.
  struct EmittedEvent {
    EventTypes eventType = EventTypes::OnMapStart;
    std::string stringParam;  // who or what: an id or a key
    int intParam = 0;
    float floatParam = 0;
    CreatureRef eventCreaturePrimary;    // the one that died, entered or came back
    CreatureRef eventCreatureSecondary;  // the killer
    std::string variableChangedScopeLabel;
    std::string variableChangedOldDisplay;
    std::string variableChangedNewDisplay;
  };

  struct CreatureGroupRuntimeState {
    std::string groupKey;
    std::set<engine::Ref<AIController>> members;
    bool hasEverHadMembers = false;
    int activeSpawnOperations = 0;
    bool clearedEmitted = false;  // since the last spawn
  };

  // One run of a trigger's flow.
  struct ActionFlowRun {
    QD_ActionFlowExecutionState state;
    std::vector<const QD_ActionNode*> visiting;  // from the root to the current node
    int frame = -1;                              // in which it last went on
    long nodesBefore = 0;                        // that all runs had done by then
  };

  // Its variables fill the tokens of objective texts.
  static engine::Ref<QD_ScenarioRuntime> ActiveObjectiveSource;

  bool _debugLogsEnabled = true;
  bool _legacyOnGuiScenarioDebugOverlay = false;
  int _debugRecentMaxLines = 30;
  // A run that has done so many nodes in a frame goes on in the next.
  int mostNodesInFrame = 1'000'000;

  void enabled() override;
  void disabled() override;
  void destroyed() override;
  void frame() override;

  // --- Start (runtime.cpp) ---

  void Initialize(std::shared_ptr<QuarrydeepMap> map);
  bool IsScenarioInitialized() const { return _initialized; }
  void ApplyTestModeDebugSettings(const QD_MapDebugSettings* settings);  // or none
  void SetDebugSink(engine::Ref<IQD_ScenarioDebugSink> sink);
  void SetDebugSinkIfCurrent(const engine::Object* sink);  // clears it

  // --- What the rest of the game reports (runtime.cpp) ---

  void ReportObjectInteracted(const std::string& objectId);
  void ReportObjectDestroyed(const std::string& objectId);
  void ReportPlayerRespawned(engine::Ref<Character> hero, const RespawnSnapshot& snapshot);
  void EmitCustomEvent(const std::string& eventId);
  Trigger FindTriggerById(std::string_view triggerId) const;

  // --- Objects, zones and groups of creatures (registries.cpp) ---

  bool TryGetUniqueObjectForScenario(const std::string& persistedId,
                                     engine::Ref<UniqueObjOnScene>& found);
  void RegisterSpawnedScenarioObject(engine::Ref<engine::SceneObject> spawned,
                                     const std::string& scenarioObjectId);
  void RegisterSpawnedMapCreature(engine::Ref<engine::SceneObject> spawned, const Trigger& trigger,
                                  const std::shared_ptr<QD_SpawnCreatureEntryData>& entry);
  static void DisableMercenaryControllerForCustomMapSpawn(engine::Ref<engine::SceneObject> spawned);
  // Or none, for an empty key. It keeps its address.
  CreatureGroupRuntimeState* GetOrCreateCreatureGroupState(std::string_view rawGroupKey);
  static void RegisterCreatureGroupMember(CreatureGroupRuntimeState* group,
                                          engine::Ref<AIController> controller);
  static bool IsControllerAlive(const engine::Ref<AIController>& ai);
  static int PruneDeadMembersAndCountAlive(CreatureGroupRuntimeState* group);
  int GetAliveMembersCount(std::string_view rawGroupKey);

  // --- Events and runs (dispatch.cpp) ---

  void EmitEvent(EmittedEvent event);
  static bool IsEventMatch(const QD_EventData& awaited, EventTypes eventType,
                           const std::string& key);
  void HaltActionFlowForTrigger(const Trigger& trigger);
  bool IsActionFlowHaltedForTrigger(const Trigger& trigger) const;

  // --- Flow (flow.cpp) ---

  engine::Routine ExecuteActionsSequential(Trigger trigger);

  // --- Conditions (conditions.cpp, creature_count.cpp) ---

  bool AreConditionsMet(const Trigger& trigger);
  bool AreConditionsMet(const Trigger& trigger, const QD_List<QD_ConditionData>& conditions);
  bool IsConditionMet(const Trigger& trigger, const QD_ConditionData& condition);
  std::string DescribeFirstFailedCondition(const Trigger& trigger);
  bool EvaluateObjectStateCompareActual(const std::string& objectId,
                                        QD_ObjectStateCompareKind kind);
  int GetCreatureCount(QD_CreatureCountScopes scope, std::string_view zoneId,
                       std::string_view groupKey, QD_CreatureCountFactionFilters filter);
  CreatureRef ResolveCreatureBySource(const Trigger& trigger, QD_CreatureSelectionSource source,
                                      QD_VariableScopes scope, const std::string& variableId,
                                      const std::string& mapCreatureId) const;
  static CreatureRef FindCreatureById(const std::string& mapCreatureId);
  static CreatureRef TryResolvePlayerPetCreature();
  static bool IsCreatureInsideZone(const engine::Ref<QD_ScenarioZone>& zone, engine::Vec2 position);

  // --- Variables (variables.cpp) ---

  bool TryGetVariableValue(const Trigger& trigger, QD_VariableScopes scope, std::string_view id,
                           QD_ScenarioValue& value) const;
  bool TryGetBoolVariableValue(const Trigger& trigger, QD_VariableScopes scope, std::string_view id,
                               bool& value) const;
  // True when it has changed. Raises no event.
  bool SetVariableValue(const Trigger& trigger, QD_VariableScopes scope, const std::string& id,
                        QD_ScenarioValue value);
  std::shared_ptr<QD_ScenarioVariable> ResolveVariableDeclaration(const Trigger& trigger,
                                                                  QD_VariableScopes scope,
                                                                  std::string_view id) const;
  void ExecuteVariableOperation(const Trigger& trigger, const Action& action);
  void EmitVariableChanged(const Trigger& trigger, QD_VariableScopes scope, const std::string& id,
                           const QD_ScenarioValue& oldValue, const QD_ScenarioValue& newValue);

  // --- Texts and outcomes (outcomes.cpp) ---

  std::string FormatMessageWithVariables(const Trigger& trigger, std::string_view text) const;
  std::string FormatScenarioObjectiveTemplate(const std::string& text) const;
  void ShowScenarioMessage(const Trigger& trigger, const Action& action);
  void ShowScenarioNotification(const Trigger& trigger, const std::string& text, float duration);
  void HandleVictory(const Trigger& trigger);
  void HandleDefeat();

  // --- Actions (actions.cpp) ---

  // Only a Wait lets time pass. Break and Continue signal through the state.
  engine::Routine ExecuteAction(Trigger trigger, Action action,
                                QD_ActionFlowAncestorContext ancestors,
                                QD_ActionFlowExecutionState* flowState);

  engine::Routine SpawnCreatureCoroutine(Trigger trigger, Action action);
  engine::Routine SpawnObjectCoroutine(Trigger trigger, Action action);
  void ExecuteEditObjectAction(const Trigger& trigger, const Action& action);
  void ExecuteEditCreatureAction(const Trigger& trigger, const Action& action);
  void ExecuteScenarioObjectiveAction(const Action& action);
  void ExecuteAddPerkProgressAction(const Trigger& trigger, const Action& action);
  void ExecuteShowCustomButtons(const Trigger& trigger, const Action& action);

  // --- Debug lines (runtime.cpp) ---

  void DebugTrace(const std::string& text);
  void EmitScenarioDebugLine(const std::string& text);
  std::string FormatTriggerDebugLabel(const Trigger& trigger) const;

 private:
  bool _initialized = false;
};
