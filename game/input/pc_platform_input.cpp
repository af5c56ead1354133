#include "game/input/pc_platform_input.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/scene/scene.h"
#include "game/dungeon/kinds.h"
#include "game/ui/kit/cursor.h"

COMPONENT(PcMouseBridgeRunner)

bool PcPlatformInput::Detect() {
  return engine::platform::device() == engine::platform::Device::PC;
}

int PcPlatformInput::ResolveInputType(int savedInputType) {
  bool isTouch = savedInputType < int(InputTypes::GAMEPAD);
  return IsActive() && isTouch ? PcInputTypeIndex : savedInputType;
}

void PcMouseBridge::Bootstrap() {
  if (!PcPlatformInput::IsActive()) return;
  const auto runner = engine::createObject("PcMouseBridgeRunner");
  engine::scenes::keep(runner);
  runner->add<PcMouseBridgeRunner>();
}

void PcMouseBridge::ApplyPcOnlyTouchMouseSimulation() {
  if (PcPlatformInput::IsActive()) engine::input::touchIsMouse = true;
}

void PcMouseBridge::ApplyPcOnlySystemCursor() {
  if (!PcPlatformInput::IsActive()) return;
  if (const auto cursor = CustomCursorManager::ensureInstance()) cursor->followOptions();
}

void PcMouseBridgeRunner::started() {
  PcMouseBridge::ApplyPcOnlyTouchMouseSimulation();
  PcMouseBridge::ApplyPcOnlySystemCursor();
}

void PcMouseBridgeRunner::frame() { PcMouseBridge::ApplyPcOnlyTouchMouseSimulation(); }
