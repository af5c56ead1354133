#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whole UTF-8 texts in the game's data folder. Paths are relative to it and cannot leave it.
namespace engine::files {

const std::string& dataFolder();
bool exists(std::string_view path);
std::optional<std::string> read(std::string_view path);    // a leading byte order mark is skipped
bool write(std::string_view path, std::string_view text);  // beside it, then replaced
bool remove(std::string_view path);
std::vector<std::string> list(std::string_view folder,
                              std::string_view pattern);  // with subfolders

}  // namespace engine::files
