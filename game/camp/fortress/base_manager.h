#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Leads the camp between two runs.
class BaseManager : public engine::Component {
 public:
  static inline engine::Ref<BaseManager> Instance;

  engine::Ref<engine::SceneObject> LoadGameNotFoundWarning;

  void UpdateMoneyText() { UNBUILT(); }
  void ComunityConfirm(int index) { UNBUILT(); }

  // The save file
  static void Autosave_Local();  // once an hour, and never over a higher guild level
  static bool canLoadFile();
  static void LocalLoad();  // asks first
  static void LoadComplete();
  void SavePlatformCloud() { UNBUILT(); }
};
