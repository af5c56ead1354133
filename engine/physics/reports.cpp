/*
 * Records which colliders touch while Box2D runs and tells their components later. The contact
 * listener only counts touching shapes for each pair of colliders and puts changed pairs on a
 * list. steps::reportContacts takes that list and calls the components: first for pairs that
 * parted, then for new ones, then for triggers that stayed. The map owns the pairs while both
 * lists point into it, so a pair may be erased only when neither list needs it any more.
 */
#include "engine/physics/reports.h"

#include <box2d/box2d.h>

#include "engine/core/event.h"
#include "engine/core/profile_scope.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/query.h"
#include "engine/physics/shape_index.h"
#include "engine/physics/world.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// Two colliders that touch, or did so at the last report.
struct Pair {
  // The older id fills the upper half, so sorting by key sorts by the older collider, then by the
  // newer one. Ids 3 and 7 give 3 * 2^32 + 7.
  std::uint64_t key;
  Ref<Collider> older, newer;
  int touching = 0;    // number of pairs of shapes
  bool news = false;   // changed since the last report
  bool ended = false;  // were apart since the last report
  // The components have been told that the two touch.
  bool told = false;
  bool trigger = false;
};

// Elements of this map keep their address when it grows, which the pointers in both lists rely on.
std::unordered_map<std::uint64_t, Pair> pairs;
std::vector<Pair*> news;
std::vector<Pair*> stays;  // reported triggers with a component that has triggerStayed
// If listenersKnown is false, `stays` is rebuilt before the next report.
bool listenersKnown = true, isOn = true;
// A counter, so that scopes can be nested. Above zero, a pair whose shapes part is not marked as
// ended, so it counts as uninterrupted if it touches again before the report.
int replacing = 0;

bool byAge(const Pair* a, const Pair* b) { return a->key < b->key; }

struct Listener : b2ContactListener {
  static Pair& pairOf(b2Contact& contact) {
    Collider *a = &colliderOf(*contact.GetFixtureA()), *b = &colliderOf(*contact.GetFixtureB());
    if (a->id() > b->id()) std::swap(a, b);
    std::uint64_t key = std::uint64_t(a->id()) << 32 | std::uint32_t(b->id());
    auto [found, isNew] = pairs.try_emplace(key);
    if (isNew) found->second = {key, Ref<Collider>(a), Ref<Collider>(b)};
    return found->second;
  }
  static void note(Pair& pair) {
    // The flag keeps a pair from being listed twice.
    if (!std::exchange(pair.news, true)) news.push_back(&pair);
  }
  void BeginContact(b2Contact* contact) override {
    Pair& pair = pairOf(*contact);
    ++pair.touching;
    note(pair);
  }
  void EndContact(b2Contact* contact) override {
    Pair& pair = pairOf(*contact);
    // Remembered even if the two touch again before the report, which then tells both the end and
    // the new start.
    if (--pair.touching == 0 && !replacing) pair.ended = true;
    note(pair);
  }
} listener;

using Report = void (Component::*)(Collider&);

void tell(Collider& to, const Ref<Collider>& other, reports::Listens what, Report report,
          const char* name) {
  SceneObject& object = to.object();
  const PhysicsNode* node = Physics::nodeOf(object);
  if (!isOn || !node || !(node->listens & what) || !object.isActiveInHierarchy()) return;
  // A copy, because callbacks may add or remove components.
  std::vector<Component*> all(object.components().begin(), object.components().end());
  for (Component* c : all) {
    // Checked before each call, since the previous one may have destroyed either collider.
    Collider* met = other.get();
    if (!met || to.isGone()) return;
    if (c->isGone()) continue;
    const ProfileScope effort(ProfileScope::Rest);
    guarded(name, c, [&] { (c->*report)(*met); });
  }
}

void tellBoth(const Pair& pair, reports::Listens what, Report report, const char* name) {
  Ref<Collider> a = pair.older, b = pair.newer;
  if (a && b) tell(*a, b, what, report, name);
  // The first call may have emptied one of the references.
  if (a && b) tell(*b, a, what, report, name);
}

