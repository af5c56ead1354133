/*
 * Works out where interface rectangles go and how large they are, and writes the result into their
 * RectTransforms. steps::layOutInterface rebuilds the root canvases one by one. Interface::layOut
 * then walks down each tree, first fitting a rectangle to its content, then placing the members of
 * its group, then descending. The sizes it needs come from Interface::sizeHint, which asks the
 * members in turn and keeps its result in the rectangle, marked with the shared pass number. Once
 * both axes of a canvas are done, notifyResized tells the components whose rectangle has changed
 * size.
 */
#include "engine/ui/layout.h"

#include "engine/core/profile_scope.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/fonts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/tree.h"

COMPONENT(engine::LayoutGroup, direction, align, left, right, top, bottom, spacing, cell, columns,
          controlWidth, controlHeight, expandWidth, expandHeight)
COMPONENT(engine::LayoutElement, ignoreLayout, minSize, preferredSize, flexible)
COMPONENT(engine::FitContent, width, height)

// Calculates widths first, then heights, which depend on them. For each, preferred sizes are
// collected from the bottom up, and final sizes assigned from the top down.
namespace engine {

namespace {

using SizeHint = Interface::SizeHint;
// Both values also serve as indices into RectTransform::sizeHints_.
constexpr int widths = 0, heights = 1;

int pass = 0;  // wishes from earlier passes are outdated

float& part(Vec2& v, int axis) { return axis == widths ? v.x : v.y; }
float part(const Vec2& v, int axis) { return axis == widths ? v.x : v.y; }

float begin(const LayoutGroup& g, int axis) { return axis == widths ? g.left : g.top; }
float margins(const LayoutGroup& g, int axis) {
  return axis == widths ? g.left + g.right : g.top + g.bottom;
}
bool controls(const LayoutGroup& g, int axis) {
  return axis == widths ? g.controlWidth : g.controlHeight;
}
bool expands(const LayoutGroup& g, int axis) {
  return axis == widths ? g.expandWidth : g.expandHeight;
}
// For a Grid this would be true for heights, since only Horizontal is compared, so callers deal
// with grids before asking.
bool runsAlong(const LayoutGroup& g, int axis) {
  return (g.direction == LayoutGroup::Direction::Horizontal) == (axis == widths);
}
// Returns 0, 0.5 or 1, from the left or the top.
float shareOf(LayoutGroup::Align align, int axis) {
  // The values run row by row, so the remainder is the column and the quotient the row.
  // MiddleRight is 5: column 2 and row 1, thus 1 across and 0.5 down.
  int place = int(align);
  return float(axis == widths ? place % 3 : place / 3) / 2;
}

// Measuring and arranging both use this list, so they agree on the members and their order. A
// child without a rectangle is left out together with everything below it.
std::vector<RectTransform*> membersOf(const RectTransform& rect) {
  std::vector<RectTransform*> members;
  for (SceneObject* child : rect.object().children()) {
    auto* r = const_cast<RectTransform*>(Interface::rectOf(*child));
    if (!r || !child->isActive()) continue;
    const LayoutElement* element = Interface::parts(*r).element;
    // A disabled LayoutElement has no say, so its ignoreLayout does not exclude the child.
    if (!element || !element->isEnabled() || !element->ignoreLayout) members.push_back(r);
  }
  return members;
}

int columnsOf(const LayoutGroup& g, float width) {
  if (g.columns > 0) return g.columns;
  // A row of n cells has n - 1 gaps, so one gap is added before dividing by cell plus gap. With a
  // width of 320, no margins, cells of 100 and gaps of 10, 330 / 110 gives 3. The 0.01 keeps a
  // rounding error from losing a column that just fits.
  float room = width - g.left - g.right + g.spacing.x;
  return std::max(1, int((room + 0.01f) / std::max(1.f, g.cell.x + g.spacing.x)));
}

// Returns the size that a member wants from its group.
SizeHint memberSizeHint(const LayoutGroup& g, const RectTransform& member, int axis) {
  SizeHint w;
  if (controls(g, axis)) {
    w = Interface::sizeHint(member, axis);
  } else {
    // The group may not change this member, so its present size is both the least and the
    // preferred one.
    w.min = w.preferred = part(member.realSize(), axis);
  }
  if (expands(g, axis)) w.flexible = std::max(w.flexible, 1.f);
  return w;
}

SizeHint gridSizeHint(const LayoutGroup& g, const RectTransform& rect, int count, int axis) {
  SizeHint w;
  int columns = g.columns > 0 ? g.columns : std::max(1, count);
  // By now the width has been assigned, so the rows follow from the columns that really fit, not
  // from the single row wished for above.
  if (axis == heights) columns = columnsOf(g, rect.realSize().x);
  // Rows are rounded up: 7 members in 3 columns give (7 + 2) / 3 = 3 rows.
  int cells = axis == widths ? std::min(columns, count) : (count + columns - 1) / columns;
  float cell = part(g.cell, axis), space = part(g.spacing, axis);
  w.preferred = margins(g, axis) + float(cells) * (cell + space) - (cells > 0 ? space : 0);
  // A grid that chooses its own columns can shrink to a single one. With fixed columns the width
  // cannot give way, nor can the height.
  w.min = axis == widths && g.columns <= 0 ? margins(g, axis) + cell : w.preferred;
  return w;
}

// Along the group's direction the hints of the members add up, across it the largest counts.
// Members preferring 50 and 80 with a spacing of 10 and no margins want 140 along and 80 across.
SizeHint groupSizeHint(const LayoutGroup& g, const RectTransform& rect, int axis) {
  std::vector<RectTransform*> members = membersOf(rect);
  if (g.direction == LayoutGroup::Direction::Grid)
    return gridSizeHint(g, rect, int(members.size()), axis);
  SizeHint sum;
  for (const RectTransform* member : members) {
    SizeHint w = memberSizeHint(g, *member, axis);
    if (runsAlong(g, axis)) {
      sum.min += w.min, sum.preferred += w.preferred, sum.flexible += w.flexible;
    } else {
      sum.min = std::max(sum.min, w.min);
      sum.preferred = std::max(sum.preferred, w.preferred);
      sum.flexible = std::max(sum.flexible, w.flexible);
    }
  }
  float around = margins(g, axis);
  // Without the test for members, size() - 1 would wrap around to a huge unsigned number.
  if (runsAlong(g, axis) && !members.empty())
    around += part(g.spacing, axis) * float(members.size() - 1);
  sum.min += around, sum.preferred += around;
  return sum;
}

SizeHint graphicSizeHint(const Graphic& graphic, const RectTransform& rect, int axis) {
  SizeHint w;
  if (auto* label = dynamic_cast<const Label*>(&graphic)) {
    // The height is asked for at the width the rectangle has now, so widths must be final before
    // heights are measured.
    w.preferred =
        axis == widths ? label->preferredWidth() : label->preferredHeight(rect.realSize().x);
  } else if (auto* image = dynamic_cast<const Image*>(&graphic)) {
    const Picture* p = image->picture.get();
    bool stretches = p && image->sliced && p->left + p->right + p->top + p->bottom > 0;
    if (p && !stretches) w.preferred = part(p->size, axis);
  }
  return w;
}

// Distributes the available space: first minimum sizes, then preferred ones, then the rest.
std::vector<float> share(const std::vector<SizeHint>& wishes, float room) {
  float min = 0, preferred = 0, flexible = 0;
  for (const SizeHint& w : wishes) {
    min += w.min, preferred += std::max(w.min, w.preferred), flexible += w.flexible;
  }
  // With minimums of 20 and 40, preferred sizes of 60 and 80 and room for 100, way is (100 - 60) /
  // (140 - 60) = 0.5, and the sizes become 40 and 60.
  float way = inverseLerp(min, preferred, room), rest = std::max(0.f, room - preferred);
  std::vector<float> sizes;
  for (const SizeHint& w : wishes) {
    // If both totals are equal there is no range to interpolate in, so 1 selects the preferred
    // sizes directly.
    float size = lerp(w.min, std::max(w.min, w.preferred), min == preferred ? 1 : way);
    // A rest of 30 with flexible values of 1 and 2 is split into 10 and 20. If no member is
    // flexible, it stays unused.
    sizes.push_back(size + (flexible > 0 ? rest * w.flexible / flexible : 0));
  }
  return sizes;
}

// `from` is the distance to the left or upper edge.
void put(RectTransform& member, int axis, float from, float size, bool resize) {
  // With both anchors on one edge, size no longer depends on the parent. The y axis points up, so
  // the top is at 1 and offsets from there are negative.
  part(member.anchorMin, axis) = part(member.anchorMax, axis) = axis == widths ? 0.f : 1.f;
  if (resize) part(member.size, axis) = size;
  float own = part(member.size, axis);
  // The anchored position is that of the pivot. A size of 40 with a pivot of 0.5, placed at 10,
  // gives 30 from the left or -30 from the top.
  if (axis == widths)
    member.anchored.x = from + own * member.pivot.x;
  else
    member.anchored.y = -from - own * (1 - member.pivot.y);
}

void arrangeGrid(const LayoutGroup& g, const RectTransform& rect, int axis) {
  std::vector<RectTransform*> members = membersOf(rect);
  Vec2 room = rect.realSize();
  int count = int(members.size()), columns = columnsOf(g, room.x);
  int cells = axis == widths ? std::min(columns, count) : (count + columns - 1) / columns;
  float cell = part(g.cell, axis), step = cell + part(g.spacing, axis);
  float used = float(cells) * step - part(g.spacing, axis);
  float free = part(room, axis) - margins(g, axis) - used;
  // The block of cells is aligned as a whole. If it is too large, free is negative and the
  // alignment decides on which side it sticks out.
  float from = begin(g, axis) + free * shareOf(g.align, axis);
  for (int i = 0; i < count; ++i) {
    // Rows are filled first: member 4 of a grid with 3 columns gets column 1 and row 1, counted
    // from 0.
    int place = axis == widths ? i % columns : i / columns;
    put(*members[std::size_t(i)], axis, from + float(place) * step, cell, true);
  }
}

void arrange(const LayoutGroup& g, const RectTransform& rect, int axis) {
  if (g.direction == LayoutGroup::Direction::Grid) return arrangeGrid(g, rect, axis);
  std::vector<RectTransform*> members = membersOf(rect);
  // Also keeps size() - 1 below from wrapping around.
  if (members.empty()) return;
  std::vector<SizeHint> wishes;
  for (const RectTransform* m : members) wishes.push_back(memberSizeHint(g, *m, axis));
  float room = part(rect.realSize(), axis) - margins(g, axis), align = shareOf(g.align, axis);
  // A member that determines its own size keeps it, even if the group gives it more space.
  bool resize = controls(g, axis);
  // A member that was stretched between its anchors loses that in put, so its real size is read
  // first and written back as its plain size.
  auto place = [&](std::size_t i, float from, float space) {
    float size = resize ? space : part(members[i]->realSize(), axis);
    put(*members[i], axis, from + (space - size) * align, size, true);
  };
  if (!runsAlong(g, axis)) {
    for (std::size_t i = 0; i < members.size(); ++i) {
      const SizeHint& w = wishes[i];
      // A flexible member fills the room, another one stops at its preferred size, and neither
      // gets less than its minimum. In a room of 200, a minimum of 50 and a preferred size of 120
      // give 120, or 200 if flexible. The inner max keeps the bounds of clamp in order.
      float size = w.flexible > 0 ? std::max(w.min, room)
                                  : std::clamp(room, w.min, std::max(w.min, w.preferred));
      place(i, begin(g, axis) + (room - size) * align, size);
    }
    return;
  }
  float spacing = part(g.spacing, axis);
  room -= spacing * float(members.size() - 1);
  std::vector<float> sizes = share(wishes, room);
  float used = std::accumulate(sizes.begin(), sizes.end(), 0.f);
  // Unless flexible members have used up the rest, the sizes add up to less than the room, and the
  // whole row is shifted by its alignment.
  float from = begin(g, axis) + (room - used) * align;
  for (std::size_t i = 0; i < members.size(); ++i) {
    place(i, from, sizes[i]);
    from += sizes[i] + spacing;
  }
}

}  // namespace

// An enabled group alone determines the hint, and graphics on the same object are then ignored.
// Otherwise the largest graphic counts. An enabled LayoutElement overrides either, value by value:
// a negative one changes nothing, while 0 is a real wish.
SizeHint Interface::sizeHint(const RectTransform& rect, int axis) {
  SizeHint& known = rect.sizeHints_[std::size_t(axis)];
  if (known.pass == pass) return known;
  const Parts& p = rect.parts();
  SizeHint w;
  if (p.layout && p.layout->isEnabled()) {
    w = groupSizeHint(*p.layout, rect, axis);
  } else {
    for (const Graphic* g : p.graphics)
      if (g && g->isEnabled())
        w.preferred = std::max(w.preferred, graphicSizeHint(*g, rect, axis).preferred);
  }
  if (const LayoutElement* e = p.element; e && e->isEnabled()) {
    if (part(e->minSize, axis) >= 0) w.min = part(e->minSize, axis);
    if (part(e->preferredSize, axis) >= 0) w.preferred = part(e->preferredSize, axis);
    if (part(e->flexible, axis) >= 0) w.flexible = part(e->flexible, axis);
  }
  // Lets callers that look only at preferred, as layOut does for FitContent, respect the minimum
  // too.
  w.preferred = std::max(w.preferred, w.min);
  w.pass = pass;
  return known = w;
}

// If the pivot is in the middle, the anchored edge stays where it is.
static void resize(RectTransform& rect, int axis, float size) {
  float grows = size - part(rect.realSize(), axis), pivot = part(rect.pivot, axis);
  float anchor = part(rect.anchorMin, axis);
  // size is relative to the span of the anchors, so the difference is added. Stretched over 300
  // with a size of -20, a rectangle is 280 wide; to reach 310, its size becomes 10.
  part(rect.size, axis) += grows;
  // Growing by 20 moves the centre by 10 for an anchor of 0, by -10 for 1 and not at all for 0.5.
  if (pivot == 0.5f && anchor == part(rect.anchorMax, axis))
    part(rect.anchored, axis) += (pivot - anchor) * grows;
}

void Interface::layOut(const RectTransform& rect, int axis) {
  const Parts& p = rect.parts();
  auto& own = const_cast<RectTransform&>(rect);
  // This must come before arrange, which divides up the size that the rectangle has at that
  // moment.
  if (const FitContent* fit = p.fit; fit && fit->isEnabled()) {
    if (axis == widths && fit->width) resize(own, axis, sizeHint(rect, axis).preferred);
    if (axis == heights && fit->height) resize(own, axis, sizeHint(rect, axis).preferred);
  }
  if (p.layout && p.layout->isEnabled()) arrange(*p.layout, rect, axis);
  layOutBelow(rect.object(), axis);
}

// An inactive child is skipped with everything below it. One without a rectangle is passed through
// to reach those further down.
void Interface::layOutBelow(const SceneObject& object, int axis) {
  for (const SceneObject* child : object.children()) {
    if (!child->isActive()) continue;
    if (const RectTransform* r = rectOf(*child))
      layOut(*r, axis);
    else
      layOutBelow(*child, axis);
  }
}

// The callbacks may create, move and destroy anything.
void Interface::notifyResized(const RectTransform& rect) {
  // All changes are collected before the first callback, so the walk never meets a tree that is
  // being altered. Entries are tested again when their turn comes.
  std::vector<std::pair<Ref<RectTransform>, Vec2>> changed;
  // Below the top, a size follows from the one handed down: with anchors at 0 and 1, a parent of
  // 300 and a size of -20 give 280. An object without a rectangle passes on what it was given.
  std::function<void(const SceneObject&, Vec2)> look = [&](const SceneObject& o, Vec2 size) {
    if (const RectTransform* r = rectOf(o)) {
      Vec2 stretched = r->anchorMax - r->anchorMin;
      size = &o == &rect.object() ? r->realSize()
                                  : r->size + Vec2{stretched.x * size.x, stretched.y * size.y};
      if (!(size == r->lastSize_)) changed.emplace_back(const_cast<RectTransform*>(r), size);
    }
    for (const SceneObject* child : o.children())
      if (child->isActive()) look(*child, size);
  };
  look(rect.object(), {});
  for (auto& [r, size] : changed) {
    if (!r) continue;
    // Stored before the callbacks, so that a nested call does not report the same size again.
    r->lastSize_ = size;
    std::vector<Ref<Component>> parts;
    for (Component* c : r->object().components()) parts.emplace_back(c);
    for (const Ref<Component>& c : parts)
      if (c && c->isActiveAndEnabled()) guarded("resized", c.get(), [&] { c->resized(); });
  }
}

void layout::rebuild(const Ref<RectTransform>& rect) {
  for (int axis : {widths, heights}) {
    // Hints from before this point may rest on old content or old widths, so each axis starts with
    // none.
    ++pass;
    Interface::layOut(*rect, axis);
  }
}

// Only measures, without moving anything. The height is therefore the one for the rectangle's
// present width, not for the preferred width found just before. One pass is enough, as each axis
// has its own hint.
Vec2 layout::preferredSize(const RectTransform& rect) {
  ++pass;
  float width = Interface::sizeHint(rect, widths).preferred;
  return {width, Interface::sizeHint(rect, heights).preferred};
}

namespace {

// The strongest enabled Backdrop counts for all CameraEffects. Without one, 0 is written, which
// clears the value of an earlier frame.
void updateBackdropBlur() {
  float blur = 0;
  for (const Ref<Backdrop>& b : findAll<Backdrop>())
    if (b->isEnabled()) blur = std::max(blur, b->blur);
  for (const Ref<CameraEffects>& effects : findAll<CameraEffects>()) effects->veil = blur;
}

}  // namespace

void steps::layOutInterface() {
  const ProfileScope effort(ProfileScope::Interface);
  fonts::beginFrame();
  updateBackdropBlur();
  // A copy, because callbacks from notifyResized may create or destroy canvases during the loop.
  std::vector<Ref<Canvas>> all(Interface::canvases.begin(), Interface::canvases.end());
  for (const Ref<Canvas>& canvas : all) {
    const RectTransform* rect = canvas ? Interface::rectOf(canvas->object()) : nullptr;
    if (!rect || !Interface::isRoot(*rect)) continue;  // the root canvas does that
    layout::rebuild(Ref<RectTransform>(const_cast<RectTransform*>(rect)));
    Interface::notifyResized(*rect);
  }
}

}  // namespace engine
