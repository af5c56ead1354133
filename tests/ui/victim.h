#pragma once

#include "engine/core/ref.h"

class Character;
class Creature;
namespace engine {
class Game;
}

// Without armour, resistances or a will, and face to face with the hero.
engine::Ref<Creature> standBefore(Character& hero, engine::Game& game);
