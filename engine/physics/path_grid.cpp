/*
 * Marks grid nodes near solid colliders as closed and finds ways between the open ones. Scans and
 * setWalkable change the nodes and, through changed, raise the version and drop the region
 * numbers, which are computed again when next needed. find tries a straight line first, then
 * compares regions, and only then runs the A* search, whose nodes it thins out with more
 * straight-line tests. The array has a closed border of one node, on which the flood fill and the
 * search rely to stay inside it.
 */
#include "engine/core/profile_scope.h"
#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/physics/pieces.h"
#include "engine/physics/query.h"
#include "engine/physics/world.h"
#include "engine/scene/frame_steps.h"

COMPONENT(engine::PathGrid, obstacles, clearance)

namespace engine {

Ref<PathGrid> PathGrid::Instance;

static Int2 nodeAt(Vec2 p) { return {toIntFloor(p.x + 0.5f), toIntFloor(p.y + 0.5f)}; }

void PathGrid::created() { Instance = Ref<PathGrid>(this); }

// --- What is walkable ---

void PathGrid::resize(Vec2 centre, Int2 size) {
  size_ = {std::clamp(size.x, 0, 4096), std::clamp(size.y, 0, 4096)};
  // The nodes span one less than their number. Three around 0 start at -1; four would start at
  // -1.5, which rounds up to -1.
  corner_ = nodeAt(centre - (Vec2(size_) - Vec2{1, 1}) / 2);
  closed_.assign(std::size_t(size_.x + 2) * std::size_t(size_.y + 2), 1);
  for (int y = 0; y < size_.y; ++y)
    std::fill_n(closed_.begin() + std::ptrdiff_t(index(corner_ + Int2{0, y})), size_.x, 0);
  changed();
}

void PathGrid::changed() {
  ++version_;
  regions_.clear();
}

bool PathGrid::contains(Int2 n) const {
  int x = n.x - corner_.x, y = n.y - corner_.y;
  return x >= 0 && y >= 0 && x < size_.x && y < size_.y;
}

void PathGrid::setWalkable(Int2 node, bool walkable) {
  if (!contains(node) || isWalkable(node) == walkable) return;
  closed_[index(node)] = !walkable;
  changed();
}

void PathGrid::scan() {
  Vec2 half{0.5f, 0.5f};
  scan(Rect::between(Vec2(corner_) - half, Vec2(corner_ + size_) - half));
}

void PathGrid::scan(Rect box) {
  Physics::followTilemaps();
  struct Area {
    Int2 low, high;
  };
  auto reachedBy = [&](Rect r, Area limits) {
    // With a clearance of 0.4, a box from 1 to 2 reaches from 0.6 to 2.4, so nodes 1 and 2. The
    // double minus makes floor round up.
    Vec2 reach{clearance, clearance}, low = r.min() - reach, high = r.max() + reach;
    return Area{
        {std::max(-toIntFloor(-low.x), limits.low.x), std::max(-toIntFloor(-low.y), limits.low.y)},
        {std::min(toIntFloor(high.x), limits.high.x), std::min(toIntFloor(high.y), limits.high.y)}};
  };
  auto each = [](Area a, auto visit) {
    for (int y = a.low.y; y <= a.high.y; ++y)
      for (int x = a.low.x; x <= a.high.x; ++x) visit(Int2{x, y});
  };
  // Kept for comparison, so that a scan that finds nothing new leaves the version and the regions
  // as they are.
  std::vector<std::uint8_t> before = closed_;
  Area area = reachedBy(box, {corner_, corner_ + size_ - Int2{1, 1}});
  // Opens the whole area first, including nodes that setWalkable closed.
  each(area, [&](Int2 n) { closed_[index(n)] = 0; });
  // Nodes up to one clearance outside the box are tested, and a collider can block them from one
  // clearance further, so each side grows by two.
  Vec2 size = box.size() + Vec2{4, 4} * clearance;
  for (const Ref<Collider>& c :
       physics::inBox(box.centre(), size, 0, obstacles, physics::Triggers::Skip))
    for (const Piece& piece : Physics::piecesOf(*c))
      each(reachedBy(piece.bounds(), area), [&](Int2 n) {
        if (distance(engine::nearest(piece, n), n) < clearance) closed_[index(n)] = 1;
      });
  if (closed_ != before) changed();
}

void PathGrid::scanLater(Rect box) { later_.push_back(box); }
void PathGrid::finishScans() {
  for (Rect box : std::exchange(later_, {})) scan(box);
}

void steps::rebuildTilemaps() {
  Physics::followTilemaps();
  if (PathGrid* grid = PathGrid::Instance.get()) grid->finishScans();
}

// --- Where things are ---

Int2 PathGrid::node(std::size_t index) const {
  int width = size_.x + 2;
  return corner_ + Int2{int(index) % width - 1, int(index) / width - 1};
}

// Searches in growing squares around the position, until no nearer node is possible.
template <class Test>
Int2 PathGrid::nearest(Vec2 position, Test test) const {
  Int2 centre = nodeAt(position), best = centre;
  float least = infinity;
  int most = std::max(size_.x, size_.y) +
             std::max(std::abs(centre.x - corner_.x), std::abs(centre.y - corner_.y));
  auto look = [&](int x, int y) {
    Int2 n = centre + Int2{x, y};
    float far = (Vec2(n) - position).squaredLength();
    if (far < least && isWalkable(n) && test(n)) least = far, best = n;
  };
  // A node in a further ring may still be nearer than a diagonal one found before. With one found
  // at a distance of 1.2, ring 2 is searched, as 1 < 1.44, but ring 3 is not, as 4 is more.
  for (int ring = 0; ring <= most && float(ring - 1) * float(ring - 1) < least; ++ring)
    for (int i = -ring; i <= ring; ++i) {
      look(i, -ring);
      look(i, ring);
      look(-ring, i);
      look(ring, i);
    }
  return best;
}

Int2 PathGrid::nearestWalkable(Vec2 position) const {
  return nearest(position, [](Int2) { return true; });
}

// A creature pressed against a wall may be nearest to a node inside the wall.
Int2 PathGrid::startNode(Vec2 position) const {
  Int2 n = nodeAt(position);
  return isWalkable(n) ? n : nearestWalkable(position);
}

const std::vector<int>& PathGrid::regions() const {
  if (!regions_.empty() || closed_.empty()) return regions_;
  regions_.assign(closed_.size(), 0);
  int width = size_.x + 2, number = 0;
  std::vector<std::size_t> open;
  for (std::size_t start = 0; start < closed_.size(); ++start) {
    if (closed_[start] || regions_[start]) continue;
    regions_[start] = ++number;
    open.push_back(start);
    while (!open.empty()) {
      std::size_t n = open.back();
      open.pop_back();
      // Four directions are enough, since a diagonal step needs both nodes beside it open and so
      // never joins two regions.
      for (int step : {1, -1, width, -width}) {
        std::size_t next = std::size_t(std::ptrdiff_t(n) + step);
        if (closed_[next] || regions_[next]) continue;
        regions_[next] = number;
        open.push_back(next);
      }
    }
  }
  return regions_;
}

bool PathGrid::connected(Vec2 a, Vec2 b) const {
  Int2 from = startNode(a), to = startNode(b);
  // If no node is walkable, startNode returns one that is not; these tests keep it from being
  // looked up.
  return isWalkable(from) && isWalkable(to) && regions()[index(from)] == regions()[index(to)];
}

Vec2 PathGrid::reachable(Vec2 from, Vec2 goal) const {
  Int2 start = startNode(from);
  if (!isWalkable(start)) return from;
  const std::vector<int>& all = regions();
  int region = all[index(start)];
  Int2 there = nodeAt(goal);
  if (isWalkable(there) && all[index(there)] == region) return goal;
  return nearest(goal, [&](Int2 n) { return all[index(n)] == region; });
}

// --- Straight lines ---

// Whether all cells touched by the line are walkable.
bool PathGrid::isFree(Vec2 a, Vec2 b) const {
  Int2 cell = nodeAt(a), last = nodeAt(b);
  if (!isWalkable(cell) || !isWalkable(last)) return false;
  Vec2 way = b - a;
  Int2 step{way.x > 0 ? 1 : -1, way.y > 0 ? 1 : -1};
  auto toSide = [](float at, int cell, int step, float way) {
    return way == 0 ? infinity : (float(cell) + 0.5f * float(step) - at) / way;
  };
  // Fractions of the way at which the line next crosses a cell side. From (0, 0) to (2, 1) they
  // are 0.25 and 0.5, and each crossing adds 0.5 or 1, so the cells entered are (1, 0), (1, 1) and
  // (2, 1).
  Vec2 side{toSide(a.x, cell.x, step.x, way.x), toSide(a.y, cell.y, step.y, way.y)};
  Vec2 across{way.x == 0 ? infinity : std::abs(1 / way.x),
              way.y == 0 ? infinity : std::abs(1 / way.y)};
  for (int left = std::abs(last.x - cell.x) + std::abs(last.y - cell.y); left > 0; --left) {
    // Once the last row or column is reached, only the other axis moves, so rounding errors cannot
    // lead past the last cell.
    if (cell.y == last.y || (cell.x != last.x && side.x < side.y)) {
      cell.x += step.x;
      side.x += across.x;
    } else {
      cell.y += step.y;
      side.y += across.y;
    }
    if (!isWalkable(cell)) return false;
  }
  return true;
}

// Tests a slightly smaller radius, so that a creature right beside a wall can leave it.
bool PathGrid::isClear(Vec2 a, Vec2 b, float radius) const {
  if (!std::isfinite(a.x + a.y + b.x + b.y)) return false;
  // Two parallel lines stand for the creature's width. A radius of 0.3 with a clearance of 0.4
  // puts them 0.27 to each side.
  Vec2 along = (b - a).unit() * (0.9f * std::min(radius, clearance)), left{-along.y, along.x};
  return isFree(a + left, b + left) && isFree(a - left, b - left);
}

// --- The search ---

// An A* search. Lengths are tenths of a cell. Neighbours differ by less than 32, so 32 buckets
// replace a sorted queue.
struct PathSearch {
  // A step costs at most 14 and raises the estimate by at most 14, so the totals waiting at one
  // time lie within 28 of each other.
  static constexpr int straight = 10, diagonal = 14, buckets = 32;

