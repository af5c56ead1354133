#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>

// For the game and the separate server.

// Returns the default folder for saves.
inline std::string dataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
    return std::string(data) + "/quarrydeep";
  const char* home = std::getenv("HOME");
  return home && *home ? std::string(home) + "/.local/share/quarrydeep" : "quarrydeep-data";
}

// Ends the program because of a wrong flag.
[[noreturn]] inline void refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  std::exit(2);
}
