#pragma once

#include <string>

#include "engine/core/maths.h"

// The window, or without a display a hidden picture of the same size.
namespace engine::window {

// Opens it as the running game asks for. False: there is none, because the game is headless or the
// machine cannot draw; the game goes on without pictures. Its icon is the picture
// "art/window_icon".
bool open();
bool isOpen();
Int2 size();  // real pixels
void show();  // the finished frame

Int2 displaySize();  // of the main display; without one, that of the picture

// Full screen has the size of the display. Only a PC's window follows.
struct Mode {
  Int2 size;
  bool fullScreen = false;

  friend bool operator==(const Mode&, const Mode&) = default;
};
Mode mode();             // as it was asked for last
void mode(Mode wanted);  // the same again leaves the window as the player has pulled it

void resize(Int2 size);
bool fullScreen();
void fullScreen(bool on);
void verticalSync(bool on);
std::string clipboard();
void clipboard(const std::string& text);

}  // namespace engine::window
