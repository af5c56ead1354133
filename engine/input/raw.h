#pragma once

#include <SDL_events.h>

namespace engine::input {

// An event of the window or a device, as it arrives. For .cpp files only.
void receive(const SDL_Event& event);

}  // namespace engine::input
