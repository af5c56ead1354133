/*
 * Keeps a list of components for each class, so that searches by type need not walk the scene
 * trees. Lifecycle lists a component once its object belongs to a scene and unlists it just before
 * deletion; the index in place_ ties the two together. A search joins the lists of all matching
 * classes, then filters and sorts them.
 */
#include <typeindex>
#include <unordered_map>

#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

// The components of one class, mostly oldest first. Deleted ones leave null until it is packed.
struct Members {
  std::vector<Component*> all;
  std::size_t empty = 0;
};

// Indexed by Type::number.
std::vector<Members>& lists() {
  static std::vector<Members> l;
  return l;
}

// The answer is worked out once per queried type and then kept, so component types must be
// registered before the first query that should find them.
const std::vector<const Type*>& kindsOf(const std::type_info& info) {
  static std::unordered_map<std::type_index, std::vector<const Type*>> known;
  auto [kinds, isNew] = known.try_emplace(info);
  if (isNew)
    for (const Type* type : Type::all())
      if (type->kind == Type::Kind::Component && derivesFrom(*type->info, info))
        kinds->second.push_back(type);
  return kinds->second;
}

bool isFound(const Component& c, SceneObject::Inactive inactive) {
  const SceneObject& o = c.object();
  return !c.isGone() && !o.isIsolated() &&
         (inactive == SceneObject::Inactive::Include || o.isActiveInHierarchy());
}

}  // namespace

void Lifecycle::list(Component& component) {
  component.type_ = &component.type();
  std::size_t number = std::size_t(component.type_->number);
  if (lists().size() <= number) lists().resize(Type::all().size());
  std::vector<Component*>& all = lists()[number].all;
  component.place_ = std::uint32_t(all.size());
  all.push_back(&component);
}

void Lifecycle::unlist(Component& component) {
  Members& members = lists()[std::size_t(component.type().number)];
  // Leaving null keeps the places of all later components valid.
  members.all[component.place_] = nullptr;
  ++members.empty;
}

void Lifecycle::packClasses() {
  for (Members& members : lists()) {
    // With 10 slots, 5 nulls are left alone and 6 trigger packing, which shifts components and so
    // renews each place_.
    if (members.empty * 2 <= members.all.size()) continue;
    std::erase(members.all, nullptr);
    members.empty = 0;
    for (std::size_t i = 0; i < members.all.size(); ++i) members.all[i]->place_ = std::uint32_t(i);
  }
}

std::vector<Component*> componentsOf(const std::type_info& info, SceneObject::Inactive inactive) {
  std::vector<Component*> found;
  for (const Type* type : kindsOf(info)) {
    // No component of a class with such a high number has been listed yet.
    if (std::size_t(type->number) >= lists().size()) continue;
    for (Component* c : lists()[std::size_t(type->number)].all)
      if (c && isFound(*c, inactive)) found.push_back(c);
  }
  auto isOlder = [](const Component* a, const Component* b) { return a->id() < b->id(); };
  if (!std::is_sorted(found.begin(), found.end(), isOlder))
    std::sort(found.begin(), found.end(), isOlder);
  return found;
}

}  // namespace engine
