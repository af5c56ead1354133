#include "engine/core/random.h"
#include "support.h"

namespace {

// Whether queries should find this collider, determined in a slow but simple way.
bool takesPart(const Collider& c) {
  if (!c.isActiveAndEnabled()) return false;
  for (const SceneObject* o = &c.object(); o; o = o->parent().get())
    if (Ref<Body> body = o->get<Body>(); body && body->isEnabled()) return body->simulated();
  return true;
}

std::vector<std::string> slowlyAt(Vec2 point) {
  std::vector<std::string> found;
  for (Component* c : componentsOf(typeid(Collider), SceneObject::Inactive::Include))
    if (auto& collider = static_cast<Collider&>(*c);
        takesPart(collider) && collider.contains(point))
      found.push_back(c->object().name);
  return found;
}

Vec2 slowlyToWorld(const SceneObject& object, Vec2 point) {
  for (const SceneObject* o = &object; o; o = o->parent().get())
    point = Affine::make(o->localPosition(), o->localAngle(), o->localScale()).point(point);
  return point;
}

}  // namespace

// After any change, in any order, queries must give the right results immediately.
TEST_F(PhysicsTest, queriesStayTrueThroughAThousandChanges) {
  Random random(5);
  auto any = [&](int n) { return random.range(0, n); };
  auto place = [&] { return Vec2{random.range(-5.f, 5.f), random.range(-5.f, 5.f)}; };
  std::vector<Ref<SceneObject>> all;
  for (int i = 0; i < 3000; ++i) {
    std::erase(all, nullptr);
    if (all.size() < 20) {
      Ref<SceneObject> parent = all.empty() || any(2) ? nullptr : random.pick(all);
      all.push_back(make({.name = std::to_string(i),
                          .at = place(),
                          .radius = random.range(0.2f, 1.f),
                          .solid = any(2) ? Solid::Yes : Solid::No,
                          .moves = any(2) == 0},
                         parent));
    }
    Ref<SceneObject> o = random.pick(all);
    Ref<SceneObject> other = random.pick(all);
    Ref<Body> body = o->get<Body>();
    Ref<CircleCollider> circle = o->get<CircleCollider>();
    int what = any(16);
    if (what == 0) o->position(place());
    if (what == 1) o->angle(random.range(0.f, 360.f));
    if (what == 2) o->localScale(random.range(0.5f, 1.5f));
    if (what == 3) o->setActive(!o->isActive());
    if (what == 4 && !other->isBelow(*o)) o->setParent(other);
    if (what == 5) o->setParent({});
    if (what == 6) destroy(o);
    if (what == 7 && body) body->simulated(!body->simulated());
    if (what == 8 && body) body->setEnabled(!body->isEnabled());
    if (what == 9 && body) destroy(Ref<Component>(&*body));
    if (what == 10 && !body) o->add<Body>().velocity(place());
    if (what == 11) circle->setEnabled(!circle->isEnabled());
    if (what == 12) circle->radius(random.range(0.2f, 1.f));
    if (what == 13) circle->isTrigger(!circle->isTrigger());
    if (what == 14) o->add<BoxCollider>().offset({1, 0});
    if (what == 15) steps(1);
    for (const Ref<SceneObject>& one : {o, other})
      if (one)
        ASSERT_LT(distance(one->pointToWorld({1, 1}), slowlyToWorld(*one, {1, 1})), 0.01f)
            << "change " << i << " of kind " << what;
    Vec2 point = place();
    ASSERT_EQ(names(physics::allAtPoint(point, LayerMask::all())), slowlyAt(point))
        << "change " << i << " of kind " << what;
  }
}
