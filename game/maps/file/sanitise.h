#pragma once

#include <string>
#include <vector>

#include "game/maps/file/settings.h"

struct MapPropertiesDraft;

// Changes cannot be applied if there are errors.
enum class MapPropertiesValidationSeverity : int { Info, Warning, Error };

struct MapPropertiesValidationMessage {
  MapPropertiesValidationSeverity Severity = MapPropertiesValidationSeverity::Info;
  std::string Message;
};

// Messages about a map's properties, as shown in the editor's window.
class MapPropertiesValidationResult {
 public:
  std::vector<MapPropertiesValidationMessage> Messages;

  void Add(MapPropertiesValidationSeverity severity, std::string message);
  bool HasErrors() const;
  std::string BuildMessagesText() const;
  std::string BuildSummaryText() const;
  std::string BuildFooterSummary(bool isDirty) const;
  // Repairs the draft. Without `startAutoFixes`, its start settings are only checked.
  void ApplyNormalizations(MapPropertiesDraft& draft, QD_MapAutoFixes startAutoFixes);
};

// These repair settings, report problems, or both. Without a result, nothing is reported.

struct QD_MapEnvironmentSettingsSanitizer {
  static void Sanitize(QD_MapEnvironmentSettings& environment,
                       MapPropertiesValidationResult* result, QD_MapAutoFixes fixes);
  static bool HasValidColorChannels(const QD_MapEnvironmentSettings& environment);
  static bool IsValidChannel(float value);
};

struct QD_MapStartSettingsSanitizer {
  static void Sanitize(QD_MapStartSettings& start, MapPropertiesValidationResult* result,
                       QD_MapAutoFixes fixes);
};

struct QD_MapRulesSettingsSanitizer {
  using Result = MapPropertiesValidationResult;
  using ZoneIds = std::vector<std::string>;

  // `spawnZoneIds` are those of the scene, or null if it is not loaded.
  static void Sanitize(QD_MapRulesSettings& rules, Result* result, QD_MapAutoFixes fixes,
                       const ZoneIds* spawnZoneIds);
  static void SanitizeOnFileLoad(QD_MapRulesSettings& rules);

  static void SanitizeDefeatAfterDeaths(QD_MapRulesSettings& rules, Result* result,
                                        QD_MapAutoFixes fixes);
  static void SanitizeRespawnSettings(QD_MapRulesSettings& rules, Result* result,
                                      QD_MapAutoFixes fixes, const ZoneIds* spawnZoneIds);
  static void SanitizeItemPolicy(QD_MapDeathItemPolicy& policy, const std::string& categoryLabel,
                                 QD_MapDeathItemPolicy fallback, Result* result,
                                 QD_MapAutoFixes fixes);
  static void ValidateCorpseMoveToCorpseConflict(const QD_MapRulesSettings& rules, Result& result);

  static QD_MapDeathItemPolicy GetDefaultEquippedPolicy(bool leaveRecoverableCorpse);
  static bool IsDefinedDeathMode(QD_MapPlayerDeathMode mode);
  static bool IsDefinedRespawnLocation(QD_MapRespawnLocationMode location);
  static bool IsDefinedItemPolicy(QD_MapDeathItemPolicy policy);
};
