#include "engine/input/raw.h"

namespace engine::input {

void receive(const SDL_Event&) {}

}  // namespace engine::input
