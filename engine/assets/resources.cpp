/*
 * Keeps an index of the content files and makes resources from them on demand. open() only lists
 * the files; the first request for an entry classifies it as asset or template, creates its object
 * and queues its build, and content::finishAll reads the fields before the outermost request
 * returns. Requests compare classes before creating anything where they can, since one name may
 * stand for several resources. The content functions and the scene part of TreeBuilder use the
 * same Index, which also caches the texts, and which open() empties together with the objects it
 * made.
 */
#include "engine/assets/resources.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "engine/assets/content.h"
#include "engine/assets/folder.h"
#include "engine/assets/tree_loader.h"
#include "engine/core/log.h"
#include "engine/core/types/fields.h"
#include "engine/physics/layers.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/storage/ascii.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"

namespace engine {

struct Assets {
  // The name is the last segment of the path: "Mobs/Rat" gives "Rat". It is taken before the path
  // is moved away.
  static void name(Asset& asset, std::string path) {
    asset.name = path.substr(path.rfind('/') + 1);
    asset.path_ = std::move(path);
  }
  static void count(Asset& asset) { asset.countHandles(); }
};

// For assets made outside the index. Counting is switched on before the first handle exists, so
// that none is missed. Assets of the index do not pass through here; Index::clear deletes them.
Ref<Asset> adoptAsset(Asset* made) {
  Assets::count(*made);
  return made;
}

Ref<Asset> cloneAsset(const Asset& model) {
  const Type& type = model.type();
  auto* copy = static_cast<Asset*>(type.makeObject());
  // The copy is held by a handle before its fields are filled. It gets the model's name but no
  // path, and pathOf finds no entry for it.
  Ref<Asset> held = adoptAsset(copy);
  copyFields(type, copy, &model);
  copy->name = model.name;
  return held;
}

ASSET(TextAsset, text)

namespace resources {

namespace {

// One resource and how far it has come. Classifying fills `source` and `type` while the state
// stays Unread; only make() creates the object and moves the state on. Missing is final until the
// index is cleared, so a broken file is not tried again.
struct Entry {
  std::string path, file;  // no file: added by registerAsset()
  const content::Source* source = nullptr;
  const Type* type = nullptr;  // for assets: their class
  std::string offered;         // class name, for entries from registerAsset()
  std::function<Asset*()> make;
  enum class State : int { Unread, Asset, Template, Missing } state = State::Unread;
  Object* object = nullptr;
};

// Being transparent, it lets the maps be searched with a string_view without building a string
// first.
struct Hash {
  using is_transparent = void;
  std::size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
};
template <class V>
using ByName = std::unordered_map<std::string, V, Hash, std::equal_to<>>;

struct Index {
  std::string folder;
  // Entries are held by pointer, since `named` and `owners` keep their addresses while the list
  // grows.
  std::vector<std::unique_ptr<Entry>> entries;  // by path
  ByName<std::vector<Entry*>> named;            // by whole path and by last segment
  std::map<std::string, std::string> scenes;    // lower-case name -> file
  // Also held by pointer: jobs and entries refer to a Source for as long as the index lives.
  ByName<std::unique_ptr<content::Source>> sources;
  std::unordered_map<const Object*, const Entry*> owners;
  std::vector<Mistake> mistakes;

