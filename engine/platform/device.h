#pragma once

namespace engine::platform {

enum class Device { PC, Phone, TV };

// The kind of device, which never changes while the game runs. A desktop can imitate the others. As
// a phone, it treats the left mouse button as a finger.
Device device();
bool hasTouchScreen();

}  // namespace engine::platform
