/*
 * Switches an object off when it is enabled without its `Android` flag.
 */
#include "game/unused/platform.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(PlatformTool, Windows, Android, iOS)
COMPONENT(SteamLeaderboards, heroIcons)

void PlatformTool::enabled() {
  if (!Android) object().setActive(false);
}
