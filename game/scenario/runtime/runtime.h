#pragma once

#include <deque>
#include <functional>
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
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/context.h"

class IQD_ScenarioDebugSink;
class QD_ScenarioCustomMenuController;
class QD_ScenarioZone;
class QuarrydeepMap;
class UniqueObjOnScene;
struct QD_ScenarioCustomMenuVariableSnapshot;

// The button chosen in a scenario's menu.
struct QD_CustomMenuChoiceEmitContext {
  std::string PanelId;
  std::string ButtonId;
  int ButtonIndex = 0;
  std::string ButtonText;
  std::string SourceZoneId;
  std::string SourceObjectId;
};

// Runs the scenario of the current map: receives events and runs the flows of triggers that wait
// for them. Up to its first wait, a flow runs within the call that raised the event. It can raise
// further events, which are handled at once too.
class QD_ScenarioRuntime : public engine::Component {
 public:
  // Shared, because flows may still use records that have been replaced.
  using Trigger = std::shared_ptr<QD_TriggerData>;
  using Action = std::shared_ptr<QD_ActionData>;
  using Node = std::shared_ptr<QD_ActionNode>;
  using Conditions = QD_List<QD_ConditionData>;
  using EventTypes = QD_EventData::EventTypes;
  using RespawnSnapshot = QD_CustomMapRulesRespawnEventValues::Snapshot;
  using CreatureRef = engine::Ref<Creature>;

  // An event on the map.
  struct EmittedEvent {
    EventTypes eventType = EventTypes::OnMapStart;
    std::string stringParam;  // id or key of its subject
    int intParam = 0;
    float floatParam = 0;
    CreatureRef eventCreaturePrimary;    // the creature that died, entered or was revived
    CreatureRef eventCreatureSecondary;  // the killer
    std::string variableChangedScopeLabel;
    std::string variableChangedOldDisplay;
    std::string variableChangedNewDisplay;
    std::string otherName;  // another name by which triggers can wait for it
  };

  struct CreatureGroupRuntimeState {
    std::string groupKey;
    std::set<engine::Ref<AIController>> members;
    bool hasEverHadMembers = false;
    int activeSpawnOperations = 0;
    bool clearedEmitted = false;  // since the last spawn
  };
  using CreatureGroup = std::shared_ptr<CreatureGroupRuntimeState>;

  // Supplies the variables for objective texts.
  static engine::Ref<QD_ScenarioRuntime> ActiveObjectiveSource;

  bool _debugLogsEnabled = true;
  bool _legacyOnGuiScenarioDebugOverlay = false;
  int _debugRecentMaxLines = 30;
  // Flows that execute more nodes in a frame continue in the next one.
  int mostNodesInFrame = 1'000'000;
  // Limits for loops that start too many things. Further ones are skipped.
  int mostTimers = 1000;
  int mostSpawnedCreatures = 2000;
  int mostSpawnedObjects = 2000;

  void enabled() override;
  void disabled() override;
  void destroyed() override;
  void frame() override;

  // --- Start (runtime.cpp) ---

  void Initialize(std::shared_ptr<QuarrydeepMap> map);
  bool IsScenarioInitialized() const { return _initialized; }
  void ApplyTestModeDebugSettings(const QD_MapDebugSettings* settings);  // may be null
  void SetDebugSink(engine::Ref<IQD_ScenarioDebugSink> sink) { _debugSink = sink; }
  void SetDebugSinkIfCurrent(const IQD_ScenarioDebugSink* sink);  // removes it if it is current

  // --- Reports from the rest of the game (runtime.cpp) ---

  void ReportObjectInteracted(const std::string& objectId);
  // Identified by its own id and by the name of its kind. One of them may be empty.
  void ReportObjectDestroyed(const std::string& objectId, const std::string& nameOfKind);
  void ReportPlayerRespawned(const engine::Ref<Character>& hero, const RespawnSnapshot& snapshot);
  void EmitCustomEvent(const std::string& eventId);
  void EmitCustomMenuChoice(const std::string& callbackEventId,
                            const QD_CustomMenuChoiceEmitContext& choice);
  Trigger FindTriggerById(std::string_view triggerId) const;

  // --- Objects, zones and groups of creatures (registries.cpp) ---