  void clear() {
    // Only these two states have an object. A template is a whole tree and goes through
    // TreeBuilder, while an asset is deleted directly.
    for (const auto& e : entries) {
      if (e->state == Entry::State::Template)
        TreeBuilder::discard(static_cast<SceneObject*>(e->object));
      if (e->state == Entry::State::Asset) delete e->object;
    }
    *this = {};
  }
};

Index& index() {
  static Index* i = new Index;  // never deleted: its assets may use statics that end before it
  return *i;
}

// Returns the path trimmed, with plain slashes. `changed` holds the text if it had to be changed.
std::string_view normalisePath(std::string_view path, std::string& changed) {
  // The result is a view into either the argument or `changed`, so both must outlive it.
  path = texts::trimmed(path);
  if (path.find('\\') == path.npos) return path;
  changed = path;
  std::replace(changed.begin(), changed.end(), '\\', '/');
  return changed;
}

void add(std::unique_ptr<Entry> entry) {
  Index& all = index();
  Entry* e = entry.get();
  // "Mobs/Rat" can be found as "Mobs/Rat" and as "Rat". A path without a slash is its own last
  // segment and is listed once.
  std::string_view last = std::string_view(e->path).substr(e->path.rfind('/') + 1);
  all.named[e->path].push_back(e);
  if (last.size() != e->path.size()) all.named[std::string(last)].push_back(e);
  all.entries.push_back(std::move(entry));
}

// Finds out whether the file is an asset, and of which class, or a template.
void classify(Entry& e) {
  // Does its work once. Entries from registerAsset() have nothing to read, so their class stays
  // unknown until they are made.
  if (e.state != Entry::State::Unread || e.type || e.make || e.source) return;
  // Any other file becomes a TextAsset, without being read yet.
  if (!e.file.ends_with(".json")) {
    e.type = Type::find(typeid(TextAsset));
    return;
  }
  e.source = content::readSource(e.file);
  if (!e.source || content::contentKind(e.path, e.type) == content::Holds::Nothing)
    e.state = Entry::State::Missing;
}

// Creates the object the first time and does nothing afterwards. The fields are only queued, so
// whoever calls this must call content::finishAll before handing the object out.
void make(Entry& e) {
  classify(e);
  if (e.state != Entry::State::Unread) return;
  Index& all = index();
  if (e.make || e.type) {
    Asset* asset = e.make ? e.make() : static_cast<Asset*>(e.type->makeObject());
    e.state = asset ? Entry::State::Asset : Entry::State::Missing;
    e.object = asset;
    if (!asset) return;
    Assets::name(*asset, e.path);
    all.owners[asset] = &e;
    if (e.source) {
      auto build = std::make_unique<content::Build>();
      content::buildAsset(*asset, *e.type, e.path, *build);
      content::finishLater(std::move(build));
    } else if (auto* text = dynamic_cast<TextAsset*>(asset); text && !e.make) {
      text->text = files::textOf(e.file);
    }
  } else {
    SceneObject* root = TreeBuilder::make(nullptr);
    // Named before building, so that a base does not name it after itself, and once more
    // afterwards, as the file may contain a "name".
    root->name = e.path.substr(e.path.rfind('/') + 1);
    e.state = Entry::State::Template;
    e.object = root;
    all.owners[root] = &e;
    auto build = std::make_unique<content::Build>();
    // The root is its own scope: "#door" in a template never leads out of it.
    content::buildObject(*root, *e.source, 0, root, *build);
    root->name = e.path.substr(e.path.rfind('/') + 1);
    // Marked only now, when the whole tree below the root exists.
    TreeBuilder::markTemplate(*root);
    build->roots.push_back(root);
    content::finishLater(std::move(build));
  }
}

// Tells the truth only after classify(), which reads the source and looks for a class.
bool isTemplate(const Entry& e) { return !e.type && !e.make && e.source; }

// Returns the resource, or the component of this class on a template's root.
Object* asInstanceOf(Entry& e, std::string_view className) {
  bool any = className == "engine::Object";
  bool wantsTemplate = className == "engine::SceneObject";
  classify(e);
  // The class of an asset file is known from its text, so a mismatch is settled without making the
  // asset.
  if (e.type && !any && (wantsTemplate || !e.type->derivesFrom(className))) return nullptr;
  // Building templates is slow, so it is avoided if the wanted class is an asset.
  if (const Type* wanted = isTemplate(e) && !any ? Type::find(className) : nullptr;
      wanted && wanted->derivesFrom("engine::Asset"))
    return nullptr;
  make(e);
  if (!e.object) return nullptr;
  // A registered asset has no known type before it is made. It is therefore made whatever class is
  // wanted, and its real class is checked here.
  if (e.state == Entry::State::Asset)
    return any || (!wantsTemplate && derivesFrom(typeid(*e.object), className)) ? e.object
                                                                                : nullptr;
  if (any || wantsTemplate) return e.object;
  // Only the components of the root are considered, not those of its children.
  for (Component* c : static_cast<SceneObject*>(e.object)->components())
    if (derivesFrom(typeid(*c), className)) return c;
  return nullptr;
}

// Tries all entries of that name in the order they were added. The class decides between them, so
// a template and an asset can both be called "Rat".
Object* search(std::string_view path, std::string_view className) {
  auto named = index().named.find(path);
  if (named == index().named.end()) return nullptr;
  for (Entry* e : named->second)
    if (Object* found = asInstanceOf(*e, className)) return found;
  return nullptr;
}

}  // namespace

void open(const std::string& contentFolder) {
  namespace fs = std::filesystem;
  Index& all = index();
  // This also drops what registerAsset() has added, so assets must be registered after opening.
  all.clear();
  all.folder = contentFolder;
  std::vector<std::string> files;
  // With an error code the iterator does not throw. If the folder cannot be read, the index stays
  // empty.
  std::error_code error;
  for (fs::recursive_directory_iterator f(contentFolder, error), end; f != end; f.increment(error))
    if (f->is_regular_file(error) && f->path().extension() != ".md")  // guides for authors
      files.push_back(f->path().generic_string());
  // The file system lists files in no fixed order. Sorting makes it the same everywhere which of
  // two equal names is found first.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files) {
    // "content/Mobs/Rat.json" becomes "Mobs/Rat.json", and without its ending the resource path
    // "Mobs/Rat".
    std::string path = file.substr(contentFolder.size() + (contentFolder.ends_with('/') ? 0 : 1));
    std::size_t slash = path.find('/');
    std::string folder = path.substr(0, slash);
    std::string name = path.substr(0, path.rfind('.'));
    // The main folder has settings of the engine. The other folders skipped here are read
    // elsewhere.
    if (slash == path.npos || folder == "art" || folder == "sounds" || folder == "texts") continue;
    if (folder == "scenes") {
      // The key has neither folder nor capitals, so "scenes/a/Cellar" and "scenes/b/cellar"
      // collide. The first in order is kept.
      if (!all.scenes.emplace(ascii::lower(name.substr(name.rfind('/') + 1)), file).second)
        report({file, 1, "", "another scene has the same name"});
      continue;
    }
    auto entry = std::make_unique<Entry>();
    entry->path = name;
    entry->file = file;
    add(std::move(entry));
  }
}

void registerAsset(std::string path, std::string_view className, std::function<Asset*()> make) {
  auto entry = std::make_unique<Entry>();
  entry->path = std::move(path);
  entry->offered = className;
  entry->make = std::move(make);
  add(std::move(entry));
}

Ref<Object> findObject(std::string_view path, std::string_view className) {
  std::string changed;
  path = normalisePath(path, changed);
  Object* found = search(path, className);
  std::size_t slash = path.rfind('/');
  // If the folder is wrong, the last segment may still lead there: "Beasts/Rat" finds "Mobs/Rat"
  // when there is no such path.
  if (!found && slash != path.npos) found = search(path.substr(slash + 1), className);
  // Completes the fields before returning. In a call from within the second pass this does
  // nothing, and the object is completed later by the outer loop.
  content::finishAll();
  return Ref<Object>(found);
}

std::vector<Ref<Object>> allOf(std::string_view className) { return allIn("", className); }

std::vector<Ref<Object>> allIn(std::string_view folder, std::string_view className) {
  std::vector<Ref<Object>> found;
  // Counts by index instead of using iterators, which stay valid only as long as making an entry
  // adds no further ones.
  for (std::size_t i = 0; i < index().entries.size(); ++i)
    if (Entry& entry = *index().entries[i]; entry.path.starts_with(folder))
      if (Object* o = asInstanceOf(entry, className)) found.push_back(Ref<Object>(o));
  content::finishAll();
  return found;
}

// Only looks at names. A file that turns out to be broken exists as well.
bool exists(std::string_view path) {
  std::string changed;
  path = normalisePath(path, changed);
  return index().named.contains(path) || index().named.contains(path.substr(path.rfind('/') + 1));
}

std::string pathOf(const Object& resource) {
  const Object* object = &resource;
  // For a component, the object that carries it is looked up. Only roots of templates are listed
  // as owners, so an object further down gives an empty path.
  if (auto* component = dynamic_cast<const Component*>(object)) object = &component->object();
  auto owner = index().owners.find(object);
  return owner == index().owners.end() ? std::string() : owner->second->path;
}

const std::vector<Mistake>& mistakes() { return index().mistakes; }

void report(Mistake mistake) {
  // The text of a template is read again for each template based on it.
  for (const Mistake& m : index().mistakes)
    if (m == mistake) return;
  log::error(mistake.file + ":" + std::to_string(mistake.line) + ": " + mistake.field +
             (mistake.field.empty() ? "" : ": ") + mistake.message);
  index().mistakes.push_back(std::move(mistake));
}

// Reports resources that share their last segment, by which only one of them could be found.
static void checkNames() {
  for (const auto& [name, named] : index().named)
    for (std::size_t i = 0; i < named.size(); ++i)
      for (std::size_t j = i + 1; j < named.size(); ++j) {
        const Entry &a = *named[i], &b = *named[j];
        // Relies on checkAll having made the files first. Entries that failed have no object and
        // are left out, and an asset does not compete with a template.
        if (a.state != b.state || b.file.empty() || !a.object) continue;
        // Assets of different classes may share a name, since search() tells them apart by class.
        if (a.state == Entry::State::Asset && typeid(*a.object) != typeid(*b.object)) continue;
        report({b.file, 1, "", "\"" + a.path + "\" has the same name"});
      }
}

// Loads everything that has a file, so that each mistake is reported on the way. Terms are checked
// while fields are read, so the flag and the texts must be ready before the first build is
// finished. Scenes are loaded only to be read, and then discarded.
const std::vector<Mistake>& checkAll() {
  content::checksTerms = true;
  texts::readAll();
  for (std::size_t i = 0; i < index().entries.size(); ++i)
    if (Entry& e = *index().entries[i]; !e.file.empty()) make(e);
  content::finishAll();
  checkNames();
  for (const auto& [name, file] : index().scenes)
    for (SceneObject* root : TreeBuilder::loadScene(name)) TreeBuilder::discard(root);
  content::checksTerms = false;
  return mistakes();
}

}  // namespace resources

