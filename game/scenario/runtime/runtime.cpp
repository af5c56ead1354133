#include "game/scenario/runtime/runtime.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"

COMPONENT(QD_ScenarioRuntime)

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using engine::Routine;
using engine::SceneObject;

Ref<Runtime> Runtime::ActiveObjectiveSource;

void QD_ScenarioRuntime::enabled() { UNBUILT(); }
void QD_ScenarioRuntime::disabled() { UNBUILT(); }
void QD_ScenarioRuntime::destroyed() { UNBUILT(); }
void QD_ScenarioRuntime::frame() { UNBUILT(); }
void QD_ScenarioRuntime::Initialize(std::shared_ptr<QuarrydeepMap> map) { UNBUILT(); }
void QD_ScenarioRuntime::ApplyTestModeDebugSettings(const QD_MapDebugSettings* settings) {
  UNBUILT();
}
void QD_ScenarioRuntime::SetDebugSink(engine::Ref<IQD_ScenarioDebugSink> sink) { UNBUILT(); }
void QD_ScenarioRuntime::SetDebugSinkIfCurrent(const engine::Object* sink) { UNBUILT(); }
void QD_ScenarioRuntime::ReportObjectInteracted(const std::string& objectId) { UNBUILT(); }
void QD_ScenarioRuntime::ReportObjectDestroyed(const std::string& objectId) { UNBUILT(); }
void QD_ScenarioRuntime::ReportPlayerRespawned(engine::Ref<Character> hero,
                                               const RespawnSnapshot& snapshot) {
  UNBUILT();
}
void QD_ScenarioRuntime::EmitCustomEvent(const std::string& eventId) { UNBUILT(); }
QD_ScenarioRuntime::Trigger QD_ScenarioRuntime::FindTriggerById(std::string_view triggerId) const {
  return UNBUILT();
}
bool QD_ScenarioRuntime::TryGetUniqueObjectForScenario(const std::string& persistedId,
                                                       engine::Ref<UniqueObjOnScene>& found) {
  return UNBUILT();
}
void QD_ScenarioRuntime::RegisterSpawnedScenarioObject(engine::Ref<engine::SceneObject> spawned,
                                                       const std::string& scenarioObjectId) {
  UNBUILT();
}
void QD_ScenarioRuntime::RegisterSpawnedMapCreature(
    engine::Ref<engine::SceneObject> spawned, const Trigger& trigger,
    const std::shared_ptr<QD_SpawnCreatureEntryData>& entry) {
  UNBUILT();
}
void QD_ScenarioRuntime::DisableMercenaryControllerForCustomMapSpawn(
    engine::Ref<engine::SceneObject> spawned) {
  UNBUILT();
}
QD_ScenarioRuntime::CreatureGroupRuntimeState* QD_ScenarioRuntime::GetOrCreateCreatureGroupState(
    std::string_view rawGroupKey) {
  return UNBUILT();
}
void QD_ScenarioRuntime::RegisterCreatureGroupMember(CreatureGroupRuntimeState* group,
                                                     engine::Ref<AIController> controller) {
  UNBUILT();
}
bool QD_ScenarioRuntime::IsControllerAlive(const engine::Ref<AIController>& ai) {
  return UNBUILT();
}
int QD_ScenarioRuntime::PruneDeadMembersAndCountAlive(CreatureGroupRuntimeState* group) {
  return UNBUILT();
}
int QD_ScenarioRuntime::GetAliveMembersCount(std::string_view rawGroupKey) { return UNBUILT(); }
void QD_ScenarioRuntime::EmitEvent(EmittedEvent event) { UNBUILT(); }
bool QD_ScenarioRuntime::IsEventMatch(const QD_EventData& awaited, EventTypes eventType,
                                      const std::string& key) {
  return UNBUILT();
}
void QD_ScenarioRuntime::HaltActionFlowForTrigger(const Trigger& trigger) { UNBUILT(); }
bool QD_ScenarioRuntime::IsActionFlowHaltedForTrigger(const Trigger& trigger) const {
  return UNBUILT();
}
engine::Routine QD_ScenarioRuntime::ExecuteActionsSequential(Trigger trigger) { return UNBUILT(); }
bool QD_ScenarioRuntime::AreConditionsMet(const Trigger& trigger) { return UNBUILT(); }
bool QD_ScenarioRuntime::AreConditionsMet(const Trigger& trigger,
                                          const QD_List<QD_ConditionData>& conditions) {
  return UNBUILT();
}
bool QD_ScenarioRuntime::IsConditionMet(const Trigger& trigger, const QD_ConditionData& condition) {
  return UNBUILT();
}
std::string QD_ScenarioRuntime::DescribeFirstFailedCondition(const Trigger& trigger) {
  return UNBUILT();
}
bool QD_ScenarioRuntime::EvaluateObjectStateCompareActual(const std::string& objectId,
                                                          QD_ObjectStateCompareKind kind) {
  return UNBUILT();
}
int QD_ScenarioRuntime::GetCreatureCount(QD_CreatureCountScopes scope, std::string_view zoneId,
                                         std::string_view groupKey,
                                         QD_CreatureCountFactionFilters filter) {
  return UNBUILT();
}
QD_ScenarioRuntime::CreatureRef QD_ScenarioRuntime::ResolveCreatureBySource(
    const Trigger& trigger, QD_CreatureSelectionSource source, QD_VariableScopes scope,
    const std::string& variableId, const std::string& mapCreatureId) const {
  return UNBUILT();
}
QD_ScenarioRuntime::CreatureRef QD_ScenarioRuntime::FindCreatureById(
    const std::string& mapCreatureId) {
  return UNBUILT();
}
QD_ScenarioRuntime::CreatureRef QD_ScenarioRuntime::TryResolvePlayerPetCreature() {
  return UNBUILT();
}
bool QD_ScenarioRuntime::IsCreatureInsideZone(const engine::Ref<QD_ScenarioZone>& zone,
                                              engine::Vec2 position) {
  return UNBUILT();
}
bool QD_ScenarioRuntime::TryGetVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                                             std::string_view id, QD_ScenarioValue& value) const {
  return UNBUILT();
}
bool QD_ScenarioRuntime::TryGetBoolVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                                                 std::string_view id, bool& value) const {
  return UNBUILT();
}
bool QD_ScenarioRuntime::SetVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                                          const std::string& id, QD_ScenarioValue value) {
  return UNBUILT();
}
std::shared_ptr<QD_ScenarioVariable> QD_ScenarioRuntime::ResolveVariableDeclaration(
    const Trigger& trigger, QD_VariableScopes scope, std::string_view id) const {
  return UNBUILT();
}
void QD_ScenarioRuntime::ExecuteVariableOperation(const Trigger& trigger, const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::EmitVariableChanged(const Trigger& trigger, QD_VariableScopes scope,
                                             const std::string& id,
                                             const QD_ScenarioValue& oldValue,
                                             const QD_ScenarioValue& newValue) {
  UNBUILT();
}
std::string QD_ScenarioRuntime::FormatMessageWithVariables(const Trigger& trigger,
                                                           std::string_view text) const {
  return UNBUILT();
}
std::string QD_ScenarioRuntime::FormatScenarioObjectiveTemplate(const std::string& text) const {
  return UNBUILT();
}
void QD_ScenarioRuntime::ShowScenarioMessage(const Trigger& trigger, const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::ShowScenarioNotification(const Trigger& trigger, const std::string& text,
                                                  float duration) {
  UNBUILT();
}
void QD_ScenarioRuntime::HandleVictory(const Trigger& trigger) { UNBUILT(); }
void QD_ScenarioRuntime::HandleDefeat() { UNBUILT(); }
engine::Routine QD_ScenarioRuntime::ExecuteAction(Trigger trigger, Action action,
                                                  QD_ActionFlowAncestorContext ancestors,
                                                  QD_ActionFlowExecutionState* flowState) {
  return UNBUILT();
}
engine::Routine QD_ScenarioRuntime::SpawnCreatureCoroutine(Trigger trigger, Action action) {
  return UNBUILT();
}
engine::Routine QD_ScenarioRuntime::SpawnObjectCoroutine(Trigger trigger, Action action) {
  return UNBUILT();
}
void QD_ScenarioRuntime::ExecuteEditObjectAction(const Trigger& trigger, const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::ExecuteEditCreatureAction(const Trigger& trigger, const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::ExecuteScenarioObjectiveAction(const Action& action) { UNBUILT(); }
void QD_ScenarioRuntime::ExecuteAddPerkProgressAction(const Trigger& trigger,
                                                      const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::ExecuteShowCustomButtons(const Trigger& trigger, const Action& action) {
  UNBUILT();
}
void QD_ScenarioRuntime::DebugTrace(const std::string& text) { UNBUILT(); }
void QD_ScenarioRuntime::EmitScenarioDebugLine(const std::string& text) { UNBUILT(); }
std::string QD_ScenarioRuntime::FormatTriggerDebugLabel(const Trigger& trigger) const {
  return UNBUILT();
}
