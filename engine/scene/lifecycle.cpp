/*
 * Moves scene objects and their components through their lives, from creation through activity to
 * deletion, and makes the callbacks on the way. Activating a tree calls `created` and `enabled`;
 * newcomers then wait for startNew, which calls `started` and enters them in the call lists that
 * the passes of a frame run through. Destroying only hides a tree and queues it; freeDestroyed
 * later makes the last callbacks and deletes. Because callbacks may change anything, the stage
 * flags are checked again before each call, and memory is freed only after a whole round of
 * endings.
 */
#include "engine/scene/lifecycle.h"

#include "engine/core/routine_task.h"
#include "engine/physics/moved.h"

namespace engine {

namespace {

// Order numbers only grow. A parent's number stays below those of its children, which is what puts
// parents first in the passes.
std::uint32_t lastOrder = 0;

// Components that wait for `started`, in the order in which they were enabled.
std::vector<Component*> newcomers;

// Compares classes alone, so it needs a stable sort to keep the tree order among components of
// equal rank.
struct ByClass {
  bool operator()(const Component* a, const Component* b) const {
    return a->type().createdOrder < b->type().createdOrder;
  }
};

}  // namespace

// The components that get one of the callbacks of a frame. tidyCalls removes disabled ones.
struct Lifecycle::CallList {
  // `all` is what a pass runs through; `added` collects newcomers in any order until the next
  // merge, so callbacks can enable components without disturbing the loop.
  std::vector<Component*> all, added;

