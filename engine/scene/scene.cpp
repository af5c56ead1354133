/*
 * Keeps the list of open scenes and carries out the changes between them. Requests to load or
 * unload a scene are only recorded in `next`, `leaving` and `backgroundLoads`;
 * Lifecycle::changeScenes works through these in that order. Scenes end in two steps, first
 * `unload` for a whole batch, then `close` for each, which deletes it. The searches at the end
 * walk the same list plus `kept`, so they need beginScenes to have run and endScenes not yet.
 */
#include "engine/scene/scene.h"

#include "engine/assets/tree_loader.h"
#include "engine/core/time.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace scenes {

Event<Ref<Scene>> onLoaded, onUnloaded;
std::string lastResort;

namespace {

std::vector<Scene*> all;
// Not a member of `all`, so a scene change passes it by, and `find` and `endScenes` have to name
// it separately.
Scene* kept = nullptr;  // holds the objects that survive scene changes
Scene* current = nullptr;

std::string next;  // replaces all others at the end of the frame
std::vector<Scene*> leaving;

struct BackgroundLoad {
  std::string name;
  std::shared_ptr<Loading> state;
  std::vector<SceneObject*> roots;
  bool built = false;
};
std::vector<BackgroundLoad> backgroundLoads;

// Built roots belong to no scene until they are opened, so no closing scene would free them.
void dropBackgroundLoads() {
  for (BackgroundLoad& b : backgroundLoads)
    for (SceneObject* root : b.roots) TreeBuilder::discard(root);
  backgroundLoads.clear();
}

bool sameName(std::string_view a, std::string_view b) {
  // The characters are taken as unsigned because std::tolower is undefined for negative values.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](unsigned char x, unsigned char y) {
    return std::tolower(x) == std::tolower(y);
  });
}

// Throws before the callers have changed anything: after a wrong name, an earlier request in
// `next` still stands.
std::string fileName(std::string_view name) {
  if (!exists(name)) throw std::invalid_argument("there is no scene " + std::string(name));
  return TreeBuilder::sceneName(name);
}

}  // namespace

bool exists(std::string_view name) { return TreeBuilder::sceneExists(name); }
std::vector<std::string> names() { return TreeBuilder::sceneNames(); }

Ref<Scene> loaded(std::string_view name) {
  for (Scene* scene : all)
    if (sameName(scene->name(), name)) return Ref<Scene>(scene);
  return {};
}

void load(std::string_view name) {
  next = fileName(name);
  dropBackgroundLoads();  // they were meant for the scenes that end now
}

void cancelLoad() { next.clear(); }

std::shared_ptr<Loading> loadInBackground(std::string_view name) {
  backgroundLoads.push_back({fileName(name), std::make_shared<Loading>(), {}, false});
  return backgroundLoads.back().state;
}

void unload(const Ref<Scene>& scene) {
  // Each scene may be listed only once, since changeScenes deletes every entry.
  if (Scene* s = scene.get(); s && std::find(leaving.begin(), leaving.end(), s) == leaving.end())
    leaving.push_back(s);
}

Ref<Scene> active() { return Ref<Scene>(current); }
void setActive(const Ref<Scene>& scene) { current = &*scene; }

void keep(const Ref<SceneObject>& object) { move(object, Ref<Scene>(kept)); }
void move(const Ref<SceneObject>& object, const Ref<Scene>& scene) {
  if (object->parent())
    throw std::invalid_argument(object->name + " has a parent, which decides about its scene");
  Lifecycle::move(*object, nullptr, &*scene);
}

}  // namespace scenes

using namespace scenes;

bool scenes::isUnloading(const Ref<Scene>& scene) {
  return scene && Lifecycle::isUnloading(*scene);
}

Ref<Scene> scenes::create(std::string name) {
  return Ref<Scene>(&Lifecycle::makeScene(std::move(name)));
}

Scene& Lifecycle::makeScene(std::string name) {
  auto* scene = new Scene;
  scene->name_ = std::move(name);
  scene->loadedAt_ = time::now();
  all.push_back(scene);
  // After a full change the list was empty and `current` null, so the new scene becomes active; a
  // scene loaded in addition leaves the active one alone.
  if (!current) current = scene;
  return *scene;
}

Scene* Lifecycle::activeScene() { return current; }

void Lifecycle::beginScenes() {
  kept = new Scene;
  kept->name_ = "kept";
  makeScene("start");
}

// Listeners of onUnloaded no longer find the scene in the list, but can still read it, as it is
// deleted after them. If it was active, the oldest remaining scene takes over.
void Lifecycle::close(Scene& scene) {
  std::erase(all, &scene);
  if (current == &scene) current = all.empty() ? nullptr : all.front();
  onUnloaded(Ref<Scene>(&scene));
  delete &scene;
}

