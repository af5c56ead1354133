/*
 * Decides when a floor may be saved or resumed, and which scene counts as the active one. The
 * functions keep no state and read none: callers pass in flags and names, and the result depends
 * on these alone. The check for an autosave is built from two smaller ones, which can also be used
 * separately.
 */
#pragma once

#include <string>

#include "game/dungeon/kinds.h"
#include "game/flow/fading.h"

// Rules for saving and resuming a floor. Stored flags are only set if they are 1.
struct DungeonSaveLoadPolicy {
  static constexpr const char* LoadingScreenSceneName = Fading::loadingScreenScene;

  static bool ShouldSkipAutosaveUntilGenerationComplete(LocationTypes locationType,
                                                        bool generationManagerExists,
                                                        bool wasGenerated) {
    // Holds back the autosave just while a generation manager exists and has not finished. Other
    // locations, and generated floors without a manager, can be saved at once.
    return locationType == LocationTypes::generatedDungeon && generationManagerExists &&
           !wasGenerated;
  }

  // An autosave does not replace heroes who have come from the previous scene.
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
    // With flags 1 and 0, an existing first hero blocks the autosave. If needLoading is 1 as well,
    // nothing is blocked, because a requested load takes precedence over heroes already present.
    return needLoadingAutosave == 1 && needLoading != 1 &&
           (hasExistingPlayer0 || (checkSecondPlayer && hasExistingPlayer1));
  }

  static bool ShouldCheckSecondPlayerForAutosaveBlock(bool keyBindingAvailable,
                                                      bool isSplitScreen) {
    // Without key bindings the split-screen value is ignored, and the second hero does not count.
    return keyBindingAvailable && isSplitScreen;
  }

  static bool ShouldBlockCampSaveLoadOnExistingPlayer(bool isCampLocation, bool hasExistingPlayer) {
    return isCampLocation && hasExistingPlayer;
  }

  // While the loading screen is active, the scene that it loads is used.
  static std::string ResolveActiveDungeonSceneName(const std::string& activeSceneName,
                                                   const std::string& sceneNameFromPrefs) {
    // The loading screen's own name would not identify a floor, so the stored name stands in for
    // it.
    return activeSceneName == LoadingScreenSceneName ? sceneNameFromPrefs : activeSceneName;
  }

  static bool ShouldRetryGenerationViaLoadingScreen(bool canStreamLoadingScreen) {
    return canStreamLoadingScreen;
  }
};