  // Services first, then parents before children, then as in the file.
  static bool before(const Component* a, const Component* b) {
    int classA = a->type_->frameOrder, classB = b->type_->frameOrder;
    if (classA != classB) return classA < classB;
    if (a->object_ != b->object_) return a->object_->order_ < b->object_->order_;
    return a->id() < b->id();
  }
  void merge() {
    if (added.empty()) return;
    std::sort(added.begin(), added.end(), before);
    std::size_t old = all.size();
    all.insert(all.end(), added.begin(), added.end());
    added.clear();
    // If the old part ends with order 9 and the new one begins with 10, appending was enough. If
    // it begins with 5, the two sorted halves must be merged.
    if (old && before(all[old], all[old - 1]))
      std::inplace_merge(all.begin(), all.begin() + std::ptrdiff_t(old), all.end(), before);
  }
  template <class Call>
  void run(const char* name, Call call) {
    merge();
    // The flags are read just before each call, since an earlier callback in this pass may have
    // disabled or destroyed the component.
    for (std::size_t i = 0; i < all.size(); ++i)
      if (Component* c = all[i]; Lifecycle::getsCallbacks(*c)) guarded(name, c, [&] { call(*c); });
  }
};

namespace {

Lifecycle::CallList frames, lateFrames, physicsSteps;
bool untidy = false, misordered = false;

}  // namespace

// --- Trees ---

SceneObject::SceneObject() : order_(++lastOrder) {}
SceneObject::~SceneObject() {
  // Children are not deleted here: each ended object has its own entry in the list that `free`
  // works through.
  for (Component* c : components_) delete c;
}

SceneObject& Lifecycle::make(std::string name) {
  auto* object = new SceneObject;
  object->name = std::move(name);
  return *object;
}

Component& Lifecycle::make(SceneObject& object, const Type& type) {
  if (!type.make || type.kind != Type::Kind::Component)
    throw std::logic_error("no component can be made of " + std::string(type.name));
  auto* component = static_cast<Component*>(type.makeObject());
  component->object_ = &object;
  object.components_.push_back(component);
  component->attached();
  // Components of templates stay unlisted until setScene brings their object into a scene.
  if (object.scene_) list(*component);
  // A component added to an object that is already ending must not start a life of its own, so it
  // counts as destroyed from the outset.
  if (object.life_ != SceneObject::Life::Lives) {
    component->stage_ = Gone;
    component->expireRefs();
  }
  return *component;
}

void Lifecycle::detach(SceneObject& o) {
  std::vector<SceneObject*>* all = o.siblings();
  if (!all) return;
  // Backwards, because most objects that are removed are young.
  auto found = std::find(all->rbegin(), all->rend(), &o);
  // For siblings A, B, C and a search for B, base() points at C, so the element before it is
  // erased. An object that was detached earlier is simply not found.
  if (found != all->rend()) all->erase(found.base() - 1);
}

void Lifecycle::setScene(SceneObject& o, Scene* scene) {
  // Only the first scene lists the components. A move from one scene to another keeps their
  // places, because the class lists span all scenes.
  if (!o.scene_)
    for (Component* c : o.components_) list(*c);
  o.scene_ = scene;
  for (SceneObject* child : o.children_) setScene(*child, scene);
}

void Lifecycle::setIsolated(SceneObject& o, bool byParent) {
  bool now = o.isolatedHere_ || byParent;
  // The children's flags derive from this one, so an unchanged flag means that nothing below can
  // change either.
  if (now == o.isolated_) return;
  o.isolated_ = now;
  for (SceneObject* child : o.children_) setIsolated(*child, now);
}

// Parents are called before their children, even if they are younger. So the tree is renumbered.
void Lifecycle::renumber(SceneObject& o) {
  o.order_ = ++lastOrder;
  for (SceneObject* child : o.children_) renumber(*child);
}

void Lifecycle::move(SceneObject& o, SceneObject* parent, Scene* scene) {
  if (parent && parent->isBelow(o))
    throw std::invalid_argument(o.name + " cannot lie below itself");
  if (o.life_ == SceneObject::Life::Over) return;
  // A parent's scene overrides the one passed in, so a tree cannot span two scenes.
  if (parent) scene = parent->scene_;
  if (o.scene_ && !scene)
    throw std::invalid_argument(o.name + " lives in a scene and cannot become part of a template");

  detach(o);
  o.parent_ = parent;
  if (std::vector<SceneObject*>* all = parent  ? &parent->children_
                                       : scene ? &scene->roots_
                                               : nullptr)
    all->push_back(&o);
  if (scene != o.scene_) setScene(o, scene);
  // Moving a destroyed object below a living parent, or to the top level, rescues it. Its entry in
  // `graves` remains, but freeDestroyed skips it because it is no longer Dying.
  if (o.life_ == SceneObject::Life::Dying &&
      (!parent || parent->life_ == SceneObject::Life::Lives)) {
    show(o);
    revive(o);
  }
  // An object with order 5 moved below a parent with 8 gets a new number above both, and its
  // children higher ones still. The call lists are sorted again in tidyCalls.
  if (parent && parent->order_ > o.order_) {
    renumber(o);
    misordered = true;
  }
  setIsolated(o, parent && parent->isolated_);
  if (o.placeWatched_ && parent) parent->watchPlace();
  o.placeChanged();

  if (o.life_ != SceneObject::Life::Lives) return;
  // An object without a scene is never active, so templates get no callbacks from a move.
  bool active = o.active_ && scene && (!parent || parent->activeInHierarchy_);
  SceneObject* self = &o;
  // Only a change counts: moving between two active parents calls neither `disabled` nor
  // `enabled`.
  if (active && !o.activeInHierarchy_) activate({&self, 1});
  if (!active && o.activeInHierarchy_) deactivate(o);
}

void Lifecycle::enter(Scene& scene, const std::vector<SceneObject*>& roots) {
  scene.roots_.insert(scene.roots_.end(), roots.begin(), roots.end());
  // All roots join the scene before the first callback, so `created` can already find objects
  // under any of them.
  for (SceneObject* root : roots) setScene(*root, &scene);
  std::vector<SceneObject*> active;
  for (SceneObject* root : roots)
    if (root->active_) active.push_back(root);
  activate(active);
}

// --- Activity ---

namespace {

template <class Visit>
void walk(SceneObject& o, Visit visit) {
  // Returning false from the visitor skips the whole subtree.
  if (!visit(o)) return;
  for (SceneObject* child : o.children()) walk(*child, visit);
}

}  // namespace

void Lifecycle::activate(std::span<SceneObject* const> roots) {
  std::vector<Component*> parts;
  for (SceneObject* root : roots)
    walk(*root, [&](SceneObject& o) {
      if (!o.active_) return false;
      // The whole tree is marked active before `wake` makes the first callback, so callbacks see
      // the final state.
      o.activeInHierarchy_ = true;
      parts.insert(parts.end(), o.components_.begin(), o.components_.end());
      return true;
    });
  wake(parts);
}

// The callbacks may disable, move and destroy components that are still in the list.
void Lifecycle::wake(std::vector<Component*>& parts) {
  if (!std::is_sorted(parts.begin(), parts.end(), ByClass()))
    std::stable_sort(parts.begin(), parts.end(), ByClass());
  // Two passes, so that each `enabled` can rely on `created` having been called for the whole
  // batch. Components that were created in an earlier activation skip the first pass and only get
  // `enabled` again.
  for (Component* c : parts) {
    if (c->stage_ & (Created | Gone) || !c->object_->activeInHierarchy_) continue;
    c->stage_ |= Created;
    guarded("created", c, [c] { c->created(); });
  }
  for (Component* c : parts) switchOn(*c);
}

void Lifecycle::switchOn(Component& c) {
  if (c.stage_ & (On | Gone | Ends) || !(c.stage_ & Created) || !c.isActiveAndEnabled()) return;
  c.stage_ |= On;
  guarded("enabled", &c, [&c] { c.enabled(); });
  // `enabled` may itself have disabled or destroyed the component.
  if (!getsCallbacks(c)) return;
  // Once started, a component goes straight back to the call lists. Otherwise it queues for
  // `started`; Waits keeps it from queueing twice if it is disabled and enabled again before then.
  if (c.stage_ & Started) {
    listCalls(c);
  } else if (!(c.stage_ & Waits)) {
    c.stage_ |= Waits;
    newcomers.push_back(&c);
  }
}

void Lifecycle::switchOff(Component& c) {
  if (!getsCallbacks(c)) return;
  // Cleared before the callback, so that switching off again from inside `disabled` does nothing.
  // The call lists keep the component until tidyCalls, since a pass may be running through them.
  c.stage_ &= std::uint8_t(~On);
  if (c.stage_ & Listed) untidy = true;
  guarded("disabled", &c, [&c] { c.disabled(); });
}

void Lifecycle::deactivate(SceneObject& root) {
  std::vector<Component*> parts;
  walk(root, [&](SceneObject& o) {
    if (!o.activeInHierarchy_) return false;
    // The whole tree is marked inactive first, and only then do the callbacks run.
    o.activeInHierarchy_ = false;
    parts.insert(parts.end(), o.components_.begin(), o.components_.end());
    return true;
  });
  for (Component* c : parts) {
    if (c->object_->activeInHierarchy_) continue;  // enabled again by one of these callbacks
    RoutineTask::stopAll(*c);
    switchOff(*c);
  }
}

// --- Passes of a frame ---

void Lifecycle::listCalls(Component& c) {
  // The flag stands for all three lists. A component that is disabled and enabled again before
  // tidyCalls still has its entries and must not get second ones.
  if (c.stage_ & Listed) return;
  const Type::Callbacks& calls = c.type_->callbacks;
  if (!calls.frame && !calls.lateFrame && !calls.physicsStep) return;
  c.stage_ |= Listed;
  if (calls.frame) frames.added.push_back(&c);
  if (calls.lateFrame) lateFrames.added.push_back(&c);
  if (calls.physicsStep) physicsSteps.added.push_back(&c);
}

void Lifecycle::tidyCalls() {
  // `added` needs no sorting here, because merge sorts it anyway.
  if (misordered)
    for (CallList* l : {&frames, &lateFrames, &physicsSteps})
      std::sort(l->all.begin(), l->all.end(), CallList::before);
  misordered = false;
  if (!untidy) return;
  untidy = false;
  std::vector<Component*> off;
  auto isOff = [&](Component* c) {
    if (c->stage_ & On) return false;
    off.push_back(c);
    return true;
  };
  for (CallList* l : {&frames, &lateFrames, &physicsSteps}) {
    std::erase_if(l->all, isOff);
    std::erase_if(l->added, isOff);
  }
  // Only now may listCalls enter these components again.
  for (Component* c : off) c->stage_ &= std::uint8_t(~Listed);
}

// Components that are created or enabled meanwhile wait for the next pass.
void Lifecycle::startNew() {
  if (newcomers.empty()) return;
  std::vector<Component*> now;
  now.swap(newcomers);
  std::stable_sort(now.begin(), now.end(), [](const Component* a, const Component* b) {
    int classA = a->type().startedOrder, classB = b->type().startedOrder;
    if (classA != classB) return classA < classB;
    if (a->object_ != b->object_) return a->object_->order_ < b->object_->order_;
    return a->id() < b->id();
  });
  for (Component* c : now) {
    // It keeps Waits and stays queued; once its end is final, `free` drops it from the queue.
    if (c->stage_ & Gone) {  // it may yet be revived
      newcomers.push_back(c);
      continue;
    }
    c->stage_ &= std::uint8_t(~Waits);
    // A component that is disabled at this moment leaves the queue without `started`; enabling it
    // queues it again.
    if (!getsCallbacks(*c)) continue;
    c->stage_ |= Started;
    // Listed before the callback, so that a component disabling itself in `started` is noticed as
    // untidy and removed.
    listCalls(*c);
    guarded("started", c, [c] { c->started(); });
  }
}

void Lifecycle::frame() {
  frames.run("frame", [](Component& c) { c.frame(); });
}
void Lifecycle::lateFrame() {
  lateFrames.run("lateFrame", [](Component& c) { c.lateFrame(); });
}
void Lifecycle::physicsStep() {
  physicsSteps.run("physicsStep", [](Component& c) { c.physicsStep(); });
}

namespace {

std::vector<Component*> listeners() {
  // This is a copy, so the callbacks may create and destroy components while it is being worked
  // through.
  std::vector<Component*> all = componentsOf(typeid(Component), SceneObject::Inactive::Skip);
  std::stable_sort(all.begin(), all.end(), ByClass());
  return all;
}

}  // namespace

void Lifecycle::focusChanged(bool hasFocus) {
  for (Component* c : listeners())
    if (getsCallbacks(*c)) guarded("focusChanged", c, [&] { c->focusChanged(hasFocus); });
}
void Lifecycle::quitting() {
  for (Component* c : listeners())
    if (getsCallbacks(*c)) guarded("quitting", c, [c] { c->quitting(); });
}

// --- Ends ---

void Lifecycle::hide(SceneObject& o) {
  // References to the whole tree expire at once, although the memory stays until freeDestroyed.
  o.expireRefs();
  if (o.life_ == SceneObject::Life::Lives) o.life_ = SceneObject::Life::Dying;
  for (Component* c : o.components_) {
    c->stage_ |= Gone;
    c->expireRefs();
  }
  for (SceneObject* child : o.children_) hide(*child);
}

void Lifecycle::show(SceneObject& o) {
  // Restores the references only. The components stay Gone, so they get nothing but their last
  // callbacks unless `revive` follows.
  o.restoreRefs();
  for (Component* c : o.components_) c->restoreRefs();
  for (SceneObject* child : o.children_) show(*child);
}

void Lifecycle::revive(SceneObject& o) {
  o.life_ = SceneObject::Life::Lives;
  // On is left as it was, so a revived component carries on without a second `enabled`.
  for (Component* c : o.components_) c->stage_ &= std::uint8_t(~Gone);
  for (SceneObject* child : o.children_) revive(*child);
}

namespace {

// Roots of destroyed trees, and components removed singly. Both wait here for freeDestroyed.
std::vector<SceneObject*> graves;
std::vector<Component*> removed;

}  // namespace

void Lifecycle::destroy(SceneObject& o) {
  // Destroying twice, or destroying something below a destroyed object, has no further effect.
  if (o.life_ != SceneObject::Life::Lives) return;
  detach(o);  // parent_ stays set: the object's own code may still ask for its position
  hide(o);
  graves.push_back(&o);
  if (o.placeWatched_ && o.scene_) physicsMoved(o);
}

bool Lifecycle::canRunRoutines(const Component& c) {
  const SceneObject& o = *c.object_;
  return o.activeInHierarchy_ && !(c.stage_ & (Gone | Ends)) && !o.scene_->unloading_;
}

void Lifecycle::end(Component& c) {
  if (c.stage_ & Ends) return;
  // Set before the callback, so `disabled` cannot lead back into here. Unlike switchOff, this also
  // works on components that are already Gone, as those of a destroyed object are.
  c.stage_ |= Ends;
  RoutineTask::stopAll(c);
  if (c.stage_ & On) {
    c.stage_ &= std::uint8_t(~On);
    if (c.stage_ & Listed) untidy = true;
    guarded("disabled", &c, [&c] { c.disabled(); });
  }
}

void Lifecycle::remove(Component& c) {
  if (c.stage_ & Gone) return;
  end(c);
  // `disabled` may have destroyed the whole object. Then the component is Gone, and freeDestroyed
  // calls `destroyed` instead.
  if (c.stage_ & Created && !(c.stage_ & (Gone | Over))) {
    c.stage_ |= Over;
    guarded("destroyed", &c, [&c] { c.destroyed(); });
  }
  removeLater(c);
}

void Lifecycle::removeLater(Component& c) {
  if (c.stage_ & Gone) return;
  // From here on `removed` is responsible for the component, and the object's destructor no longer
  // deletes it.
  std::erase(c.object_->components_, &c);
  c.stage_ |= Gone;
  c.expireRefs();
  removed.push_back(&c);
  if (c.object_->placeWatched_) physicsMoved(*c.object_);
}

// The parent's callbacks run first. Children that they move elsewhere survive.
void Lifecycle::end(SceneObject& o, std::vector<SceneObject*>& ended) {
  // A copy, because the callbacks may add or remove components. All are disabled before the first
  // `destroyed` runs.
  std::vector<Component*> parts = o.components_;
  for (Component* c : parts) end(*c);
  for (Component* c : parts)
    if (c->stage_ & Created && !(c->stage_ & Over)) {
      c->stage_ |= Over;
      guarded("destroyed", c, [c] { c->destroyed(); });
    }
  o.life_ = SceneObject::Life::Over;
  ended.push_back(&o);
  std::vector<SceneObject*> children = o.children_;
  for (SceneObject* child : children)
    if (child->parent_ == &o && child->life_ != SceneObject::Life::Over) end(*child, ended);
}

void Lifecycle::endTree(SceneObject& root, std::vector<SceneObject*>& ended) {
  // Indexes rather than iterators, because `end` appends to `ended` while the loop runs.
  std::size_t first = ended.size();
  end(root, ended);
  // Includes objects that those callbacks moved below one that had already ended.
  for (std::size_t i = first; i < ended.size(); ++i)
    for (std::size_t n = 0; n < ended[i]->children_.size(); ++n)
      if (SceneObject* child = ended[i]->children_[n]; child->life_ != SceneObject::Life::Over)
        end(*child, ended);
}

void Lifecycle::freeDestroyed() {
  std::vector<SceneObject*> ended;
  std::vector<Component*> parts;
  // The last callbacks may destroy more, so this repeats until both queues stay empty.
  while (!graves.empty() || !removed.empty()) {
    std::vector<Component*> components;
    components.swap(removed);
    for (Component* c : components) {
      // The reference works during the component's own last callbacks and expires again
      // afterwards.
      c->restoreRefs();
      end(*c);
      if (c->stage_ & Created && !(c->stage_ & Over))
        guarded("destroyed", c, [c] { c->destroyed(); });
      c->stage_ |= Over;
      c->expireRefs();
      parts.push_back(c);
    }
    std::vector<SceneObject*> roots;
    roots.swap(graves);
    for (SceneObject* root : roots) {
      // Skips objects that were revived, and those that already ended as part of another tree.
      if (root->life_ != SceneObject::Life::Dying) continue;
      std::size_t first = ended.size();
      show(*root);
      endTree(*root, ended);
      for (std::size_t i = first; i < ended.size(); ++i) hideEnded(*ended[i]);
    }
  }
  // Deletion waits until here, so the pointers held in the queues and lists stay valid throughout
  // the rounds.
  free(ended, parts);
}

void Lifecycle::hideEnded(SceneObject& o) {
  o.expireRefs();
  for (Component* c : o.components_) {
    // Over is also set on components that were never created, so that `free` finds them among the
    // newcomers.
    c->stage_ |= Gone | Over;
    c->expireRefs();
  }
}

void Lifecycle::free(std::vector<SceneObject*>& ended, std::vector<Component*>& parts) {
  if (ended.empty() && parts.empty()) return;
  // The call lists and the newcomers must let go of the components before these are deleted.
  tidyCalls();
  std::erase_if(newcomers, [](const Component* c) { return c->stage_ & Over; });
  // Single components go first, because their object, which is asked for its scene here, may be
  // among `ended`.
  for (Component* c : parts) {
    if (c->object_->scene_) unlist(*c);
    delete c;
  }
  for (SceneObject* o : ended) {
    if (o->scene_)
      for (Component* c : o->components_) unlist(*c);
    delete o;
  }
  packClasses();
}

// References work until the last `destroyed` has run, because these callbacks still use services.
void Lifecycle::unload(std::span<Scene* const> scenes) {
  // Finishes earlier destructions while the scenes still count as loaded.
  freeDestroyed();
  for (Scene* scene : scenes) scene->unloading_ = true;
  std::vector<SceneObject*> ended;
  auto isFull = [](const Scene* scene) { return !scene->roots_.empty(); };
  for (auto full = scenes.begin();  // callbacks may move objects from scene to scene
       (full = std::find_if(scenes.begin(), scenes.end(), isFull)) != scenes.end();) {
    // A copy, since callbacks may change the roots. Those moved away or destroyed meanwhile fail
    // the test below, and roots that arrive meanwhile are met when the search finds the scene
    // still full.
    std::vector<SceneObject*> roots = (*full)->roots_;
    for (SceneObject* root : roots)
      if (root->scene_ == *full && !root->parent_ && root->life_ == SceneObject::Life::Lives)
        endTree(*root, ended);
    std::erase_if((*full)->roots_,
                  [](const SceneObject* o) { return o->life_ == SceneObject::Life::Over; });
  }
  for (std::size_t i = 0; i < ended.size(); ++i) hideEnded(*ended[i]);
  freeDestroyed();  // objects that those callbacks destroyed in other scenes
  std::vector<Component*> none;
  free(ended, none);
}

}  // namespace engine
