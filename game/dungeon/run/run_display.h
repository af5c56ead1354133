#pragma once

#include <string>

#include "engine/core/component.h"

class GameManager;

// Small steps with the run controller's widgets. Scenes may lack any of them.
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

std::string sum(int amount);                                 // "12,345"
std::string change(int amount);                              // "+20"
std::string floorTitle(const GameManager& run, bool quiet);  // quiet: "lv.3", not "Lv.3"

// Before a text that concerns one of two players: "P2 – ".
std::string playerMark(int player);
std::string whose(int player);  // the same, and nothing for who plays alone
std::string lostGamepad();      // "Gamepad: not connected"

void describePause(GameManager& run);    // where it was opened, and how far he has come
void readMenuButtons(GameManager& run);  // as the screen state wants
void clickSound(const GameManager& run);
void putSettingsAway(GameManager& run);                // with every page and question of theirs
bool tellOfLostGamepad(GameManager& run, int player);  // in a pause, if one is possible
void tellOfFoundGamepad(GameManager& run, int player);
// With two on one screen, a window hears only whoever has opened it.
void reserveWindows(GameManager& run);

}  // namespace display