  bool TryGetUniqueObjectForScenario(const std::string& persistedId,
                                     engine::Ref<UniqueObjOnScene>& found);
  void RegisterSpawnedScenarioObject(const engine::Ref<engine::SceneObject>& spawned,
                                     const std::string& scenarioObjectId);
  void RegisterSpawnedMapCreature(const engine::Ref<engine::SceneObject>& spawned,
                                  const Trigger& trigger,
                                  const std::shared_ptr<QD_SpawnCreatureEntryData>& entry);
  static void DisableMercenaryControllerForCustomMapSpawn(
      const engine::Ref<engine::SceneObject>& spawned);
  CreatureGroup GetOrCreateCreatureGroupState(std::string_view rawGroupKey);  // empty key: null
  static void RegisterCreatureGroupMember(const CreatureGroup& group,
                                          const engine::Ref<AIController>& controller);
  static bool IsControllerAlive(const engine::Ref<AIController>& ai);
  static int PruneDeadMembersAndCountAlive(const CreatureGroup& group);
  int GetAliveMembersCount(std::string_view rawGroupKey) const;

  // --- Events and runs (dispatch.cpp) ---

  void EmitEvent(const EmittedEvent& event);
  static bool IsEventMatch(const QD_EventData& awaited, const EmittedEvent& event);
  void HaltActionFlowForTrigger(const Trigger& trigger);
  bool IsActionFlowHaltedForTrigger(const Trigger& trigger) const;

  // --- Conditions (conditions.cpp, creature_count.cpp) ---

  bool AreConditionsMet(const Trigger& trigger);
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
  // Returns whether the value has changed. Raises no event.
  bool SetVariableValue(const Trigger& trigger, QD_VariableScopes scope, const std::string& id,
                        const QD_ScenarioValue& value);
  std::shared_ptr<QD_ScenarioVariable> ResolveVariableDeclaration(const Trigger& trigger,
                                                                  QD_VariableScopes scope,
                                                                  std::string_view id) const;
  // Returns a value of the same type as the current one.
  static QD_ScenarioValue ParseValueByRuntimeType(const QD_ScenarioValue& current,
                                                  const std::string& text);
  void ExecuteVariableOperation(const Trigger& trigger, const Action& action);
  void EmitVariableChanged(const Trigger& trigger, QD_VariableScopes scope, const std::string& id,
                           const QD_ScenarioValue& oldValue, const QD_ScenarioValue& newValue);

  // --- Texts and outcomes (outcomes.cpp) ---

  // Returns the author's text, translated if the map is part of the game.
  static std::string translatedText(std::string_view text);
  std::string FormatMessageWithVariables(const Trigger& trigger, std::string_view text) const;
  std::string FormatScenarioObjectiveTemplate(std::string_view text) const;
  void ShowScenarioMessage(const Trigger& trigger, const Action& action);
  void ShowScenarioNotification(const Trigger& trigger, std::string_view text, float duration);
  void HandleVictory(const Trigger& trigger);
  void HandleDefeat();
  static void kill(const CreatureRef& creature);  // ignores all protection
  // Waits until the creature has its level and affix, which would override the change.
  static engine::Routine onceStarted(CreatureRef creature, std::function<void()> change);

  // --- Actions (actions.cpp) ---

  // Only Wait takes time. Actions that control the flow set `flowState`.
  engine::Routine ExecuteAction(Trigger trigger, Action action,
                                QD_ActionFlowAncestorContext ancestors,
                                QD_ActionFlowExecutionState* flowState);
  void ExecuteScenarioObjectiveAction(const Action& action);
  void ExecuteAddPerkProgressAction(const Trigger& trigger, const Action& action);

  // --- Actions that change the map (edit_actions.cpp) ---

  void ExecuteEditObjectAction(const Trigger& trigger, const Action& action);
  void ExecuteEditObjectEditPropertiesAction(const Trigger& trigger, const Action& action);
  std::string ResolveScenarioObjectId(const Trigger& trigger, QD_ObjectSelectionSource source,
                                      const std::string& mapObjectId,
                                      QD_VariableScopes variableScope,
                                      const std::string& variableId) const;
  bool TryResolveEditObjectSetActive(const Trigger& trigger, const QD_ActionData& action,
                                     const engine::SceneObject& host, bool& active) const;
  void ExecuteEditCreatureAction(const Trigger& trigger, const Action& action);
  void ExecuteEditCreatureEditPropertiesAction(const Trigger& trigger, const Action& action);

  // --- Spawning (spawning.cpp) ---

