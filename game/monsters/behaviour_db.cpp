#include "game/monsters/behaviour_db.h"

RECORD(AIBehaviorData, icon)
COMPONENT(AIBehaviorDatabase, behaviors, behaviorsAdditional)
