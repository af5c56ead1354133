#include "game/net/run_events.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(GlobalEventListener_Dungeon)

void GlobalEventListener_Dungeon::SendEvent_GetGold(int value) { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_GetGems(int value) { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_GetHP(int value) { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_GetMP(int value) { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_GetXP(int value) { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_ShowPopup(engine::Vec2 worldPosition,
                                                      const std::string& textDef,
                                                      const std::string& textTrans,
                                                      engine::Colour color) {
  UNBUILT();
}

void GlobalEventListener_Dungeon::SendEvent_ReturnToTheFortress() { UNBUILT(); }

void GlobalEventListener_Dungeon::SendEvent_ForceDungRequest() { UNBUILT(); }

int GlobalEventListener_Dungeon::GetGlobalLvl(int calcBaseLvl) { return UNBUILT(); }
