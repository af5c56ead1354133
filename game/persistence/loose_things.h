#pragma once

#include <string>

// What lies about in a place whose floor is not saved, as one text.
namespace looseThings {

std::string save();
void putBack(const std::string& saved);  // in place of all that lies there

}  // namespace looseThings
