#pragma once

#include <cstdint>

#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class SkillsDataBase;
enum class Luck : int;

// Shows a hero to the other players: what he wears and can do, and what his player looks at.
class CharacterNetController : public EntityEventListener<CharacterState> {
 public:
  engine::Ref<engine::SceneObject> directionArrow;  // template: the way to this hero
  engine::Ref<engine::SceneObject> cloudTemplate;   // its second child shows an icon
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
  int GameState() const;                      // as last given to ChangeGameState
  bool isInMenu() const;                      // his player looks at a menu
  bool Died() const;                          // as his owner says
  int partyPerk(PerkEffectTypes type) const;  // 0: it helps nobody but him
  float luck(Luck kind) const;
  bool CarriesCross() const;

  void Attached() override;
  void Detached() override;
  void SimulateOwner() override;
  void enabled() override;
  void disabled() override;
  void lateFrame() override;
  void OnSceneLoaded(engine::Ref<engine::Scene> scene);

  // His owner tells the others
  void ChangeEquip();
  void UpdateCharacterStats();
  void ChangeDiedState(bool died);
  void ChangeGameState(int index);
  void SendRollEvent();

  // What they make of it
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
  void sayWhoNeedsHelp();

  engine::Routine WaitGameManager();
  engine::Routine WaitGetPlayerID();
  engine::Routine WaitUpdatePlayerID();
  engine::Routine WaitGameManager_LoadColors();
  engine::Routine WaitPlayerMine(engine::Ref<engine::SceneObject> target);
  engine::Routine WaitCharacter();
  engine::Routine DisableNetworkCloud();

  // At most one of each runs
  engine::RoutineHandle ownIndex_, player_, colours_, stats_, arrow_, cloud_;
  engine::Ref<engine::SceneObject> arrowToHim_;
};
