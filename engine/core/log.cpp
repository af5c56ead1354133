/*
 * Gathers the game's messages, counts them by level and prints those that are important enough.
 * Calls end in write, which strips colour tags, adds the name of the object concerned, prints and
 * stores the line. repeatedError stands in front of error and lets only some recurrences of a kind
 * through, so the counts and the list show what was logged, not how often it happened.
 */
#include "engine/core/log.h"

#include <unordered_map>

#include "engine/core/asset.h"
#include "engine/scene/scene_object.h"

namespace engine::log {

Level leastPrinted = Level::Info;

namespace {

constexpr std::size_t mostLines = 1000;
std::deque<Line> lines;
int counts[3];
std::unordered_map<std::string, int> repeated;  // number of times, by text without digits

// Null or an object of another class gives an empty name, and write then adds no brackets.
std::string nameOf(const Object* about) {
  if (auto* object = dynamic_cast<const SceneObject*>(about)) return object->name;
  if (auto* component = dynamic_cast<const Component*>(about)) return component->object().name;
  if (auto* asset = dynamic_cast<const Asset*>(about)) return asset->name;
  return {};
}

bool isColourTag(std::string_view tag) {
  return tag.starts_with("<color") || tag.starts_with("</color");
}

std::string withoutColours(std::string_view text) {
  std::string plain;
  while (!text.empty()) {
    std::size_t open = text.find('<'), close = text.find('>', open);
    if (close == text.npos) break;
    bool isColour = isColourTag(text.substr(open, close - open));
    // A '<' that opens no colour tag is kept and the search resumes right behind it, so "a < b
    // <color=red>" still loses its tag.
    plain += text.substr(0, isColour ? open : open + 1);
    text.remove_prefix(isColour ? close + 1 : open + 1);
  }
  return plain.append(text);
}

void write(Level level, std::string_view text, const Object* about) {
  static constexpr const char* titles[] = {"", "Warning: ", "Error: "};
  ++counts[int(level)];
  std::string line = withoutColours(text);
  if (std::string name = nameOf(about); !name.empty()) line += " [" + name + "]";
  // Lines that are not printed are still counted and stored.
  if (level >= leastPrinted)
    std::fprintf(level == Level::Info ? stdout : stderr, "%s%s\n", titles[int(level)],
                 line.c_str());
  lines.push_back({level, std::move(line)});
  if (lines.size() > mostLines) lines.pop_front();
}

std::string withoutNumbers(std::string_view text) {
  std::string kind;
  kind.reserve(text.size());
  for (char c : text)
    if (c < '0' || c > '9') kind += c;
  return kind;
}

// n must be at least 1: 0 would be divided without end.
bool isPowerOfTen(int n) {
  while (n % 10 == 0) n /= 10;
  return n == 1;
}

}  // namespace

void info(std::string_view text, const Object* about) { write(Level::Info, text, about); }
void warning(std::string_view text, const Object* about) { write(Level::Warning, text, about); }
void error(std::string_view text, const Object* about) { write(Level::Error, text, about); }

void repeatedError(std::string_view text, const Object* about) {
  // "Room 12" and "Room 7" share the key "Room ". The object is not part of it.
  int times = ++repeated[withoutNumbers(text)];
  if (times == 1)
    error(text, about);
  else if (isPowerOfTen(times))
    error(std::string(text) + " (" + std::to_string(times) + " times)", about);
}

const std::deque<Line>& recent() { return lines; }
int count(Level level) { return counts[int(level)]; }
void forget() {
  lines.clear();
  // Otherwise a kind seen before would stay silent until its next power of ten.
  repeated.clear();
  std::fill(std::begin(counts), std::end(counts), 0);
}

}  // namespace engine::log
