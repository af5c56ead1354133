#pragma once

#include <string>

// Messages of the editor, only shown if enabled by the author.
struct QD_Editor {
  static void Log(const std::string& message);
  static void LogWarning(const std::string& message);
};
