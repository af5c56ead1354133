#pragma once

#include <cstdint>

#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"
#include "game/skills/forward.h"

class SkillsDataBase;

// Shows a hero to the other players.
class CharacterNetController : public EntityEventListener<CharacterState> {
 public:
  engine::Ref<engine::SceneObject> directionArrow;  // template: the way to this hero
  engine::Ref<engine::SceneObject> cloudTemplate;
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
  int GameState() const;  // as last given to ChangeGameState
  bool isInMenu() const;  // his player looks at a menu
  bool Died() const;      // as his owner says

  void Attached() override;
  void Detached() override;
  void OnOtherPlayerChangeEquip();
  void OnOtherPlayerUpdateStats();
  void OnUpdateDiedState();
  void OnChangeGameState();
  void OnUpdatePlayerID();
  void ChangeEquip();
  void UpdateCharacterStats();
  void ChangeDiedState(bool died);
  void ChangeGameState(int index);
  void SendRollEvent();
  void LoadColors();
};
