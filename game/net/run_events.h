#pragma once

#include <string>
#include "game/net/protocol/listeners.h"

// Shares gold, heals, experience and texts with the other players, and hears of scenes that load.
class GlobalEventListener_Dungeon : public GlobalEventListener {
 public:
  // Caches
  std::string sceneName;  // where the last loading led

  static void SendEvent_GetGold(int value);
  static void SendEvent_GetGems(int value);
  static void SendEvent_GetHP(int value);
  static void SendEvent_GetMP(int value);
  static void SendEvent_GetXP(int value);
  static void SendEvent_ShowPopup(engine::Vec2 worldPosition, const std::string& textDef,
                                  const std::string& textTrans, engine::Colour color);
  static void SendEvent_WallDamage(engine::Vec2 place, float damage, bool isEmpty);
  static void SendEvent_ReturnToTheFortress();
  static void SendEvent_ForceDungRequest();
  // Of all players: their heroes' levels, and of their fortresses one for every `calcBaseLvl`; 0:
  // none of those.
  static int GetGlobalLvl(int calcBaseLvl);

  using AnyEvent::OnEvent;
  void OnEvent(GlobalEvent_ForceDungRequest& event) override;
  void OnEvent(GlobalEvent_ReturnToTheFortress& event) override;
  void OnEvent(GlobalEvent_GetMoney& event) override;
  void OnEvent(GlobalEvent_GetXP& event) override;
  void OnEvent(Event_ShowPopup& event) override;
  void OnEvent(Event_WallDamage& event) override;

  void destroyed() override;  // with its scene
  void NetworkStartBegin() override;
  void NetworkShutdownBegin(const WhenDone& whenDone, const std::string& reason) override;
  void SceneLoadLocalDone(const std::string& scene) override;
  void SceneLoadRemoteDone(int connection) override;

 private:
  static engine::Routine damageWall(engine::Vec2 place, float damage, bool isEmpty);

  double floorAsked_ = -100;  // real time of the last answer
};
