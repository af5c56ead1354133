#pragma once

#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class CharacterNetController;
class PlayerContainer;

// A player of the session, as all peers know him: from the room to the end of the run.
class LobbyPlayer : public EntityEventListener<PlayerInfo> {
 public:
  engine::Ref<PlayerContainer> PC;                   // his row; none: no lobby is open
  engine::Ref<CharacterNetController> NetCharacter;  // his hero; none until the run has begun
  bool initialed = false;                            // the run has begun for him
  bool added = false;                                // his hero is known in the present scene

  static std::vector<engine::Ref<LobbyPlayer>> all();  // by their places

  int GetIndex() const;     // his place in the room, from 0 on; -1: he has left
  bool isHost() const;      // by who owns him: what he says of himself proves nothing
  int playerColor() const;  // in LobbyManager::colors; -1: the same
  bool Ready() const;       // in a run: he has voted for the next floor
  void Ready(bool ready);
  bool PerkSelectDone() const;  // of the present floor
  void PerkSelectDone(bool done);

  void Attached() override;
  void Detached() override;
  void ChangeColor();
  void OnReady();
  void drawRow();  // all that his row shows of him

  // By the host: he has to go, since he is not wanted or since the host leaves.
  void SendKickPlayerEvent(bool serverDisconnect);
  void SendMessageToChat(const std::string& message);
  using AnyEvent::OnEvent;
  void OnEvent(LobbyEvent_KickPlayer& event) override;
  void OnEvent(Chat_SendMessage& event) override;

 private:
  void introduce();
  void sayThatHeLeft();
  std::string shownName() const;
  void listenTo(const char* property, void (LobbyPlayer::*reaction)());
  void drawName();
  void drawClass();
  void drawLevels();
  void updateList();
  engine::Routine WaitLobbyManager();
};

// Under which the others see this player.
std::string ownNickname();
