#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The game's version, and the window that tells what is new in it.
class BaseChangelog : public engine::Component {
 public:
  static std::string GetCurrentVersion() { return UNBUILT("1.0"); }
  // -1: the first is older, 1: newer.
  static int CompareVersions(const std::string& a, const std::string& b) { return UNBUILT(); }
  static bool IsSaveNewerThanClient(const std::string& saveVersion) {
    return CompareVersions(saveVersion, GetCurrentVersion()) > 0;
  }
};