// Static bodies have no mass in Box2D, so contacts between two of them are not told.
bool canPush(const Collider& c) {
  const b2Body* solid = Physics::solidOf(c);
  return solid && solid->GetMass() > 0;
}

void leave(Pair& pair) {
  pair.told = false;
  if (!pair.trigger) return;
  // Has to happen before the pair is erased, or the list would keep a dangling pointer.
  std::erase(stays, &pair);
  tellBoth(pair, reports::Left, &Component::triggerLeft, "triggerLeft");
}

bool needsStayReports(const Pair& pair) {
  auto listens = [](const Ref<Collider>& c) {
    const PhysicsNode* node = c ? Physics::nodeOf(c->object()) : nullptr;
    return node && node->listens & reports::Stayed;
  };
  return listens(pair.older) || listens(pair.newer);
}

void enter(Pair& pair) {
  const Collider *a = pair.older.get(), *b = pair.newer.get();
  if (!a || !b) return;
  // Set even if no callback follows below, so that the pair is not tried again while it touches.
  pair.told = true;
  // Stored, so that leave decides by what was told here, even if a collider has changed since.
  pair.trigger = a->isTrigger() || b->isTrigger();
  if (pair.trigger) {
    if (needsStayReports(pair)) stays.push_back(&pair);
    tellBoth(pair, reports::Entered, &Component::triggerEntered, "triggerEntered");
  } else if ((!a->group() || a->group() != b->group()) && (canPush(*a) || canPush(*b))) {
    tellBoth(pair, reports::Contact, &Component::contactBegan, "contactBegan");
  }
}

void findStayingPairs() {
  listenersKnown = true;
  stays.clear();
  for (auto& [key, pair] : pairs)
    if (pair.told && pair.trigger && needsStayReports(pair)) stays.push_back(&pair);
  // The map has no order of its own, and reports should come by age.
  std::sort(stays.begin(), stays.end(), byAge);
}

}  // namespace

std::uint8_t reports::listens(const SceneObject& object) {
  int all = 0;
  for (const Component* c : object.components()) {
    const Type::Callbacks& calls = c->type().callbacks;
    all |= calls.triggerEntered * Entered | calls.triggerStayed * Stayed |
           calls.triggerLeft * Left | calls.contactBegan * Contact;
  }
  return std::uint8_t(all);
}

void reports::attach(b2World& world) { world.SetContactListener(&listener); }
void reports::listenersChanged() { listenersKnown = false; }
reports::Replacing::Replacing() { ++replacing; }
reports::Replacing::~Replacing() { --replacing; }

void reports::forget() {
  pairs.clear();
  // Both lists point into the map and must be emptied with it.
  news.clear();
  stays.clear();
  isOn = true;
}

void physics::enableContactReports(bool on) { isOn = on; }

// Callbacks may change contacts, which is then reported after the next step.
void steps::reportContacts() {
  const ProfileScope effort(ProfileScope::Physics);
  if (!listenersKnown) findStayingPairs();
  // Works on copies, because callbacks can note new changes, and leave and enter alter `stays`.
  // Pairs that enter now therefore get no triggerStayed in the same report.
  std::vector<Pair*> now = std::exchange(news, {}), staying = stays;
  std::sort(now.begin(), now.end(), byAge);
  std::vector<bool> ended;
  for (Pair* pair : now) {
    pair->news = false;
    // Settled for all pairs before the first callback can change the counts.
    ended.push_back(std::exchange(pair->ended, false) || !pair->touching);
  }
  for (std::size_t i = 0; i < now.size(); ++i)
    if (now[i]->told && ended[i]) leave(*now[i]);
  for (Pair* pair : now)
    if (!pair->told && pair->touching) enter(*pair);
  // Pairs with news are left out. The binary search needs `now` sorted by the same function.
  for (Pair* pair : staying)
    if (pair->told && !std::binary_search(now.begin(), now.end(), pair, byAge))
      tellBoth(*pair, reports::Stayed, &Component::triggerStayed, "triggerStayed");
  // A pair that a callback has noted again is on the new list and must live until the next report.
  for (Pair* pair : now)
    if (!pair->touching && !pair->news) pairs.erase(pair->key);
}

}  // namespace engine
