#pragma once

#include <string>
#include <vector>

class Partner;

// What happens to a hero who plays alone, to a host, and to the guest beside him: three games in
// step, in which the same monsters and traps do the same to each.
namespace harms {

constexpr double frame = 1 / 30.;  // seconds

using Names = std::vector<std::string>;  // of templates

// Throws in the end with all that differs. Of the bosses one move, or all.
void compare(Partner& partner, const Names& monsters, const Names& things, const Names& bosses = {},
             const std::string& onlyMove = {});

// All that the game has.
Names monsters();
Names bosses();
Names things();

}  // namespace harms
