#include "game/scenario/runtime/runtime.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/players_language.h"
#include "game/heroes/character.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/scenario/check/validator.h"
#include "game/scenario/model/find_trigger.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/debug_sink.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(QD_ScenarioRuntime, _debugLogsEnabled, _legacyOnGuiScenarioDebugOverlay,
          _debugRecentMaxLines)

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using Report = QD_ScenarioValidator::ValidationReport;

Ref<Runtime> Runtime::ActiveObjectiveSource;

void Runtime::enabled() {
  ActiveObjectiveSource = this;
  if (_initialized) listen(true);
}

void Runtime::disabled() { listen(false); }

void Runtime::destroyed() { QD_ScenarioObjectiveTracker::ResetForExitFromCustomMap(); }

// --- Start ---

namespace {

std::string counts(const Report& report, const char* errors, const char* warnings) {
  return std::to_string(report.ErrorCount()) + errors + std::to_string(report.WarningCount()) +
         warnings;
}

void showFirstError(const Report& report) {
  if (!NotificationsManager::Instance) return;
  std::string message =
      std::ranges::find_if(report.issues, &QD_ScenarioValidator::ValidationIssue::isError)->message;
  if (message.empty()) message = "Unknown scenario validation error.";
  NotificationsManager::Instance->ShowMessage(
      NotificationsManager::PenMessages::other,
      inPlayersLanguage("<color=red>[SCENARIO] Ошибка валидации: </color>") +
          inPlayersLanguage(message) + "\n| Errors: " + std::to_string(report.ErrorCount()) +
          "\n| Warnings: " + std::to_string(report.WarningCount()),
      12);
}

void sendIssues(const Ref<IQD_ScenarioDebugSink>& sink, const Report& report) {
  if (!sink) return;
  std::vector<QD_ScenarioDebugValidationIssue> issues;
  for (const auto& issue : report.issues) issues.push_back({issue.isError, issue.message});
  sink->SetValidationIssues(issues);
}

}  // namespace

void Runtime::Initialize(std::shared_ptr<QuarrydeepMap> map) {
  QD_ScenarioObjectiveTracker::ResetForExitFromCustomMap();
  DebugTrace("Initialize() called.");
  listen(false);
  reset();
  _map = std::move(map);
  sendIssues(_debugSink, {});
  if (_debugSink) _debugSink->SetLastEmittedEventSummary("");

  if (!_map || !_map->scenarioData.enabled)
    return DebugTrace("Scenario is disabled or missing data. Runtime stays inactive.");
  if (!validate()) return;
  buildState();
  _initialized = true;
  DebugTrace(
      "Runtime initialized. Triggers: " + std::to_string(_map->scenarioData.triggers.size()) +
      ", globals: " + std::to_string(_variables.size()) + ".");
  EmitEvent({.eventType = EventTypes::OnMapStart});
}

void Runtime::reset() {
  _initialized = _scenarioVictoryHandled = _hasResolvedPlayerSpawnPoint = false;
  _scenarioElapsedSeconds = 0;
  _variableChangedEventDepth = 0;
  _resolvedPlayerSpawnPoint = {};
  _variables.clear();
  _localVariablesByTriggerId.clear();
  for (Ids* ids :
       {&_completedTriggers, &_onceExecutedTriggers, &_onceExecutionInFlight, &_repeatLoopsActive,
        &_activeTriggerExecutions, &_deferredTriggerRuns, &_haltedActionFlowTriggerIds})
    ids->clear();
  dueReruns_.clear();
  postponedEvents_.clear();
  _creatureGroups.clear();
  _uniqueObjectsById.clear();
  _spawnZonesById.clear();
  _cachedRandomSpawnPoints.clear();
}

