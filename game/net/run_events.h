#pragma once

#include <string>
#include "game/net/protocol/listeners.h"

// Shares gold, healing, experience and texts with the other players, and handles loaded scenes.
class GlobalEventListener_Dungeon : public GlobalEventListener {
 public:
  // Caches
  std::string sceneName;  // the last scene that was loaded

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
  // Returns the sum of all heroes' levels, plus one for every `calcBaseLvl` levels of each fortress
  // (0: without fortresses).
  static int GetGlobalLvl(int calcBaseLvl);

  using AnyEvent::OnEvent;
  void OnEvent(GlobalEvent_ForceDungRequest& event) override;
  void OnEvent(GlobalEvent_ReturnToTheFortress& event) override;
  void OnEvent(GlobalEvent_GetMoney& event) override;
  void OnEvent(GlobalEvent_GetXP& event) override;
  void OnEvent(Event_ShowPopup& event) override;
  void OnEvent(Event_WallDamage& event) override;

  void destroyed() override;  // called at the end of the scene
  void NetworkStartBegin() override;
  void NetworkShutdownBegin(const WhenDone& whenDone, const std::string& reason) override;
  void SceneLoadLocalDone(const std::string& scene) override;
  void SceneLoadRemoteDone(int connection) override;

 private:
  static engine::Routine damageWall(engine::Vec2 place, float damage, bool isEmpty);

  double floorAsked_ = -100;  // real time when the floor was last sent
};
