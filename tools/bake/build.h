#pragma once

#include <string>

namespace bake {

struct Options {
  std::string content, icons, fonts, out, cache;
  std::string sheet;  // empty: no contact sheet
  unsigned threads = 1;
};

struct Summary {
  int pictures = 0, picturesMade = 0;
  int sounds = 0, soundsMade = 0;
  int filesChanged = 0;
};

// Builds what is missing or out of date. Throws a single exception with all errors in recipes.
Summary build(const Options& options);

}  // namespace bake
