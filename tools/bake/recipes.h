#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

// A recipe for one picture or sound, with shared fields merged in, and colours as numbers.
struct Recipe {
  std::string name, group;  // group: a picture's atlas
  std::string fields;       // JSON
  std::string file;         // for error messages
};

/* Reads all manifests of a folder and of those in it. Each holds groups of entries:
   { "heads": { "*": {what all of the group share}, "warrior": {…}, … }, … }
   An entry with "like" starts from another one's fields. names.json gives names to colours and
   other values. "dyes" names colours for an entry, and entries that are like it may change them.
   Mistakes are reported together, as one exception.
   `stand`: the field that is the entry's own name when it has neither that nor "draw"; may be
   empty. */
std::vector<Recipe> readRecipes(const std::filesystem::path& folder, const std::string& stand);

}  // namespace bake
