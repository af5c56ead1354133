#include "game/camp/people/quest_manager_ui.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(QuestManagerUI)

void QuestManagerUI::Initialize() { UNBUILT(); }

bool QuestManagerUI::offersToFollow() const { return UNBUILT(); }

bool QuestManagerUI::offersBestiary() const { return UNBUILT(); }

void QuestManagerUI::ButtonFollowThisQuest() { UNBUILT(); }

void QuestManagerUI::ShowBesty() { UNBUILT(); }
