#pragma once

#include <string>
#include "game/net/protocol/listeners.h"

// Shares gold, heals, experience and texts with the other players.
class GlobalEventListener_Dungeon : public GlobalEventListener {
 public:
  // Caches
  std::string sceneName;

  static void SendEvent_GetGold(int value);
  static void SendEvent_GetGems(int value);
  static void SendEvent_GetHP(int value);
  static void SendEvent_GetMP(int value);
  static void SendEvent_GetXP(int value);
  static void SendEvent_ShowPopup(engine::Vec2 worldPosition, const std::string& textDef,
                                  const std::string& textTrans, engine::Colour color);
  static void SendEvent_ReturnToTheFortress();
  static void SendEvent_ForceDungRequest();
  static int GetGlobalLvl(int calcBaseLvl);
};
