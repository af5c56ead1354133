// QuarrydeepMap: from the editor's scene to saved content.
#include "engine/core/unbuilt.h"
#include "game/maps/map_model.h"

// Each body here is a single UNBUILT call, so control goes straight there and no field of the map
// is touched directly.
void QuarrydeepMap::PrepareToSaveObjects() { UNBUILT(); }

void QuarrydeepMap::ReportDuplicateScenarioObjectIds() const { UNBUILT(); }

void QuarrydeepMap::PrepareToSaveSpawnPositions() { UNBUILT(); }

void QuarrydeepMap::PrepareToSaveNormalizeObjects() { UNBUILT(); }

void QuarrydeepMap::ConnectionsData::PrepareToSave() { UNBUILT(); }