  // Each search has its own number. Older entries are ignored, so nothing has to be cleared.
  struct Seen {
    std::uint32_t search = 0;
    int length = 0;
    std::uint32_t from = 0;
    bool done = false;
  };
  // Shared by the searches of all grids, so only one can run at a time.
  static inline std::vector<Seen> seen;
  static inline std::uint32_t number = 0;
  static inline std::vector<std::uint32_t> open[buckets];

  const PathGrid& grid;
  Int2 goal;

  int estimate(Int2 n) const {
    int x = std::abs(n.x - goal.x), y = std::abs(n.y - goal.y);
    // Three across and one up gives 30 + 4 = 34, the same as two straight steps and a diagonal
    // one.
    return straight * std::max(x, y) + (diagonal - straight) * std::min(x, y);
  }

  void reach(Int2 node, std::size_t n, std::size_t from, int length) {
    Seen& s = seen[n];
    if (s.search == number && (s.done || s.length <= length)) return;
    s = {number, length, std::uint32_t(from), false};
    // A node reached again by a shorter way gets a second entry. The old one stays and is skipped
    // in run, as the node is done by then.
    open[(length + estimate(node)) % buckets].push_back(std::uint32_t(n));
  }

  void expand(std::size_t n) {
    const std::uint8_t* closed = &grid.closed_[n];
    int width = grid.size_.x + 2, length = seen[n].length;
    Int2 here = grid.node(n);
    auto go = [&](int x, int y, int cost) {
      reach(here + Int2{x, y}, std::size_t(std::ptrdiff_t(n) + x + y * width), n, length + cost);
    };
    for (int side : {1, -1}) {
      if (!closed[side]) go(side, 0, straight);
      if (!closed[side * width]) go(0, side, straight);
    }
    // No shortcuts past the corner of a wall.
    for (int x : {1, -1})
      for (int y : {1, -1})
        if (!(closed[x] | closed[y * width] | closed[x + y * width])) go(x, y, diagonal);
  }

