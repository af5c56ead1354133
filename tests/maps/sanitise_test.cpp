/*
 * Checks how the settings of a map are judged and repaired in the editor's properties. The
 * validator reads a MapPropertiesDraft and lists its faults as text; ApplyNormalizations() changes
 * the draft itself. The first test spoils one thing at a time and compares the whole text, so an
 * additional message fails it as well. The second spoils many things together and compares the
 * repaired values.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "game/editor/properties/map_checks.h"
#include "game/editor/properties/map_draft.h"
#include "game/scenario/runtime/zone.h"

namespace {

using enum CharacterClasses;
using Draft = MapPropertiesDraft;
using Rules = QD_MapRulesSettings;

void respawnAt(Draft& draft, const char* zone) {
  Rules& rules = draft.MapSettings.rulesSettings;
  rules.onPlayerDeath = QD_MapPlayerDeathMode::Respawn;
  rules.respawnLocation = QD_MapRespawnLocationMode::CustomZone;
  rules.respawnCustomZoneId = zone;
  rules.defeatAfterDeaths = 3;
}

}  // namespace

TEST(MapProperties, everyFaultIsToldBeforeItIsRepaired) {
  engine::Game game{{.headless = true}};
  const auto object = engine::createObject("Gate");
  // The object is called "Gate" but its zone id is "gate". The case that asks for "Gate" must
  // fail, so neither the object's name nor a different spelling counts as a match.
  object->add<QD_ScenarioZone>().SetZoneId("gate");
  // Expected at the end of the text in each case, because no scenario window exists in this test.
  const std::string noWindow =
      "Warning: Scenario window is not available — cannot open Global Variables from Map "
      "Properties.";
  const struct {
    void (*spoil)(Draft&);
    std::string messages;
  } cases[] = {
      {[](Draft&) {}, ""},
      {[](Draft& d) { d.Title = " ", d.MapId = ""; },
       "Warning: Title is empty — will use \"Untitled\" on Apply.\n"
       "Error: Map ID is empty — cannot Apply."},
      {[](Draft& d) {
         d.MapSettings.startSettings.allowedClasses = {NECROM, CharacterClasses(9), WARRIOR};
       },
       "Warning: Removed unknown class from allowed classes list."},
      {[](Draft& d) {
         d.MapSettings.startSettings = {QD_MapStartCharacterMode::FixedClass, WIZARD, {ARCHER}};
       },
       "Warning: Fixed class is not in allowed classes — will be added automatically on Apply."},
      {[](Draft& d) { d.MapSettings.environmentSettings.ambientLightColorG = NAN; },
       "Warning: Invalid ambient light color — will reset to default grey on Apply."},
      {[](Draft& d) {
         // Only the alpha is reported. The 2 and the -1 are out of range as well, but they are
         // brought to 1 and 0 without a message, as the next test shows.
         d.MapSettings.environmentSettings.AmbientLightColor({2, -1, 0.5f, 0.3f});
       },
       "Info: Ambient light alpha is unused — will normalize to 1 on Apply."},
      {[](Draft& d) { respawnAt(d, " gate "); }, ""},
      {[](Draft& d) { respawnAt(d, "Gate"); },
       "Error: Respawn custom zone 'Gate' was not found on this map."},
      {[](Draft& d) {
         // The zone is valid here, so the one fault left is the contradiction between the policy
         // for equipped items, which keeps its default, and the missing corpse.
         respawnAt(d, "gate");
         d.MapSettings.rulesSettings.leaveRecoverableCorpse = false;
       },
       "Error: Equipped Items On Death is set to Move To Corpse, but Leave Recoverable Corpse is "
       "disabled."},
      {[](Draft& d) {
         d.MapSettings.rulesSettings.equippedItemsOnDeath = QD_MapDeathItemPolicy(7);
       },
       "Warning: Unknown equipped items on death policy — will reset on Apply."}};
  for (const auto& [spoil, messages] : cases) {
    Draft draft;
    draft.MapId = "id";
    draft.MapSettings.environmentSettings.applyToEditorPreview = false;
    spoil(draft);
    const std::string told = QD_MapPropertiesValidator::Validate(&draft).BuildMessagesText();
    EXPECT_EQ(told, messages + (messages.empty() ? "" : "\n") + noWindow);
  }
  EXPECT_EQ(QD_MapPropertiesValidator::Validate(nullptr).BuildFooterSummary(true),
            "Unsaved changes.\nError: Draft is null.");
}

TEST(MapProperties, applyingRepairsWhatWasTold) {
  engine::Game game{{.headless = true}};
  Draft draft;
  draft.Title = "";
  QD_MapScenarioSettings& settings = draft.MapSettings;
  // Two repairs meet here: the unknown class 9 is removed and the fixed class is added, which
  // leaves a list with WIZARD alone.
  settings.startSettings = {QD_MapStartCharacterMode::FixedClass, WIZARD, {CharacterClasses(9)}};
  settings.environmentSettings.AmbientLightColor({2, -1, 0.5f, 0.3f});
  respawnAt(draft, " unknown ");
  settings.rulesSettings.defeatAfterDeaths = 12000;
  settings.rulesSettings.leaveRecoverableCorpse = false;
  settings.rulesSettings.equippedItemsOnDeath = QD_MapDeathItemPolicy(7);

  // Starts empty and is not filled by Validate(), so the repairs have to follow from the draft and
  // not from messages collected before.
  MapPropertiesValidationResult result;
  result.ApplyNormalizations(draft, QD_MapAutoFixes::On);
  EXPECT_EQ(result.BuildFooterSummary(false), "No unsaved changes.");
  EXPECT_EQ(draft.Title, "Untitled");
  EXPECT_EQ(settings.startSettings.allowedClasses, std::vector{WIZARD});
  EXPECT_EQ(settings.environmentSettings.AmbientLightColor(), engine::Colour(1, 0, 0.5f, 1));
  EXPECT_EQ(settings.rulesSettings.defeatAfterDeaths, 9999);
  // The spaces are removed, but an id without a zone is kept: it is an error for the author of the
  // map to solve, not something to repair.
  EXPECT_EQ(settings.rulesSettings.respawnCustomZoneId, "unknown");
  EXPECT_EQ(settings.rulesSettings.equippedItemsOnDeath, QD_MapDeathItemPolicy::Lose);
}
