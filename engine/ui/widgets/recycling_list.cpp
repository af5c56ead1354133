/*
 * Shows a long list with few row objects. Scrolling, resizing and changes to the items lead to
 * refresh(), which asks wanted() for the indices that need a row, moves the other rows to spare_,
 * then reuses or spawns rows for missing indices and raises onFill. rows_ must stay sorted by
 * index, since rowAt() searches it by halves. reload() sets the content's height from the item
 * count, so items without a row take up room, too.
 */
#include "engine/ui/widgets/recycling_list.h"

#include <set>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"

COMPONENT(engine::RecyclingList, rowTemplate, columns, spacing, onFill, onRecycle)

namespace engine {

Ref<ScrollView> RecyclingList::view() const { return get<ScrollView>(); }

void RecyclingList::created() {
  view()->onScrolled.add(this, &RecyclingList::showVisible);
  refresh();
}
void RecyclingList::resized() {
  scrollTo(scrolled());
  refresh();
}
void RecyclingList::showVisible(Vec2) { refresh(); }

// --- Places ---

Vec2 RecyclingList::step() const {
  const RectTransform& model = *rowTemplate->get<RectTransform>();
  return model.size + spacing;
}

int RecyclingList::columnCount() const {
  if (columns > 0) return columns;
  const float width = view()->content->realSize().x;
  // Three columns have only two gaps, so one gap is added to the width: 320 with cells of 100 and
  // gaps of 10 gives 330.01 / 110, thus 3. The 0.01 keeps rounding from losing a column that just
  // fits.
  return std::max(1, int((width + spacing.x + 0.01f) / std::max(1.f, step().x)));
}

Rect RecyclingList::placeOf(int index) const {
  const int across = columnCount();
  const Vec2 way = step();
  const float width = across == 1 ? view()->content->realSize().x : way.x - spacing.x;
  return {float(index % across) * way.x, float(index / across) * way.y, width, way.y - spacing.y};
}

float RecyclingList::scrolled() const {
  const RectTransform &content = *view()->content, &viewport = *view()->viewport;
  return content.object().localPosition().y + content.rect().max().y - viewport.rect().max().y;
}

// Stops at the edges.
void RecyclingList::scrollTo(float distance) {
  RectTransform& content = *view()->content;
  const float hidden = content.realSize().y - view()->viewport->realSize().y;
  // Moves by the difference, so the anchor does not matter. Content shorter than the viewport has
  // an upper limit of 0 and stays at the top.
  content.anchored.y += std::clamp(distance, 0.f, std::max(0.f, hidden)) - scrolled();
}

void RecyclingList::show(int index) {
  const Rect row = placeOf(index);
  const float room = view()->viewport->realSize().y, from = scrolled();
  // With a view 300 high and a row from 500 to 540, the limits are 240 and 500: a list at 0 goes
  // to 240, one at 600 to 500, and one at 300 stays.
  scrollTo(std::clamp(from, row.y + row.height - room, row.y));
  // The row must exist on return: TreeRow::steered selects it right after.
  refresh();
}

void RecyclingList::scrollBy(float distance) { scrollTo(scrolled() + distance); }

void RecyclingList::glideTo(int index, float seconds, float share) {
  const float goal = placeOf(index).y - share * view()->viewport->realSize().y;
  stop(gliding_);
  if (isActiveAndEnabled() && seconds > 0) {
    gliding_ = start(glide(goal, seconds));
  } else {
    scrollTo(goal);
    refresh();
  }
}

Routine RecyclingList::glide(float goal, float seconds) {
  const float from = scrolled();
  for (float passed = 0; passed < seconds;) {
    co_await nextFrame();
    passed += time::unscaledDelta();
    const float share = std::min(1.f, passed / seconds);
    // Slows down towards the end: half the time covers 0.5 * 1.5 = 0.75 of the way. The last step
    // has a share of 1 and lands on the goal.
    scrollTo(lerp(from, goal, share * (2 - share)));
  }
}

// --- Rows ---

Ref<SceneObject> RecyclingList::rowAt(int index) const {
  const auto row = std::ranges::lower_bound(rows_, index, {}, &Row::index);
  return row != rows_.end() && row->index == index ? row->object : nullptr;
}

int RecyclingList::indexOf(const SceneObject& part) const {
  for (const Row& row : rows_)
    if (row.object && part.isBelow(*row.object)) return row.index;
  return -1;
}

std::vector<Ref<SceneObject>> RecyclingList::rows() const {
  std::vector<Ref<SceneObject>> all;
  for (const Row& row : rows_) all.push_back(row.object);
  return all;
}

// Returns the visible items and one more line on each side, to which arrow keys can lead. The
// selected row is kept, too, wherever the list is scrolled.
std::vector<int> RecyclingList::wanted() const {
  std::set<int> all;
  const int across = columnCount();
  const float line = std::max(1.f, step().y), from = scrolled();
  const auto add = [&](int first, int last) {
    for (int i = std::max(0, first * across); i < std::min(count_, (last + 1) * across); ++i)
      all.insert(i);
  };
  add(int(from / line) - 1, int((from + view()->viewport->realSize().y) / line) + 1);
  if (const Ref<SceneObject> selected = selection::get())
    if (const int index = indexOf(*selected); index >= 0)
      add(index / across - 1, index / across + 1);
  return {all.begin(), all.end()};
}

void RecyclingList::refresh() {
  if (!rowTemplate) return;
  const std::vector<int> indices = wanted();
  for (Row& row : rows_)
    if (!std::ranges::binary_search(indices, row.index)) recycle(row);
  // Drops the rows that recycle() emptied and those whose object is gone; the latter are made anew
  // below if wanted.
  std::erase_if(rows_, [](const Row& row) { return !row.object; });
  for (const int index : indices) {
    if (rowAt(index)) continue;
    Row row{index, {}};
    while (!row.object && !spare_.empty()) {
      row.object = spare_.back();
      spare_.pop_back();
    }
    if (!row.object) row.object = spawn(rowTemplate, Ref(&view()->content->object()));
    if (!row.object) return;  // the scene is being unloaded
    rows_.insert(std::ranges::lower_bound(rows_, index, {}, &Row::index), row);
    fill(row);
  }
}

void RecyclingList::place(const Row& row) const {
  RectTransform& rect = *row.object->get<RectTransform>();
  const Rect place = placeOf(row.index);
  rect.size = place.size();
  rect.fromUpperLeft(place.min());
  if (columnCount() > 1) return;
  rect.anchorMax.x = 1;  // as wide as the list
  rect.size.x = rect.anchored.x = 0;
}

void RecyclingList::fill(Row& row) {
  place(row);
  row.object->setActive(true);
  onFill(*row.object, row.index);
}

void RecyclingList::recycle(Row& row) {
  if (!row.object) return;
  onRecycle(*row.object, row.index);
  // The handler may have destroyed the object, so it is checked again. The emptied row stays in
  // rows_ until the caller erases it.
  if (row.object) row.object->setActive(false);
  if (row.object) spare_.push_back(row.object);
  row.object = {};
}

// --- Items ---

void RecyclingList::reload(int count) {
  const float from = scrolled();
  count_ = count;
  const int lines = (count + columnCount() - 1) / columnCount();
  RectTransform& content = *view()->content;
  const float height = std::max(0.f, float(lines) * step().y - spacing.y);
  const float grows = height - content.realSize().y;
  content.size.y += grows;
  // Keeps the upper edge in place: with the pivot in the middle, growing by 100 would raise it by
  // 50, so the content moves down by 50.
  content.anchored.y += (content.pivot.y - 1) * grows;
  scrollTo(from);
  // refresh() fills just the new rows. Those that kept their item are filled below, since its data
  // or place may have changed. A row reused for another index is skipped, as it has been filled
  // already.
  const std::vector<Row> before = rows_;
  refresh();
  for (Row row : before)
    if (row.object && rowAt(row.index) == row.object) fill(row);
}

// Rows keep their objects under shifted indices. Change the items before calling this, as reload()
// raises onFill with the new indices.
void RecyclingList::insertRows(int index, int count) {
  for (Row& row : rows_)
    if (row.index >= index) row.index += count;
  reload(count_ + count);
}

void RecyclingList::removeRows(int index, int count) {
  for (Row& row : rows_)
    if (row.index >= index && row.index < index + count) recycle(row);
  // Must come before the shift: when items 3 and 4 are removed, item 5 becomes 3, and the emptied
  // rows would get 1 and 2.
  std::erase_if(rows_, [](const Row& row) { return !row.object; });
  for (Row& row : rows_)
    if (row.index >= index) row.index -= count;
  reload(count_ - count);
}

}  // namespace engine
