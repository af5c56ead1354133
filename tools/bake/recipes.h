#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

// One picture or sound of the manifests, complete: shared fields merged in, colours by number.
struct Recipe {
  std::string name, group;  // group: the atlas of a picture, the folder of a sound
  std::string fields;       // JSON
  std::string file;         // where it stands
};

/* Reads all manifests of a folder. Each holds groups of entries:
   { "heads": { "*": {what all of the group share}, "warrior": {…}, … }, … }
   An entry with "like" starts from another one's fields. What has neither "draw" nor "icon" is the
   icon of its own name. colours.json names colours. Mistakes are
   reported together, as one exception. */
std::vector<Recipe> readRecipes(const std::filesystem::path& folder);

}  // namespace bake
