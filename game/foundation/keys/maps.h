#pragma once

#include "game/foundation/keys/key.h"

// Player maps.
namespace keys {

// 0: the map is being tested, and leaving it leads back to the editor
STORE_KEY(Editor_FromGameBrowser);
STORE_KEY(customMapDATA);          // text of the map to be played next
STORE_KEY(editor_tileFloorLayer);  // floor layer selected in the editor
// File of the map in the newest backup, relative to the data folder; empty: not saved yet
STORE_KEY(editor_lastOpenedMapPath);
STORE_KEY(editor_mapIsSaved);    // 1: the file is up to date
STORE_KEY(editor_unwrittenMap);  // text of a map, newer than any file
STORE_KEY(mapAutosavingIndex);   // index of the newest backup

}  // namespace keys
