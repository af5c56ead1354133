#pragma once

union SDL_Event;

namespace engine::input {

// An event of the window or a device, as it arrives.
void receive(const SDL_Event& event);

}  // namespace engine::input
