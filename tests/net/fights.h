#pragma once

#include <stdexcept>
#include <string>

#include "engine/scene/game.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "tests/expect.h"

class Partner;

// Functions for all tests of fights with friends.
namespace fights {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

inline Character& mine() { return *GameManager::localHero(); }

engine::Ref<AIController> named(const std::string& name);  // the first one of this kind

// Removes the camp's people, who would fight any monster that comes, in a random order.
void sendPeopleAway(Partner& partner);

}  // namespace fights
