/*
 * Checks how map settings are read from JSON and then put in order. Reading tolerates unknown and
 * older values, but refuses a class list of the wrong shape with an error. The migrator afterwards
 * replaces values that do not fit, folds an old light intensity into the colour and, with
 * automatic fixes on, may also limit a number.
 */
#include "game/maps/file/settings.h"

#include <cmath>

#include "tests/scenario/reading.h"

namespace {

using enum CharacterClasses;
using Classes = std::vector<CharacterClasses>;
using Settings = QD_MapScenarioSettings;

Settings migrated(Settings settings, QD_MapAutoFixes fixes = QD_MapAutoFixes::On) {
  QD_MapScenarioSettingsMigrator::EnsureNestedDefaults(settings, fixes);
  return settings;
}

}  // namespace

TEST(MapSettings, classesAreReadTolerantly) {
  const Classes all = {WARRIOR, ARCHER, WIZARD, HUNTER, BERSERKER, NECROM};
  const struct {
    const char* text;
    CharacterClasses fixed;
    Classes allowed;
  } cases[] = {
      {R"({"fixedClass": "hunter", "allowedClasses": ["necrom", 12, 1, "1"]})",
       HUNTER,
       {ARCHER, NECROM}},
      {R"({"fixedClass": 9, "allowedClasses": [2.0, [3], null, "4"]})", WARRIOR, {BERSERKER}},
      {R"({"fixedClass": "Bard", "allowedClasses": ["Bard"]})", WARRIOR, all},
      {R"({"fixedClass": 5, "allowedClasses": null})", NECROM, all},
  };
  // Class names are read in any case, and numbers count from 0, also when written as text: "4"
  // gives BERSERKER. Duplicates and entries such as 12, 2.0, [3] and null are left out. The list
  // comes out in enum order, and when nothing usable is left, all six classes are allowed.
  for (const auto& c : cases) {
    const auto start = readRecord<QD_MapStartSettings>(c.text);
    EXPECT_EQ(start.fixedClass, c.fixed) << c.text;
    EXPECT_EQ(start.allowedClasses, c.allowed) << c.text;
  }
}

TEST(MapSettings, aClassListOfTheWrongShapeIsRefused) {
  for (auto [text, reason] :
       {std::pair{R"({"allowedClasses": {}})", "Expected StartArray for allowedClasses, got "},
        {R"({"allowedClasses": ["ARCHER", )", "Unexpected end when reading allowedClasses."}}) {
    QD_MapStartSettings start;
    std::string error;
    EXPECT_FALSE(engine::json::loadMap(start, text, &error));
    EXPECT_TRUE(error.starts_with(reason)) << error;
  }
}

TEST(MapSettings, ofAnOldMemberAndItsSuccessorTheLaterWins) {
  const auto debug = readRecord<QD_MapDebugSettings>(
      R"({"showVariablesPanelInTestMode": false, "showVariablesPanel": true,
          "showCustomZonesInRuntime": true, "showCustomZonesInTestMode": false})");
  EXPECT_TRUE(debug.showVariablesPanelInTestMode);
  EXPECT_FALSE(debug.showCustomZonesInTestMode);
}

TEST(MapSettings, anOldIntensityGoesIntoTheColourOnce) {
  const std::pair<std::string, engine::Colour> cases[] = {{"2", {0.6f, 0.8f, 1, 1}},
                                                          {"0", {0, 0, 0, 1}},
                                                          {"1", {0.3f, 0.4f, 0.6f, 1}},
                                                          {"-1", {0.3f, 0.4f, 0.6f, 1}}};
  for (const auto& [intensity, colour] : cases) {
    const auto old = readRecord<Settings>(
        R"({"environmentSettings": {"ambientLightColorR": 0.3, "ambientLightColorG": 0.4,
            "ambientLightColorB": 0.6, "ambientLightColorA": 0.2, "ambientLightIntensity": )" +
        intensity + "}}");
    // For intensity 2 the channels become 0.6, 0.8 and 1.2, the last capped at 1, and the stored
    // alpha of 0.2 gives way to 1. A negative intensity leaves the colour unscaled. Peeking shows
    // the result before any migration, and migrating twice must not scale twice.
    EXPECT_EQ(old.environmentSettings.PeekAmbientColorRgb(), colour) << intensity;
    EXPECT_EQ(migrated(migrated(old)).environmentSettings.AmbientLightColor(), colour) << intensity;
    EXPECT_FALSE(old.Clone().environmentSettings.LegacyAmbientLightIntensity);
  }
}

TEST(MapSettings, unusableValuesAreReplaced) {
  Settings bad;
  bad.startSettings = {
      QD_MapStartCharacterMode(7), CharacterClasses(9), {NECROM, CharacterClasses(12), ARCHER}};
  bad.environmentSettings.AmbientLightColor({NAN, 1, 1, 1});
  bad.rulesSettings = {.onPlayerDeath = QD_MapPlayerDeathMode::Respawn,
                       .respawnCustomZoneId = " camp ",
                       .defeatAfterDeaths = 12000,
                       .equippedItemsOnDeath = QD_MapDeathItemPolicy(8)};

  const Settings good = migrated(bad);
  EXPECT_EQ(good.startSettings.startCharacterMode, QD_MapStartCharacterMode::Default);
  EXPECT_EQ(good.startSettings.fixedClass, WARRIOR);
  EXPECT_EQ(good.startSettings.allowedClasses, (Classes{ARCHER, NECROM}));
  // A single NaN channel discards the whole colour.
  EXPECT_EQ(good.environmentSettings.AmbientLightColor(), (engine::Colour{0.5f, 0.5f, 0.5f, 1}));
  EXPECT_EQ(good.rulesSettings.defeatAfterDeaths, 9999);
  EXPECT_EQ(good.rulesSettings.equippedItemsOnDeath, QD_MapDeathItemPolicy::MoveToCorpse);

  const QD_MapRulesSettings draft = migrated(bad, QD_MapAutoFixes::Off).rulesSettings;
  // With fixes off the count may stay above 9999, but the blanks around the zone id are still
  // removed.
  EXPECT_EQ(draft.defeatAfterDeaths, 12000);
  EXPECT_EQ(draft.respawnCustomZoneId, "camp");

  bad.rulesSettings.onPlayerDeath = QD_MapPlayerDeathMode::Defeat;
  bad.rulesSettings.leaveRecoverableCorpse = false;
  // When death means defeat, the number is not limited even with fixes on. Without a recoverable
  // corpse, the fallback for items is Lose instead of MoveToCorpse.
  EXPECT_EQ(migrated(bad).rulesSettings.defeatAfterDeaths, 12000);
  EXPECT_EQ(migrated(bad).rulesSettings.equippedItemsOnDeath, QD_MapDeathItemPolicy::Lose);
}
