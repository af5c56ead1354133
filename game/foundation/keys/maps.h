#pragma once

#include "game/foundation/keys/key.h"

// The maps that players make.
namespace keys {

STORE_KEY(
    Editor_FromGameBrowser);       // 0: the editor tries a map out, and leaving it leads back there
STORE_KEY(customMapDATA);          // the text of the one that is played next
STORE_KEY(editor_tileFloorLayer);  // the one that the editor draws on
// The file of the map in the newest backup, in the data folder; empty: it has none yet
STORE_KEY(editor_lastOpenedMapPath);
STORE_KEY(editor_mapIsSaved);    // 1: the newest state is in that file
STORE_KEY(editor_unwrittenMap);  // a map's text, newer than all files
STORE_KEY(mapAutosavingIndex);   // the newest backup

}  // namespace keys
