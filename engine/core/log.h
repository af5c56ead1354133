#pragma once

#include <deque>
#include <string>
#include <string_view>

namespace engine {
class Object;
}

// The game's log, which people and tests read. Colour tags are removed.
namespace engine::log {

enum class Level : int { Info, Warning, Error };

#ifdef NDEBUG
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif

extern Level leastPrinted;  // less important lines are not printed

void info(std::string_view text, const Object* about = nullptr);
void warning(std::string_view text, const Object* about = nullptr);
void error(std::string_view text, const Object* about = nullptr);
// For errors that may recur every frame, from hundreds of objects: logs the first of a kind, then
// the tenth, the hundredth and so on. Texts that differ only in numbers are of one kind.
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