namespace content {

// Turns the position in the text into a line number, so the source must still hold its text.
void report(const Source& source, std::size_t at, std::string_view field, std::string message) {
  resources::report(
      {source.file, json::lineOf(source.text, at), std::string(field), std::move(message)});
}

const Source* readSource(const std::string& file) {
  auto& sources = resources::index().sources;
  // A broken file stays in the cache with an empty text. It gives null again without being read or
  // reported a second time.
  if (auto known = sources.find(file); known != sources.end())
    return known->second->text.empty() ? nullptr : known->second.get();
  std::unique_ptr<Source>& source = sources[file];
  source = std::make_unique<Source>();
  source->file = file;
  source->text = files::textOf(file);
  // The whole text is parsed once here. Later readers of the same source can then walk it without
  // handling syntax errors.
  try {
    json::Reader reader(source->text, json::Reader::Dialect::Commented);
    if (reader.peek() != json::Token::Object) reader.fail("an object was expected");
    reader.skip();
    reader.finish();
    return source.get();
  } catch (const json::Error& e) {
    // Reported before the text is cleared, because the line number is counted in it.
    report(*source, e.at, "", e.what());
    source->text.clear();
    return nullptr;
  }
}

const Source* sourceOf(std::string_view path) {
  std::string changed;
  path = resources::normalisePath(path, changed);
  // The whole path comes first, then the last segment. The first JSON entry decides: if it is
  // broken, the result is null and no other is tried.
  for (std::string_view name : {path, path.substr(path.rfind('/') + 1)})
    if (auto named = resources::index().named.find(name); named != resources::index().named.end())
      for (resources::Entry* e : named->second)
        if (e->file.ends_with(".json")) return readSource(e->file);
  return nullptr;
}

// Follows "base" from file to file until one has an "is", which makes it an asset of that class.
// If the chain ends without one, it is a template. A derived asset thus need not repeat its class.
Holds contentKind(std::string_view path, const Type*& assetClass) {
  std::string next(path);
  const Source* above = nullptr;
  std::size_t named = 0;
  // The limit ends a ring of bases. Such a ring without a class counts as a template, and
  // buildObject reports it when its nesting grows too deep.
  for (int depth = 0; depth < 64 && !next.empty(); ++depth) {
    const Source* source = sourceOf(next);
    if (!source) {
      // The mistake belongs to the file that names the base, at that member. For the first file
      // there is none above it.
      if (above) report(*above, named, "base", "there is no \"" + next + "\" to build on");
      return Holds::Nothing;
    }
    above = source;
    json::Reader in(source->text, json::Reader::Dialect::Commented);
    std::string_view name;
    next.clear();
    in.beginObject();
    while (in.member(name)) {
      std::size_t at = in.position();
      if (name == "is" && in.peek() == json::Token::Text) {
        std::string className(in.text());
        assetClass = Type::find(className);
        if (assetClass && assetClass->kind == Type::Kind::Asset && assetClass->make)
          return Holds::Asset;
        report(*source, at, "is", "there is no asset class \"" + className + "\"");
        return Holds::Nothing;
      }
      if (name == "base" && in.peek() == json::Token::Text) {
        next = in.text();
        named = at;
      } else {
        in.skip();
      }
    }
  }
  return Holds::Template;
}

}  // namespace content

