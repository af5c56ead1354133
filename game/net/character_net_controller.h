#pragma once

#include <cstdint>

#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class SkillsDataBase;
enum class Luck : int;

// Shares a hero's equipment, skills and attributes, and which menu his player has open.
class CharacterNetController : public EntityEventListener<CharacterState> {
 public:
  engine::Ref<engine::SceneObject> directionArrow;  // template; points to this hero
  engine::Ref<engine::SceneObject> cloudTemplate;   // template; its second child shows an icon
  engine::Ref<engine::SceneObject> sleepTemplate;

  // Caches
  engine::Ref<PlayerController> ctrl;
  engine::Ref<Character> character;
  engine::Ref<LobbyPlayer> PlayerInfo;
  engine::Ref<SkillsDataBase> skillsDB;
  engine::Colour networkPlayerColor;
  engine::Colour networkPlayerColorLight;
  engine::Colour networkPlayerColorDark;
  engine::Ref<engine::SceneObject> networkCloud;
  engine::Ref<engine::SceneObject> networkSleep;

  std::uint64_t networkId() const;
  int GameState() const;                      // as last passed to ChangeGameState
  bool isInMenu() const;                      // whether his player has a menu open
  bool Died() const;                          // according to his owner
  int partyPerk(PerkEffectTypes type) const;  // 0: does not help others
  float luck(Luck kind) const;
  bool CarriesCross() const;

  void Attached() override;
  void Detached() override;
  void SimulateOwner() override;
  void enabled() override;
  void disabled() override;
  void lateFrame() override;
  void OnSceneLoaded(engine::Ref<engine::Scene> scene);

  // Called by the owner
  void ChangeEquip();
  void UpdateCharacterStats();
  void ChangeDiedState(bool died);
  void ChangeGameState(int index);
  void SendRollEvent();

  // Called in the other games
  void OnOtherPlayerChangeEquip();
  void OnOtherPlayerUpdateStats();
  void OnUpdateDiedState();
  void OnChangeHidden();
  void OnChangeGameState();
  void OnUpdatePlayerID();
  void LoadColors();
  using AnyEvent::OnEvent;
  void OnEvent(Event_OnRoll& event) override;

 private:
  void GetPlayerID();
  void GetPlayerInfoColor(const engine::Ref<LobbyPlayer>& player);
  bool findPlayer();
  void makeMarkers();
  void joinRun();
  void endLostRun();
  void showGameState(int index);
  void showWhoNeedsHelp();

  engine::Routine WaitGameManager();
  engine::Routine WaitGetPlayerID();
  engine::Routine WaitUpdatePlayerID();
  engine::Routine WaitGameManager_LoadColors();
  engine::Routine WaitPlayerMine(engine::Ref<engine::SceneObject> target);
  engine::Routine WaitCharacter();
  engine::Routine DisableNetworkCloud();

  // Only one of each kind runs at a time.
  engine::RoutineHandle ownIndex_, player_, colours_, stats_, arrow_, cloud_;
  engine::Ref<engine::SceneObject> arrowToHim_;
};
