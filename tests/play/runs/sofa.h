#pragma once

#include "tests/play/runs/whole_run.h"

// Two players on one screen. The first has keyboard and mouse, the second a gamepad.
class Sofa : public RunEnd {
 protected:
  Character& hero(int player) { return *run().Player_Mine(player); }
  std::size_t companions(int player) { return hero(player).ctrl->Pets.size(); }
  void switchOff() { fake::disconnectPad(std::exchange(pad, -1)); }
  // The second player moves the selection there and presses A.
  void padUse(const engine::Ref<engine::SceneObject>& goal) {
    ASSERT_TRUE(goal);
    for (std::string button; button != "a"; padPress(button.c_str())) {
      const char* way = Visitor::wayTo(goal);
      ASSERT_TRUE(way) << "none leads to " << goal->name << " from " << Visitor::selected();
      button = way;
    }
  }
  using RunEnd::press;
  void press(int player, const char* key, const char* button) {
    player == 1 ? padPress(button) : press(key);
  }
  // By mouse, or by selecting it with the gamepad, unless a button of the gamepad does the same.
  void choose(int player, const char* control, const char* button = nullptr) {
    const auto goal = Visitor::find(control);
    ASSERT_TRUE(goal) << control << " is not shown";
    if (player == 0)
      click(*goal);
    else
      button ? padPress(button) : padUse(goal);
  }
};
