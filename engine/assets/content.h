#pragma once

#include <memory>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/storage/json_values.h"

// Builds resources, templates and scenes from the files in content/.
//
// This takes two passes, so that templates and assets can refer to each other in circles: the first
// creates the objects, the second reads their fields, starting with those of the base.
namespace engine::content {

struct Source {
  std::string file;  // for messages: "content/Mobs/Rat.json"
  std::string text;
};

// Returns the text of a resource's file, or null if there is none or it is broken.
const Source* sourceOf(std::string_view path);
// Reads and checks a file, which is then kept.
const Source* readSource(const std::string& file);

// True while content is being checked: terms in fields must then have a text in the first language.
extern bool checksTerms;
// Also for the checker: fields that the game never reads, so that content must not set them.
extern std::set<const Field*> unread;

void report(const Source& source, std::size_t at, std::string_view field, std::string message);

// An object whose fields are still to be read.
struct Job {
  Object* target;
  const Type* type;
  const Source* source;
  std::size_t at;      // of its JSON object
  SceneObject* scope;  // "#name" refers to an object below it; null: to one anywhere in the scene
};

// The results of the first pass for one file.
struct Build {
  std::vector<SceneObject*> roots;
  std::vector<Job> jobs;
  Asset* asset = nullptr;
  std::unordered_set<const void*> none;  // references set to null in files, which bindByName skips
};

// First pass: creates the objects, and lists those whose fields the second pass reads.
void buildObject(SceneObject& object, const Source& source, std::size_t at, SceneObject* scope,
                 Build& build);
enum class Holds : int { Template, Asset, Nothing };
Holds contentKind(std::string_view path, const Type*& assetClass);
void buildAsset(Asset& asset, const Type& type, std::string_view path, Build& build);

// Second pass: runs at once, or when the outermost load is complete.
void finishLater(std::unique_ptr<Build> build);
void finishAll();

// Sets each empty reference of a component to the nearest object below with its name and class.
void bindByName(SceneObject& root, const std::unordered_set<const void*>& none);

}  // namespace engine::content
