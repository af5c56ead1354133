#include "game/camp/people/quest_manager_ui.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(QuestManagerUI)

void QuestManagerUI::Initialize() { UNBUILT(); }
