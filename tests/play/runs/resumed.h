#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class SavedRun;

// Compares a place before the program ends and after it is resumed.
namespace resumed {

using Lines = std::vector<std::string>;

GameManager& run();
Generation& generator();
int errors();

engine::Ref<SO_Item> make(const char* name);
void equip(const engine::Ref<Character>& hero);  // gear, a bag and three perks
void play(SavedRun& saved, int frames);

Lines sights();  // what is seen of a floor without being in any record
// Each line that only one of the two has, from where it differs from its likest other.
std::string differences(Lines before, Lines after);
void expectSameAfterResume(SavedRun& saved);
void expectSameAtMoments(std::uint64_t seed, int heroes, int moments,
                         int frames,  // between two
                         const char* scene = "floor_catacombs");

}  // namespace resumed
