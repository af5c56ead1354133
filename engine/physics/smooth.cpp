#include "engine/physics/smooth.h"

#include "engine/core/clock.h"
#include "engine/physics/world.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

struct Moving {
  SceneObject* object;
  Vec3 from, to;  // local positions before and after the last step
};
std::vector<Moving> all;

struct Shown {
  SceneObject* object;
  Vec3 really;
};
std::vector<Shown> shown;

constexpr float jump = 1;  // cells in a step; faster than anything runs or flies

bool same(Vec3 a, Vec3 b) { return a.x == b.x && a.y == b.y; }

}  // namespace

void smooth::add(SceneObject& object) {
  all.push_back({&object, object.localPosition(), object.localPosition()});
}

void smooth::remove(SceneObject& object) {
  auto found =
      std::find_if(all.begin(), all.end(), [&](const Moving& m) { return m.object == &object; });
  if (found == all.end()) return;
  *found = all.back();
  all.pop_back();
}

void steps::beginStep() {
  for (Moving& m : all) m.from = m.object->localPosition();
}
void steps::endStep() {
  for (Moving& m : all) m.to = m.object->localPosition();
}

smooth::Places::Places() {
  float passed = float(clockState.owed / clockState.step);
  for (const Moving& m : all) {
    Vec3 here = m.object->localPosition();
    // Objects that were moved since then, or that jumped, are drawn where they are.
    if (same(m.from, m.to) || !same(here, m.to) || distance(m.from, m.to) > jump) continue;
    shown.push_back({m.object, here});
    Physics::showAt(*m.object, lerp(m.from, m.to, passed));
  }
}

smooth::Places::~Places() {
  for (const Shown& s : shown) Physics::showAt(*s.object, s.really);
  shown.clear();
}

}  // namespace engine
