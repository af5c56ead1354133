#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

class SavedRun;

// Compares a place before the game ends with the same place after a resume.
namespace resumed {

using Lines = std::vector<std::string>;

GameManager& run();
Generation& generator();
int errors();

engine::Ref<SO_Item> make(const char* name);
void equip(const engine::Ref<Character>& hero);  // gives him equipment, a bag and three perks
void play(SavedRun& saved, int frames);

Lines sights();  // what is visible on a floor, but not in any record
// Returns lines that only one has, without the beginning that the most similar line shares.
std::string differences(Lines before, Lines after);
void expectSameAfterResume(SavedRun& saved);
void expectSameAtMoments(std::uint64_t seed, int heroes, int moments,
                         int frames,  // between two moments
                         const char* scene = "floor_catacombs");

}  // namespace resumed
