#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"

class CustomMapManager;
struct QD_MapStartSettings;

// Determines the hero for a map: the player's own, one set by the map, or one chosen in a menu.
struct QD_MapRuntimeStartCharacter {
  static constexpr const char* LogTag = "[MAP SETTINGS]";

  NESTED_ENUM(StartResolutionKind, UseCurCharDefaultFlow = 0, ResolvedClass = 1,
              RequiresClassSelectionMenu = 2)

  struct ResolveResult {
    int PrefabIndex = 0;  // index in the templates
    CharacterClasses ResolvedClass = CharacterClasses::WARRIOR;
    bool UsedLegacyCurCharFlow = false;  // uses the player's own hero
    bool WroteCurChar = false;           // has become the player's own hero
  };
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;  // one per class
  using Done = std::function<void(const ResolveResult&)>;

  // Waits for the player if there is a menu.
  static engine::Routine RunStartSequenceCoroutine(engine::Ref<CustomMapManager> mapManager,
                                                   Templates templates, Done onComplete);
  static QD_MapStartSettings& GetEffectiveStartSettings();
  static StartResolutionKind GetStartResolutionKind(QD_MapStartSettings& start);
  static CharacterClasses ResolveClassFromStartSettings(QD_MapStartSettings& start);

  static ResolveResult BuildResultForClass(const Templates& templates, CharacterClasses cls,
                                           bool usedLegacyCurCharFlow, bool wroteCurChar);
  static ResolveResult BuildDefaultCurCharResult(const Templates& templates);
  static void SyncCurCharForCustomMap(CharacterClasses cls);

  static int FindPrefabIndexForClass(const Templates& templates, CharacterClasses cls);
  static int ClampPrefabIndex(const Templates& templates, int index);
  static CharacterClasses ClassFromPrefabIndex(const Templates& templates, int index);

  static void LogWarning(const std::string& text);
};
