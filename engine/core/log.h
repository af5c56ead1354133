#pragma once

#include <string>
#include <string_view>

namespace engine {
class Object;
}

// What people and tests read. Colour tags are stripped on the console.
namespace engine::log {

void info(std::string_view text, const Object* about = nullptr);
void warning(std::string_view text, const Object* about = nullptr);
void error(std::string_view text, const Object* about = nullptr);

}  // namespace engine::log
