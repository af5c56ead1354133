#pragma once

#include <string>

#include "engine/core/types/values.h"

// Operates windows like a player, by input events of one device. Controls are found by object name,
// or by a path that may skip levels: "WarningPopup/btn_cancel". The test fails if a control cannot
// be found or reached.
class Visitor {
 public:
  enum class With { Mouse, Touch, Gamepad };
  static constexpr With everyDevice[] = {With::Mouse, With::Touch, With::Gamepad};

  explicit Visitor(With device);  // sets the device in the game's options, too

  void use(const std::string& name);    // clicks or taps it, or selects it and presses A
  void reach(const std::string& name);  // points at it, or selects it
  void point(engine::Vec2 screen);      // clicks or taps there
  void drag(engine::Vec2 from, engine::Vec2 to);
  void back();                         // by Escape or B
  void press(const std::string& key);  // a key, or a gamepad button
  void type(const std::string& text);
  // Random presses on all devices, mostly on controls.
  void mash(int presses, std::uint64_t seed);

  bool reads = true;           // waits before answering a question
  static void readQuestion();  // waits until a question that has just opened accepts an answer
  static engine::Ref<engine::SceneObject> find(const std::string& name);  // null if not found
  static std::string selected();  // the name of the selected control
  // The gamepad button that moves the selection towards this control, or presses it if selected.
  // Null if it cannot be reached.
  static const char* wayTo(const engine::Ref<engine::SceneObject>& goal);

 private:
  void click(engine::Vec2 at, bool byFinger);
  void pressKey(const std::string& key);
  void pressButton(const std::string& button);
  bool steerTo(const engine::Ref<engine::SceneObject>& goal);

  With device_;
  int pad_ = -1;
};
