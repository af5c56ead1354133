/*
 * Checks a map's light, start and death settings and repairs them on request, with one set of
 * rules for both uses. Each pass receives the settings, an optional list for messages and a switch
 * for fixes: a caller can report without repairing, repair silently, or do both. Unknown values
 * fall back to fixed defaults with a warning, while contradictions that need a person's decision
 * are reported as errors and left as they are. Even with fixes off, two harmless conversions are
 * made: an old light intensity is merged into the colour, and the respawn zone's id is trimmed.
 */
#include "game/maps/file/sanitise.h"

#include <algorithm>
#include <cmath>

#include "engine/storage/trimmed.h"
#include "game/editor/core/zone_ids.h"
#include "game/foundation/lists.h"

using Fixes = QD_MapAutoFixes;
using Result = MapPropertiesValidationResult;
using enum MapPropertiesValidationSeverity;

namespace {

// An enum read from a number can hold a value that has no name, so the table of names decides.
template <class Enum>
bool isDefined(Enum value) {
  return engine::enumTable<Enum>().name(int(value));
}

void warn(Result* result, const std::string& message) {
  if (result) result->Add(Warning, message);
}

template <class Value>
void replace(Value& value, Value fallback, Fixes fixes) {
  if (fixes == Fixes::On) value = fallback;
}

}  // namespace

// --- Light ---

bool QD_MapEnvironmentSettingsSanitizer::IsValidChannel(float value) {
  // Rejects only NaN and infinities. A value such as 5 or -1 passes, and is brought into 0 to 1
  // later by CanonicalizeInPlace.
  return std::isfinite(value);
}

bool QD_MapEnvironmentSettingsSanitizer::HasValidColorChannels(
    const QD_MapEnvironmentSettings& environment) {
  // Alpha is left out because fixing sets it to 1 whatever it was.
  return IsValidChannel(environment.ambientLightColorR) &&
         IsValidChannel(environment.ambientLightColorG) &&
         IsValidChannel(environment.ambientLightColorB);
}

void QD_MapEnvironmentSettingsSanitizer::Sanitize(QD_MapEnvironmentSettings& environment,
                                                  Result* result, Fixes fixes) {
  // Done first, so that the colour checked below already includes the old intensity.
  environment.ImportLegacyAmbientLightIntensity();
  if (!HasValidColorChannels(environment)) {
    warn(result, "Invalid ambient light color — will reset to default grey on Apply.");
    // Must precede the canonical form: clamping leaves NaN unchanged, because every comparison
    // with it is false.
    if (fixes == Fixes::On)
      environment.AmbientLightColor(QD_MapEnvironmentSettings::DefaultAmbientColor);
  }
  // This already sets alpha to 1, so the note about alpha below is for checks without fixes.
  if (fixes == Fixes::On) return environment.CanonicalizeInPlace();
  if (result && !isAboutOne(environment.ambientLightColorA))
    result->Add(Info, "Ambient light alpha is unused — will normalize to 1 on Apply.");
}

// --- Start ---

void QD_MapStartSettingsSanitizer::Sanitize(QD_MapStartSettings& start, Result* result,
                                            Fixes fixes) {
  using Start = QD_MapStartSettings;
  if (!isDefined(start.startCharacterMode)) {
    warn(result, "Unknown start character mode — will reset to Default on Apply.");
    replace(start.startCharacterMode, QD_MapStartCharacterMode::Default, fixes);
  }
  if (!Start::IsKnownClass(start.fixedClass)) {
    warn(result, "Unknown fixed class — will reset to Warrior on Apply.");
    replace(start.fixedClass, CharacterClasses::WARRIOR, fixes);
  }
  // Reported before the list is filtered, while the unknown entries can still be seen. An entry
  // that occurs twice gives two messages.
  for (const CharacterClasses allowed : start.allowedClasses)
    if (!Start::IsKnownClass(allowed))
      warn(result, "Removed unknown class from allowed classes list.");
  if (fixes == Fixes::Off) return;

  std::erase_if(start.allowedClasses, [](auto allowed) { return !Start::IsKnownClass(allowed); });
  // The fixed class is known by now, so normalising will not drop it again. Adding it first also
  // matters for an empty list: in this mode it ends up with the fixed class alone, whereas
  // normalising an empty list would allow every known class.
  if (start.startCharacterMode == QD_MapStartCharacterMode::FixedClass &&
      !contains(start.allowedClasses, start.fixedClass)) {
    warn(result, "Fixed class was not in allowed classes — added automatically on Apply.");
    start.allowedClasses.push_back(start.fixedClass);
  }
  start.allowedClasses = Start::NormalizeAllowedClasses(start.allowedClasses);
}

// --- Death ---

using Rules = QD_MapRulesSettingsSanitizer;
using Policy = QD_MapDeathItemPolicy;

bool Rules::IsDefinedDeathMode(QD_MapPlayerDeathMode mode) { return isDefined(mode); }
bool Rules::IsDefinedRespawnLocation(QD_MapRespawnLocationMode l) { return isDefined(l); }
bool Rules::IsDefinedItemPolicy(Policy policy) { return isDefined(policy); }

