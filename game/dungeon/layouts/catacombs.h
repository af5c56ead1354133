/*
 * Declares a Generation layout with a plain entry and a coroutine.
 */
#pragma once

#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

// Rooms joined by corridors.
class GenerateCatacombs : public Generation {
 public:
  void Generate() override;
  engine::Routine GenerateCoroutine();
};
