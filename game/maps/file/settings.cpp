/*
 * Defines how a map's scenario settings are named in its file, and how they are copied, normalised
 * and brought up to date. The descriptions at the top drive both loading and saving, and Clone
 * uses the same route by writing the settings to text and reading them back. After loading,
 * EnsureNestedDefaults brings the sections into a valid state: it handles the start settings here
 * and passes light and death rules to the sanitizers. Those in turn call back to the normalising
 * methods below, so the rules for classes and colours are kept in one place.
 */
#include "game/maps/file/settings.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/storage/json_members.h"
#include "game/foundation/lists.h"
#include "game/maps/file/json.h"
#include "game/maps/file/map_io.h"
#include "game/maps/file/sanitise.h"

namespace json = engine::json;

// Names and order are part of the file format.
RECORD(QD_MapScenarioSettings, startSettings, environmentSettings, rulesSettings, debugSettings)
RECORD(QD_MapRulesSettings, onPlayerDeath, respawnLocation, respawnCustomZoneId, defeatAfterDeaths,
       inventoryOnDeath, artifactsOnDeath, leaveRecoverableCorpse, replacePreviousCorpse,
       equippedItemsOnDeath)

namespace {

using Start = QD_MapStartSettings;
using Environment = QD_MapEnvironmentSettings;
using Debug = QD_MapDebugSettings;

// The constant is there so that its initialiser runs describeRecord at start-up; its value is not
// used here.
const bool startDescribed = json::describeRecord<Start>(
    "QD_MapStartSettings",
    {json::member<&Start::startCharacterMode>("startCharacterMode"),
     json::tolerantEnumMember<&Start::fixedClass>("fixedClass"),
     json::convertedMember<&Start::allowedClasses, QD_AllowedClassesJsonConverter>(
         "allowedClasses")});

// The old intensity has a field of its own because it cannot be stored as a colour directly.
// ImportLegacyAmbientLightIntensity merges it and empties the field.
const bool environmentDescribed = json::describeRecord<Environment>(
    "QD_MapEnvironmentSettings",
    {json::member<&Environment::ambientLightColorR>("ambientLightColorR"),
     json::member<&Environment::ambientLightColorG>("ambientLightColorG"),
     json::member<&Environment::ambientLightColorB>("ambientLightColorB"),
     json::member<&Environment::ambientLightColorA>("ambientLightColorA"),
     json::member<&Environment::applyToEditorPreview>("applyToEditorPreview"),
     json::oldMember<&Environment::LegacyAmbientLightIntensity>("ambientLightIntensity")});

// The last two entries are older names for fields listed above, so either spelling fills the same
// field.
const bool debugDescribed = json::describeRecord<Debug>(
    "QD_MapDebugSettings",
    {json::member<&Debug::showDebugConsoleButtonInTestMode>("showDebugConsoleButtonInTestMode"),
     json::member<&Debug::enableEventTrace>("enableEventTrace"),
     json::member<&Debug::showVariablesPanelInTestMode>("showVariablesPanelInTestMode"),
     json::member<&Debug::showCustomZonesInTestMode>("showCustomZonesInTestMode"),
     json::oldMember<&Debug::showVariablesPanelInTestMode>("showVariablesPanel"),
     json::oldMember<&Debug::showCustomZonesInTestMode>("showCustomZonesInRuntime")});

float channel(float value) { return std::clamp(value, 0.f, 1.f); }

template <class Enum>
void resetUndefined(Enum& value, Enum fallback) {
  if (!engine::enumTable<Enum>().name(int(value))) value = fallback;
}

}  // namespace

bool isAboutOne(float value) {
  // The tolerance is one millionth, and grows with the value above 1. So 0.9999995 counts as one
  // and 1.00001 does not. NaN never does.
  return std::abs(1 - value) < 1e-6f * std::max(std::abs(value), 1.f);
}

// --- Start ---

void QD_MapStartSettings::CopyFrom(const QD_MapStartSettings& other) {
  *this = other;
  // A plain copy could bring along an empty or unordered list, so the copy is normalised and may
  // differ from its source.
  allowedClasses = NormalizeAllowedClasses(allowedClasses);
}

std::vector<CharacterClasses> QD_MapStartSettings::CreateDefaultAllowedClasses() {
  return {KnownClassesInOrder.begin(), KnownClassesInOrder.end()};
}

std::vector<CharacterClasses> QD_MapStartSettings::NormalizeAllowedClasses(
    const std::vector<CharacterClasses>& source) {
  // Walks the known classes rather than the source, which drops unknown and repeated entries and
  // fixes the order in one pass. With A, B, C known, the source C, X, A, C gives A, C.
  std::vector<CharacterClasses> classes;
  for (CharacterClasses known : KnownClassesInOrder)
    if (contains(source, known)) classes.push_back(known);
  // An empty result means no restriction, so a list of unknown classes alone allows all known
  // ones.
  return classes.empty() ? CreateDefaultAllowedClasses() : classes;
}

