/*
 * Turns a player's intentions into events of fake devices: keyboard and mouse if gamepad_ is
 * negative, otherwise that gamepad. Keys and buttons go through set(), which keeps in held_ what
 * is down, while sticks and the mouse position are sent directly. A tap presses at once and stays
 * down until the caller runs endTaps(), so the game gets frames in which to notice it.
 */
#include "tests/play/player/hands.h"

#include "engine/input/devices.h"
#include "engine/render/camera.h"

using engine::Vec2;
namespace fake = engine::input::fake;

namespace {

constexpr const char* mouseButtons[] = {"mouse left", "mouse right", "mouse middle"};

// By Hands::Deed. With a gamepad, some buttons only attack while the right stick aims.
constexpr struct {
  const char *desk, *pad;
} elements[] = {{mouseButtons[0], "righttrigger"}, {mouseButtons[1], "lefttrigger"},
                {mouseButtons[2], "leftshoulder"}, {"Left Shift", "leftstick"},
                {"Space", "rightshoulder"},        {"E", "a"}};

}  // namespace

void Hands::set(const std::string& element, bool down) {
  // Only a change is sent on: pressing what is already held, or releasing what isn't, ends here.
  if (down ? !held_.insert(element).second : !held_.erase(element)) return;
  if (gamepad_ >= 0 && element.ends_with("trigger"))
    return fake::padAxis(gamepad_, element, down ? 1 : 0);
  if (gamepad_ >= 0) return fake::padButton(gamepad_, element, down);
  for (int i = 0; i < 3; ++i)
    if (element == mouseButtons[i]) return fake::mouseButton(i, down);
  fake::key(element, down);
}

void Hands::walk(Vec2 direction) {
  if (direction != Vec2{}) direction = direction.unit();
  if (gamepad_ >= 0) {
    fake::padAxis(gamepad_, "leftx", direction.x);
    return fake::padAxis(gamepad_, "lefty", direction.y);
  }
  // About the sine of 22.5 degrees, so each direction gets an equal sector. (0.95, 0.31) presses
  // only D, but (0.9, 0.44) presses D and W.
  constexpr float slant = 0.38f;  // the keyboard only has eight directions
  set("D", direction.x > slant);
  set("A", direction.x < -slant);
  set("W", direction.y > slant);
  set("S", direction.y < -slant);
}

void Hands::aim(Vec2 here, Vec2 at) {
  if (gamepad_ >= 0) {
    const Vec2 way = at == here ? Vec2{} : (at - here).unit();
    fake::padAxis(gamepad_, "rightx", way.x);
    return fake::padAxis(gamepad_, "righty", way.y);
  }
  const auto camera = engine::CameraView::main();
  if (!camera) return;
  fake::mouseMove(camera->toScreen(at));
}

void Hands::hold(Deed deed, bool down) {
  const auto& [desk, pad] = elements[int(deed)];
  set(gamepad_ >= 0 ? pad : desk, down);
}

void Hands::tapKey(const std::string& key) {
  set(key, true);
  // A key that was already held gets no second press, but endTaps() still releases it.
  tapped_.insert(key);
}

void Hands::tap(Deed deed) {
  const auto& [desk, pad] = elements[int(deed)];
  tapKey(gamepad_ >= 0 ? pad : desk);
}

void Hands::tapSlot(int quickSlot) {
  tapKey(gamepad_ >= 0 ? "dpup" : std::to_string(quickSlot + 1));
}

void Hands::tapSubmit() { tapKey(gamepad_ >= 0 ? "a" : "Return"); }

void Hands::click(Vec2 screen) {
  fake::mouseMove(screen);
  tapKey(mouseButtons[0]);
}

void Hands::endTaps() {
  for (const std::string& key : tapped_) set(key, false);
  tapped_.clear();
}

void Hands::letGo() {
  walk({});
  // Goes through a copy, because set() erases from held_ during the loop.
  for (const std::string& element : std::set(held_)) set(element, false);
  tapped_.clear();
}
