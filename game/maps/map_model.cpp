/*
 * Lists the fields of a link, and of the set of links, for RECORD, beside that set's two methods.
 */
#include "game/maps/map_model.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(QuarrydeepMap::ConnectionsData::Connection, obj_1, obj_2, two_way)
RECORD(QuarrydeepMap::ConnectionsData, connections)

void QuarrydeepMap::ConnectionsData::PrepareToSave() { UNBUILT(); }

void QuarrydeepMap::ConnectionsData::LoadConnections() { UNBUILT(); }
