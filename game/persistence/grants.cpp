#include "game/persistence/grants.h"

#include "engine/core/unbuilt.h"

bool ItemsGrantApplier::TryApplyPending(engine::Ref<Character> character) { return UNBUILT(); }

void ItemsGrantApplier::ResetDungeonSession() { UNBUILT(); }
