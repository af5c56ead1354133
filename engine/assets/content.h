#pragma once

#include <memory>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/storage/json_values.h"

// How resources, templates and scenes are made from the files of content/.
//
// Two passes, so that templates and assets can name each other in rings: the first one makes the
// objects, the second one reads their fields. A base's text is applied first, then its own.
namespace engine::content {

struct Source {
  std::string file;  // as people know it: "content/Mobs/Rat.json"
  std::string text;
};

// The text of a resource's file; none when it has none or it is broken.
const Source* sourceOf(std::string_view path);
// Reads and checks a file once.
const Source* readSource(const std::string& file);

// While content is checked: terms in fields must have a text in the first language.
extern bool checksTerms;
// Then also: fields that the game never reads, which nobody should set in vain.
extern std::set<const Field*> unread;

void report(const Source& source, std::size_t at, std::string_view field, std::string message);

// One object whose fields are still to be read.
struct Job {
  Object* target;
  const Type* type;
  const Source* source;
  std::size_t at;      // of its JSON object
  SceneObject* scope;  // "#name" is looked for below it; none: in all of the scene
};

// What one file makes.
struct Build {
  std::vector<SceneObject*> roots;
  std::vector<Job> jobs;
  Asset* asset = nullptr;
  std::unordered_set<const void*> none;  // references that files set to null: nothing is bound
};

// First passes.
void buildObject(SceneObject& object, const Source& source, std::size_t at, SceneObject* scope,
                 Build& build);
enum class Holds : int { Template, Asset, Nothing };
Holds whatHolds(std::string_view path, const Type*& assetClass);
void buildAsset(Asset& asset, const Type& type, std::string_view path, Build& build);

// Second pass: now, or when the outermost load is done.
void finishLater(std::unique_ptr<Build> build);
void finishAll();

// Every unset reference of a component names the nearest object below that bears the field's name
// and has the class.
void bindByName(SceneObject& root, const std::unordered_set<const void*>& none);

}  // namespace engine::content
