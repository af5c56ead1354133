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

void resize(Int2 size);
bool fullScreen();
void fullScreen(bool on);
void verticalSync(bool on);
std::string clipboard();
void clipboard(const std::string& text);

}  // namespace engine::window
