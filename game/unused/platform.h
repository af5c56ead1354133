#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Its object exists only on the platforms that it names; a desktop counts as Android.
class PlatformTool : public engine::Component {
 public:
  bool Windows = false;  // not read
  bool Android = false;
  bool iOS = false;  // not read

  void enabled() override;
};

// Records are in dungeon/run/scores.cpp. What lists of best players would show.
class SteamLeaderboards : public engine::Component {
 public:
  static inline std::vector<std::string> logs;

  std::vector<engine::Ref<engine::Picture>> heroIcons;  // not read
};

// What a desktop's shop would bring along. None does.
class SteamManager {
 public:
  static bool Initialized() { return false; }
};

// See GamepadOverlayKeyboard.
class SteamDeckVirtualKeyboard {
 public:
  void ShowKeyboard(const engine::Ref<engine::TextInput>&) {}
};
