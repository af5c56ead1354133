#include "tests/start.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/flow/fading.h"

bool arrivesAt(const std::string& scene) {
  for (int i = 0; i < 80; ++i) {
    engine::Game::current()->run(0.25);
    if (engine::scenes::active()->name() == scene && Fading::GameStarted()) return true;
  }
  return false;
}

void startNewGame() {
  setenv("LANGUAGE", "en", 1);
  engine::scenes::load("launch");
  if (!arrivesAt("Base")) throw std::runtime_error("the menu does not lead to the first screen");
  engine::Game::current()->run(0.5);  // the curtain takes no more presses
}
