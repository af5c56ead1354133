#pragma once

#include "game/combat/counter.h"
#include "game/heroes/character.h"

using HeroCounter = Counter<Character>;
