#pragma once

#include <optional>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// Finds room for rectangles as they come, in rows on square pages.
class Shelves {
 public:
  explicit Shelves(int side) : side_(side) {}

  struct Spot {
    int page;
    Int2 corner;
  };
  std::optional<Spot> take(Int2 size);  // none: no page has room
  void addPages(int count);
  int emptyOldest();  // the page that was begun first; returns it

  int pages() const { return int(filled_.size()); }
  int emptyPages() const { return pages() - int(begun_.size()); }

 private:
  struct Row {
    Spot next;
    int height;
  };
  int side_;
  std::vector<Row> rows_;
  std::vector<int> filled_;  // height, by page
  std::vector<int> begun_;   // pages, the oldest first
};

}  // namespace engine
