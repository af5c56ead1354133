#pragma once

#include <string>
#include <vector>

class Partner;

// Compares the harm to a single player, to a host and to a guest. Three games run in step, and the
// same monsters and traps must do the same to each.
namespace harms {

constexpr double frame = 1 / 30.;  // seconds

using Names = std::vector<std::string>;  // of templates

// Throws an exception at the end that lists all differences. `onlyMove`: tests only this move of
// the bosses; empty: all.
void compare(Partner& partner, const Names& monsters, const Names& things, const Names& bosses = {},
             const std::string& onlyMove = {});

// All of the game's monsters.
Names monsters();
Names bosses();
Names things();

}  // namespace harms
