/*
 * Works out where objects are in the world, edits the tree of parents and children, and adds and
 * calls components. World places are computed on demand from the chain of parents and cached; the
 * setters of local values go through placeChanged, which drops the caches below and informs
 * physics. The cache keeps one rule: an object's place is cached only while its parent's is.
 * Changes of activity, and the relinking under a new parent, are handed to Lifecycle.
 */
#include "engine/scene/scene_object.h"

#include "engine/physics/moved.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"

namespace engine {

// --- Identity ---

constexpr std::string_view cloneMark = " (Clone)";

// Removes one mark at most: "Crate (Clone)" gives "Crate", any other name is returned as it is.
std::string SceneObject::templateName() const {
  return name.ends_with(cloneMark) ? name.substr(0, name.size() - cloneMark.size()) : name;
}
bool SceneObject::isTemplate() const { return !scene_; }
Ref<Scene> SceneObject::scene() const { return Ref<Scene>(scene_); }

void SceneObject::setActive(bool on) {
  active_ = on;
  // An object switched on below an inactive parent only stores its wish in `active_`; `now` stays
  // false and no callbacks run.
  bool now = on && scene_ && (!parent_ || parent_->activeInHierarchy_);
  if (now == activeInHierarchy_ || life_ != Life::Lives) return;
  SceneObject* self = this;
  now ? Lifecycle::activate({&self, 1}) : Lifecycle::deactivate(*this);
}

void SceneObject::setIsolated(bool on) {
  isolatedHere_ = on;
  Lifecycle::setIsolated(*this, parent_ && parent_->isolated_);
  if (placeWatched_ && scene_) physicsMoved(*this);
}

// --- Place ---

const Affine& SceneObject::toWorld() const {
  if (worldKnown_) return world_;
  Vec3 place = localPosition();
  // Without rotation the matrix is just the scale and the shift, so scale {2, 3} gives 2, 0, 0, 3.
  world_ = localAngle_ == 0 ? Affine{localScale_.x, 0, 0, localScale_.y, place}
                            : Affine::make(place, localAngle_, localScale_);
  worldZ_ = place.z;
  // A rectangle on the screen takes its scale from the canvas and ignores its parents and its own
  // localScale_. It returns before the cache is marked as valid.
  if (rect_ && rect_->isScreen()) {
    float scale = rect_->parts().canvas->scale();
    return world_ = {scale, 0, 0, scale, place};
  }
  if (parent_) {
    // This call also refreshes the parent's worldZ_, so it must come before the next line. Depths
    // simply add up: 5 above and 2 here make 7, whatever the scales.
    world_ = parent_->toWorld() * world_;
    worldZ_ += parent_->worldZ_;
  }
  // Rectangles depend on fields that change without notice, so their places are not cached.
  worldKnown_ = !rect_ && (!parent_ || parent_->worldKnown_);
  return world_;
}

Vec3 SceneObject::placeInRect() const {
  Vec2 at = rect_->place();
  return {at.x, at.y, localPosition_.z};
}

Vec3 SceneObject::position() const {
  if (!parent_) return localPosition();
  // toWorld has to run before worldZ_ is read, since it is what updates it.
  Vec2 p = toWorld().shift;
  return {p.x, p.y, worldZ_};
}
void SceneObject::position(Vec3 world) {
  if (!parent_) return localPosition(world);
  // The call to the parent's toWorld also brings parent_->worldZ_ up to date for the next line.
  Vec2 p = parent_->toWorld().inverse().point(world);
  localPosition({p.x, p.y, world.z - parent_->worldZ_});
}

// The sum of all angles: mirrored parents do not change it.
float SceneObject::angle() const {
  float sum = localAngle_;
  for (const SceneObject* p = parent_; p; p = p->parent_) sum += p->localAngle_;
  return sum;
}
// For a world angle of 90 below a parent at 30, the local angle becomes 60.
void SceneObject::angle(float world) { localAngle(parent_ ? world - parent_->angle() : world); }

Vec2 SceneObject::worldScale() const {
  Vec2 scale{1, 1};
  for (const SceneObject* o = this; o; o = o->parent_) {
    // Stops at a screen rectangle as toWorld does: the canvas scale replaces its own scale and
    // everything above it.
    if (o->rect_ && o->rect_->isScreen()) return scale * o->rect_->parts().canvas->scale();
    scale = scale * o->localScale_;
  }
  return scale;
}

void SceneObject::localPosition(Vec3 p) {
  // Must precede the comparison: a rectangle's x and y are read from `rect_`, so localPosition_
  // may be out of date and equal to `p` by chance.
  if (rect_) rect_->moveTo(p, parent_);
  if (p.x == localPosition_.x && p.y == localPosition_.y && p.z == localPosition_.z) return;
  localPosition_ = p;
  placeChanged();
}
void SceneObject::localAngle(float degrees) {
  if (degrees == localAngle_) return;
  localAngle_ = degrees;
  placeChanged();
}
void SceneObject::localScale(Vec2 scale) {
  if (scale.x == localScale_.x && scale.y == localScale_.y) return;
  localScale_ = scale;
  placeChanged();
}

void SceneObject::placeChanged() {
  // Comes before physicsMoved, so that physics cannot read the old cached place.
  forgetPlace();
  if (placeWatched_ && scene_) physicsMoved(*this);
}
void SceneObject::forgetPlace() {
  // Counted even if nothing was cached. Objects below are reached only if this one was cached, so
  // two moves without a use of the place in between raise their versions once.
  ++placeVersion_;
  if (!std::exchange(worldKnown_, false)) return;  // then nothing below is cached either
  for (SceneObject* child : children_) child->forgetPlace();
}
void SceneObject::watchPlace() {
  // Parents are marked too, because moving one of them moves this object. The walk ends at the
  // first marked object and relies on those above it being marked already.
  for (SceneObject* o = this; o && !o->placeWatched_; o = o->parent_) o->placeWatched_ = true;
}

// --- Hierarchy ---

void SceneObject::setParent(Ref<SceneObject> parent, Keep keep) {
  SceneObject* p = parent.get();
  if (p == parent_ && life_ == Life::Lives) return;
  if (keep == Keep::WorldPlace) {
    // World place and scale are read while the old parent is still linked and before the local
    // fields are overwritten. An object at x = 10 under a new, unscaled and unrotated parent at x
    // = 4 gets the local x = 6.
    Vec3 place = position();
    Vec2 at = p ? p->toWorld().inverse().point(place) : Vec2(place);
    Vec2 scale = worldScale(), parentScale = p ? p->worldScale() : Vec2{1, 1};
    localAngle_ = angle() - (p ? p->angle() : 0);
    localPosition_ = {at.x, at.y, place.z - (p ? p->worldZ_ : 0)};
    if (rect_) rect_->moveTo(at, p);
    // World scale 6 under a parent with scale 3 becomes 2. A parent scale of 0 cannot be divided
    // out, so the world scale is stored instead.
    localScale_ = {parentScale.x == 0 ? scale.x : scale.x / parentScale.x,
                   parentScale.y == 0 ? scale.y : scale.y / parentScale.y};
  }
  Lifecycle::move(*this, p, scene_);
}

Ref<SceneObject> SceneObject::child(int index) const {
  if (index < 0 || index >= childCount())
    throw std::out_of_range(name + " has no child number " + std::to_string(index));
  return Ref<SceneObject>(children_[std::size_t(index)]);
}

Ref<SceneObject> SceneObject::child(std::string_view path) const {
  // Without a slash `find` returns npos; the minimum turns that into the length, which marks the
  // last part of the path.
  std::size_t slash = std::min(path.find('/'), path.size());
  for (SceneObject* c : children_) {
    if (c->name != path.substr(0, slash)) continue;
    if (slash == path.size()) return Ref<SceneObject>(c);
    // If this branch lacks the rest of the path, the search goes on with further children of the
    // same name.
    if (Ref<SceneObject> below = c->child(path.substr(slash + 1))) return below;
  }
  return {};
}

std::vector<SceneObject*>* SceneObject::siblings() const {
  return parent_ ? &parent_->children_ : scene_ ? &scene_->roots_ : nullptr;
}

int SceneObject::siblingIndex() const {
  const std::vector<SceneObject*>* all = siblings();
  auto found = all ? std::find(all->begin(), all->end(), this) : decltype(all->end())();
  // The root of a template has no sibling list and reports 0.
  return all && found != all->end() ? int(found - all->begin()) : 0;
}

void SceneObject::siblingIndex(int index) {
  std::vector<SceneObject*>* all = siblings();
  // The index counts in the list without this object: moving a to 1 in a, b, c gives b, a, c. If
  // the object was not in the list, it is not inserted either.
  if (!all || !std::erase(*all, this)) return;
  all->insert(all->begin() + std::clamp(index, 0, int(all->size())), this);
}

bool SceneObject::isBelow(const SceneObject& ancestor) const {
  for (const SceneObject* o = this; o; o = o->parent_)
    if (o == &ancestor) return true;
  return false;
}

// --- Components ---

Component& SceneObject::add(const std::type_info& info) {
  const Type* type = Type::find(info);
  if (!type) throw std::logic_error(std::string("a class without description: ") + info.name());
  return add(*type);
}

Component& SceneObject::add(const Type& type) {
  Component& component = Lifecycle::make(*this, type);
  // An object that is active in the hierarchy has a scene, so scene_ can be read here. In all
  // other cases the component is added without being woken.
  if (activeInHierarchy_ && life_ == Life::Lives && !scene_->unloading_) {
    std::vector<Component*> one{&component};
    Lifecycle::wake(one);
  }
  return component;
}

void SceneObject::remove(Component& component) { Lifecycle::remove(component); }

bool SceneObject::send(std::string_view operation, const Argument& argument) {
  bool taken = false;
  std::vector<Component*> now = components_;  // a copy: operations may change the list
  for (Component* c : now) {
    // An operation called earlier in this loop may have removed a component that the copy still
    // lists.
    if (c->isGone()) continue;
    const Operation* found = c->type().operation(operation);
    if (!found) continue;
    taken = true;
    // The cast to void* yields the start of the complete object, which can differ from the address
    // of its Component part under multiple inheritance.
    guarded("operation called by name", c, [&] { found->call(dynamic_cast<void*>(c), argument); });
  }
  return taken;
}

}  // namespace engine
