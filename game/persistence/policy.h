#pragma once

#include <string>

#include "game/dungeon/kinds.h"
#include "game/flow/fading.h"

// When a floor may be saved and resumed. Of the stored flags only 1 means that a save is waiting.
struct DungeonSaveLoadPolicy {
  static constexpr const char* LoadingScreenSceneName = Fading::loadingScreenScene;

  static bool ShouldSkipAutosaveUntilGenerationComplete(LocationTypes locationType,
                                                        bool generationManagerExists,
                                                        bool wasGenerated) {
    return locationType == LocationTypes::generatedDungeon && generationManagerExists &&
           !wasGenerated;
  }

  // An autosave is not resumed over heroes who came along from the scene before.
  static bool ShouldBlockAutosaveLoad(int needLoadingAutosave, int needLoading,
                                      bool hasExistingPlayer0, bool keyBindingAvailable,
                                      bool isSplitScreen, bool hasExistingPlayer1) {
    return ShouldBlockAutosaveLoadOnExistingPlayer(
        needLoadingAutosave, needLoading, hasExistingPlayer0,
        ShouldCheckSecondPlayerForAutosaveBlock(keyBindingAvailable, isSplitScreen),
        hasExistingPlayer1);
  }

  static bool ShouldBlockAutosaveLoadOnExistingPlayer(int needLoadingAutosave, int needLoading,
                                                      bool hasExistingPlayer0,
                                                      bool checkSecondPlayer,
                                                      bool hasExistingPlayer1) {
    return needLoadingAutosave == 1 && needLoading != 1 &&
           (hasExistingPlayer0 || (checkSecondPlayer && hasExistingPlayer1));
  }

  static bool ShouldCheckSecondPlayerForAutosaveBlock(bool keyBindingAvailable,
                                                      bool isSplitScreen) {
    return keyBindingAvailable && isSplitScreen;
  }

  static bool ShouldBlockCampSaveLoadOnExistingPlayer(bool isCampLocation, bool hasExistingPlayer) {
    return isCampLocation && hasExistingPlayer;
  }

  // Behind the loading screen, the scene that it loads counts as the active one.
  static std::string ResolveActiveDungeonSceneName(const std::string& activeSceneName,
                                                   const std::string& sceneNameFromPrefs) {
    return activeSceneName == LoadingScreenSceneName ? sceneNameFromPrefs : activeSceneName;
  }

  static bool ShouldRetryGenerationViaLoadingScreen(bool canStreamLoadingScreen) {
    return canStreamLoadingScreen;
  }
};
