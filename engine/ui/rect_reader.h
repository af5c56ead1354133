#pragma once

#include <functional>
#include <string>

#include "engine/storage/json_reader.h"
#include "engine/ui/rect_transform.h"

namespace engine {

// Reads a rectangle's place within its parent: "fill", a single margin for all sides, or
//   {"left": 20, "top": 10, "width": 200, "height": 50}
// Two opposite edges stretch it, and a single one anchors it there. x (to the right) and y (up) are
// measured from the centre. Values that are not given stay the same.
void readRect(RectTransform& rect, json::Reader& in,
              const std::function<void(const std::string&)>& complain);

}  // namespace engine