  engine::Routine SpawnCreatureCoroutine(Trigger trigger, Action action);
  engine::Routine SpawnObjectCoroutine(Trigger trigger, Action action);
  engine::Vec2 GetCreatureSpawnPosition(const Trigger& trigger, const Action& action);
  float GetCreatureSpawnRotation(const Trigger& trigger, const Action& action,
                                 engine::Vec2 spawnPoint);  // degrees
  // Returns false if the map has no such place.
  bool TryResolveSpawnReferencePoint(const Trigger& trigger, QD_SpawnCreatureTargetTypes target,
                                     QD_CompareValueSources customZoneSource,
                                     const std::string& customZoneId,
                                     QD_VariableScopes customZoneVariableScope,
                                     const std::string& customZoneVariableId, engine::Vec2& point);
  bool TryGetPlayerSpawnPoint(engine::Vec2& point) const;
  bool TryGetNearestPlayerPoint(engine::Vec2& point) const;
  bool TryGetRandomWalkablePoint(engine::Vec2& point);
  bool TryGetCustomZonePoint(const std::string& zoneId, engine::Vec2& point);
  engine::Vec2 GetMapCenterPoint() const;
  // Returns the nearest point where a creature can stand.
  static engine::Vec2 onGround(const QuarrydeepMap* map, engine::Vec2 point);
  static void RegisterSpawnedMob(const engine::Ref<AIController>& ai);

  // --- Properties and tasks of spawned creatures (behaviours.cpp) ---

  void ApplyParameterModifyingSpawnBehaviors(const Trigger& trigger,
                                             const engine::Ref<AIController>& ai,
                                             const Action& action);
  void ApplyModifyParameterBehavior(const Trigger& trigger, const CreatureRef& creature,
                                    const QD_SpawnBehaviorData& behavior);
  static bool TryResolveColorConstant(const std::string& raw, engine::Colour& colour);
  void ApplySpawnBehaviors(const engine::Ref<AIController>& ai, const Action& action);
  void ApplySetAsFollowerBehavior(const engine::Ref<AIController>& ai,
                                  const QD_SpawnBehaviorData& behavior);
  static engine::Ref<Character> ResolveSpawnBehaviorPlayerCharacter(
      const QD_SpawnBehaviorData& behavior, engine::Vec2 nearestFromWorld);

  // --- Menus, which use variables from when they were opened (menu_bridge.cpp) ---

  using MenuSnapshot = QD_ScenarioCustomMenuVariableSnapshot;
  using MenuCosts = QD_List<QD_CustomMenuCostEntryData>;

  void ExecuteShowCustomButtons(const Trigger& trigger, const Action& action);
  engine::Ref<QD_ScenarioCustomMenuController> EnsureCustomMenuController();
  void EmitScenarioMenuDebugLine(const std::string& line) { EmitScenarioDebugLine(line); }
  void CopyGlobalVariablesTo(QD_ScenarioValues& target) const { target = _variables; }
  void CopyTriggerLocalVariablesTo(const std::string& triggerId, QD_ScenarioValues& target) const;
  std::string FormatMenuTemplate(const MenuSnapshot& snapshot, const std::string& raw) const;
  static bool TryGetMenuVariableValue(const MenuSnapshot& snapshot, QD_VariableScopes scope,
                                      const std::string& variableId, QD_ScenarioValue& value);
  bool AreAllConditionsMetForMenu(const MenuSnapshot& snapshot, const Conditions& conditions);
  bool TryEvaluateAllConditionsForMenu(const MenuSnapshot& snapshot, const Conditions& conditions,
                                       std::string& firstFailedSummary);
  bool IsConditionMetForMenu(const MenuSnapshot& snapshot, const QD_ConditionData& condition);
  bool TryCanAffordMenuCosts(const MenuSnapshot& snapshot, const MenuCosts& costs,
                             std::string& failReason);
  void TrySpendMenuCosts(MenuSnapshot& snapshot, const MenuCosts& costs);
  // Returns the label of a price, or the name of its variable if it has no label.
  std::string nameOfCost(const MenuSnapshot& snapshot,
                         const QD_CustomMenuCostEntryData& cost) const;
  std::string BuildMenuCostsDisplay(const MenuSnapshot& snapshot, const MenuCosts& costs) const;

  // --- Debug lines (runtime.cpp) ---

  void DebugTrace(const std::string& text);
  void EmitScenarioDebugLine(const std::string& text);
  bool isTraced() const { return _debugLogsEnabled || _debugSink; }  // else no lines are needed
  static std::string FormatDebugValue(const QD_ScenarioValue& value);
  std::string FormatTriggerDebugLabel(const Trigger& trigger) const;
  std::string ResolveTriggerDisplayLabel(const std::string& triggerId) const;

  // --- For the console (debug_rows.cpp) ---

