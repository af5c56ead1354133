#pragma once

#include "game/combat/effects/counter.h"
#include "game/heroes/character.h"

using HeroCounter = Counter<Character>;
