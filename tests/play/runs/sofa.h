#pragma once

#include "tests/play/runs/whole_run.h"

// Two players on one screen: the first with keys and mouse, the second with a gamepad.
class Sofa : public RunEnd {
 protected:
  Character& hero(int player) { return *run().Player_Mine(player); }
  std::size_t companions(int player) { return hero(player).ctrl->Pets.size(); }
  void switchOff() { fake::disconnectPad(std::exchange(pad, -1)); }
  // The second player steers there and presses A.
  void padUse(const engine::Ref<engine::SceneObject>& goal) {
    ASSERT_TRUE(goal);
    for (std::string button; button != "a"; padPress(button.c_str())) {
      const char* way = Visitor::wayTo(goal);
      ASSERT_TRUE(way) << "none leads to " << goal->name << " from " << Visitor::selected();
      button = way;
    }
  }
};