bool QD_MapStartSettings::IsKnownClass(CharacterClasses characterClass) {
  return contains(KnownClassesInOrder, characterClass);
}

// --- Light ---

engine::Colour QD_MapEnvironmentSettings::AmbientLightColor() const {
  return {ambientLightColorR, ambientLightColorG, ambientLightColorB, ambientLightColorA};
}

void QD_MapEnvironmentSettings::AmbientLightColor(engine::Colour colour) {
  ambientLightColorR = colour.r;
  ambientLightColorG = colour.g;
  ambientLightColorB = colour.b;
  ambientLightColorA = colour.a;
}

void QD_MapEnvironmentSettings::ImportLegacyAmbientLightIntensity() {
  // Taking the value out makes a second call harmless. This matters because the sanitizer calls
  // this method and then CanonicalizeInPlace, which calls it again: without the exchange, the
  // colour would be scaled twice. A missing intensity counts as 1.
  const float intensity = std::exchange(LegacyAmbientLightIntensity, std::nullopt).value_or(1);
  // A negative intensity is discarded, with the colour unchanged. Zero is accepted and gives
  // black.
  if (intensity < 0 || isAboutOne(intensity)) return;
  // With an intensity of 1.5, a channel of 0.5 becomes 0.75, and one of 0.8 would be 1.2 and is
  // cut to 1. Alpha is not scaled.
  for (float* value : {&ambientLightColorR, &ambientLightColorG, &ambientLightColorB})
    *value = channel(*value * intensity);
}

void QD_MapEnvironmentSettings::CanonicalizeInPlace() {
  // Has to run before the clamping, so that the result is final and no old intensity is left to
  // alter it later.
  ImportLegacyAmbientLightIntensity();
  AmbientLightColor(
      {channel(ambientLightColorR), channel(ambientLightColorG), channel(ambientLightColorB), 1});
}

engine::Colour QD_MapEnvironmentSettings::GetNormalizedAmbientColor() {
  // Changes the settings themselves. Use PeekAmbientColorRgb where they must stay untouched.
  CanonicalizeInPlace();
  return AmbientLightColor();
}

engine::Colour QD_MapEnvironmentSettings::PeekAmbientColorRgb() const {
  // Normalises a temporary copy, so it can be called on const settings and leaves an old intensity
  // in place.
  return QD_MapEnvironmentSettings(*this).GetNormalizedAmbientColor();
}

// --- All settings ---

QD_MapScenarioSettings QD_MapScenarioSettings::Clone() const {
  QD_MapScenarioSettings copy;
  // The copy goes through the file's own format, so it carries what a save and load would carry. A
  // field missing from the descriptions above would be lost here too.
  const std::string text = json::saveMap(*this, QDMapFileSerialization::QdmFileSettings);
  // If reading fails, the possibly half-filled copy is dropped in favour of full defaults.
  return json::loadMap(copy, text) ? copy : CreateDefaults();
}

void QD_MapScenarioSettings::CopyFrom(const QD_MapScenarioSettings& other) {
  // Normalises the class list as well, so this is not an exact copy, unlike a plain assignment.
  startSettings.CopyFrom(other.startSettings);
  environmentSettings.CopyFrom(other.environmentSettings);
  rulesSettings.CopyFrom(other.rulesSettings);
  debugSettings.CopyFrom(other.debugSettings);
}

void QD_MapScenarioSettingsMigrator::EnsureNestedDefaults(QD_MapScenarioSettings& settings,
                                                          QD_MapAutoFixes applyRulesAutoFixes) {
  Start& start = settings.startSettings;
  resetUndefined(start.startCharacterMode, QD_MapStartCharacterMode::Default);
  // Same fallbacks as the start sanitizer, but without messages and without adding the fixed class
  // to the allowed ones.
  if (!Start::IsKnownClass(start.fixedClass)) start.fixedClass = CharacterClasses::WARRIOR;
  SanitizeAllowedClassesList(start);

  // Light is always repaired, while the caller decides about the death rules. Neither call passes
  // a result, so nothing is reported, and no zone list is given, so the respawn zone is not looked
  // up.
  QD_MapEnvironmentSettingsSanitizer::Sanitize(settings.environmentSettings, nullptr,
                                               QD_MapAutoFixes::On);
  QD_MapRulesSettingsSanitizer::Sanitize(settings.rulesSettings, nullptr, applyRulesAutoFixes,
                                         nullptr);
}

void QD_MapScenarioSettingsMigrator::SanitizeAllowedClassesList(QD_MapStartSettings& start) {
  start.allowedClasses = Start::NormalizeAllowedClasses(start.allowedClasses);
}
