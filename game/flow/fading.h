#pragma once

#include <string>

#include "engine/core/component.h"

// Fades to black and back, and changes scenes.
class Fading : public engine::Component {
 public:
  static constexpr const char* loadingScreenScene = "_loadingScreen";
  static engine::Ref<Fading> Instance;

  engine::Ref<engine::Image> fadeImage;
  float loadDelay = 0;  // seconds before fading starts
  float duration = 1;   // higher is faster
  bool savePrefsOnLoad = false;
  bool disableIfReloadDung = false;

  void created() override;
  void started() override;
  static bool GameStarted();
  // Whether the player is leaving, which begins before the screen gets dark. The current place is
  // then already saved and must not change.
  static bool isLeaving();
  static void LoadScene(const std::string& sceneName, bool destroyCamera = false,
                        bool useLoadingScreen = true, bool useRandomEvents = true);
  static void LoadScene_Network(const std::string& sceneName, bool destroyCamera = false,
                                bool useLoadingScreen = true);
  void StartChange(const std::string& sceneName, bool useLoadingScreen);
  engine::Routine FadeToBlack(std::string sceneName, bool destroyCamera = false,
                              bool useLoadingScreen = true);
  engine::Routine FadeToClear(float durationMod = 1);
  engine::Routine FadeToBlack_Simple(float durationMod = 1);
  engine::Routine FadeToBlack_Network();

  // Chances of a place between two floors, 0 to 1
  static float TraderChance(int lvl);
  static float AmbushChance();
  static float TreasuryChance();

 private:
  engine::Routine Fade(engine::Colour to, float speed);

  bool isLeaving_ = false;
};
