#pragma once

#include <optional>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// Packs rectangles into rows on square pages, in the order in which they come.
class Shelves {
 public:
  explicit Shelves(int side) : side_(side) {}

  struct Spot {
    int page;
    Int2 corner;
  };
  std::optional<Spot> take(Int2 size);  // empty: no page has room
  void addPages(int count);
  int emptyOldest();  // empties the page that was started first, and returns it

  int pages() const { return int(filled_.size()); }
  int emptyPages() const { return pages() - int(begun_.size()); }

 private:
  struct Row {
    Spot next;
    int height;
  };
  int side_;
  std::vector<Row> rows_;
  std::vector<int> filled_;  // used height of each page
  std::vector<int> begun_;   // pages in use, oldest first
};

}  // namespace engine
