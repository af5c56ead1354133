#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/component.h"

// The loading screen. It loads the next scene in the background, waits until its floor is
// generated, and then unloads itself.
class LoadingManager : public engine::Component {
 public:
  static constexpr float dotInterval = 0.4f;  // seconds
  static engine::Ref<engine::Scene> LastLoadedScene;

  engine::Ref<engine::Image> ProgressBar;
  engine::Ref<engine::Label> loadingText;
  engine::Ref<engine::Label> loadingTextProgress;
  engine::Ref<engine::Label> TipsArrayText;
  std::vector<std::string> TipsArrayString;  // terms of tips without a number
  int maxTipIndex = 44;                      // number of numbered tips
  bool pause = false;                        // keeps the loaded scene waiting
  float backupTime = 30;                     // maximum time for generating a floor, in seconds

  int tipsIndex = 0;
  std::vector<int> oldIndexArray;  // numbered tips that were already shown
  float progress = 0;
  bool loadingDone = false;
  std::string loadingTextString;
  std::set<engine::Ref<engine::SceneObject>> initialObjects;
  float dotTimer = 0;
  int dotIndex = 0;

  void created() override;
  void started() override;
  void frame() override;
  void destroyed() override;
  void quitting() override;

  static std::string ResolveSceneName(const std::string& sceneName);
  void LoadLevel(const std::string& scene);
  void NextTip();
  engine::Routine LoadAsynchronously(std::string sceneName);
  engine::Routine WaitForFloorGeneration();

 private:
  void onSceneLoaded(engine::Ref<engine::Scene> scene);
  void Show(float fill, const std::string& text);
};