  struct DebugOverview {
    bool initialized = false;
    int triggerCount = 0, globalVariableCount = 0, localVariableGroupCount = 0;
    int completedTriggersCount = 0, onceExecutedTriggersCount = 0, activeRepeatLoopsCount = 0;
  };
  struct DebugVariable {
    std::string id, valueType, valueDisplay;
  };
  struct DebugGroup {
    std::string groupKey;
    int membersCount = 0, aliveCount = 0;
    bool hasEverHadMembers = false;
    int activeSpawnOperations = 0;
    bool clearedEmitted = false;
  };
  DebugOverview GetDebugOverviewSnapshot() const;
  std::vector<DebugVariable> GetDebugGlobalVariableRows() const;
  std::vector<DebugGroup> GetDebugCreatureGroupRows() const;

 private:
  using Ids = std::set<std::string, std::less<>>;

  // One run of a trigger's flow.
  struct ActionFlowRun {
    QD_ActionFlowExecutionState state;
    std::vector<const QD_ActionNode*> visiting;  // from the root to the current node
    int frame = -1;                              // in which it was last continued
    long workBefore = 0;                         // value of work_ at that time
  };

  // debug_rows.cpp
  std::string legacyOverlayText() const;
  void showLegacyOverlay();

  // runtime.cpp
  void reset();
  bool validate();
  void buildState();
  void resolvePlayerSpawnPoint();
  void cacheRandomSpawnPoints();
  void listen(bool on);
  void onCreatureDied(CreatureRef creature, engine::Ref<engine::Object> killerSource);
  void onZoneEntered(engine::Ref<QD_ScenarioZone> zone, CreatureRef creature);
  void tryEmitGroupCleared(const CreatureGroup& group);
  void log(const std::string& line);

  // registries.cpp
  void cacheUniqueObjects();
  void cacheZones();
  void registerPlacedGroups();
  engine::Ref<QD_ScenarioZone> findZone(std::string_view id);  // or empty

  // dispatch.cpp
  void handle(const Trigger& trigger, const EmittedEvent& event);
  void ApplyEventContextToTriggerLocals(const Trigger& trigger, const EmittedEvent& event);
  void ApplyCustomMenuChoiceEventContext(QD_ScenarioValues& locals) const;
  void startRun(const Trigger& trigger, const char* reason);
  engine::Routine RunTriggerFromEventCoroutine(Trigger trigger);
  void TryRunDeferredTriggerRerun(const std::string& triggerId);
  void startDueWork();
  engine::Routine RepeatTriggerCoroutine(std::string triggerId);

  // flow.cpp
  engine::Routine ExecuteActionsSequential(Trigger trigger);
  engine::Routine ExecuteActionNodes(Trigger trigger, const QD_List<QD_ActionNode>& nodes,
                                     int ancestors, QD_ActionFlowAncestorContext context,
                                     ActionFlowRun& run);
  engine::Routine ExecuteActionNode(Trigger trigger, Node node, int ancestors,
                                    QD_ActionFlowAncestorContext context, ActionFlowRun& run);
  engine::Routine ExecuteSwitchNode(Trigger trigger, Node node, int ancestors,
                                    QD_ActionFlowAncestorContext context, ActionFlowRun& run);
  engine::Routine ExecuteLoopNode(Trigger trigger, Node node, int ancestors,
                                  QD_ActionFlowAncestorContext context, ActionFlowRun& run);
  const QD_List<QD_ActionNode>& chooseCase(const Trigger& trigger, const QD_ActionNode& node);
  void countNode(ActionFlowRun& run);
  bool hasWorkedEnough(const ActionFlowRun& run) const;
  static int costOf(const QD_ActionData& action);
  engine::Routine TimerCoroutine(std::string timerId, float duration);
  void WarnIgnoredFlowControlAction(const Trigger& trigger, const std::string& message);

  // conditions.cpp, creature_count.cpp
  bool areAllMet(const Trigger& trigger, const Conditions& conditions);
  using VariableLookup =
      std::function<bool(QD_VariableScopes, const std::string& id, QD_ScenarioValue& value)>;
  static bool EvaluateVariableCompare(const QD_ConditionData& condition,
                                      const VariableLookup& find);
  bool EvaluateCreaturePropertiesCompare(const Trigger& trigger,
                                         const QD_ConditionData& condition) const;
  bool EvaluateObjectStateCompare(const Trigger& trigger, const QD_ConditionData& condition);

  // edit_actions.cpp
  engine::Ref<engine::SceneObject> findObjectToEdit(const Trigger& trigger,
                                                    const QD_ActionData& action,
                                                    const std::string& name, std::string& id);
  void destroyObject(const engine::Ref<engine::SceneObject>& host, const std::string& id);
  CreatureRef findCreatureToEdit(const Trigger& trigger, const QD_ActionData& action) const;
  void editCreature(const CreatureRef& creature, const QD_ActionData& action);

