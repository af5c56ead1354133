#pragma once

#include <string>

#include "engine/core/component.h"

// Small steps with widgets. Scenes may lack any of them.
namespace display {

void show(const engine::Ref<engine::SceneObject>& object, bool on);
void show(const engine::Component* component, bool on);  // its object
template <class T>
void show(const engine::Ref<T>& component, bool on) {
  show(component.get(), on);
}
// A window, with its motion if it has one.
void open(const engine::Ref<engine::SceneObject>& object);
void close(const engine::Ref<engine::SceneObject>& object);
bool isShown(const engine::Ref<engine::SceneObject>& object);
void write(const engine::Ref<engine::Label>& label, const std::string& text);

std::string amountText(int amount);        // "12,345"
std::string signedAmountText(int amount);  // "+20"

// Before a text that concerns one of two players: "P2 – ".
std::string playerMark(int player);
std::string ownerPrefix(int player);  // the same, and nothing for who plays alone
std::string lostGamepad();            // "Gamepad: not connected"

}  // namespace display
