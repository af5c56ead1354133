#pragma once

namespace engine {

class SceneObject;

// Smooths movement on the screen, since physics steps and frames have different rates. While a
// frame is drawn, objects are shown between their last two positions, so that bodies and cameras do
// not judder. All other code sees the real positions.
namespace smooth {

void add(SceneObject& object);
void remove(SceneObject& object);

// While this exists, objects are where they should be drawn.
struct Places {
  Places();
  ~Places();
  Places(const Places&) = delete;
};

}  // namespace smooth
}  // namespace engine
