#pragma once

union SDL_Event;

namespace engine::input {

// Handles an event of the window or a device.
void receive(const SDL_Event& event);

}  // namespace engine::input