// The fallback depends on the corpse setting so that a repaired policy can never cause the error
// in ValidateCorpseMoveToCorpseConflict.
Policy Rules::GetDefaultEquippedPolicy(bool leaveRecoverableCorpse) {
  return leaveRecoverableCorpse ? Policy::MoveToCorpse : Policy::Lose;
}

// No scene is at hand here, so the zone's existence is not checked and repairs are silent.
void Rules::SanitizeOnFileLoad(QD_MapRulesSettings& rules) {
  Sanitize(rules, nullptr, Fixes::On, nullptr);
}

void Rules::Sanitize(QD_MapRulesSettings& rules, Result* result, Fixes fixes,
                     const ZoneIds* spawnZoneIds) {
  if (!IsDefinedDeathMode(rules.onPlayerDeath)) {
    warn(result, "Unknown on player death mode — will reset to Defeat on Apply.");
    replace(rules.onPlayerDeath, QD_MapPlayerDeathMode::Defeat, fixes);
  } else if (rules.onPlayerDeath == QD_MapPlayerDeathMode::Respawn) {
    // Reached only for Respawn, so leftover respawn settings raise no messages in other modes. The
    // item policies below are checked in every mode.
    SanitizeDefeatAfterDeaths(rules, result, fixes);
    SanitizeRespawnSettings(rules, result, fixes, spawnZoneIds);
  }
  SanitizeItemPolicy(rules.inventoryOnDeath, "inventory", Policy::Lose, result, fixes);
  SanitizeItemPolicy(rules.artifactsOnDeath, "artifacts", Policy::Lose, result, fixes);
  SanitizeItemPolicy(rules.equippedItemsOnDeath, "equipped items",
                     GetDefaultEquippedPolicy(rules.leaveRecoverableCorpse), result, fixes);
  // Comes last, to judge the policies as repaired. It changes nothing itself.
  if (result) ValidateCorpseMoveToCorpseConflict(rules, *result);
}

void Rules::SanitizeDefeatAfterDeaths(QD_MapRulesSettings& rules, Result* result, Fixes fixes) {
  if (rules.defeatAfterDeaths < 0)
    warn(result, "Defeat After Deaths cannot be negative — will clamp to 0 on Apply.");
  // Both ends are limited, but only a negative number is reported: -3 becomes 0 with a warning,
  // while one above mostDeaths is lowered without a message.
  replace(rules.defeatAfterDeaths,
          std::clamp(rules.defeatAfterDeaths, 0, QD_MapRulesSettings::mostDeaths), fixes);
}

void Rules::SanitizeRespawnSettings(QD_MapRulesSettings& rules, Result* result, Fixes fixes,
                                    const ZoneIds* spawnZoneIds) {
  if (!IsDefinedRespawnLocation(rules.respawnLocation)) {
    warn(result, "Unknown respawn location — will reset to Map Start on Apply.");
    replace(rules.respawnLocation, QD_MapRespawnLocationMode::MapStart, fixes);
  }
  std::string& zone = rules.respawnCustomZoneId;
  // The reference writes the trimmed id back to the settings. The search below then compares it
  // without surrounding blanks.
  zone = std::string(engine::texts::trimmed(zone));
  if (!result || rules.respawnLocation != QD_MapRespawnLocationMode::CustomZone) return;
  // An empty id is an error even without a list of zones. An unknown id is one only if the list is
  // given and holds real zones, since otherwise there is nothing to compare with.
  if (zone.empty())
    result->Add(Error, "Respawn Custom Zone is required when Respawn Location is Custom Zone.");
  else if (spawnZoneIds && QD_MapEditorZoneIds::HasRealZones(*spawnZoneIds) &&
           !QD_MapEditorZoneIds::ContainsZoneId(*spawnZoneIds, zone))
    result->Add(Error, "Respawn custom zone '" + zone + "' was not found on this map.");
}

void Rules::SanitizeItemPolicy(Policy& policy, const std::string& categoryLabel, Policy fallback,
                               Result* result, Fixes fixes) {
  if (IsDefinedItemPolicy(policy)) return;
  warn(result, "Unknown " + categoryLabel + " on death policy — will reset on Apply.");
  replace(policy, fallback, fixes);
}

void Rules::ValidateCorpseMoveToCorpseConflict(const QD_MapRulesSettings& rules, Result& result) {
  // A corpse matters only when the player respawns, and moving items to it is fine if one is left.
  if (rules.onPlayerDeath != QD_MapPlayerDeathMode::Respawn || rules.leaveRecoverableCorpse) return;
  const std::pair<Policy, const char*> policies[] = {
      {rules.inventoryOnDeath, "Inventory"},
      {rules.artifactsOnDeath, "Artifacts"},
      {rules.equippedItemsOnDeath, "Equipped Items"}};
  // Each category is tested by itself, so one call can add up to three errors.
  for (const auto& [policy, label] : policies)
    if (policy == Policy::MoveToCorpse)
      result.Add(Error, std::string(label) +
                            " On Death is set to Move To Corpse, but Leave Recoverable Corpse is "
                            "disabled.");
}
