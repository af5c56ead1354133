/*
 * Counts the list's children each frame and switches the label to match; rows must be set.
 */
#include "game/ui/kit/empty_list_note.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"

COMPONENT(EmptyListNote, rows)

void EmptyListNote::lateFrame() { get<engine::Label>()->setEnabled(rows->childCount() == 0); }
