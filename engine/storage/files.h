#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Reads and writes whole UTF-8 texts in the game's data folder. Paths cannot lead out of it.
namespace engine::files {

bool exists(std::string_view path);
std::optional<std::string> read(std::string_view path);  // a leading byte order mark is skipped
// Creates missing folders. Replaces the old file at the end, so a crash never leaves half a text.
bool write(std::string_view path, std::string_view text);
bool remove(std::string_view path);
// Also lists subfolders, alphabetically. In the pattern, "*" is any text and "?" one character.
std::vector<std::string> list(std::string_view folder, std::string_view pattern = "*");

// If the game has no data folder, this is a temporary one, deleted when the game ends.
const std::string& dataFolder();

std::string textOf(const std::string& file);  // in any folder; empty if there is none

// Called by the game when it starts and ends.
void open(const std::string& dataFolder);
void close();

}  // namespace engine::files