bool Runtime::validate() {
  const Report report = QD_ScenarioValidator::Validate(_map.get(), QD_CustomMenuCostUse::Play);
  if (!report.issues.empty())
    engine::log::info("[SCENARIO][VALIDATION] Найдено проблем: " +
                      counts(report, " ошибок, ", " предупреждений."));
  for (const auto& issue : report.issues)
    (issue.isError ? engine::log::error : engine::log::warning)(
        "[SCENARIO][VALIDATION] " + issue.message, nullptr);
  sendIssues(_debugSink, report);
  EmitScenarioDebugLine("Validation summary: " + counts(report, " error(s), ", " warning(s)."));
  if (!report.HasErrors()) return true;
  engine::log::error("[SCENARIO] Initialization stopped. Validation failed: " +
                     counts(report, " errors, ", " warnings."));
  showFirstError(report);
  DebugTrace("Initialization aborted by validation errors.");
  return false;
}

void Runtime::buildState() {
  cacheUniqueObjects();
  registerPlacedGroups();
  initialiseVariables();
  resolvePlayerSpawnPoint();
  cacheRandomSpawnPoints();
  cacheZones();
  listen(true);
}

void Runtime::resolvePlayerSpawnPoint() {
  const auto play = get<CustomMapManager>();
  const auto hero = soleHero();
  _hasResolvedPlayerSpawnPoint = true;
  if (play && play->CurrentPlayerSpawnPosition.length() >= 1e-5f)
    _resolvedPlayerSpawnPoint = play->CurrentPlayerSpawnPosition;
  else if (hero)
    _resolvedPlayerSpawnPoint = hero->object().position();
  else if (!_map->SpawnPosition.empty())
    _resolvedPlayerSpawnPoint = _map->SpawnPosition[0];
}

// Collects cells with a floor and without a wall.
void Runtime::cacheRandomSpawnPoints() {
  _cachedRandomSpawnPoints.clear();
  if (!_map->isInitialized()) return;
  for (int x = 0; x < _map->SizeX(); ++x)
    for (int y = 0; y < _map->SizeY(); ++y)
      if (!_map->GetQdTile(x, y, 0) && _map->GetQdTile(x, y, QuarrydeepMap::topmostLayer))
        _cachedRandomSpawnPoints.push_back({float(x), float(y)});
}

void Runtime::ApplyTestModeDebugSettings(const QD_MapDebugSettings* settings) {
  _debugLogsEnabled = settings && settings->enableEventTrace;
}

void Runtime::SetDebugSinkIfCurrent(const IQD_ScenarioDebugSink* sink) {
  if (_debugSink == sink) _debugSink = {};
}

// --- Events on the map ---

void Runtime::listen(bool on) {
  Creature::OnAnyCreatureDiedEvent.remove(this, &Runtime::onCreatureDied);
  QD_ScenarioZone::OnAnyCreatureEnteredZone.remove(this, &Runtime::onZoneEntered);
  if (!on) return;
  Creature::OnAnyCreatureDiedEvent.add(this, &Runtime::onCreatureDied);
  QD_ScenarioZone::OnAnyCreatureEnteredZone.add(this, &Runtime::onZoneEntered);
}

void Runtime::onCreatureDied(CreatureRef creature, Ref<engine::Object> killerSource) {
  if (!_initialized || !creature) return;
  EmitEvent(
      {.eventType = EventTypes::OnUnitDied,
       .stringParam = textOf(creature),
       .eventCreaturePrimary = creature,
       .eventCreatureSecondary = QD_ScenarioEventContext::TryResolveKillerCreature(killerSource)});
}

void Runtime::onZoneEntered(Ref<QD_ScenarioZone> zone, CreatureRef creature) {
  if (!_initialized || !zone || !creature) return;
  const std::string id = zone->GetZoneId();
  if (!id.empty())
    EmitEvent({.eventType = EventTypes::OnEnterZone,
               .stringParam = id,
               .eventCreaturePrimary = creature});
}

void Runtime::ReportObjectInteracted(const std::string& objectId) {
  if (_initialized)
    EmitEvent({.eventType = EventTypes::OnObjectInteracted, .stringParam = objectId});
}

void Runtime::ReportObjectDestroyed(const std::string& objectId, const std::string& nameOfKind) {
  const std::string& name = objectId.empty() ? nameOfKind : objectId;
  if (_initialized && !name.empty())
    EmitEvent(
        {.eventType = EventTypes::OnObjectDestroyed, .stringParam = name, .otherName = nameOfKind});
}

