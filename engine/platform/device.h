#pragma once

namespace engine::platform {

enum class Device { PC, Phone, TV };

// What the game runs on, from its start to its end. A desktop can stand in for the others: as a
// phone it takes the left mouse button for a finger.
Device device();
bool hasTouchScreen();

}  // namespace engine::platform