void Lifecycle::open(const std::string& name, const std::vector<SceneObject*>& roots) {
  Scene& scene = makeScene(name);
  enter(scene, roots);
  onLoaded(Ref<Scene>(&scene));
}

namespace {

std::vector<SceneObject*> build(const std::string& name) {
  std::vector<SceneObject*> roots;
  // `roots` stays empty if loading fails, and changeScenes takes an empty result as failure.
  guarded("loading a scene", nullptr, [&] { roots = TreeBuilder::loadScene(name); });
  return roots;
}

}  // namespace

bool Lifecycle::changeScenes() {
  bool built = false;
  if (!next.empty()) {
    // Emptied before any callback runs, so that a `load` called from one is kept for the next
    // call.
    std::string name = std::exchange(next, {});
    // A copy, because `close` erases from `all`.
    std::vector<Scene*> old = all;
    unload(old);
    for (Scene* scene : old) close(*scene);
    // Requests to unload the old scenes would now point to deleted ones.
    leaving.clear();
    std::vector<SceneObject*> roots = build(name);
    // If the substitute cannot be built either, a scene without objects is opened, so that there
    // is still an active one.
    if (roots.empty() && exists(lastResort)) roots = build(name = fileName(lastResort));
    open(name, roots);
    built = true;
  }
  // Taking the list out first lets callbacks ask for further unloads; those wait for the next
  // call.
  for (Scene* scene : std::exchange(leaving, {})) {
    unload({&scene, 1});
    close(*scene);
  }
  // A scene is built in one frame and opened in a later one.
  for (std::size_t i = 0; i < backgroundLoads.size(); ++i) {
    if (!backgroundLoads[i].built) {
      backgroundLoads[i].built = built = true;
      backgroundLoads[i].roots = build(backgroundLoads[i].name);
      // Progress goes from 0 to 0.9 here and to 1 once the scene is open.
      backgroundLoads[i].state->progress = 0.9f;
      if (!backgroundLoads[i].roots.empty()) continue;
      backgroundLoads[i].state->failed = backgroundLoads[i].state->done = true;
      // Stepping back makes up for the erased entry. At index 0 the unsigned value wraps around,
      // and the loop's ++i brings it back to 0.
      backgroundLoads.erase(backgroundLoads.begin() + std::ptrdiff_t(i--));
    } else if (backgroundLoads[i].state->activate) {
      // Taken out of the list before opening: a listener of onLoaded may call `load`, which would
      // otherwise discard roots that are already in the scene.
      BackgroundLoad ready = std::move(backgroundLoads[i]);
      backgroundLoads.erase(backgroundLoads.begin() + std::ptrdiff_t(i--));
      open(ready.name, ready.roots);
      ready.state->progress = 1;
      ready.state->done = true;
      built = true;
    }
  }
  return built;
}

void Lifecycle::endScenes() {
  std::vector<Scene*> old = all;
  old.push_back(kept);
  unload(old);
  for (Scene* scene : old) close(*scene);
  kept = nullptr;
  // Cleared only after closing, because callbacks may have made new requests; the events go last
  // since `close` still raises onUnloaded.
  next.clear();
  lastResort.clear();
  leaving.clear();
  dropBackgroundLoads();
  onLoaded.clear();
  onUnloaded.clear();
}

std::vector<SceneObject*> Lifecycle::find(const std::function<bool(const SceneObject&)>& wanted) {
  std::vector<SceneObject*> found;
  auto visit = [&](auto& self, SceneObject& o) -> void {
    // An inactive or isolated object hides its whole subtree.
    if (!o.activeInHierarchy_ || o.isolated_) return;
    if (wanted(o)) found.push_back(&o);
    for (SceneObject* child : o.children_) self(self, *child);
  };
  for (Scene* scene : all)
    for (SceneObject* root : scene->roots_) visit(visit, *root);
  for (SceneObject* root : kept->roots_) visit(visit, *root);
  std::sort(found.begin(), found.end(),
            [](const SceneObject* a, const SceneObject* b) { return a->id() < b->id(); });
  return found;
}

std::vector<Ref<SceneObject>> findByTag(std::string_view tag) {
  const std::vector<SceneObject*> found =
      Lifecycle::find([&](const SceneObject& o) { return o.tag == tag; });
  return {found.begin(), found.end()};
}

Ref<SceneObject> findByName(std::string_view name) {
  const std::vector<SceneObject*> found =
      Lifecycle::find([&](const SceneObject& o) { return o.name == name; });
  return Ref<SceneObject>(found.empty() ? nullptr : found.front());
}

}  // namespace engine
