#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

// One picture or sound of the manifests, complete: shared fields merged in, colours by number.
struct Recipe {
  std::string name, group;  // group: the atlas of a picture
  std::string fields;       // JSON
  std::string file;         // where it stands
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
