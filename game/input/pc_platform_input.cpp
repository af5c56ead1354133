#include "game/input/pc_platform_input.h"

#include "game/dungeon/kinds.h"

bool PcPlatformInput::IsActive() {
  if (!_isActive) _isActive = Detect();
  return *_isActive;
}

bool PcPlatformInput::Detect() {
#ifdef __ANDROID__
  return false;
#else
  return true;
#endif
}

int PcPlatformInput::ResolveInputType(int savedInputType) {
  bool isTouch = savedInputType < int(InputTypes::GAMEPAD);
  return IsActive() && isTouch ? PcInputTypeIndex : savedInputType;
}
