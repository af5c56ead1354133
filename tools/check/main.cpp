#include <cstdio>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "items.h"

// Reads everything under content/ and fails when anything there is wrong. The log says what.
int main(int count, char** arguments) {
  engine::Game game({.content = count > 1 ? arguments[1] : "content",
                     .baked = count > 2 ? arguments[2] : "baked",
                     .headless = true});
  engine::resources::checkAll();
  checkItems();
  std::size_t mistakes = engine::resources::mistakes().size();
  if (mistakes) std::printf("%zu mistakes in %s\n", mistakes, game.options().content.c_str());
  return mistakes ? 1 : 0;
}
