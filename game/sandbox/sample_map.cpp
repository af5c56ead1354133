/*
 * Stores the text of its map in the preferences, under the custom map's key.
 */
#include "game/sandbox/sample_map.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"

COMPONENT(SampleMap, map)

void SampleMap::started() { FileBasedPrefs::SetString(keys::customMapDATA, map->text); }
