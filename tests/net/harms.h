#pragma once

#include <span>

class Partner;

// What happens to a hero who plays alone, to a host, and to the guest beside him: three games in
// step, in which the same monsters and traps do the same to each.
namespace harms {

constexpr double frame = 1 / 30.;  // seconds

// By the names of templates. Throws in the end with all that differs.
void compare(Partner& partner, std::span<const char* const> monsters,
             std::span<const char* const> things);

}  // namespace harms
