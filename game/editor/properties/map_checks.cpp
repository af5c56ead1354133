#include "game/editor/properties/map_checks.h"

#include "engine/storage/texts.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/properties/editors_hub.h"
#include "game/editor/properties/map_draft.h"
#include "game/editor/view/editor_camera.h"
#include "game/foundation/lists.h"

using Fixes = QD_MapAutoFixes;
using Result = MapPropertiesValidationResult;
using Severity = MapPropertiesValidationSeverity;
using Validator = QD_MapPropertiesValidator;
using engine::texts::isBlank;

// --- Result ---

void Result::Add(Severity severity, std::string message) {
  Messages.push_back({severity, std::move(message)});
}

bool Result::HasErrors() const {
  return std::ranges::any_of(Messages, [](const auto& m) { return m.Severity == Severity::Error; });
}

std::string Result::BuildMessagesText() const {
  constexpr const char* names[] = {"Info", "Warning", "Error"};
  std::string text;
  for (const auto& [severity, message] : Messages)
    text += (text.empty() ? "" : "\n") + std::string(names[int(severity)]) + ": " + message;
  return text;
}

std::string Result::BuildSummaryText() const {
  return Messages.empty() ? "Validation: OK" : BuildMessagesText();
}

std::string Result::BuildFooterSummary(bool isDirty) const {
  const std::string state = isDirty ? "Unsaved changes." : "No unsaved changes.";
  if (!Messages.empty()) return state + "\n" + BuildMessagesText();
  return isDirty ? state + "\nReady to apply." : state;
}

void Result::ApplyNormalizations(MapPropertiesDraft& draft, Fixes startAutoFixes) {
  draft.Title = MapPropertiesDraft::NormalizeManifestTitle(draft.Title);
  if (isBlank(draft.BaseLanguage)) draft.BaseLanguage = "ru";
  QD_MapScenarioSettings& settings = draft.MapSettings;
  QD_MapEnvironmentSettingsSanitizer::Sanitize(settings.environmentSettings, nullptr, Fixes::On);
  QD_MapStartSettingsSanitizer::Sanitize(
      settings.startSettings, startAutoFixes == Fixes::On ? nullptr : this, startAutoFixes);
  const auto zones = QD_MapEditorZoneIds::CollectSpawnZoneIds();
  QD_MapRulesSettingsSanitizer::Sanitize(settings.rulesSettings, nullptr, Fixes::On, &zones);
}

// --- Checks ---

Result Validator::Validate(Draft* draft) {
  Result result;
  if (!draft) {
    result.Add(Severity::Error, "Draft is null.");
    return result;
  }
  ValidateGeneral(*draft, result);
  ValidateStartRules(*draft, result, Fixes::Off);
  ValidateEnvironmentRules(*draft, result, Fixes::Off);
  ValidateRulesSettings(*draft, result, Fixes::Off);
  ValidateDebugSettings(*draft, result);
  ValidateEditorsHub(result);
  return result;
}

void Validator::ValidateGeneral(const Draft& draft, Result& result) {
  if (isBlank(draft.Title))
    result.Add(Severity::Warning, "Title is empty — will use \"Untitled\" on Apply.");
  if (isBlank(draft.BaseLanguage))
    result.Add(Severity::Warning, "Base language is empty — will default to \"ru\" on Apply.");
  if (isBlank(draft.MapId)) result.Add(Severity::Error, "Map ID is empty — cannot Apply.");
}

void Validator::ValidateStartRules(Draft& draft, Result& result, Fixes fixes) {
  using Mode = QD_MapStartCharacterMode;
  QD_MapStartSettings& start = draft.MapSettings.startSettings;
  QD_MapStartSettingsSanitizer::Sanitize(start, &result, fixes);
  if (start.allowedClasses.empty())
    result.Add(Severity::Error, "At least one allowed class is required.");
  if (start.startCharacterMode == Mode::FixedClass &&
      !contains(start.allowedClasses, start.fixedClass))
    result.Add(Severity::Warning,
               "Fixed class is not in allowed classes — will be added automatically on Apply.");
  if (start.startCharacterMode == Mode::ClassSelection && start.allowedClasses.size() == 1)
    result.Add(Severity::Info,
               "Single allowed class in Class Selection: runtime can auto-select it without a "
               "menu.");
}

void Validator::ValidateEnvironmentRules(Draft& draft, Result& result, Fixes fixes) {
  QD_MapEnvironmentSettings& environment = draft.MapSettings.environmentSettings;
  QD_MapEnvironmentSettingsSanitizer::Sanitize(environment, &result, fixes);
  if (environment.applyToEditorPreview && !InEditor_CameraController::Instance)
    result.Add(Severity::Warning,
               "Editor camera controller not found — ambient preview cannot be applied until "
               "Apply.");
}

void Validator::ValidateRulesSettings(Draft& draft, Result& result, Fixes fixes) {
  QD_MapRulesSettings& rules = draft.MapSettings.rulesSettings;
  const auto zones = QD_MapEditorZoneIds::CollectSpawnZoneIds();
  QD_MapRulesSettingsSanitizer::Sanitize(rules, &result, fixes, &zones);
  if (rules.onPlayerDeath == QD_MapPlayerDeathMode::CustomHandledByEvents) {
    result.Add(Severity::Warning, customDeathEndsMap);
  } else if (rules.onPlayerDeath == QD_MapPlayerDeathMode::Respawn) {
    ValidateDefeatAfterDeaths(rules, result);
  }
}

void Validator::ValidateDefeatAfterDeaths(const QD_MapRulesSettings& rules, Result& result) {
  if (rules.defeatAfterDeaths == 0)
    result.Add(Severity::Info, "Defeat After Deaths is 0: infinite respawns.");
  if (rules.defeatAfterDeaths == 1)
    result.Add(Severity::Warning,
               "Defeat After Deaths is 1: the map ends on the first death (similar to Defeat "
               "mode).");
}

void Validator::ValidateDebugSettings(const Draft& draft, Result& result) {
  const QD_MapDebugSettings& debug = draft.MapSettings.debugSettings;
  if (debug.enableEventTrace)
    result.Add(Severity::Info,
               "Event Trace can produce a large amount of log output during test play.");
  if (debug.showCustomZonesInTestMode)
    result.Add(Severity::Info,
               "Debug overlays are for editor test play only and are hidden by default.");
  if (debug.showVariablesPanelInTestMode)
    result.Add(Severity::Info,
               "Variables panel visibility in the debug console is partially wired; full panel UX "
               "may follow later.");
}

void Validator::ValidateEditorsHub(Result& result) {
  if (!QD_MapEditorsHub::CanOpenGlobalVariablesEditor())
    result.Add(Severity::Warning, QD_MapEditorsHub::BuildGlobalVariablesUnavailableMessage());
}