  // spawning.cpp, behaviours.cpp
  CreatureGroup beginSpawn(const std::string& groupKey, int total);
  void endSpawn(const CreatureGroup& group);
  void spawnCreature(const Trigger& trigger, const Action& action,
                     const engine::Ref<engine::SceneObject>& prefab,
                     const std::shared_ptr<QD_SpawnCreatureEntryData>& entry,
                     const CreatureGroup& group);
  void spawnObject(const Trigger& trigger, const Action& action,
                   const engine::Ref<engine::SceneObject>& prefab,
                   const QD_SpawnObjectEntryData& entry);
  bool TryResolveSpawnBehaviorOperand(const Trigger& trigger, const QD_SpawnBehaviorData& behavior,
                                      float& operand) const;
  float ComputeNumericOperation(float baseline, QD_VariableOperationTypes operation, float operand,
                                const std::string& parameterLabel);  // NaN: impossible
  void ApplyModifyLevel(const CreatureRef& creature, QD_VariableOperationTypes operation,
                        float operand);
  void ApplyModifyCreatureHp(const CreatureRef& creature, QD_VariableOperationTypes operation,
                             float operand);
  void ApplyModifyColor(const CreatureRef& creature, const QD_SpawnBehaviorData& behavior);
  void ApplyModifyFaction(const CreatureRef& creature, const QD_SpawnBehaviorData& behavior);
  engine::Routine ApplySetAsFollowerAfterInitCoroutine(
      engine::Ref<AIController> ai, std::shared_ptr<QD_SpawnBehaviorData> behavior);

  // variables.cpp
  void initialiseVariables();
  bool TryResolveActionOperand(const Trigger& trigger, const QD_ActionData& action,
                               const QD_ScenarioValue& current, QD_ScenarioValue& operand);
  bool TryEvaluateVariableOperationQuery(const Trigger& trigger, const QD_ActionData& action,
                                         const QD_ScenarioValue& current, QD_ScenarioValue& result);
  bool TryEvaluateRandomRangeQuery(const Trigger& trigger, const QD_ActionData& action,
                                   bool asInteger, QD_ScenarioValue& result) const;
  static void UpdateScenarioObjectiveHudAfterGlobalChange();

  std::shared_ptr<QuarrydeepMap> _map;
  bool _initialized = false;
  float _scenarioElapsedSeconds = 0;  // game time
  bool _scenarioVictoryHandled = false;

  // Variables. Local ones are listed by trigger id.
  QD_ScenarioValues _variables;
  std::map<std::string, QD_ScenarioValues, std::less<>> _localVariablesByTriggerId;
  int _variableChangedEventDepth = 0;

  // Ids of triggers
  Ids _completedTriggers;  // whose flow has been completed at least once
  Ids _onceExecutedTriggers;
  Ids _onceExecutionInFlight;
  Ids _repeatLoopsActive;
  Ids _activeTriggerExecutions;
  Ids _deferredTriggerRuns;  // received an event while running
  Ids _haltedActionFlowTriggerIds;
  std::vector<std::string> dueReruns_;  // deferred runs that can now start
  long work_ = 0;                       // nodes executed by all flows
  int timers_ = 0;                      // currently running
  int eventDepth_ = 0;                  // events being handled inside one another
  std::vector<EmittedEvent> postponedEvents_;

  // Creatures, objects and places on the map
  std::vector<engine::Ref<engine::SceneObject>> creatures_, objects_;  // spawned by the scenario
  std::map<std::string, CreatureGroup, std::less<>> _creatureGroups;
  std::map<std::string, engine::Ref<UniqueObjOnScene>, std::less<>> _uniqueObjectsById;
  std::map<std::string, engine::Ref<QD_ScenarioZone>, std::less<>> _spawnZonesById;
  std::vector<engine::Vec2> _cachedRandomSpawnPoints;
  engine::Vec2 _resolvedPlayerSpawnPoint;
  bool _hasResolvedPlayerSpawnPoint = false;

  // Values of an event, only set while it is handled
  std::optional<RespawnSnapshot> _playerRespawnEmitContext;
  std::optional<QD_CustomMenuChoiceEmitContext> _menuChoiceEmitContext;

  engine::Ref<IQD_ScenarioDebugSink> _debugSink;
  std::deque<std::string> _debugRecentLines;
  engine::Ref<engine::SceneObject> legacyOverlay_;
};
