/*
 * Places each rectangle at the end of a row of similar height, or else begins a new row on a page.
 * Space comes back only by emptying a whole page.
 */
#include "engine/render/textures/shelves.h"

#include <algorithm>

namespace engine {

std::optional<Shelves::Spot> Shelves::take(Int2 size) {
  Row* best = nullptr;
  for (Row& row : rows_) {
    bool fits = size.y <= row.height && row.next.corner.x + size.x <= side_;
    // Limits the unused height: a rectangle 40 high accepts rows up to 56, one 100 high up to 125.
    bool wastesLittle = size.y + std::max(16, size.y / 4) >= row.height;
    if (fits && wastesLittle && (!best || row.height < best->height)) best = &row;
  }
  if (!best) {
    auto begun = std::ranges::find_if(
        begun_, [&](int page) { return filled_[std::size_t(page)] + size.y <= side_; });
    int page =
        begun != begun_.end() ? *begun : int(std::ranges::find(filled_, 0) - filled_.begin());
    // No page is empty either, so the caller has to add some and try again.
    if (page == pages()) return {};
    int& filled = filled_[std::size_t(page)];
    if (filled == 0) begun_.push_back(page);
    best = &rows_.emplace_back(Row{{page, {0, filled}}, size.y});
    filled += size.y;
  }
  Spot spot = best->next;
  best->next.corner.x += size.x;
  return spot;
}

void Shelves::addPages(int count) { filled_.resize(filled_.size() + std::size_t(count)); }

int Shelves::emptyOldest() {
  // Needs at least one page in use. Spots handed out on it become invalid.
  int page = begun_.front();
  begun_.erase(begun_.begin());
  filled_[std::size_t(page)] = 0;
  std::erase_if(rows_, [&](const Row& row) { return row.next.page == page; });
  return page;
}

}  // namespace engine
