/*
 * Searches the game's source files, line by line, for calls that ask for a hero without naming a
 * player. A comment on the same line or above the statement excuses the call. This is a search in
 * plain text, so a call is found only if it is spelt exactly as in the list.
 */
#include "heroes.h"

#include <filesystem>
#include <fstream>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view forNobody[] = {"localHero()", "localHero(-1)", "Player_Mine()",
                                          "Player_Mine(-1)", "Player_Mine(1, -1)"};

bool ignoresPlayers(std::string_view code) {
  return std::ranges::any_of(forNobody, [&](auto call) { return code.find(call) != code.npos; });
}

void readSource(const fs::path& file) {
  bool isExplained = false;  // by a comment above the statement
  int number = 0;
  std::ifstream text(file);
  for (std::string line; std::getline(text, line);) {
    ++number;
    const std::size_t comment = line.find("//");
    const std::string_view code = std::string_view(line).substr(0, comment);
    if (comment == line.npos && !isExplained && ignoresPlayers(code))
      engine::resources::report(
          {file.string(), number, "",
           "of two players, this is the first one's hero: name the player, ask "
           "game/dungeon/run/local_hero.h, or say in a comment why it is he"});
    // Runs after the test, so a comment also covers the last line of a statement that spans
    // several. A line that ends in a comma keeps the excuse, while one that ends in a semicolon or
    // brace uses it up. An empty line ends it too.
    const std::size_t last = code.find_last_not_of(' ');
    if (last == code.npos)
      isExplained = comment != line.npos;
    else if (code[last] == ';' || code[last] == '{' || code[last] == '}')
      isExplained = false;
  }
}

}  // namespace

void checkHeroes() {
  const std::string net = engine::besideProgram("src/game/net");  // each game has one hero there
  for (const auto& entry : fs::recursive_directory_iterator(engine::besideProgram("src/game")))
    if (entry.path().extension() == ".cpp" && !entry.path().string().starts_with(net))
      readSource(entry.path());
}
