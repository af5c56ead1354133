#pragma once

#include <deque>
#include <string>
#include <string_view>

namespace engine {
class Object;
}

// What people and tests read. Colour tags are stripped on the console.
namespace engine::log {

enum class Level : int { Info, Warning, Error };

#ifdef NDEBUG
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif

extern Level leastPrinted;  // what matters less is noted only

void info(std::string_view text, const Object* about = nullptr);
void warning(std::string_view text, const Object* about = nullptr);
void error(std::string_view text, const Object* about = nullptr);
// For what may come back every frame, from hundreds of objects: writes the first of a kind, then
// the tenth, the hundredth and so on. Texts that differ only in numbers are one kind.
void repeatedError(std::string_view text, const Object* about = nullptr);

// The last thousand lines of this game, oldest first.
struct Line {
  Level level;
  std::string text;
};
const std::deque<Line>& recent();
int count(Level level);  // since the game began
void forget();

}  // namespace engine::log
