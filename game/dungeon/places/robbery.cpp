/*
 * Keeps a single place for the whole program, replaced by each new note, and measures the living
 * heroes' distances to it only when asked, so the answer can change as they move.
 */
#include "game/dungeon/places/robbery.h"

#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"

using engine::Vec2;

static Vec2 robbed;

void robbery::note(Vec2 place) { robbed = place; }

engine::Ref<Character> robbery::robber() {
  GameManager& run = *GameManager::Instance;
  const auto heroes = run.Players_Alived();
  const auto nearest = std::ranges::min_element(heroes, {}, [](const auto& hero) {
    // Squared lengths have the same order as lengths, so no root is needed.
    return (Vec2(hero->object().position()) - robbed).squaredLength();
  });
  return nearest == heroes.end() ? run.Player_Mine() : *nearest;  // all are dead, so any will do
}
