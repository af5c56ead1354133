/*
 * Lists the loot fields of a container's settings for the COMPONENT macro.
 */
#include "game/maps/placed_settings.h"

#include "engine/core/type.h"

COMPONENT(EditorProperties_Container, useGuaranteedLootOverride, guaranteedLootPickMode,
          guaranteedLootFixedCount, guaranteedLootEntries, guaranteedLootItemNames)
