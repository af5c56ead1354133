#pragma once

#include "engine/core/ref.h"

class Character;
class Creature;
namespace engine {
class Game;
}

// Creates a victim without armour, resistances or behaviour, face to face with the hero.
engine::Ref<Creature> standBefore(Character& hero, engine::Game& game);
