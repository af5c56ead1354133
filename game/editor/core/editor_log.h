#pragma once

#include <string>

// The editor's messages, for authors that have switched them on.
struct QD_Editor {
  static void Log(const std::string& message);
  static void LogWarning(const std::string& message);
};