void Runtime::ReportPlayerRespawned(const Ref<Character>& hero, const RespawnSnapshot& snapshot) {
  if (!_initialized || !hero) return;
  _playerRespawnEmitContext = snapshot;
  const engine::OnExit leave([this] { _playerRespawnEmitContext.reset(); });
  EmitEvent({.eventType = EventTypes::OnPlayerRespawned, .eventCreaturePrimary = hero});
}

void Runtime::EmitCustomEvent(const std::string& eventId) {
  if (_initialized) EmitEvent({.eventType = EventTypes::OnCustomEvent, .stringParam = eventId});
}

void Runtime::EmitCustomMenuChoice(const std::string& callbackEventId,
                                   const QD_CustomMenuChoiceEmitContext& choice) {
  if (!_initialized) return;
  EmitScenarioDebugLine("[UI] Close panel=" + choice.PanelId);
  if (callbackEventId.empty())
    return EmitScenarioDebugLine("[Event] OnCustomMenuChoice skipped: empty callbackEventId.");
  _menuChoiceEmitContext = choice;
  const engine::OnExit leave([this] { _menuChoiceEmitContext.reset(); });
  EmitScenarioDebugLine("[Event] Trigger OnCustomMenuChoice: " + callbackEventId);
  EmitScenarioDebugLine("[Context] event_buttonId=" + choice.ButtonId + ", event_buttonIndex=" +
                        std::to_string(choice.ButtonIndex) + ", event_panelId=" + choice.PanelId);
  EmitEvent({.eventType = EventTypes::OnCustomMenuChoice, .stringParam = callbackEventId});
}

Runtime::Trigger Runtime::FindTriggerById(std::string_view triggerId) const {
  return _map && !triggerId.empty() ? findTrigger(_map->scenarioData, triggerId) : nullptr;
}

// --- Every frame ---

void Runtime::frame() {
  showLegacyOverlay();
  startDueWork();
  if (!_initialized) return;
  _scenarioElapsedSeconds += engine::time::delta();
  const auto groups = _creatureGroups;  // copied, because events can add groups
  for (const auto& [key, group] : groups) tryEmitGroupCleared(group);
}

void Runtime::tryEmitGroupCleared(const CreatureGroup& group) {
  const bool isEmpty = PruneDeadMembersAndCountAlive(group) == 0;
  if (!isEmpty || !group->hasEverHadMembers || group->activeSpawnOperations > 0 ||
      group->clearedEmitted)
    return;
  group->clearedEmitted = true;
  EmitScenarioDebugLine("Creature group cleared: '" + group->groupKey + "'");
  EmitEvent({.eventType = EventTypes::OnCreatureGroupCleared, .stringParam = group->groupKey});
}

// --- Debug lines ---

void Runtime::log(const std::string& line) {
  constexpr int nodesPerLine = 10;  // cost of a line, so that many logs cannot block a frame
  if (!_debugLogsEnabled) return;
  work_ += nodesPerLine;
  engine::log::info(line);
}

void Runtime::DebugTrace(const std::string& text) {
  const std::string line = "[SCENARIO][DEBUG] " + text;
  log(line);
  if (!_legacyOnGuiScenarioDebugOverlay) return;
  _debugRecentLines.push_back(line);
  while (int(_debugRecentLines.size()) > std::max(5, _debugRecentMaxLines))
    _debugRecentLines.pop_front();
}

void Runtime::EmitScenarioDebugLine(const std::string& text) {
  if (text.empty() || !isTraced()) return;
  const std::string line = "[SCENARIO][TRACE] " + text;
  if (_debugSink) _debugSink->Trace(line);
  log(line);
}

std::string Runtime::FormatDebugValue(const QD_ScenarioValue& value) {
  if (isNothing(value)) return "null";
  const float* number = std::get_if<float>(&value);
  return number ? engine::texts::plainNumber(*number, "0.###") : textOf(value);
}

std::string Runtime::FormatTriggerDebugLabel(const Trigger& trigger) const {
  return QD_ScenarioLogicFormatting::ResolveTriggerDisplayLabel(
      _map ? &_map->scenarioData : nullptr, trigger ? trigger->id : "");
}
