#include "engine/core/profile_scope.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/physics/world.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene.h"

COMPONENT(engine::PathAgent, canMove, canTurn, canSearch, maxSpeed, turningSpeed, radius,
          endDistance, slowdownDistance, repathSeconds, stayInGrid)

namespace engine {

bool PathAgent::hasGoal() const { return std::isfinite(destination_.x + destination_.y); }

void PathAgent::destination(Vec2 goal) {
  destination_ = goal;
  if (!hasGoal()) clearPath();
}

void PathAgent::clearPath() {
  path_.clear();
  next_ = 0;
  lost_ = true;
}

void PathAgent::searchNow() {
  lost_ = true;
  searchedAt_ = -1;
}

void PathAgent::disabled() {
  clearPath();
  velocity_ = {};
}

float PathAgent::remainingDistance() const {
  if (path_.empty()) return infinity;
  float sum = distance(Vec2(object().position()), path_[next_]);
  for (std::size_t i = next_ + 1; i < path_.size(); ++i) sum += distance(path_[i - 1], path_[i]);
  return sum;
}

bool PathAgent::reachedEnd() const { return remainingDistance() <= endDistance; }

bool PathAgent::wantsSearch(double now) const {
  return lost_ && canSearch && hasGoal() && (searchedAt_ < 0 || now - searchedAt_ >= repathSeconds);
}

void PathAgent::search(const PathGrid& grid, double now) {
  Vec2 at = object().position();
  path_ = grid.find(at, grid.reachable(at, destination_), radius);
  next_ = 0;
  searchedAt_ = now;
  gridVersion_ = grid.version();
  lost_ = false;
}

// Goals move all the time. Usually it is enough to adjust the end of the path.
void PathAgent::follow(const PathGrid& grid) {
  if (path_.empty() || gridVersion_ != grid.version()) lost_ = true;
  if (path_.empty()) return;
  Vec2 at = object().position();
  while (next_ + 1 < path_.size() &&
         (distance(at, path_[next_]) < 0.1f || grid.isClear(at, path_[next_ + 1], radius)))
    ++next_;
  if (!grid.isClear(at, path_[next_], radius)) lost_ = true;  // pushed away
  if (path_.back() == destination_) return;
  if (grid.isClear(next_ + 1 < path_.size() ? path_[path_.size() - 2] : at, destination_, radius))
    path_.back() = destination_;
  else
    lost_ = true;
}

// Returns the position that a creature reaches if it must stay on walkable nodes.
static Vec2 clampedToGrid(const PathGrid& grid, Vec2 from, Vec2 to) {
  auto isIn = [&](Vec2 p) {
    return grid.isWalkable({toIntFloor(p.x + 0.5f), toIntFloor(p.y + 0.5f)});
  };
  if (isIn(to) || !isIn(from)) return to;
  if (isIn({to.x, from.y})) return {to.x, from.y};
  return isIn({from.x, to.y}) ? Vec2{from.x, to.y} : from;
}

// After a teleport, the agent would otherwise walk back to its old path.
void PathAgent::dropPathAfterLeap() {
  constexpr float leap = 1;  // cells in a step; faster than anyone walks
  const Vec2 at = object().position();
  if (distance(std::exchange(last_, at), at) <= leap) return;
  clearPath();
  searchNow();
}

void PathAgent::walk(const PathGrid& grid, float delta) {
  dropPathAfterLeap();
  follow(grid);
  Vec2 wanted;
  float left = remainingDistance();
  if (canMove && !path_.empty() && left > endDistance) {
    float speed = maxSpeed * std::min(1.f, left / std::max(slowdownDistance, 1e-3f));
    Vec2 at = object().position(), way = path_[next_] - at;
    wanted = way.unit() * std::min(speed, way.length() / delta);
    if (stayInGrid) wanted = (clampedToGrid(grid, at, at + wanted * delta) - at) / delta;
  }
  move(wanted, delta);
}

void PathAgent::move(Vec2 wanted, float delta) {
  bool stands = wanted == Vec2{};
  if (!stands && canTurn) {
    float angle = object().angle();
    object().angle(moveTowardAngle(angle, wanted.angle(), turningSpeed * delta));
  }
  // An agent that stands still leaves its velocity alone, so that others can push it.
  if (stands && velocity_ == Vec2{}) return;
  velocity_ = wanted;
  const PhysicsNode* node = Physics::nodeOf(object());
  if (node && node->body && node->body->isEnabled())
    node->body->velocity(wanted);
  else
    object().position(object().position() + Vec3(wanted * delta));
}

// Limits the path searches in a physics step. Agents that have waited longest search first; after a
// costly search, the others wait for later steps.
struct Walking {
  static constexpr int mostEffort = 4000;  // nodes per step, about 0.1 ms
  static inline int debt = 0;

  static void step(const PathGrid& grid, float delta) {
    std::vector<PathAgent*> agents, waiting;
    double now = time::now();
    for (Component* c : componentsOf(typeid(PathAgent), SceneObject::Inactive::Skip))
      if (c->isEnabled()) agents.push_back(static_cast<PathAgent*>(c));
    for (PathAgent* a : agents)
      if (a->wantsSearch(now)) waiting.push_back(a);
    std::stable_sort(waiting.begin(), waiting.end(), [](const PathAgent* a, const PathAgent* b) {
      return a->searchedAt_ < b->searchedAt_;
    });
    debt = std::max(0, debt - mostEffort);
    for (std::size_t i = 0; i < waiting.size() && debt < mostEffort; ++i) {
      waiting[i]->search(grid, now);
      debt += grid.visitedNodes() + 20;
    }
    for (PathAgent* a : agents) a->walk(grid, delta);
  }
};

void steps::movePathAgents(float delta) {
  const ProfileScope effort(ProfileScope::Paths);
  PathGrid* grid = PathGrid::Instance.get();
  if (grid && grid->isActiveAndEnabled()) Walking::step(*grid, delta);
}

}  // namespace engine
