/*
 * Lets callers reach the open map even where no editor exists.
 */
#pragma once

#include "game/editor/core/editor_manager.h"

inline std::shared_ptr<QuarrydeepMap> openMap() {  // or null
  const auto manager = InEditor_Manager::Instance;
  return manager ? manager->CurrentMap : nullptr;
}
