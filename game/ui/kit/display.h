#pragma once

#include <string>

#include "engine/core/component.h"

// Helpers for widgets. All of them accept empty references, as scenes may lack a widget.
namespace display {

void show(const engine::Ref<engine::SceneObject>& object, bool on);
void show(const engine::Component* component, bool on);  // shows or hides its object
template <class T>
void show(const engine::Ref<T>& component, bool on) {
  show(component.get(), on);
}
// For windows: with their animation, if they have one.
void open(const engine::Ref<engine::SceneObject>& object);
void close(const engine::Ref<engine::SceneObject>& object);
bool isShown(const engine::Ref<engine::SceneObject>& object);
void write(const engine::Ref<engine::Label>& label, const std::string& text);

std::string amountText(int amount);        // "12,345"
std::string signedAmountText(int amount);  // "+20"

// Returns a prefix like "P2 – ", for texts about one of two players.
std::string playerMark(int player);
std::string ownerPrefix(int player);  // the same, but empty for a single player
std::string lostGamepad();            // "Gamepad: not connected"

}  // namespace display
