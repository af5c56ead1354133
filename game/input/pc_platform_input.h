#pragma once

#include "engine/core/component.h"

// Whether keyboard and mouse are the main devices, as on all desktops.
class PcPlatformInput {
 public:
  static constexpr int PcInputTypeIndex = 3;

  static bool IsActive() { return Detect(); }
  static bool Detect();
  // On a desktop, replaces a stored touch layout with keyboard and mouse.
  static int ResolveInputType(int savedInputType);
};

// Sets up the mouse on a PC. Its right and middle button are bound in input.json, like keys.
class PcMouseBridge {
 public:
  static void Bootstrap();  // called once when the game starts
  static void ApplyPcOnlyTouchMouseSimulation();
  static void ApplyPcOnlySystemCursor();
};

// Makes sure that the mouse stays set up in every scene.
class PcMouseBridgeRunner : public engine::Component {
 public:
  void started() override;
  void frame() override;
};
