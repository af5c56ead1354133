#pragma once

#include <optional>

// Whether keyboard and mouse are the main devices, as on every desktop.
class PcPlatformInput {
 public:
  static constexpr int PcInputTypeIndex = 3;
  static inline std::optional<bool> _isActive;  // asked once, and when a finger plays

  static bool IsActive();
  static bool Detect();
  // Turns a stored touch layout into keyboard and mouse where these are the main devices.
  static int ResolveInputType(int savedInputType);
};
