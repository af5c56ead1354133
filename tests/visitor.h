#pragma once

#include <string>

#include "engine/core/types/values.h"

// Works windows as a player would, by input events alone and with one device. A name is that of an
// active object, or a path that begins with one: "WarningPopup/btn_cancel"; steps may be left out.
// What cannot be found or reached fails the test.
class Visitor {
 public:
  enum class With { Mouse, Touch, Gamepad };
  static constexpr With everyDevice[] = {With::Mouse, With::Touch, With::Gamepad};

  explicit Visitor(With device);  // the options name his device from now on

  void use(const std::string& name);    // clicks it, taps it, or steers there and presses A
  void reach(const std::string& name);  // points at it, or steers there
  void point(engine::Vec2 screen);      // clicks or taps there
  void drag(engine::Vec2 from, engine::Vec2 to);
  void back();                         // Escape, or B
  void press(const std::string& key);  // of the keyboard; a button, for him with the gamepad
  void type(const std::string& text);
  // Presses of all devices at random, most of those with a place on some control.
  void mash(int presses, std::uint64_t seed);

  bool reads = true;           // a question, before he answers it
  static void readQuestion();  // one that has just opened: nobody agrees to it any sooner
  static engine::Ref<engine::SceneObject> find(const std::string& name);  // or none
  static std::string selected();  // the name of what has the focus
  // The button of a gamepad that leads to this control from where the focus is, or then uses it.
  static const char* wayTo(const engine::Ref<engine::SceneObject>& goal);  // none: there is no way

 private:
  void click(engine::Vec2 at, bool byFinger);
  void pressKey(const std::string& key);
  void pressButton(const std::string& button);
  bool steerTo(const engine::Ref<engine::SceneObject>& goal);

  With device_;
  int pad_ = -1;
};
