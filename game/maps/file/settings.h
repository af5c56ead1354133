#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/types/enums.h"
#include "game/foundation/constants.h"

// Stored by name in map files. Unknown names are read as the first member.
ENUM(QD_MapStartCharacterMode, Default = 0, FixedClass = 1, ClassSelection = 2)
ENUM(QD_MapPlayerDeathMode, Defeat = 0, Respawn = 1, CustomHandledByEvents = 2)
ENUM(QD_MapRespawnLocationMode, MapStart = 0, SamePosition = 1, CustomZone = 2)
ENUM(QD_MapDeathItemPolicy, Lose = 0, Keep = 1, MoveToCorpse = 2)

namespace engine {
template <>
inline constexpr EnumForm enumForm<QD_MapStartCharacterMode> = EnumForm::TolerantName;
template <>
inline constexpr EnumForm enumForm<QD_MapPlayerDeathMode> = EnumForm::TolerantName;
template <>
inline constexpr EnumForm enumForm<QD_MapRespawnLocationMode> = EnumForm::TolerantName;
template <>
inline constexpr EnumForm enumForm<QD_MapDeathItemPolicy> = EnumForm::TolerantName;
}  // namespace engine

// Off while the author edits a copy, so that he can see his mistakes.
enum class QD_MapAutoFixes : int { Off, On };

bool isAboutOne(float value);

// Which hero is used for a map.
struct QD_MapStartSettings {
  static constexpr std::array KnownClassesInOrder = {
      CharacterClasses::WARRIOR, CharacterClasses::ARCHER,    CharacterClasses::WIZARD,
      CharacterClasses::HUNTER,  CharacterClasses::BERSERKER, CharacterClasses::NECROM};

  QD_MapStartCharacterMode startCharacterMode = QD_MapStartCharacterMode::Default;
  CharacterClasses fixedClass = CharacterClasses::WARRIOR;
  std::vector<CharacterClasses> allowedClasses = CreateDefaultAllowedClasses();

  void CopyFrom(const QD_MapStartSettings& other);

  static std::vector<CharacterClasses> CreateDefaultAllowedClasses();
  // Returns known classes in the order above, without duplicates. If there are none, returns all.
  static std::vector<CharacterClasses> NormalizeAllowedClasses(
      const std::vector<CharacterClasses>& source);
  static bool IsKnownClass(CharacterClasses characterClass);
};

// A map's ambient light.
struct QD_MapEnvironmentSettings {
  static constexpr engine::Colour DefaultAmbientColor = {0.5f, 0.5f, 0.5f, 1};

  float ambientLightColorR = DefaultAmbientColor.r;
  float ambientLightColorG = DefaultAmbientColor.g;
  float ambientLightColorB = DefaultAmbientColor.b;
  float ambientLightColorA = DefaultAmbientColor.a;
  bool applyToEditorPreview = true;
  std::optional<float> LegacyAmbientLightIntensity;  // of older files, later merged into the colour

  engine::Colour AmbientLightColor() const;
  void AmbientLightColor(engine::Colour colour);
  void CopyFrom(const QD_MapEnvironmentSettings& other) { *this = other; }

  void ImportLegacyAmbientLightIntensity();
  void CanonicalizeInPlace();
  engine::Colour GetNormalizedAmbientColor();
  engine::Colour PeekAmbientColorRgb() const;  // the same, but without changing anything
};

// What happens when the hero dies.
struct QD_MapRulesSettings {
  static constexpr int mostDeaths = 9999;

  QD_MapPlayerDeathMode onPlayerDeath = QD_MapPlayerDeathMode::Defeat;
  QD_MapRespawnLocationMode respawnLocation = QD_MapRespawnLocationMode::MapStart;
  std::string respawnCustomZoneId;
  int defeatAfterDeaths = 0;  // 0: unlimited

  // Only kept in the file, but not used by the game.
  QD_MapDeathItemPolicy inventoryOnDeath = QD_MapDeathItemPolicy::Lose;
  QD_MapDeathItemPolicy artifactsOnDeath = QD_MapDeathItemPolicy::Lose;
  bool leaveRecoverableCorpse = true;
  bool replacePreviousCorpse = true;
  QD_MapDeathItemPolicy equippedItemsOnDeath = QD_MapDeathItemPolicy::MoveToCorpse;

  void CopyFrom(const QD_MapRulesSettings& other) { *this = other; }
};

// Helps the author of a map to test it.
struct QD_MapDebugSettings {
  bool showDebugConsoleButtonInTestMode = true;
  bool enableEventTrace = false;
  bool showVariablesPanelInTestMode = false;
  bool showCustomZonesInTestMode = false;

  void CopyFrom(const QD_MapDebugSettings& other) { *this = other; }
};

// Settings that are stored in a map.
struct QD_MapScenarioSettings {
  QD_MapStartSettings startSettings;
  QD_MapEnvironmentSettings environmentSettings;
  QD_MapRulesSettings rulesSettings;
  QD_MapDebugSettings debugSettings;

  static QD_MapScenarioSettings CreateDefaults() { return {}; }
  QD_MapScenarioSettings Clone() const;  // contains only what a file would keep
  void CopyFrom(const QD_MapScenarioSettings& other);
};

// Makes settings of any version valid.
struct QD_MapScenarioSettingsMigrator {
  static void EnsureNestedDefaults(QD_MapScenarioSettings& settings,
                                   QD_MapAutoFixes applyRulesAutoFixes);
  static void SanitizeAllowedClassesList(QD_MapStartSettings& start);
};
