#pragma once

#include <functional>
#include <string>

#include "engine/storage/json_reader.h"
#include "engine/ui/rect_transform.h"

namespace engine {

// How files place a rectangle within that of its parent: "fill", one margin for all sides, or
//   {"left": 20, "top": 10, "width": 200, "height": 50}
// Two opposite edges stretch it, one edge holds it there; x and y count from the middle, x to the
// right and y up. What is not named stays as it was.
void readRect(RectTransform& rect, json::Reader& in,
              const std::function<void(const std::string&)>& complain);

}  // namespace engine
