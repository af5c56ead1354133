#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whole UTF-8 texts in the game's data folder. Paths are relative to it and cannot leave it.
namespace engine::files {

bool exists(std::string_view path);
std::optional<std::string> read(std::string_view path);  // a leading byte order mark is skipped
// Beside the old file, then in its place: never half a text. Missing folders are made.
bool write(std::string_view path, std::string_view text);
bool remove(std::string_view path);
// With subfolders, in the order of the alphabet. In the pattern "*" is any text, "?" one character.
std::vector<std::string> list(std::string_view folder, std::string_view pattern = "*");

// Without one, a temporary folder that lasts as long as the game.
const std::string& dataFolder();

std::string textOf(const std::string& file);  // in any folder; empty: there is none

// Called by the game as it begins and ends.
void open(const std::string& dataFolder);
void close();

}  // namespace engine::files