// Capitals do not matter, as the keys are lower-case. An unknown scene gives an empty text, on
// which sceneName and sceneExists rely.
std::string TreeBuilder::sceneFile(std::string_view name) {
  auto& scenes = resources::index().scenes;
  auto scene = scenes.find(ascii::lower(name));
  return scene == scenes.end() ? std::string() : scene->second;
}

std::string TreeBuilder::sceneName(std::string_view name) {
  // Gives the name as the file spells it: "CELLAR" becomes "Cellar" if the file is Cellar.json.
  return std::filesystem::path(sceneFile(name)).stem().string();
}

bool TreeBuilder::sceneExists(std::string_view name) { return !sceneName(name).empty(); }

std::vector<std::string> TreeBuilder::sceneNames() {
  std::vector<std::string> names;
  for (const auto& [key, file] : resources::index().scenes) names.push_back(sceneName(key));
  return names;
}

// An unknown name throws, while a broken file has already been reported and gives no objects. The
// caller receives the roots and must discard them when done.
std::vector<SceneObject*> TreeBuilder::loadScene(std::string_view name) {
  const std::string file = sceneFile(name);
  if (file.empty()) throw std::invalid_argument("there is no scene \"" + std::string(name) + "\"");
  const content::Source* source = content::readSource(file);
  if (!source) return {};
  auto build = std::make_unique<content::Build>();
  json::Reader in(source->text, json::Reader::Dialect::Commented);
  std::string_view member;
  in.beginObject();
  while (in.member(member)) {
    std::size_t at = in.position();
    if (member != "objects" || in.peek() != json::Token::List) {
      content::report(*source, at, member, "a scene is {\"objects\": [ … ]}");
      in.skip();
      continue;
    }
    in.beginList();
    while (in.element()) {
      build->roots.push_back(make(nullptr));
      // Without a scope, "#door" may be anywhere in the scene. All roots exist before the first
      // field is read, so an object can also refer to one further down in the file.
      content::buildObject(*build->roots.back(), *source, in.position(), nullptr, *build);
      // buildObject has read the entry with its own reader, so this one still stands before it.
      in.skip();
    }
  }
  // Copied, because finishAll destroys the build.
  std::vector<SceneObject*> roots = build->roots;
  content::finishLater(std::move(build));
  content::finishAll();
  return roots;
}

// Opening the resources only lists files. Layer names and texts are in place before the first
// object is built.
void steps::openContent() {
  const std::string& folder = Game::current()->options().content;
  layers::open(folder);
  resources::open(folder);
  texts::open(folder);
}

}  // namespace engine
