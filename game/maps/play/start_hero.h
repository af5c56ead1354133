#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"

class CustomMapManager;
struct QD_MapStartSettings;

// Which hero enters a map: the player's own, one that the map has set, or one that he chooses.
struct QD_MapRuntimeStartCharacter {
  static constexpr const char* LogTag = "[MAP SETTINGS]";

  NESTED_ENUM(StartResolutionKind, UseCurCharDefaultFlow = 0, ResolvedClass = 1,
              RequiresClassSelectionMenu = 2)

  struct ResolveResult {
    int PrefabIndex = 0;  // among the templates
    CharacterClasses ResolvedClass = CharacterClasses::WARRIOR;
    bool UsedLegacyCurCharFlow = false;  // the player's own
    bool WroteCurChar = false;           // he is the player's own from now on
  };
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;  // one for each class
  using Done = std::function<void(const ResolveResult&)>;

  // May take as long as a player needs to choose.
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
