/*
 * Declares the checks that the map properties window runs on its draft, both to decide whether
 * Apply is enabled and again when applying. Validate gives back a Result by value, while the
 * narrower checks write into a Result that their caller owns and passes by reference.
 */
#pragma once

#include "game/maps/file/sanitise.h"

// Checks the draft of a map's properties and reports mistakes. It repairs nothing.
struct QD_MapPropertiesValidator {
  using Draft = MapPropertiesDraft;
  using Result = MapPropertiesValidationResult;

  // Shared with the Rules tab, which shows this same text as a warning when that death mode is
  // chosen.
  static constexpr char customDeathEndsMap[] =
      "No event tells of a death yet: with Custom / Handled By Events, the map ends as with "
      "Defeat.";

  static Result Validate(Draft* draft);
  static void ValidateGeneral(const Draft& draft, Result& result);
  static void ValidateStartRules(Draft& draft, Result& result, QD_MapAutoFixes fixes);
  static void ValidateEnvironmentRules(Draft& draft, Result& result, QD_MapAutoFixes fixes);
  static void ValidateRulesSettings(Draft& draft, Result& result, QD_MapAutoFixes fixes);
  static void ValidateDefeatAfterDeaths(const QD_MapRulesSettings& rules, Result& result);
  static void ValidateDebugSettings(const Draft& draft, Result& result);
  static void ValidateEditorsHub(Result& result);
};
