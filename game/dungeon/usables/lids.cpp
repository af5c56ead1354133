#include "game/dungeon/usables/lids.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(UO_Note, note, destroyAfterUse, saveNoteOnUse)

void UO_Note::OnUse() { UNBUILT(); }
