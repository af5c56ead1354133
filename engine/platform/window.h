#pragma once

#include <string>

#include "engine/core/maths.h"

// The window, or a hidden picture of the same size if there is no display.
namespace engine::window {

// Opens the window as the game's options say. Returns false if the game is headless or the machine
// cannot draw; the game then runs without pictures. The icon is the picture "art/window_icon".
bool open();
bool isOpen();
Int2 size();  // in real pixels
void show();  // shows the finished frame

Int2 displaySize();  // of the main display, or of the hidden picture

// Size and full screen, which only PCs can change. Full screen always has the size of the display.
struct Mode {
  Int2 size;
  bool fullScreen = false;

  friend bool operator==(const Mode&, const Mode&) = default;
};
Mode mode();             // the last one requested
void mode(Mode wanted);  // repeating the last mode keeps the size that the player gave the window

void resize(Int2 size);
bool fullScreen();
void fullScreen(bool on);
void verticalSync(bool on);
std::string clipboard();
void clipboard(const std::string& text);

}  // namespace engine::window