  // Returns the nodes from the goal back to the start.
  std::vector<Int2> run(Int2 start) {
    grid.effort_ = 0;
    seen.resize(std::max(seen.size(), grid.closed_.size()));
    // Zero marks entries never used, so when the counter wraps, all are cleared and it starts at
    // 1.
    if (++number == 0) seen.assign(seen.size(), {}), number = 1;
    for (auto& bucket : open) bucket.clear();
    std::size_t first = grid.index(start), last = grid.index(goal);
    reach(start, first, first, 0);
    for (int empty = 0, total = estimate(start); empty < buckets;) {
      std::vector<std::uint32_t>& bucket = open[total % buckets];
      if (bucket.empty()) {
        ++empty, ++total;
        continue;
      }
      empty = 0;
      std::size_t n = bucket.back();
      bucket.pop_back();
      if (std::exchange(seen[n].done, true)) continue;
      ++grid.effort_;
      if (n == last) break;
      expand(n);
    }
    std::vector<Int2> way;
    if (seen[last].search != number || !seen[last].done) return way;
    for (std::size_t n = last; n != first; n = seen[n].from) way.push_back(grid.node(n));
    way.push_back(start);
    return way;
  }
};

std::vector<Vec2> PathGrid::find(Vec2 a, Vec2 b, float radius) const {
  const ProfileScope effort(ProfileScope::Paths);
  effort_ = 0;
  if (!std::isfinite(a.x + a.y + b.x + b.y)) return {};
  if (isClear(a, b, radius)) return {b};
  Int2 start = startNode(a), goal = startNode(b);
  // Without this, a search for a goal out of reach would visit the start's whole region before it
  // gave up.
  if (!connected(a, b)) return {};
  std::vector<Int2> nodes = PathSearch{*this, goal}.run(start);
  std::reverse(nodes.begin(), nodes.end());
  std::vector<Vec2> all(nodes.begin(), nodes.end());
  // If b itself is blocked, the path ends at the walkable node nearest to it.
  if (nodeAt(b) == goal) all.back() = b;

  // Keeps a corner only if the next one cannot be reached directly.
  std::vector<Vec2> way;
  // After a corner is kept, tests start from there. The start node is kept too if the second node
  // is not clear from a.
  Vec2 from = a;
  for (std::size_t i = 0; i + 1 < all.size(); ++i)
    if (!isClear(from, all[i + 1], radius)) {
      way.push_back(all[i]);
      from = all[i];
    }
  way.push_back(all.back());
  return way;
}

}  // namespace engine
