#pragma once

#include <string>

namespace bake {

struct Options {
  std::string content, icons, fonts, out, cache;
  std::string sheet;  // none: no contact sheet
  unsigned threads = 1;
};

struct Summary {
  int pictures = 0, picturesMade = 0;
  int sounds = 0, soundsMade = 0;
  int filesChanged = 0;
};

// Makes what is missing or out of date. Mistakes in recipes come together, as one exception.
Summary build(const Options& options);

}  // namespace bake
