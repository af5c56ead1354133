#pragma once

#include "engine/core/component.h"

// Whether keyboard and mouse are the main devices, as on every desktop.
class PcPlatformInput {
 public:
  static constexpr int PcInputTypeIndex = 3;

  static bool IsActive() { return Detect(); }
  static bool Detect();
  // Turns a stored touch layout into keyboard and mouse where these are the main devices.
  static int ResolveInputType(int savedInputType);
};

// What the pointer is on a PC. Its right and middle button are bound like any key, in input.json.
class PcMouseBridge {
 public:
  static void Bootstrap();  // once, when the game starts
  static void ApplyPcOnlyTouchMouseSimulation();
  static void ApplyPcOnlySystemCursor();
};

// Keeps it so in every scene.
class PcMouseBridgeRunner : public engine::Component {
 public:
  void started() override;
  void frame() override;
};
